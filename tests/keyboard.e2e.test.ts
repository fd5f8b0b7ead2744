/*
 * Drives the app in a browser with the focus, taps and typing of a phone user, and checks what
 * stays visible, where text lands and which control has the focus. Tests that need data create it
 * through the server's services, then open the page that shows it. Unfinished words are sent
 * through a DevTools session, because ordinary typing only produces finished characters. Many
 * checks poll, since the app reacts to resizing, taps and navigation with a delay.
 */
import { emptySource } from '@server/services/resumes/resumes'
import { expect, it } from 'vitest'
import { openInBrowser } from './openInBrowser'

it.each(['covers the page, as on an iPhone', 'shrinks the page'])('the focused field stays visible when the keyboard %s', async (where) => {
  const { page } = await openInBrowser('/pages/user/set/addAddress', { as: { tel: '13800000000' } })
  const field = page.locator('.van-field textarea, .van-field input').last()
  // With `preventScroll` the focus alone can't bring the field into view.
  await field.evaluate((element: HTMLElement) => element.focus({ preventScroll: true }))
  const fontSize = await field.evaluate(element => getComputedStyle(element).fontSize)
  // Safari on iPhones zooms into the page when a field with a font smaller than 16 pixels gets the
  // focus.
  expect(Number.parseFloat(fontSize)).toBeGreaterThanOrEqual(16)
  // A fixed `innerHeight` of 812 imitates a keyboard that lies over the page: the window still
  // reports its full height although only 330 pixels remain. In the other case `innerHeight`
  // shrinks with the viewport.
  if (where.startsWith('covers'))
    await page.evaluate(() => Object.defineProperty(globalThis, 'innerHeight', { value: 812 }))
  await page.setViewportSize({ width: 375, height: 330 })
  const foot = page.locator('.foot')
  // The lower edge of the field must not be below the upper edge of the foot. The field is
  // measured anew at each try, the foot once before the first.
  await expect
    .poll(async () => (await field.boundingBox())!.y + (await field.boundingBox())!.height)
    .toBeLessThanOrEqual((await foot.boundingBox())!.y)
  // Without this check, a field above a foot that is itself off the screen would pass.
  expect((await foot.boundingBox())!.y).toBeLessThan(330)
})

// The number is the height of the tap within the box around the editor, and 0 selects the list
// button instead.
it.each([['placeholder', 24], ['lower half', 200], ['list button', 0]])('after one tap on the %s of an empty editor the user can type', async (_, y) => {
  const { page, services, user, site } = await openInBrowser('/pages/my/my', { as: { tel: '13800000000' } })
  const { id } = services.resumes.create(user, { ...emptySource(0), info: { practice: [{ companyName: '诊所' }] } })
  await page.goto(`${site}/pages/cv/home?cvId=${id}`)
  await page.getByText('诊所').tap()
  await page.getByText('去填写').tap()
  const text = page.getByRole('textbox').and(page.locator('.ql-editor'))
  await text.waitFor()
  // The position counts from the box two levels above the editor, so 200 can also hit the space
  // below its first line.
  await (y ? text.locator('xpath=../..').tap({ position: { x: 90, y } }) : page.getByRole('button', { name: '项目符号' }).tap())
  await page.keyboard.type('分诊')
  // All three cases expect a list item, also those that never touch the list button.
  await expect.poll(() => text.locator('li').textContent()).toBe('分诊')
})

it('the browser\'s back button keeps a word that is still being composed by an input method', async () => {
  const { page, services, user, site } = await openInBrowser('/pages/my/my', { as: { tel: '13800000000' } })
  const { id } = services.resumes.create(user, { ...emptySource(0), info: { practice: [{ companyName: '诊所' }] } })
  await page.goto(`${site}/pages/cv/home?cvId=${id}`)
  await page.getByText('诊所').tap()
  await page.getByText('去填写').tap()
  await page.locator('.ql-editor').tap()
  const inputMethod = await page.context().newCDPSession(page)
  // Nothing finishes this composition before the page is left, so the word is only kept if the app
  // takes it over in its unfinished state.
  await inputMethod.send('Input.imeSetComposition', { text: '分诊', selectionStart: 2, selectionEnd: 2 })
  await page.goBack()
  await page.getByRole('button', { name: '分诊' }).waitFor()
})

// Each case starts with the caret behind 乙, composes 分诊 there, uses the button and then inserts 台.
// Numbering keeps the word, which gives 乙分诊台. Undoing removes it, which gives 乙台. For bold, the
// shortcut first selects 诊, so 台 replaces it and is bold.
it.each([
  ['编号', '<p>甲</p><ol><li data-list="ordered"><span class="ql-ui" contenteditable="false"></span>乙分诊台</li></ol><p>丙</p>'],
  ['撤销', '<p>甲</p><p>乙台</p><p>丙</p>'],
  ['加粗', '<p>甲</p><p>乙分<strong>台</strong></p><p>丙</p>', 'Shift+ArrowLeft'],
])('%s changes the right line, even while an input method is composing a word', async (name, expected, shortcut?: string) => {
  const { page } = await openInBrowser('/pages/job/writeEmail', { as: { tel: '13800000000' } })
  const text = page.locator('.ql-editor')
  await text.tap()
  await page.keyboard.type('甲\n乙\n丙')
  // Moves the caret from the last line to the end of the middle one, so that a change to the first
  // or last line shows up as wrong.
  await page.keyboard.press('ArrowUp')
  // The editor undoes everything typed within a second together, and notices the position of the caret with a delay.
  await page.waitForTimeout(1500)
  const inputMethod = await page.context().newCDPSession(page)
  await inputMethod.send('Input.imeSetComposition', { text: '分诊', selectionStart: 2, selectionEnd: 2 })
  if (shortcut)
    await page.keyboard.press(shortcut)
  await page.getByRole('button', { name }).tap()
  await inputMethod.send('Input.insertText', { text: '台' })
  await expect.poll(() => text.innerHTML()).toBe(expected)
})

it('the keyboard focus moves into new pages and dialogs, stays in a dialog, and returns to the control before', async () => {
  const { page, site } = await openInBrowser('/pages/my/my', { as: { tel: '13800000000' } })
  const focused = page.locator(':focus')
  await page.getByRole('button', { name: '设置' }).press('Enter')
  await page.getByRole('main', { name: '设置' }).and(focused).waitFor()
  const leave = page.getByRole('button', { name: '退出登录' })
  // Selects the text of the page, so that the test can tell later whether Escape has left the
  // selection alone.
  await page.evaluate(() => getSelection()!.selectAllChildren(document.querySelector('[data-page] main')!))
  await leave.press('Enter')
  const dialog = page.getByRole('dialog', { name: '提示' })
  // The first Tab reaches 取消, the second 确定, and the third must wrap around to 取消 instead of
  // leaving the dialog.
  for (const name of ['取消', '确定', '取消']) {
    await dialog.waitFor()
    await page.keyboard.press('Tab')
    expect(await focused.textContent()).toBe(name)
  }
  await page.keyboard.press('Escape')
  await expect.poll(() => focused.textContent()).toContain('退出登录')
  // Pressing Escape doesn't clear the selection of text.
  expect(await page.evaluate(() => String(getSelection()))).toContain('地址管理')
  await page.goBack()
  await expect.poll(() => focused.textContent()).toContain('设置')

  await page.goto(`${site}/pages/job/writeEmail`)
  const text = page.locator('.ql-editor')
  // Tab must leave the editor for its toolbar, whose first control is 加粗, and not insert a
  // character.
  await text.press('Tab')
  await expect.poll(() => focused.getAttribute('aria-label')).toBe('加粗')
  // After reading the tips, the user continues in the middle of the line.
  await text.pressSequentially('分台')
  // Puts the caret between 分 and 台.
  await page.keyboard.press('ArrowLeft')
  // The editor notices the position of the caret with a delay.
  await page.waitForTimeout(500)
  await page.getByRole('button', { name: '填写技巧' }).press('Enter')
  await page.getByRole('dialog').waitFor()
  await page.keyboard.press('Escape')
  await expect.poll(() => focused.textContent()).toContain('填写技巧')
  // Typing only focuses the editor and doesn't choose a position, so 分诊台 proves that the caret was
  // kept while the dialog was open.
  await text.pressSequentially('诊')
  expect(await text.textContent()).toBe('分诊台')
})

it('after a row is deleted by keyboard, the next one has the focus', async () => {
  const { page, services, user } = await openInBrowser('/pages/my/my', { as: { tel: '13800000000' } })
  const address = { userId: user.id, tel: user.tel, address: '杭州', addressDetail: '1号楼', ifSelect: 0 }
  services.store.records('address').insertAll(['小红', '小满'].map(name => ({ ...address, name })) as any)
  await page.getByRole('button', { name: '设置' }).click()
  await page.getByText('地址管理').click()
  await page.getByRole('button', { name: '删除' }).first().press('Enter')
  await expect.poll(() => page.getByRole('button', { name: '删除' }).count()).toBe(1)
  // Both rows contain the same city, so this relies on the line before, which waits until only one
  // row is left.
  await expect.poll(() => page.locator(':focus').textContent()).toContain('杭州')
})

it('the editor uses most of the space above the keyboard', async () => {
  const { page, site, services, user } = await openInBrowser('/pages/my/my', { as: { tel: '13800000000' } })
  const resume = services.resumes.create(user, { basic: {}, sort: [], info: { practice: [{ companyName: '诊所' }] } })
  // The address of the editor page needs the id of the entry, which is read back from the stored
  // resume.
  const [{ id }] = services.resumes.whole(resume).info[0].practice
  await page.goto(`${site}/pages/packageA/practice/editDescribeWebview?resumeId=${resume.id}&currentModuleId=${id}`)
  const text = page.locator('.ql-editor')
  const helper = page.getByRole('button', { name: 'AI助手' })
  await text.click()
  await helper.waitFor()
  // Shrinks the page without the viewport, as a keyboard does. The box around the editor must then
  // take more than half of the 560 pixels.
  await page.evaluate(() => document.documentElement.style.height = '560px')
  await expect.poll(async () => (await text.locator('xpath=../..').boundingBox())!.height).toBeGreaterThan(280)
  // A small phone whose keyboard was closed by the back button
  await page.setViewportSize({ width: 360, height: 560 })
  await helper.waitFor()
})

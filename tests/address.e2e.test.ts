// @vitest-environment node
import { expect, it } from 'vitest'
import { openInBrowser } from './openInBrowser'

it('the address bar shows the visible page, even after a reload and with the browser\'s back and forward buttons', async () => {
  const { page, site, faults } = await openInBrowser('/pages/index/webview?jumpUrl=%22%22')
  const at = (path: string) => page.waitForURL(site + path)

  // A page that was opened by a link has no other below it, so its back button leads to the home tab.
  await page.getByLabel('返回').click()
  await at('/pages/index/index')

  await page.getByText('我的', { exact: true }).click()
  await at('/pages/my/my')
  await page.getByText('登录').first().click()
  await at('/pages/user/login/login')
  // The reload discards the `stack` in memory. The back button can then find the page below only
  // if the order of the pages has outlasted the reload.
  await page.reload()
  await page.getByLabel('返回').click()
  await at('/pages/my/my')
  await page.goForward()
  await at('/pages/user/login/login')
  await page.goBack()
  await at('/pages/my/my')
  expect(faults).toEqual([])
})

it('going back closes a popup, and doesn\'t leave the page', async () => {
  const { page, services, site, user } = await openInBrowser('/pages/cv/index', { as: { tel: '13800000000' } })
  services.resumes.create(user, { basic: {}, sort: [], info: {} })
  // The page was opened before the resume existed, so it has to load its content again.
  await page.reload()
  const sheet = page.getByText('选择模板新建')
  await page.getByText('新建', { exact: true }).click()
  await sheet.waitFor()
  await page.goBack()
  await sheet.waitFor({ state: 'hidden' })

  // By keyboard, the focus moves into the popup, and then back to the button.
  const create = page.getByRole('button', { name: '新建', exact: true })
  // `press` focuses the button before it sends the key, which gives the focus a place to return to
  // when the popup closes.
  await create.press('Enter')
  await sheet.waitFor()
  await page.keyboard.press('Tab')
  expect(await page.locator(':focus').textContent()).toContain('选择模板新建')
  await page.keyboard.press('Escape')
  await sheet.waitFor({ state: 'hidden' })
  // Polls, because the focus may move back slightly later than the sheet disappears.
  await expect.poll(() => page.locator(':focus').textContent()).toContain('新建')

  await create.click()
  await sheet.click()
  await page.waitForURL(`${site}/pages/packageA/mall/tmplMall`)
  // A single step must lead from the template page to the list. An entry left in the history by
  // the popup would take up this step.
  await page.goBack()
  await page.waitForURL(`${site}/pages/cv/index`)
})

it('a `veltocv://` link opens its page on top of the home tab, and an unknown address opens the home tab', async () => {
  const { page, site } = await openInBrowser(`/?launch=${encodeURIComponent('veltocv://pages/index/kfWebview')}`)
  await page.waitForURL(`${site}/pages/index/kfWebview`)
  // The link opened its page directly, so this step back shows that the home tab was put below it.
  await page.goBack()
  await page.waitForURL(`${site}/pages/index/index`)
  await page.goto(`${site}/no/such/page`)
  await page.waitForURL(`${site}/pages/index/index`)
  // The user who shared the link is remembered, even if it has no path.
  await page.goto(`${site}/?shareLinkId=5`)
  // The inner quotes are there because `storage` writes JSON. Polls, because `startApp` remembers
  // the referral only after it has tried to restore the login and opened the first page.
  await expect.poll(() => page.evaluate(() => localStorage.getItem('velto.shareLinkId'))).toBe('"5"')
})

it('one tap leaves an embedded web page, even after the user has navigated within it', async () => {
  const { page, site } = await openInBrowser(`/?launch=${encodeURIComponent('veltocv://pages/index/kfWebview')}`)
  const frame = await (await page.waitForSelector('iframe')).contentFrame()
  // Navigation within a frame can add entries to the history that it shares with the page around
  // it. After two of them, going back by one entry would merely change the frame. The differing
  // queries make them separate addresses.
  for (const more of ['1', '2'])
    await frame!.goto(`${site}/chat.html?${more}`)
  await page.getByLabel('返回').click()
  await page.waitForURL(`${site}/pages/index/index`)
})

it('a page that couldn\'t be loaded can be left, or loads when the connection returns', async () => {
  const { page, site } = await openInBrowser('/pages/my/my')
  await page.getByText('意见反馈').waitFor()
  // Goes offline before the feedback page is first opened, so that its component can't be fetched
  // and `fetchView` marks the page as failed.
  await page.context().setOffline(true)
  await page.getByText('意见反馈').click()
  await page.getByText('返回').click()
  await page.waitForURL(`${site}/pages/my/my`)
  await page.getByText('意见反馈').click()
  await page.getByText('重新加载').waitFor()
  await page.context().setOffline(false)
  // Nothing taps the reload button here: the return of the connection alone must load the page.
  await page.getByText('问题选择').waitFor()
})

it('a double tap has the same effect as a single tap', async () => {
  const { page } = await openInBrowser('/pages/index/index')
  await page.getByLabel('发布').scrollIntoViewIfNeeded()
  const publish = (await page.getByLabel('发布').boundingBox())!
  // Clicks at fixed coordinates don't wait for an element as a locator does, so the second one
  // hits whatever the first has put there. `stopDoubleTaps` must swallow it, or the menu might not
  // stay open for the next tap.
  for (const _ of [1, 2])
    await page.mouse.click(publish.x + 20, publish.y + 20)
  await page.getByText('写文章').click()
  await page.waitForURL('**/pages/user/login/login')
})

it('the user writes to the support in chat.html', async () => {
  const { page, services, faults } = await openInBrowser('/chat.html', { as: { tel: '13800000000' } })
  await page.locator('textarea').fill('发票在哪里开？')
  await page.getByRole('button', { name: '发送' }).click()
  await page.getByText('已收到你的留言').waitFor()
  // The confirmation was awaited first, so the message is already stored. The exact count would
  // also reveal a message that was sent twice.
  expect(services.store.records('supportMessage').count({ content: '发票在哪里开？' })).toBe(1)
  expect(faults).toEqual([])
})

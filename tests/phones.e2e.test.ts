/*
 * Checks in a real browser at phone size what depends on one: touch, closed pages, blocked
 * storage, files that fail to load, enlarged fonts and translated text. Each test opens the app
 * with its own server and, where it needs data, writes it directly through `services`. It then
 * acts on the page like a user and looks at the page or at the records of the server.
 */
import { expect, it } from 'vitest'
import { openInBrowser } from './openInBrowser'

it('a comment is posted once, even if the app was closed before the response and the user sends it again', async () => {
  const { page, services, user } = await openInBrowser('/pages/community/articleInfo?id=1', { as: { tel: '13800000000', nickName: '小红' } })
  const { url } = services.files.save(new Uint8Array([1]), 'me.png', user)
  services.profiles.records.update(services.profiles.of(user).id, { name: '小红', headImg: url })
  const { comments } = services.reactions
  await page.getByRole('button', { name: '写评论' }).click()
  await page.getByPlaceholder('友善评论').fill('第二条很有用')
  // `route.fetch` lets the server handle the request, so the comment is stored. The page closes
  // before the response is handed on, and the app never learns of the success.
  await page.route('**/saveComment', async (route) => {
    await route.fetch()
    await page.close()
  }, { times: 1 })
  // Starts before the click, since the page may close while the click is still going on.
  const closed = page.waitForEvent('close')
  // The click can fail because its page disappears. That is expected here and must not end the
  // test.
  await page.getByRole('button', { name: '发布' }).click({ noWaitAfter: true }).catch(() => {})
  await closed
  expect(comments.count({ userId: user.id })).toBe(1)

  // A page of the same context shares the storage of the closed one, which is how the text of the
  // comment can still be there.
  const again = await page.context().newPage()
  await again.goto(page.url())
  await again.getByRole('button', { name: '写评论' }).click()
  expect(await again.getByPlaceholder('友善评论').inputValue()).toBe('第二条很有用')
  await again.getByRole('button', { name: '发布' }).click()
  await again.getByText('发布成功').waitFor()
  // The app reports success, yet the count is still 1: the second request didn't add a record.
  expect(comments.count({ userId: user.id })).toBe(1)
})

it('the menu that opens by a long press stays open when the finger lifts', async () => {
  const { page, services, user } = await openInBrowser('/', { as: { tel: '13800000000', nickName: '小红' } })
  // Twenty repetitions make a text of 140 characters. The locator below asks for more than one
  // repetition in a row.
  services.reactions.addComment('article', services.articles.published(1), user, '第二条很有用。'.repeat(20))
  await page.goto(`${new URL(page.url()).origin}/pages/community/articleInfo?id=1`)
  const text = page.getByText('第二条很有用。第二条')
  // Touch points are given relative to the visible part of the page, so the middle of the comment
  // must be on the screen.
  await text.evaluate(element => element.scrollIntoView({ block: 'center' }))
  const { x, y, width, height } = (await text.boundingBox())!
  const phone = await page.context().newCDPSession(page)
  // `tap` would lift the finger at once. Sent this way, the touch lasts until the menu has
  // appeared.
  await phone.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x: x + width / 2, y: y + height / 2 }] })
  const menu = page.getByRole('dialog', { name: '请选择' })
  await menu.waitFor()
  // The protocol wants an empty list of points when the last finger lifts.
  await phone.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  await menu.getByText('删除').tap()
  await page.getByRole('dialog').getByText('确定删除此评论？').waitFor()
})

it('a short swipe opens and closes the panel of a company, and the keyboard only reaches its visible part', async () => {
  const { page } = await openInBrowser('/pages/recruitment/company?companyId=1')
  const handle = page.getByRole('button', { name: '求职准备和在招职位' })
  const phone = await page.context().newCDPSession(page)
  // A negative `by` swipes up. The finger starts 20 pixels below the upper edge of the handle:
  // with the handle at 662 and `by` -30, it moves from 682 to 652.
  async function swipe(by: number) {
    const { y } = (await handle.boundingBox())!
    await phone.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x: 100, y: y + 20 }] })
    await phone.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: [{ x: 100, y: y + 20 + by }] })
    await phone.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  }
  const top = async () => Math.round((await handle.boundingBox())!.y)
  await handle.waitFor()
  // Of the 812 pixels of the screen, 150 remain for the closed panel.
  const lowest = 662
  // Polls, because the panel may still be moving when the swipe has ended.
  await expect.poll(top).toBe(lowest)
  await swipe(-30)
  await expect.poll(top).toBe(48)
  // Puts the focus on something inside the open panel, so that closing has to cope with a focus in
  // the part that disappears.
  await page.getByText('面试押题').focus()
  await swipe(30)
  await expect.poll(top).toBe(lowest)
  // With the panel closed, the next stop after the tab must be the share button, not something in
  // the hidden part.
  await page.getByRole('tab', { name: '在招职位' }).press('Tab')
  await page.getByRole('button', { name: '分享' }).and(page.locator(':focus')).waitFor()
  await page.getByRole('tab', { name: '在招职位' }).tap()
  // Tapping the tab must have opened the panel, or this position couldn't be reached.
  await page.getByRole('button', { name: '游戏测试工程师 8-12K' }).tap()
  await page.waitForURL('**/positionDetail*')
})

it('a deleted signature can be drawn again', async () => {
  const { page, services: { projectApplications, projects }, user, site } = await openInBrowser('/', { as: { tel: '13800000000' } })
  const [project] = projects.records.find({ projectCrowd: 1 })
  const choices = [{ id: project.id, termId: projects.openTerms(project)[0].id }]
  // The number is the same as in the address opened next, which leads straight to the step with
  // the signature.
  projectApplications.choose(user, { id: 0, applyNo: '202632100000', projectCrowd: 1, shareUserId: 0, choices })
  await page.goto(`${site}/pages/project/applyV2?applyNo=202632100000&step=4`)
  // The second round only gets past its first line if deleting has brought back the button for
  // signing.
  for (let time = 0; time < 2; time++) {
    await page.getByRole('button', { name: '监护人签名' }).click()
    // Hovering moves the mouse to the middle of the drawing area, where the stroke then begins.
    await page.getByRole('img', { name: '签名', exact: true }).hover()
    await page.mouse.down()
    await page.mouse.move(90, 600)
    await page.mouse.up()
    await page.getByRole('button', { name: '确定' }).click()
    await page.getByRole('button', { name: '删除签名' }).click()
  }
})

it('the app works without storage, and an outdated browser shows a message', async () => {
  const { page, site, faults } = await openInBrowser('/')
  const context = page.context()
  const forbidden = await context.newPage()
  // Runs before the code of the app. Even reading `localStorage` throws now, as in browsers that
  // deny storage, not just calling its methods.
  await forbidden.addInitScript(() => ['localStorage', 'sessionStorage'].forEach(name =>
    Object.defineProperty(globalThis, name, { get: () => { throw new DOMException('denied', 'SecurityError') } })))
  await forbidden.goto(site)
  await forbidden.getByText('简历模板', { exact: true }).first().click()
  await forbidden.waitForURL('**/tmplMall*')
  // Going back must work, too, although the app can't store anything about the pages visited.
  await forbidden.goBack()
  await forbidden.waitForURL('**/pages/index/index')
  expect(faults).toEqual([])

  const old = await context.newPage()
  await old.addInitScript(() => Reflect.deleteProperty(CSS, 'supports'))
  // None of the scripts in `assets` arrives, so the message can't depend on them.
  await old.route('**/assets/*.js', route => route.abort())
  await old.goto(site)
  await old.getByText('浏览器版本过旧，请更新').waitFor()
})

it('an outdated app offers to reload, once, when the next page opens', async () => {
  const { page } = await openInBrowser('/pages/my/my', { as: { tel: '13800000000' } })
  // Real responses go through, except that `build` names another file than the one the page runs.
  // This is how the app can notice a newer version.
  await page.route('**/halvorin/**', async (route) => {
    const response = await route.fetch()
    await route.fulfill({ response, headers: { ...response.headers(), build: '/assets/index-newer.js' } })
  })
  const dialog = page.getByRole('dialog', { name: '应用有更新' })
  const open = async (tab: string, path: string) => {
    await page.getByRole('button', { name: tab, exact: true }).click()
    // Waits for the new page, because `count` below looks only once and doesn't wait.
    await page.locator(`[data-page="${path}"]`).waitFor()
  }
  // The first load came before the route was set. After this one, responses with the changed
  // header have arrived.
  await page.reload({ waitUntil: 'networkidle' })
  await open('简历', 'pages/cv/index')
  await dialog.getByRole('button', { name: '稍后' }).click()
  await open('我的', 'pages/my/my')
  expect(await dialog.count()).toBe(0)
})

it('the app offers to reload if a file that the user needs can\'t be loaded', async () => {
  const { page } = await openInBrowser('/pages/index/index', { as: { tel: '13800000000' } })
  // Something lies over the page at the start and has to be closed before the button can be used.
  await page.getByLabel('关闭').click()
  // Only the file for this sheet is missing; the rest of the app loads as usual.
  await page.route('**/assets/PublishSheet*', route => route.fulfill({ status: 404 }))
  await page.getByRole('button', { name: '发布' }).click()
  const dialog = page.getByRole('dialog', { name: '有内容没加载出来' })
  await dialog.waitFor()
  // The file must be available again before the reload, or the same dialog would return.
  await page.unrouteAll()
  const loaded = page.waitForEvent('load')
  await dialog.getByRole('button', { name: '重新加载' }).click()
  await loaded
  await page.getByRole('button', { name: '发布' }).click()
  await page.getByRole('dialog').getByText('写文章').waitFor()
})

it('with doubled font size, lists stay usable on the smallest phone, and no page is wider than the screen', async () => {
  const { page, site } = await openInBrowser('/pages/user/jobInfoStepIndustry', { as: { tel: '13800000000' } })
  await page.setViewportSize({ width: 320, height: 568 })
  // 32 pixels are twice the usual 16. The style belongs to the document, so it has to be added
  // again after each `goto`, while moving on inside the app keeps it.
  const enlarge = () => page.addStyleTag({ content: 'html { font-size: 32px }' })
  await enlarge()
  await page.getByRole('button', { name: '互联网与软件' }).click()
  const list = page.locator('ul', { has: page.getByRole('button', { name: '电子商务' }) }).first()
  expect((await list.boundingBox())!.height).toBeGreaterThan(150)
  await page.getByRole('button', { name: '下一步' }).click()
  const notice = (await page.locator('.notice').boundingBox())!
  // The notice must end where the foot begins or above: from 400 with a height of 60, the foot may
  // start at 460 but not at 459.
  expect(notice.y + notice.height).toBeLessThanOrEqual((await page.locator('.foot').boundingBox())!.y)
  await page.getByRole('button', { name: '电子商务' }).click()
  await page.getByRole('button', { name: '下一步' }).click()
  await page.waitForURL('**/jobInfoStepJob')

  const wide: string[] = []
  for (const path of ['user/jobInfo', 'user/login/login', 'mentor-tutor/index', 'job/job', 'interview/index', 'personality/info', 'community/publishArticle']) {
    await page.goto(`${site}/pages/${path}`, { waitUntil: 'networkidle' })
    await enlarge()
    // One pixel is allowed for rounding: at a width of 320, content of 321 passes and 322 counts
    // as too wide. Paths are collected so that a failure names all such pages.
    if (await page.locator('.page-body').last().evaluate(body => body.scrollWidth > body.clientWidth + 1))
      wide.push(path)
  }
  expect(wide).toEqual([])
})

it('a page that the browser has translated still updates', async () => {
  const { page } = await openInBrowser('/pages/career/jobChoose')
  // A trial click waits until the text could be clicked but doesn't click, so the page is ready
  // before its texts are replaced.
  await page.getByText('技术', { exact: true }).click({ trial: true })
  // Simulates a translation: browsers replace each text by a <font> element.
  await page.evaluate(() => {
    const texts = document.createTreeWalker(document.querySelector('[data-page] main')!, NodeFilter.SHOW_TEXT)
    // Collects first and replaces later, because removing the node that the walker stands on would
    // disturb its way.
    const all: Text[] = []
    while (texts.nextNode())
      all.push(texts.currentNode as Text)
    // Texts of mere white space stay. The quotation marks tell the replaced texts apart: `技术`
    // becomes `“技术”`.
    all.filter(text => text.data.trim()).forEach((text) => {
      const font = document.createElement('font')
      font.textContent = `“${text.data}”`
      // Must come before `remove`: a text without a parent has no place to insert anything.
      text.before(font)
      text.remove()
    })
  })
  await page.getByText('“技术”').click()
  // The app still holds the removed texts, but has to show the next level of jobs all the same.
  await page.getByText('后端开发', { exact: true }).waitFor()
})

// @vitest-environment node
import { expect, it } from 'vitest'
import { withOnlineResume } from './onlineResume'
import { openInBrowser } from './openInBrowser'
import { joinProject } from './participation'

it('the user rearranges the shortcuts by dragging, and the home tab then shows the first ones', async () => {
  const { page, services, user } = await openInBrowser('/pages/index/index', { as: { tel: '13800000000' } })
  await page.getByLabel('关闭').click()
  await page.getByText('自定义').click()
  await page.waitForURL('**/pages/common/entranceCustom')
  // Shortcuts that can be moved have a `tabindex`, which tells them from other list items with the
  // same text.
  const cell = (name: string) => page.locator('li[tabindex]', { hasText: name })
  // Aims at the horizontal centre, 20 pixels below the top edge of the cell.
  const middle = async (name: string) => {
    const { x, y, width } = (await cell(name).boundingBox())!
    return [x + width / 2, y + 20] as const
  }
  // The drag starts on the button that removes the shortcut.
  await page.mouse.move(...await middle('简历模板'))
  await page.mouse.down()
  // Moving in eight steps sends several mouse events, as a real drag does, instead of a single
  // jump.
  await page.mouse.move(...await middle('校招日历'), { steps: 8 })
  await page.mouse.up()
  await page.getByText('保存').click()
  await page.waitForURL('**/pages/index/index')
  expect(services.store.records('entrances').first({ userId: user.id })!.ids.slice(0, 4)).toEqual([15, 17, 18, 16])
  // The list may still be scrolled sideways at first, so this waits until the first shortcut is
  // inside the window.
  await page.waitForFunction(() => document.querySelector('[aria-label=常用功能] li')!.getBoundingClientRect().left >= 0)
})

it('a login in the address is used and removed, and the home tab keeps its scroll position', async () => {
  const { page, services, site } = await openInBrowser('/pages/index/download')
  const token = services.sessions.start(services.users.create({ tel: '13800000001', nickName: '小明' }))
  await page.goto(`${site}/pages/index/index?token=${token}&shareLinkId=7`)
  await page.getByText('你好，小明').waitFor()
  expect(page.url()).not.toContain(token)
  // The login must not linger in the storage of the tab or in the remembered return address
  // either.
  expect(await page.evaluate(() => JSON.stringify([sessionStorage, localStorage.getItem('velto.backUrl')]))).not.toContain(token)

  await page.getByLabel('关闭').click()
  const post = page.getByText('投了六十份简历没有回音')
  await post.scrollIntoViewIfNeeded()
  const before = await post.boundingBox()
  await page.getByText('我的', { exact: true }).last().click()
  await page.waitForURL('**/pages/my/my')
  await page.getByText('首页', { exact: true }).click()
  await page.waitForLoadState('networkidle')
  // The post is at the same place in the window as before, which holds only if the scroll position
  // came back.
  expect(await post.boundingBox()).toEqual(before)
})

it('returning from another site shows new data, and not the page that the browser has cached', async () => {
  const { page, services, site, user } = await openInBrowser('/pages/index/index', { as: { tel: '13800000000', nickName: '小红' } })
  await page.getByText('你好，小红').waitFor()
  // This loads a new document, so the browser may keep the old one in memory and show it unchanged
  // on the way back. The name is changed in between to tell the two apart.
  await page.goto(`${site}/desk`)
  services.users.records.update(user.id, { nickName: '小明' })
  await page.goBack()
  await page.getByText('你好，小明').waitFor({ timeout: 10_000 })
})

it('shows the poster of a tutor, and changes its style', async () => {
  const { page } = await openInBrowser('/pages/share/shareTutorHomepage?tutorId=1')
  const poster = page.getByAltText('海报')
  await poster.waitFor()
  const before = await poster.getAttribute('src')
  await page.getByText('换个样式').click()
  // The new poster replaces the address of the image, so a different `src` shows that the style
  // has changed.
  await page.waitForFunction(src => document.querySelector('img[alt=海报]')?.getAttribute('src') !== src, before)
  // Decoding has to finish first, because the natural width is 0 until the picture is loaded.
  expect(await poster.evaluate(async (image: HTMLImageElement) => image.decode().then(() => image.naturalWidth))).toBe(
    750,
  )
})

it('the mouse can drag banners, and turn the wheels of a date picker', async () => {
  const { page, services, site, user } = await openInBrowser('/pages/index/index', { as: { tel: '13800000000' } })
  await page.getByLabel('关闭').click()
  const banners = page.locator('.van-swipe')
  // The carousel marks one dot as active, and its index tells which banner is shown.
  const shown = () => banners.locator('i').evaluateAll(dots => dots.findIndex(dot => dot.className.includes('active')))
  await banners.scrollIntoViewIfNeeded()
  const { x, y } = (await banners.boundingBox())!
  const before = await shown()
  // Drags 240 pixels to the left, from 280 to 40. The address is checked afterwards, because
  // releasing the mouse must not count as a click on the banner.
  await page.mouse.move(x + 280, y + 40)
  await page.mouse.down()
  await page.mouse.move(x + 40, y + 40, { steps: 8 })
  await page.mouse.up()
  // The drag has moved the carousel: without a drag, it only moves every four seconds.
  await expect.poll(shown, { timeout: 3500 }).not.toBe(before)
  expect(page.url()).toContain('pages/index/index')

  // The date picker belongs to a resume, so the user needs one before the page is opened.
  withOnlineResume()(services, user)
  await page.goto(`${site}/pages/onlinecv/basic/basicInfo?cvId=${services.resumes.records.first({ userId: user.id })!.id}`)
  await page.getByText('出生年月').click()
  const year = page.getByRole('listbox', { name: '年' })
  const chosen = async () => Number(await year.locator('[aria-selected=true]').textContent())
  await expect.poll(chosen).toBeGreaterThan(1990)
  await page.locator('.van-picker-column').first().hover()
  // Turning the wheel upwards leads to earlier years. The picker starts after 1990, so a year
  // before that proves that it moved.
  for (let notch = 0; notch < 8; notch++)
    await page.mouse.wheel(0, -100)
  await expect.poll(chosen).toBeLessThan(1990)
})

it('a new search for jobs scrolls to the first result', async () => {
  const { page } = await openInBrowser('/pages/recruitment/recommendPosition')
  // Waits for the sixth job, so that the list is long enough to be scrolled before the search.
  await page.getByText(/\dK/).nth(5).waitFor()
  await page.mouse.move(180, 500)
  await page.mouse.wheel(0, 1200)
  const search = page.getByPlaceholder('搜索职位、公司或行业')
  await search.fill('护士')
  await search.press('Enter')
  await page.getByText('应届护士').waitFor()
  // After scrolling down by 1200 pixels, the heading of the results must be visible below the top
  // 130 pixels.
  expect((await page.getByText('“护士”的搜索结果', { exact: true }).boundingBox())!.y).toBeGreaterThan(130)
  // The clear button also works with a mouse.
  await page.locator('.van-field__clear').click()
  await expect.poll(() => search.inputValue()).toBe('')
})

it('the calendar of a project shows the tasks of the chosen day below it', async () => {
  const { page, services, site, user } = await openInBrowser('/', { as: { tel: '13800000000' } })
  const { applyId, applyNo } = joinProject(services, user)
  await page.goto(`${site}/pages/projectmanage/taskListAll?projectType=0&applyId=${applyId}&applyNo=${applyNo}`)
  const fold = page.getByRole('button', { name: '收起到一周' })
  await page.getByRole('button', { name: '展开整月' }).click()
  // Takes a day that has tasks but isn't chosen yet, so that the click changes something.
  const day = page.getByRole('button', { name: '有安排', pressed: false }).first()
  // The heading writes numbers with two digits, so a 5 in the label becomes 05, while a year stays
  // as it is. The part before the comma is the date.
  const [name] = (await day.getAttribute('aria-label'))!.replace(/\d+/g, part => part.padStart(2, '0')).split('，')
  await day.click()
  const top = async () => (await page.getByRole('heading', { name }).boundingBox())!.y
  // The tasks must begin more than 40 pixels below the top of the fold button, and not behind the
  // calendar. Polling allows for the time that the page takes to scroll.
  await expect.poll(top).toBeGreaterThan((await fold.boundingBox())!.y + 40)
})

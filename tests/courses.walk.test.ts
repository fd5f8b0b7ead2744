// @vitest-environment node
import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { walk } from './walk'

/**
 * Gives -1 as long as there is no video element, which is below every position that the test waits
 * for.
 */
const second = (page: Page) => page.evaluate(() => document.querySelector('video')?.currentTime ?? -1)

/** A voice that says one thing after the other. */
function madeUpVoice() {
  // Runs inside the browser, where only its source arrives, so everything it needs must be defined
  // in here.
  const said: string[] = []
  // A chain of promises that each call of speak extends. Two texts passed at once end after about
  // 300 and 600 ms.
  let line = Promise.resolve()
  const voice = Object.assign(new EventTarget(), {
    getVoices: () => [{ lang: 'zh-CN' }],
    cancel: () => {},
    speak: (words: SpeechSynthesisUtterance) => {
      line = line.then(() => new Promise(done => setTimeout(done, 300))).then(() => {
        // The text is recorded before onend is called, so it is already in the list when the page
        // reacts to its end.
        said.push(words.text)
        words.onend?.({} as SpeechSynthesisEvent)
      })
    },
  })
  // Both are defined as properties of the global object: the test reads the texts from there, and
  // the read-only speechSynthesis of the browser can be replaced only this way.
  Object.defineProperties(globalThis, { said: { value: said }, speechSynthesis: { value: voice } })
}

it('a guest looks into a lesson; signed in, they buy it with a coupon, and go on at the same second on a second device', async () => {
  const { page, services, site, faults } = await walk('/pages/index/download')
  await page.addInitScript(madeUpVoice)
  const course = `${site}/pages/course/webview?courseId=11`
  await page.goto(course)
  await page.getByLabel(/^播放：/).click()
  await expect.poll(() => second(page), { timeout: 60_000 }).toBeGreaterThan(0.5)
  await expect.poll(() => page.evaluate(() => (globalThis as any).said)).toContain('没有方向，不是你的错')

  const user = services.users.create({ tel: '13800000001' })
  services.coupons.give(user, { name: '课程券', couponsType: 2, coupons: 9, fullAmount: 0, maxAmount: 0, applianceType: 3 })
  // Puts the token where the app looks for it. The page has to be loaded again before it counts as
  // signed in.
  await page.evaluate(token => localStorage.setItem('velto.token', JSON.stringify(token)), services.sessions.start(user))
  await page.goto(course)
  await page.getByLabel(/^播放：/).click()
  await expect.poll(() => second(page)).toBeGreaterThan(0.5)
  await page.evaluate(() => document.querySelector('video')!.currentTime = 40)
  // Half a second of playing moves the film past 40, which the check below demands.
  await page.waitForTimeout(500)
  await page.getByText('¥20 立即购买').click()
  // Taken after the tap on the purchase, and the measure for each later check of the position,
  // also on the second device.
  const stopped = await second(page)
  expect(stopped).toBeGreaterThan(40)
  await page.getByText('提交订单').click()
  await page.getByText('立即支付').click()
  await page.getByText('返回课程').click()
  await page.getByLabel('关闭').click()
  await page.getByText('从上次停下的地方继续').click()
  // The margin of 0.2 seconds accepts a film that resumes slightly early, while one that begins
  // anew stays below it until it has played for about 40 seconds.
  await expect.poll(() => second(page)).toBeGreaterThan(stopped - 0.2)
  // Whoever taps while the smaller film comes doesn't begin anew.
  let films = 0
  await page.route(/getVideoPlayauthById/, async (route) => {
    films++
    // Keeps the request open long enough for the next tap to fall into the wait.
    await page.waitForTimeout(1000)
    await route.continue()
  })
  await page.getByLabel(/^清晰度/).click()
  await page.getByLabel(/^播放：/).click()
  await expect.poll(() => second(page)).toBeGreaterThan(stopped - 0.2)
  expect(films).toBe(1)
  // Nor does whoever turns it back while it still loads.
  await page.route(/\/film\//, async (route) => {
    // Slows down the film itself and not the call for its address, so that the element stays
    // without data for a while.
    await page.waitForTimeout(1500)
    // Switching back can cancel the request during the delay. Continuing it then throws, which
    // doesn't matter here.
    await route.continue().catch(() => {})
  })
  await page.getByLabel(/^清晰度/).click()
  // Waits until the element has dropped the old film and knows nothing of the new one, and only
  // then switches back.
  await page.waitForFunction(() => document.querySelector('video')?.readyState === 0)
  await page.getByLabel(/^清晰度/).click()
  await expect.poll(() => second(page), { timeout: 10_000 }).toBeGreaterThan(stopped - 0.2)
  // Listens before the tap, because a quick response would be missed afterwards.
  const begun = page.waitForResponse(/saveVideoTimeV2/)
  await page.getByText('暂停').click()
  await begun

  const other = await page.context().browser()!.newContext({ viewport: { width: 375, height: 812 } })
  // The same user gets a second session here, in a context with storage of its own.
  await other.addInitScript(token => localStorage.setItem('velto.token', JSON.stringify(token)), services.sessions.start(user))
  const elsewhere = await other.newPage()
  await elsewhere.goto(course)
  await elsewhere.getByLabel('关闭').click()
  await elsewhere.getByText('从上次停下的地方继续').click()
  await expect.poll(() => second(elsewhere)).toBeGreaterThan(stopped - 0.2)
  // Together with the check above, this shows that the film resumes near the old position and not
  // far behind it.
  expect(await second(elsewhere)).toBeLessThan(stopped + 15)

  // Its address is nobody else's.
  const film = await elsewhere.locator('video').getAttribute('src')
  const status = (on: Page) => on.evaluate(async path => (await fetch(path!, { headers: { range: 'bytes=0-9' } })).status, film)
  const stranger = await (await page.context().browser()!.newContext()).newPage()
  // The stranger opens the site first, so that the path of the film is requested from the same
  // origin.
  await stranger.goto(site)
  expect([await status(elsewhere), await status(stranger)]).toEqual([206, 403])

  // Whoever leaves in the middle goes on there the next time.
  const kept = elsewhere.waitForResponse(/saveVideoTimeV2/)
  await elsewhere.getByLabel('返回').click()
  await kept
  // Reads the stored position from the service, since the page that showed it has been left.
  expect(services.courses.studies.first({ userId: user.id })!.lastPlayTime).toBeGreaterThan(stopped - 0.2)
  expect(faults).toEqual([])
})

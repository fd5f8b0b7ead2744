// @vitest-environment node
import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { openInBrowser } from './openInBrowser'

/**
 * Without a video this is -1, so a poll for a later position goes on waiting instead of failing
 * with an error.
 */
const currentTime = (page: Page) => page.evaluate(() => document.querySelector('video')?.currentTime ?? -1)

/** Simulates speech synthesis. `said` collects the spoken texts. */
function simulateVoice() {
  // Playwright sends the source of this function to the browser, so it can't use anything defined
  // outside its own body.
  const said: string[] = []
  // Each text waits for the previous one and then takes 300 ms, so texts end in the order in which
  // they were passed to speak.
  let queue = Promise.resolve()
  const voice = Object.assign(new EventTarget(), {
    getVoices: () => [{ lang: 'zh-CN' }],
    // Does nothing, so texts that are already queued are still spoken and reported as ended.
    cancel: () => {},
    speak: (words: SpeechSynthesisUtterance) => {
      queue = queue.then(() => new Promise(done => setTimeout(done, 300))).then(() => {
        said.push(words.text)
        words.onend?.({} as SpeechSynthesisEvent)
      })
    },
  })
  // The browser's own speechSynthesis is read-only, and a plain assignment wouldn't replace it.
  Object.defineProperties(globalThis, { said: { value: said }, speechSynthesis: { value: voice } })
}

it('a guest watches a lesson, signs in, buys the course with a coupon, and continues on another device', async () => {
  const { page, services, site, faults } = await openInBrowser('/pages/index/download')
  // Scripts added here run only when a page loads, so this must come before the next goto.
  await page.addInitScript(simulateVoice)
  const course = `${site}/pages/course/webview?courseId=11`
  await page.goto(course)
  await page.getByLabel(/^播放：/).click()
  await expect.poll(() => currentTime(page), { timeout: 60_000 }).toBeGreaterThan(0.5)
  await expect.poll(() => page.evaluate(() => (globalThis as any).said)).toContain('没有方向，不是你的错')

  const user = services.users.create({ tel: '13800000001' })
  services.coupons.give(user, { name: '课程券', couponsType: 2, coupons: 9, fullAmount: 0, maxAmount: 0, applianceType: 3 })
  // Signs the user in without the login page. The token takes effect when the course is opened
  // again.
  await page.evaluate(token => localStorage.setItem('velto.token', JSON.stringify(token)), services.sessions.start(user))
  await page.goto(course)
  await page.getByLabel(/^播放：/).click()
  await expect.poll(() => currentTime(page)).toBeGreaterThan(0.5)
  await page.evaluate(() => document.querySelector('video')!.currentTime = 40)
  // Lets the video play on a little, so that the position is beyond 40 and not exactly there.
  await page.waitForTimeout(500)
  await page.getByText('¥20 立即购买').click()
  // The later checks compare with this position. If it is 40.5, they accept anything above 40.3,
  // but not a video that starts again from 0.
  const stopped = await currentTime(page)
  expect(stopped).toBeGreaterThan(40)
  await page.getByText('提交订单').click()
  await page.getByText('立即支付').click()
  await page.getByText('返回课程').click()
  await page.getByLabel('关闭').click()
  await page.getByText('从上次停下的地方继续').click()
  await expect.poll(() => currentTime(page)).toBeGreaterThan(stopped - 0.2)
  // If the user taps the play button while the video loads in another quality, it still continues where it was.
  let videoRequests = 0
  await page.route(/getVideoPlayauthById/, async (route) => {
    videoRequests++
    // Holds the answer back for a second, so that the tap on the play button comes while it is
    // pending. The count then shows that the tap sent no second request.
    await page.waitForTimeout(1000)
    await route.continue()
  })
  await page.getByLabel(/^清晰度/).click()
  await page.getByLabel(/^播放：/).click()
  await expect.poll(() => currentTime(page)).toBeGreaterThan(stopped - 0.2)
  expect(videoRequests).toBe(1)
  // The same holds if the user switches back to the first quality while the other one is loading.
  await page.route(/\/film\//, async (route) => {
    await page.waitForTimeout(1500)
    // The browser may have dropped this request when the quality changed back, and continuing it
    // would then fail.
    await route.continue().catch(() => {})
  })
  await page.getByLabel(/^清晰度/).click()
  // At readyState 0 not even the metadata has arrived, so the switch back comes in the middle of
  // loading.
  await page.waitForFunction(() => document.querySelector('video')?.readyState === 0)
  await page.getByLabel(/^清晰度/).click()
  await expect.poll(() => currentTime(page), { timeout: 10_000 }).toBeGreaterThan(stopped - 0.2)
  // The wait starts before the tap, as the response could otherwise arrive unnoticed.
  const saved = page.waitForResponse(/saveVideoTimeV2/)
  await page.getByText('暂停').click()
  await saved

  // A new context shares no storage with the first one. The position can therefore only come from
  // the server.
  const other = await page.context().browser()!.newContext({ viewport: { width: 375, height: 812 } })
  await other.addInitScript(token => localStorage.setItem('velto.token', JSON.stringify(token)), services.sessions.start(user))
  const elsewhere = await other.newPage()
  await elsewhere.goto(course)
  await elsewhere.getByLabel('关闭').click()
  await elsewhere.getByText('从上次停下的地方继续').click()
  await expect.poll(() => currentTime(elsewhere)).toBeGreaterThan(stopped - 0.2)
  // The upper limit leaves 15 seconds for what was played in the meantime.
  expect(await currentTime(elsewhere)).toBeLessThan(stopped + 15)

  // Other users can't load the video by its address.
  const video = await elsewhere.locator('video').getAttribute('src')
  // Fetches from within the given page, and thus as its user. Only ten bytes are requested, so
  // success is 206 and not 200.
  const status = (on: Page) => on.evaluate(async path => (await fetch(path!, { headers: { range: 'bytes=0-9' } })).status, video)
  const stranger = await (await page.context().browser()!.newContext()).newPage()
  await stranger.goto(site)
  expect([await status(elsewhere), await status(stranger)]).toEqual([206, 403])

  // Leaving the page saves the position.
  const savedOnLeave = elsewhere.waitForResponse(/saveVideoTimeV2/)
  await elsewhere.getByLabel('返回').click()
  await savedOnLeave
  expect(services.courses.studies.first({ userId: user.id })!.lastPlayTime).toBeGreaterThan(stopped - 0.2)
  expect(faults).toEqual([])
})

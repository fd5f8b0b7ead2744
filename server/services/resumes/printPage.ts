import type { Browser } from 'playwright-core'
import { Refusal } from '../../refusals'

/** Answers for the built app. */
export type Ask = (request: Request) => Response | Promise<Response>

/**
 * Where the app stands for the printing browser when no port is open. Everything it asks there is answered in this
 * process. Only a secure address may make films.
 */
const inside = 'https://print.invalid'

/** All that a printed page may load. */
const needed = /^\/(?:print\.html|assets\/|images\/|file\/images\/)/

/** Opens the app's page for printing. `site` is the address of the live pages while one develops. */
export async function openPrintPage(browser: Browser, deviceScaleFactor: number, ask?: Ask, site?: string) {
  const { origin } = new URL(site ?? inside)
  const context = await browser.newContext({ viewport: { width: 794, height: 1123 }, deviceScaleFactor, locale: 'zh-CN' })
  await context.route('**/*', async (route) => {
    const { pathname, origin: wanted } = new URL(route.request().url())
    if (wanted !== origin || route.request().method() !== 'GET')
      return route.abort()
    if (site)
      return route.continue()
    if (!needed.test(pathname))
      return route.abort()
    const reply = await ask!(new Request(route.request().url()))
    await route.fulfill({
      status: reply.status,
      headers: Object.fromEntries(reply.headers),
      body: Buffer.from(await reply.arrayBuffer()),
    })
  })
  const page = await context.newPage()
  const reply = await page.goto(`${origin}/print.html`)
  if (reply?.ok()) {
    // Live pages are still at work when they count as loaded.
    await page.waitForFunction(() => 'show' in globalThis)
    return page
  }
  await context.close()
  throw new Refusal('应用尚未构建，无法生成文件：请先运行 npm run build')
}

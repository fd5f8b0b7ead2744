import type { Browser } from 'playwright-core'
import { Refusal } from '../../refusals'

/** Serves the built app. */
export type HandleRequest = (request: Request) => Response | Promise<Response>

/**
 * The app's address for the print browser when no port is open: requests to it are answered in this process. It must be
 * HTTPS, because browsers only encode video on secure pages.
 */
const internalOrigin = 'https://print.invalid'

/** The only paths that a printed page may load. */
const allowedPaths = /^\/(?:print\.html|assets\/|images\/|file\/images\/)/

/** Opens the app's print page. `site` is the address of the development server. */
export async function openPrintPage(
  browser: Browser,
  deviceScaleFactor: number,
  handleRequest?: HandleRequest,
  site?: string,
) {
  const { origin } = new URL(site ?? internalOrigin)
  const context = await browser.newContext({ viewport: { width: 794, height: 1123 }, deviceScaleFactor, locale: 'zh-CN' })
  await context.route('**/*', async (route) => {
    const { pathname, origin: wanted } = new URL(route.request().url())
    if (wanted !== origin || route.request().method() !== 'GET')
      return route.abort()
    if (site)
      return route.continue()
    if (!allowedPaths.test(pathname))
      return route.abort()
    const reply = await handleRequest!(new Request(route.request().url()))
    await route.fulfill({
      status: reply.status,
      headers: Object.fromEntries(reply.headers),
      body: Buffer.from(await reply.arrayBuffer()),
    })
  })
  const page = await context.newPage()
  const reply = await page.goto(`${origin}/print.html`)
  if (reply?.ok()) {
    // The development server's scripts may still be loading after the page's load event.
    await page.waitForFunction(() => 'showContent' in globalThis)
    return page
  }
  await context.close()
  throw new Refusal('应用尚未构建，无法生成文件：请先运行 npm run build')
}

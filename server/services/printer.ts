import type { CvBasic, Resume } from '@domain/records'
import type { Browser, BrowserContext, Page } from 'playwright-core'
import { Refusal } from '../api'

/** What the printing page draws: a stored resume, or a sample dressed as one. */
export interface Printed { resume: Resume, basic: CvBasic }

export type Paper = 'A4' | 'Letter'

type Ask = (request: Request) => Response | Promise<Response>

/** Where the app stands for the printing browser when no port is open. Everything it asks there is answered in this process. */
const inside = 'http://print.invalid'

/** All that a printed page may load. */
const needed = /^\/(?:print\.html|assets\/|images\/|file\/images\/)/

/**
 * Prints resumes from the page that the app itself shows, so that screen and paper break lines alike.
 * One browser without a window serves all; it starts with the first print and anew after a crash.
 */
export class Printer {
  private browser?: Promise<Browser>
  private places = 4
  private waiting: (() => void)[] = []

  /** `site` is the address of the live pages while one develops; otherwise `ask` answers for the built app. */
  constructor(private site?: string, private patience = 20_000, public ask?: Ask) {}

  pdf(printed: Printed, paper: Paper = 'A4') {
    return this.print(printed, 1, page => page.pdf({ format: paper, printBackground: true, preferCSSPageSize: true }))
  }

  /** The whole resume as one picture. */
  picture(printed: Printed) {
    return this.print(printed, 2, page => page.screenshot({ fullPage: true }))
  }

  /** The first page, small. Waits until nobody waits for a file. */
  cover(printed: Printed) {
    return this.print(printed, 0.75, page => page.screenshot({ type: 'jpeg', quality: 85 }), 'last')
  }

  /** A drawing of the server's own (SVG) as a picture, written in the app's fonts. */
  drawing(svg: string, scale = 2) {
    return this.print(svg, scale, page => page.locator('svg').screenshot())
  }

  async close() {
    const browser = this.browser
    this.browser = undefined
    await browser?.then(one => one.close(), () => {})
  }

  private async print(printed: Printed | string, scale: number, take: (page: Page) => Promise<Buffer>, turn: 'next' | 'last' = 'next') {
    const work = async (context: BrowserContext) => take(await this.open(context, printed))
    await this.place(turn)
    try {
      // A browser that ended underway took innocent prints with it: they get another chance.
      return await this.inBrowser(scale, work) ?? await this.inBrowser(scale, work) ?? this.failed('browser ended twice')
    }
    finally {
      this.places++
      this.waiting.shift()?.()
    }
  }

  /** Waits until fewer than four prints are underway. */
  private async place(turn: 'next' | 'last') {
    while (this.places === 0)
      await new Promise<void>(free => turn === 'next' ? this.waiting.unshift(free) : this.waiting.push(free))
    this.places--
  }

  /** Answers nothing when the browser ended before the work did. */
  private async inBrowser(scale: number, work: (context: BrowserContext) => Promise<Buffer>) {
    const browser = await this.started()
    let late: ReturnType<typeof setTimeout> | undefined
    const tooLate = new Promise<never>((_, refuse) => late = setTimeout(() => {
      // Whatever hangs goes with its browser.
      void this.close()
      refuse(new Refusal('生成文件超时，请稍后重试'))
    }, this.patience))
    const done = async () => {
      const context = await browser.newContext({ viewport: { width: 794, height: 1123 }, deviceScaleFactor: scale, locale: 'zh-CN' })
      try {
        return await work(context)
      }
      finally {
        await context.close()
      }
    }
    try {
      return await Promise.race([done(), tooLate])
    }
    catch (fault) {
      if (fault instanceof Refusal || browser.isConnected())
        throw fault
    }
    finally {
      clearTimeout(late)
    }
  }

  private async started() {
    this.browser ??= import('./browser').then(({ startBrowser }) => startBrowser())
    const starting = this.browser
    const forget = () => this.browser === starting && (this.browser = undefined)
    try {
      const browser = await starting
      browser.once('disconnected', forget)
      return browser
    }
    catch (fault) {
      forget()
      return this.failed(fault)
    }
  }

  private failed(fault: unknown): never {
    console.error('no browser to print with:', fault)
    throw new Refusal('服务器上没有可用的浏览器，暂时无法生成文件')
  }

  private async open(context: BrowserContext, printed: Printed | string) {
    const { origin } = new URL(this.site ?? inside)
    await context.route('**/*', async (route) => {
      const { pathname, origin: wanted } = new URL(route.request().url())
      if (wanted !== origin || route.request().method() !== 'GET')
        return route.abort()
      if (this.site)
        return route.continue()
      if (!needed.test(pathname))
        return route.abort()
      const reply = await this.ask!(new Request(route.request().url()))
      await route.fulfill({ status: reply.status, headers: Object.fromEntries(reply.headers), body: Buffer.from(await reply.arrayBuffer()) })
    })
    const page = await context.newPage()
    const reply = await page.goto(`${origin}/print.html`)
    if (!reply?.ok())
      throw new Refusal('应用尚未构建，无法生成文件：请先运行 npm run build')
    // Live pages count as loaded before their code has run.
    await page.waitForFunction(() => 'show' in globalThis)
    await page.evaluate(content => (globalThis as any)[typeof content === 'string' ? 'draw' : 'show'](content), printed)
    return page
  }
}

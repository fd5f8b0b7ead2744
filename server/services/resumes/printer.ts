import type { Story } from '@domain/courses/story'
import type { CvBasic, Resume } from '@domain/records'
import type { Browser, Page } from 'playwright-core'
import type { Provides } from '..'
import type { HandleRequest } from './printPage'
import { join } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { escapeHtml } from '@domain/richText'
import { userKey } from '../../http/caller'
import { ocrLimits, printLimits, videoLimits } from '../../limits'
import { Refusal } from '../../refusals'
import { WorkQueue } from '../workQueue'
import { openPrintPage } from './printPage'
import { readPageLayout } from './word/pageLayout'

declare module '..' {
  interface Services { printer: Printer }
}

export const provides: Provides = {
  // The browser is unpacked into the data folder, often the only one that the server may write to.
  printer: (_, { site, data }) => new Printer(site, undefined, undefined, site || !data ? undefined : join(data, 'browser')),
}

/** What the print page shows: a stored resume, or a sample in the same form. */
export interface PrintedResume { resume: Resume, basic: CvBasic }

export type Paper = 'A4' | 'Letter'

/** Takes a screenshot as WebP, which keeps text sharp in half the size of a JPEG. */
async function webpScreenshot(page: Page, scale: number, height = 1123) {
  const browser = await page.context().newCDPSession(page)
  const clip = { x: 0, y: 0, width: 794, height, scale }
  const { data } = await browser.send('Page.captureScreenshot', { format: 'webp', quality: 75, clip, captureBeyondViewport: true })
  await browser.detach()
  return Buffer.from(data, 'base64')
}

const heightOf = (page: Page) => page.evaluate(() => (globalThis as any).document.body.scrollHeight as number)

const idleTime = 5 * 60_000

const ownerOf = (printed: PrintedResume | string) => typeof printed === 'string' ? '' : userKey({ id: printed.resume.userId })

/**
 * Prints resumes with the app's own page in a headless browser, so that screen and paper break lines alike.
 * All prints share one browser. It starts with the first print, restarts after a crash, and closes when idle.
 */
export class Printer {
  private browser?: Promise<Browser>
  /** Idle browser pages that have loaded the app and its fonts, by their scale. */
  private idlePages = new Map<number, Page[]>()
  private queue = new WorkQueue(printLimits)
  private recognitionQueue = new WorkQueue(ocrLimits)
  private idleTimer?: ReturnType<typeof setTimeout>

  /** `site` is the address of the development server. Without it, `handleRequest` serves the built app. */
  constructor(
    private site?: string,
    private timeout = printLimits.time,
    public handleRequest?: HandleRequest,
    private cache?: string,
  ) {}

  pdf(printed: PrintedResume, paper: Paper = 'A4', caller = ownerOf(printed)) {
    return this.print(
      printed,
      2,
      async (page) => {
        // Letter is shorter than A4: a resume that fills one A4 page is scaled down to stay on one page.
        const mustShrink = paper === 'Letter' && (await heightOf(page)) <= 1122
        return page.pdf({
          format: paper,
          printBackground: true,
          tagged: true,
          outline: true,
          scale: mustShrink ? 1056 / 1123 : 1,
        })
      },
      caller,
    )
  }

  /** The whole resume as one picture. */
  picture(printed: PrintedResume) {
    return this.print(printed, 2, page => page.screenshot({ fullPage: true }))
  }

  /** The whole resume as a WebP, which has less than half the size. For previews. */
  preview(printed: PrintedResume) {
    return this.print(printed, 2, async page => webpScreenshot(page, 2, await heightOf(page)))
  }

  /** A small picture of the first page. It has low priority: files that users wait for come first. */
  cover(printed: PrintedResume, scale: number) {
    return this.print(printed, scale, page => webpScreenshot(page, scale), '')
  }

  /** The layout of a resume's page, with the pictures that a Word file needs for it. */
  pageLayout(printed: PrintedResume) {
    return this.print(printed, 2, readPageLayout)
  }

  /** Makes a PDF from the server's own HTML, such as a contract. Pictures must be data URLs. */
  document(title: string, html: string, caller: string) {
    const content = `<article class="document" data-title="${escapeHtml(title)}">${html}</article>`
    return this.print(
      content,
      2,
      page => page.pdf({ format: 'A4', printBackground: true, tagged: true, preferCSSPageSize: true }),
      caller,
    )
  }

  /** Renders one of the server's own SVGs as a PNG, with the app's fonts. */
  drawing(svg: string, caller: string) {
    return this.print(svg, 2, page => page.locator('svg').screenshot(), caller)
  }

  /** Renders an SVG as a small JPEG for links in chat apps. It has low priority, like covers. */
  thumbnail(svg: string) {
    return this.print(svg, 2, page => page.locator('svg').screenshot({ type: 'jpeg', quality: 85 }), '')
  }

  /** Renders a lesson as an MP4, which takes longer than a print. */
  async video(story: Story, caller: string) {
    return Buffer.from(
      await this.print(
        '',
        1,
        page => page.evaluate(content => (globalThis as any).renderVideo(content) as Promise<string>, story),
        caller,
        videoLimits.time,
      ),
      'base64',
    )
  }

  /** Recognizes the text in an uploaded picture (OCR). Returns a PDF with each line in its place. */
  recognizedText(url: string, caller: string) {
    const read = async (page: Page) => {
      await page.evaluate(address => (globalThis as any).showRecognizedText(address), `/file/images/${url}`)
      return page.pdf({ width: 794, height: await heightOf(page) })
    }
    return this.recognitionQueue.run(caller, () => this.print('', 1, read, caller, ocrLimits.time))
  }

  async close() {
    clearTimeout(this.idleTimer)
    const browser = this.browser
    this.forget()
    await browser?.then(
      browser => browser.close(),
      () => {},
    )
  }

  private forget() {
    this.browser = undefined
    this.idlePages.clear()
  }

  /** `caller` is the user who waits for the print. The queue serves users in turn, so that none blocks the others. */
  private async print<Captured>(
    printed: PrintedResume | string,
    scale: number,
    capture: (page: Page) => Promise<Captured>,
    caller = ownerOf(printed),
    timeout = this.timeout,
  ) {
    if (JSON.stringify(printed).length > printLimits.text)
      throw new Refusal('简历内容过长，请精简后再试')
    return this.queue.run(caller, async () => {
      clearTimeout(this.idleTimer)
      const draw = () => this.draw(printed, scale, capture, timeout)
      // A browser that crashes also ends the other prints: retry once.
      return draw()
        .catch(fault => (fault instanceof Refusal ? Promise.reject(fault) : draw()))
        .finally(() => {
          clearTimeout(this.idleTimer)
          this.idleTimer = setTimeout(() => this.close(), idleTime).unref()
        })
    })
  }

  private async draw<Captured>(
    printed: PrintedResume | string,
    scale: number,
    capture: (page: Page) => Promise<Captured>,
    timeout: number,
  ) {
    const browser = await this.started().catch(fault => this.failed(fault))
    const pages = this.idlePages.get(scale) ?? []
    this.idlePages.set(scale, pages)
    let page: Page | undefined
    let timer: ReturnType<typeof setTimeout> | undefined
    const timedOut = new Promise<never>(
      (_, reject) => (timer = setTimeout(() => reject(new Refusal('生成文件超时，请稍后重试')), timeout)),
    )
    const drawn = async () => {
      page = pages.pop() ?? (await openPrintPage(browser, scale, this.handleRequest, this.site))
      await page.evaluate(content => (globalThis as any).showContent(content), printed)
      return capture(page)
    }
    try {
      const result = await Promise.race([drawn(), timedOut])
      // Don't reuse pages whose code may change during development, nor those that have used much memory in a long job.
      if (this.site || timeout > this.timeout)
        await page!.context().close()
      else pages.push(page!)
      return result
    }
    catch (fault) {
      await this.discard(page)
      throw fault
    }
    finally {
      clearTimeout(timer)
    }
  }

  /** Closes the page of a failed print, or the whole browser if the page doesn't close. */
  private async discard(page?: Page) {
    const isClosed = page
      ?.context()
      .close()
      .then(
        () => true,
        () => true,
      )
    if (!(await Promise.race([isClosed, wait(10_000, false, { ref: false })])))
      await this.close()
  }

  private started() {
    if (!this.browser) {
      const starting = import('../browser').then(({ startBrowser }) => startBrowser(this.cache))
      const ended = () => this.browser === starting && this.forget()
      starting.then(browser => browser.on('disconnected', ended), ended)
      this.browser = starting
    }
    return this.browser
  }

  private failed(fault: unknown): never {
    console.error('no browser to print with:', fault)
    throw new Refusal('暂时无法生成文件，请稍后再试或联系客服')
  }
}

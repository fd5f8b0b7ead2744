import type { Story } from '@domain/courses/story'
import type { CvBasic, Resume } from '@domain/records'
import type { Browser, Page } from 'playwright-core'
import type { Provides } from '..'
import type { Ask } from './printPage'
import { join } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { escapeHtml } from '@domain/richText'
import { userKey } from '../../caller'
import { filming, printing, recognizing } from '../../limits'
import { Refusal } from '../../refusals'
import { WorkQueue } from '../workQueue'
import { openPrintPage } from './printPage'
import { sceneryOf } from './word/scenery'

declare module '..' {
  interface Services { printer: Printer }
}

export const provides: Provides = {
  // Whoever runs the server may write to its data, and often nowhere else.
  printer: (_, { site, data }) => new Printer(site, undefined, undefined, site || !data ? undefined : join(data, 'browser')),
}

/** What the printing page draws: a stored resume, or a sample dressed as one. */
export interface Printed { resume: Resume, basic: CvBasic }

export type Paper = 'A4' | 'Letter'

/** Text stays sharp in half the bytes of a JPEG. */
async function webp(page: Page, scale: number, height = 1123) {
  const browser = await page.context().newCDPSession(page)
  const clip = { x: 0, y: 0, width: 794, height, scale }
  const { data } = await browser.send('Page.captureScreenshot', { format: 'webp', quality: 75, clip, captureBeyondViewport: true })
  await browser.detach()
  return Buffer.from(data, 'base64')
}

const heightOf = (page: Page) => page.evaluate(() => (globalThis as any).document.body.scrollHeight as number)

const rest = 5 * 60_000

const ownerOf = (printed: Printed | string) => typeof printed === 'string' ? '' : userKey({ id: printed.resume.userId })

/**
 * Prints resumes from the page that the app itself shows, so that screen and paper break lines alike.
 * One browser without a window serves all. It starts with the first print, anew after a crash, and ends when nobody
 * has printed for a while.
 */
export class Printer {
  private browser?: Promise<Browser>
  /** Pages that have the app and its fonts in them and wait for the next print, by their scale. */
  private ready = new Map<number, Page[]>()
  private line = new WorkQueue(printing)
  private pictures = new WorkQueue(recognizing)
  private resting?: ReturnType<typeof setTimeout>

  /** `site` is the address of the live pages while one develops; otherwise `ask` answers for the built app. */
  constructor(
    private site?: string,
    private patience = printing.time,
    public ask?: Ask,
    private cache?: string,
  ) {}

  pdf(printed: Printed, paper: Paper = 'A4', caller = ownerOf(printed)) {
    return this.print(
      printed,
      2,
      async (page) => {
        // Letter paper is lower than A4: what fills one page of it is drawn smaller, and keeps to one page.
        const isLower = paper === 'Letter' && (await heightOf(page)) <= 1122
        return page.pdf({
          format: paper,
          printBackground: true,
          tagged: true,
          outline: true,
          scale: isLower ? 1056 / 1123 : 1,
        })
      },
      caller,
    )
  }

  /** The whole resume as one picture. */
  picture(printed: Printed) {
    return this.print(printed, 2, page => page.screenshot({ fullPage: true }))
  }

  /** The same to be looked at, in less than half the bytes. */
  review(printed: Printed) {
    return this.print(printed, 2, async page => webp(page, 2, await heightOf(page)))
  }

  /** The first page, small. Waits until nobody waits for a file. */
  cover(printed: Printed, scale: number) {
    return this.print(printed, scale, page => webp(page, scale), '')
  }

  /** What a Word file shows of a resume beside its text. */
  scenery(printed: Printed) {
    return this.print(printed, 2, sceneryOf)
  }

  /** A contract, a letter: HTML of the server's own, with its pictures as data, as a PDF. */
  document(title: string, html: string, caller: string) {
    const content = `<article class="document" data-title="${escapeHtml(title)}">${html}</article>`
    return this.print(
      content,
      2,
      page => page.pdf({ format: 'A4', printBackground: true, tagged: true, preferCSSPageSize: true }),
      caller,
    )
  }

  /** A drawing of the server's own (SVG) as a picture, written in the app's fonts. */
  drawing(svg: string, caller: string) {
    return this.print(svg, 2, page => page.locator('svg').screenshot(), caller)
  }

  /** The same for a chat app, in few bytes. Waits as covers do. */
  thumbnail(svg: string) {
    return this.print(svg, 2, page => page.locator('svg').screenshot({ type: 'jpeg', quality: 85 }), '')
  }

  /** A lesson as an MP4. It takes longer than a print. */
  async film(story: Story, caller: string) {
    return Buffer.from(
      await this.print(
        '',
        1,
        page => page.evaluate(told => (globalThis as any).film(told) as Promise<string>, story),
        caller,
        filming.time,
      ),
      'base64',
    )
  }

  /** What is written in an uploaded picture, as a PDF with each line in its place. */
  written(url: string, caller: string) {
    const read = async (page: Page) => {
      await page.evaluate(address => (globalThis as any).read(address), `/file/images/${url}`)
      return page.pdf({ width: 794, height: await heightOf(page) })
    }
    return this.pictures.run(caller, () => this.print('', 1, read, caller, recognizing.time))
  }

  async close() {
    clearTimeout(this.resting)
    const browser = this.browser
    this.forget()
    await browser?.then(
      one => one.close(),
      () => {},
    )
  }

  private forget() {
    this.browser = undefined
    this.ready.clear()
  }

  /** `caller` is whose print it is: the resume's owner, unless something else is drawn. */
  private async print<Taken>(
    printed: Printed | string,
    scale: number,
    take: (page: Page) => Promise<Taken>,
    caller = ownerOf(printed),
    patience = this.patience,
  ) {
    if (JSON.stringify(printed).length > printing.text)
      throw new Refusal('简历内容过长，请精简后再试')
    return this.line.run(caller, async () => {
      clearTimeout(this.resting)
      const draw = () => this.draw(printed, scale, take, patience)
      // A browser that crashes takes innocent prints with it: they get another chance.
      return draw()
        .catch(fault => (fault instanceof Refusal ? Promise.reject(fault) : draw()))
        .finally(() => {
          clearTimeout(this.resting)
          this.resting = setTimeout(() => this.close(), rest).unref()
        })
    })
  }

  private async draw<Taken>(
    printed: Printed | string,
    scale: number,
    take: (page: Page) => Promise<Taken>,
    patience: number,
  ) {
    const browser = await this.started().catch(fault => this.failed(fault))
    const pages = this.ready.get(scale) ?? []
    this.ready.set(scale, pages)
    let page: Page | undefined
    let late: ReturnType<typeof setTimeout> | undefined
    const tooLate = new Promise<never>(
      (_, refuse) => (late = setTimeout(() => refuse(new Refusal('生成文件超时，请稍后重试')), patience)),
    )
    const drawn = async () => {
      page = pages.pop() ?? (await openPrintPage(browser, scale, this.ask, this.site))
      await page.evaluate(content => (globalThis as any).show(content), printed)
      return take(page)
    }
    try {
      const taken = await Promise.race([drawn(), tooLate])
      // Live pages change while one develops, and what takes long leaves much behind.
      if (this.site || patience > this.patience)
        await page!.context().close()
      else pages.push(page!)
      return taken
    }
    catch (fault) {
      await this.drop(page)
      throw fault
    }
    finally {
      clearTimeout(late)
    }
  }

  /** Whatever hangs goes alone; with its browser only where even that hangs. */
  private async drop(page?: Page) {
    const closed = page
      ?.context()
      .close()
      .then(
        () => true,
        () => true,
      )
    if (!(await Promise.race([closed, wait(10_000, false, { ref: false })])))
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

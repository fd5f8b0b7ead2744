// @vitest-environment node
import type { PrintedResume } from './printer'
import { setTimeout } from 'node:timers/promises'
import { afterEach, expect, it, vi } from 'vitest'
import { printLimits } from '../../limits'
import { Printer } from './printer'

/**
 * Builds a minimal print page. `show` is the JavaScript body of its `showContent`, which can read
 * `resume`; the printer waits for the promise that it returns, so a promise that never settles
 * makes the print hang.
 */
const page = (show: string) => {
  const html = `<!doctype html><script>showContent = ({ resume }) => ${show}</script>`
  return new Response(html, { headers: { 'content-type': 'text/html' } })
}
const resumeOf = (userId: number, more = {}) => ({ resume: { userId, ...more } }) as PrintedResume
const anyResume = resumeOf(1)

let printer: Printer
/** Sets the time limit. It is only short for prints that hang, as a busy machine may be slow. */
const limitTime = (timeout: number) => Object.assign(printer, { timeout })
afterEach(() => printer.close())

it('a print that hangs fails with a clear message, and the next one succeeds', async () => {
  let show = 'new Promise(() => {})'
  printer = new Printer(undefined, 1500, () => page(show))
  await expect(printer.pdf(anyResume)).rejects.toThrow('生成文件超时')
  // The page that timed out was closed, so the next print requests a new one and gets this value.
  show = '0'
  limitTime(30_000)
  expect((await printer.pdf(anyResume)).toString('latin1', 0, 4)).toBe('%PDF')
})

it('an endless print doesn\'t end the others', async () => {
  const ask = vi.fn(() => page('{ while (resume.userId === 1); return new Promise(done => setTimeout(done, 2000)) }'))
  printer = new Printer(undefined, 30_000, ask)
  // Each print takes two seconds, so the second can't reuse the page of the first, and two idle
  // pages remain.
  await Promise.all([printer.pdf(resumeOf(2)), printer.pdf(resumeOf(3))])
  limitTime(1500)
  const endless = expect(printer.pdf(anyResume)).rejects.toThrow('生成文件超时')
  await setTimeout(500)
  // A print reads the time limit when it is called, so the endless one keeps its 1500 ms.
  limitTime(30_000)
  const other = printer.pdf(resumeOf(2))
  await endless
  expect((await other).toString('latin1', 0, 4)).toBe('%PDF')
  // Both later prints reused the pages of the first two.
  expect(ask).toHaveBeenCalledTimes(2)
})

it('refuses to print more text than any resume has', async () => {
  printer = new Printer()
  // The JSON around the text takes it over the limit, and the print is refused before it enters
  // the queue.
  await expect(printer.pdf(resumeOf(1, { info: '长'.repeat(printLimits.text) }))).rejects.toThrow('简历内容过长')
})

it('prints again if the browser has ended meanwhile', async () => {
  // Closing the browser during the first page request makes that attempt fail with an error that
  // isn't a `Refusal`, so `print` draws once more in a new browser.
  const ask = vi.fn(() => page('0')).mockImplementationOnce(() => {
    void printer.close()
    return page('0')
  })
  printer = new Printer(undefined, 10_000, ask)
  expect((await printer.picture(anyResume)).toString('latin1', 1, 4)).toBe('PNG')
  expect(ask).toHaveBeenCalledTimes(2)
})

it('a print fails with a hint if the app hasn\'t been built', async () => {
  printer = new Printer(undefined, 10_000, () => new Response('没有这个文件', { status: 404 }))
  await expect(printer.pdf(anyResume)).rejects.toThrow('npm run build')
})

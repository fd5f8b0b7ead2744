// @vitest-environment node
import type { Printed } from './printer'
import { afterEach, expect, it, vi } from 'vitest'
import { Printer } from './printer'

const page = (show: string) => new Response(`<!doctype html><script>show = () => ${show}</script>`, { headers: { 'content-type': 'text/html' } })
const nothing = {} as Printed

let printer: Printer
afterEach(() => printer.close())

it('a print that hangs ends with a clear text, and the next one succeeds', async () => {
  let show = 'new Promise(() => {})'
  printer = new Printer(undefined, 1500, () => page(show))
  await expect(printer.pdf(nothing)).rejects.toThrow('生成文件超时')
  show = '0'
  expect((await printer.pdf(nothing)).toString('latin1', 0, 4)).toBe('%PDF')
})

it('prints once more when the browser ended underway', async () => {
  const ask = vi.fn(() => page('0')).mockImplementationOnce(() => {
    void printer.close()
    return page('0')
  })
  printer = new Printer(undefined, 10_000, ask)
  expect((await printer.picture(nothing)).toString('latin1', 1, 4)).toBe('PNG')
  expect(ask).toHaveBeenCalledTimes(2)
})

it('says so when the app has not been built', async () => {
  printer = new Printer(undefined, 10_000, () => new Response('没有这个文件', { status: 404 }))
  await expect(printer.pdf(nothing)).rejects.toThrow('npm run build')
})

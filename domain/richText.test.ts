/*
 * Checks what survives when HTML from users is sanitized or turned into plain text, and that long
 * malformed input doesn't take too long. The speed test also covers the parsers for excerpts and
 * for resumes on paper, as they read the same kind of text.
 */
import { expect, it } from 'vitest'
import { firstPicture } from './excerpts'
import { paragraphsOf } from './resumes/paper/richText'
import { cleanHtml, plainText } from './richText'

it('foreign pictures are removed, and the text around them stays', () => {
  const picture = (src: string) => `<p>前<img src="${src}" onerror="alert(1)">后</p>`
  expect(cleanHtml(picture('/file/images/a-1.png'), { pictures: true })).toBe('<p>前<img src="/file/images/a-1.png" alt="图片" />后</p>')
  expect(cleanHtml(picture('https://else.where/a.png'), { pictures: true })).toBe('<p>前后</p>')
  // An escaped tag is text that the user typed, so removing emptied pictures must not touch it.
  expect(cleanHtml('<p>1 &lt;img /&gt;</p>', { pictures: true })).toBe('<p>1 &lt;img /&gt;</p>')
})

it('a footnote from Word loses its link, but not its text', () => {
  expect(cleanHtml('<p>注<a href="#_ftn1" name="_ftnref1">[1]</a></p>')).toBe('<p>注<span>[1]</span></p>')
})

// Quadratic time would block the server for minutes instead of half a second.
const hidden = `<b>${'<i>'.repeat(9)}<!--</b>-->`
it.each(['<li><img>', '<div>a', '<i></x>', hidden, '<li><p>a', '</p', '<img ', 'a.', 'http://a.'])('500,000 characters of %s are parsed quickly', (piece) => {
  // `repeat` rounds the count down, so a piece of 9 characters gives 499,995.
  const text = piece.repeat(500_000 / piece.length)
  // CPU time doesn't depend on how busy the machine is.
  const began = process.cpuUsage()
  cleanHtml(text, { pictures: true })
  plainText(text)
  firstPicture(text)
  paragraphsOf(text)
  // `cpuUsage` counts microseconds, so the four calls together may take 7 seconds.
  expect(process.cpuUsage(began).user / 1000).toBeLessThan(7000)
})

it('the fast and the thorough way to remove tags give the same text', () => {
  const html = '<p class="ql-align-center">1 &lt; 2 &amp;lt; "3"&nbsp;<br /><a href="https://else.where/?a=1&amp;b=2">四</a></p><ul><li>五</li></ul>'
  expect(plainText(html)).toBe('1 < 2 &lt; "3" 四 五')
  // The unknown tag `x` forces the way through the sanitizer.
  expect(plainText(`${html}<x></x>`)).toBe(plainText(html))
})

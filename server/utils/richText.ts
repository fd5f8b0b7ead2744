import { cleanHtml } from '@domain/richText'
import { Refusal } from '../refusals'

/** The maximum length of a text in characters, far more than fits on a page. */
const longestHtml = 20_000

/** Sanitizes the HTML of a text editor. */
export function richText(html: unknown) {
  // Sanitizing takes time, so a far too long text is refused right away.
  const isTooLong = String(html ?? '').length > 5 * longestHtml
  const clean = isTooLong ? '' : cleanHtml(html)
  if (isTooLong || clean.length > longestHtml)
    throw new Refusal('内容过长，请精简后再试')
  return clean
}

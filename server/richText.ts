import { cleanHtml } from '@domain/richText'
import { Refusal } from './refusals'

/** Far more than a page holds. */
const longestHtml = 20_000

/** What was written in an editor, clean. */
export function richText(html: unknown) {
  // Cleaning takes the longer the more there is: far too much isn't even begun.
  const isEndless = String(html ?? '').length > 5 * longestHtml
  const clean = isEndless ? '' : cleanHtml(html)
  if (isEndless || clean.length > longestHtml)
    throw new Refusal('内容过长，请精简后再试')
  return clean
}

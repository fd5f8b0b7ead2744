import { withoutPrivate } from '@domain/resumes/privateRemarks'
import { listNumber, listSign, plainText } from '@domain/richText'
import { reworded } from './wording'

declare module '../aiTasks' {
  interface AiTaskTypes {
    polishing: { facts: { html: string }, text: string }
  }
}

/** Whatever parts the lines of a text. */
export const blocks = /(<\/?(?:p|li|ul|ol|div|br|h[23]|blockquote)\b[^<>]*>)/
/** What may stand before the words of a point: emphasis, blanks, and marks of a list. */
export const opening = new RegExp(`^(?:<[^<>]+>|&nbsp;|[\\s\\uE000-\\uF8FF]|${listSign}|${listNumber})+`)

/** Stands for a line of which nothing is left. */
const gone = '\uE000'

/** Longer lines are blanks and marks: these would take minutes. */
const longest = 1000

function betterPoint(html: string) {
  const start = opening.exec(html)?.[0] ?? ''
  const told = html.slice(start.length)
  const text = told.includes('<') ? told : withoutPrivate(told)
  if (told.trim() && !text.trim())
    return gone
  return (
    start
    + text
      .split(/(?<=[。！？])|(?<=[a-z\d]{2}[.!?])(\s+)(?=[A-Z])/)
      .map(part => (part?.trim() ? reworded(part) : part))
      .join('')
  )
}

/** A text with each sentence in better words, without what belongs in no resume, and otherwise as it was. */
export function polish({ html }: { html: string }) {
  const better = html
    .split(blocks)
    .map(part => (blocks.test(part) || part.length > longest ? part : betterPoint(part)))
    .join('')
    // A line that is gone takes its bullet along.
    .replace(new RegExp(`<(li|p|div)\\b[^<>]*>${gone}</\\1>|${gone}(?:<br[^<>]*>)?`, 'g'), '')
  return plainText(better) ? better : html
}

import { reworded } from './wording'

declare module '../making' {
  interface Works {
    polishing: { facts: { html: string }, text: string }
  }
}

/** Whatever parts the lines of a text. */
export const blocks = /(<\/?(?:p|li|ul|ol|div|br|h[23]|blockquote)\b[^<>]*>)/
/** What may stand before the words of a point: emphasis, blanks, a number or a dot. */
const opening = /^(?:<[^<>]+>|&nbsp;|[\s·•\-—]|[(（]?\d{1,2}[.、)）](?!\d))+/

function betterPoint(html: string) {
  const start = opening.exec(html)?.[0] ?? ''
  return (
    start
    + html
      .slice(start.length)
      .split(/(?<=[。！？])|(?<=[a-z\d]{2}[.!?])(\s+)(?=[A-Z])/)
      .map(part => (part?.trim() ? reworded(part) : part))
      .join('')
  )
}

/** A text with each sentence in better words, and otherwise as it was. */
export const polish = ({ html }: { html: string }) =>
  html
    .split(blocks)
    .map(part => (blocks.test(part) ? part : betterPoint(part)))
    .join('')

import { withoutPrivate } from '@domain/resumes/privateRemarks'
import { listNumber, listSign, plainText } from '@domain/richText'
import { reworded } from './wording/reworded'

declare module '../aiTasks' {
  interface AiTaskTypes {
    polishing: { facts: { html: string }, text: string }
  }
}

/** Tags that separate the lines of a text. */
export const blockTags = /(<\/?(?:p|li|ul|ol|div|br|h[23]|blockquote)\b[^<>]*>)/
/** What may precede the words of a line: tags, spaces and list marks. */
export const lineStart = new RegExp(`^(?:<[^<>]+>|&nbsp;|[\\s\\uE000-\\uF8FF]|${listSign}|${listNumber})+`)

/** Marks a line that has become empty. */
const emptyLine = '\uE000'

/** The maximum length of a line to improve. Longer lines are hardly text, and improving them would take minutes. */
const maxLength = 1000

function polishedLine(html: string) {
  const start = lineStart.exec(html)?.[0] ?? ''
  const original = html.slice(start.length)
  const text = original.includes('<') ? original : withoutPrivate(original)
  if (original.trim() && !text.trim())
    return emptyLine
  return (
    start
    + text
      .split(/(?<=[。！？])|(?<=[a-z\d]{2}[.!?])(\s+)(?=[A-Z])/)
      .map(part => (part?.trim() ? reworded(part) : part))
      .join('')
  )
}

/** Improves the wording of each sentence, and removes what doesn't belong in a resume. */
export function polish({ html }: { html: string }) {
  const better = html
    .split(blockTags)
    .map(part => (blockTags.test(part) || part.length > maxLength ? part : polishedLine(part)))
    .join('')
    // Removes empty lines together with their bullets.
    .replace(new RegExp(`<(li|p|div)\\b[^<>]*>${emptyLine}</\\1>|${emptyLine}(?:<br[^<>]*>)?`, 'g'), '')
  return plainText(better) ? better : html
}

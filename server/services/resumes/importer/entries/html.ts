import type { Line } from '../document/line'
import { escapeHtml } from '@domain/richText'

/** Converts lines to HTML: list items become a list, even if icons mark them, and all other lines become paragraphs. */
export function linesToHtml(lines: Line[]) {
  return lines
    .map(({ text, isPoint, depth }) => ({ text: text.replace(/^\p{Co}\s*/u, ''), isPoint: isPoint || /^\p{Co}/u.test(text), depth }))
    .map(({ text, isPoint, depth }) =>
      isPoint
        ? `<li${depth ? ` class="ql-indent-${Math.min(depth, 8)}"` : ''}>${escapeHtml(text)}</li>`
        : `<p>${escapeHtml(text)}</p>`,
    )
    .join('')
    .replace(/(?:<li\b[^<>]*>[^<>]*<\/li>)+/g, '<ul>$&</ul>')
}

import type { Line } from './line'
import { topicOf } from './headings'
import { line, nested } from './line'

/** A link's text, and where it leads unless the text says so. */
const leading = (_: string, text: string, address: string) =>
  text.includes('@') || address.includes(text) || /^(?:mailto|tel):/.test(address) ? text : `${text} ${address}`

const unmarked = (text: string) => text
  .replace(/!\[[^[\]]*\]\([^()]*\)/g, '')
  .replace(/\[([^[\]]+)\]\(([^()\s]+)(?: "[^"]*")?\)/g, leading)
  .replace(/(\*\*|__|~~|`)(?=\S)(.+?)(?<=\S)\1/g, '$2')
  .replace(/(^|[^\w*])[*_](?=\S)([^*_]+)(?<=\S)[*_](?![\w*])/g, '$1$2')
  .replace(/\\([*_#|.\-])/g, '$1')

/** How far a point is moved in. */
const indentOf = (row: string) => /^\s+(?=[-*+] |\d+\. )/.exec(row.replace(/\t/g, '    '))?.[0].length ?? 0

export const isMarkdown = (text: string) => /^#{1,4} \S/m.test(text) || /\*\*[^*\n]+\*\*/.test(text)

/** Text with the marks of Markdown, as writing assistants hand it out, without them. */
export function ofMarkdown(text: string): Line[] {
  const rows = text.split(/\r?\n/).filter(row => !/^\s*```|^[\s|:*_-]*$/.test(row))
  const levelOf = (row: string) => /^(#{1,4}) /.exec(row)?.[1].length
  // Sections stand at the level on which most known titles do.
  const known = rows.filter(row => topicOf(unmarked(row))).map(levelOf).filter(Boolean)
  const sections = known.toSorted(
    (a, b) => known.filter(one => one === b).length - known.filter(one => one === a).length,
  )[0]
  const unit = Math.min(...rows.map(indentOf).filter(Boolean))
  return rows.map((row) => {
    const level = levelOf(row)
    const written = unmarked(row.replace(/^#+ |^\s*> ?/g, ''))
    const cells = /^\s*\|.*\|\s*$/.test(written) ? written.split('|') : [written]
    const depth = Math.round(indentOf(written) / unit)
    return { ...line(depth ? [nested.repeat(depth) + written.trim()] : cells), ...level && level === sections && { part: 'section' as const } }
  })
}

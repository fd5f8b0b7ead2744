import type { Line } from './line'
import { isUtf8 } from 'node:buffer'
import { nestingMark, toLine } from './line'

/** UTF-16 begins with a byte order mark. Older Chinese programs use GB18030. */
const byteOrderMarks: Record<string, string> = { fffe: 'utf-16le', feff: 'utf-16be' }
const encodingOf = (bytes: Buffer) => byteOrderMarks[bytes.toString('hex', 0, 2)] ?? (isUtf8(bytes) ? 'utf-8' : 'gb18030')

/** Removes Markdown, which writing assistants put into their texts. */
const withoutMarkdown = (text: string) => text
  .replace(/^\s*```\w*\s*$/, '')
  .replace(/^[#>]+ [\p{So}\uFE0F\s]*/u, '')
  .replace(/^(?: {2,}|\t)(?=[-*+] )/, nestingMark)
  // A link becomes its text and its address. In titles, or if the text is the address already, the text is enough.
  .replace(/\[([^[\]]+)\]\((?:mailto:|tel:|(?=https?:))([^()\s]+)\)/g, (_, name: string, address: string) =>
    /^(?:#|\*\*\[)/.test(text) || (/[@.]|^\+?\d/.test(name) && address.endsWith(name.slice(-4))) ? name : `${name} ${address}`)
  // The asterisks in 1920*1080 and 长*宽*高 stay.
  .replace(/(\*\*|(?<![\p{L}\p{N}*])\*|`)(?=\S)(.{1,200}?)(?<=\S)\1/gu, '$2')
  .replaceAll('\\_', '_')

/** The lines of a plain text, which may have Markdown in it. */
export function linesOfText(bytes: Buffer) {
  return new TextDecoder(encodingOf(bytes)).decode(bytes).split(/\r?\n/).map((row): Line => ({
    ...toLine(/^\s*\|.*\|\s*$/.test(row) ? withoutMarkdown(row).split('|') : [withoutMarkdown(row)]),
    format: /^#+(?= )/.exec(row)?.[0],
  }))
}

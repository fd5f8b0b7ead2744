import type { Line } from './line'
import { escapeHtml } from '@domain/richText'
import { periodIn } from '../words/dates'
import { nestingMark, toLine } from './line'
import { linesOfRow } from './tableRows'
import { hiddenTextColour, markBoxes, placeBoxes } from './textBoxes'

/** An element of a document, before it becomes HTML. */
interface WordElement {
  type: string
  styleName?: string
  isBold?: boolean
  fontSize?: number
  highlight?: string
  children?: WordElement[]
  value?: string
}

type Transforms = Record<'paragraph' | 'run', (change: (one: WordElement) => WordElement) => (document: unknown) => unknown>

/** Characters that stand for formats (style, size, bold). One is put before each paragraph, as the HTML lacks these. */
const formatMarks = /[\uE100-\uE1FF]/g

/** Marks each list item with the depth of its list. */
function withDepth(html: string) {
  let depth = 0
  return html.replace(/<(\/?)(?:ul|ol)>|<li>/g, (tag, closing) => {
    if (tag === '<li>')
      return tag + nestingMark.repeat(depth - 1)
    depth += closing ? -1 : 1
    return tag
  })
}

const plainText = (html: string) => html.replace(/<[^<>]+>/g, '').replace(/&lt;/g, '<').replace(/&gt;/g, '>').replace(/&quot;/g, '"').replace(/&amp;/g, '&')

const parts: Record<string, Line['markedAs']> = { 'h1': 'section', 'h2': 'entry', 'p class="name"': 'name', 'p class="job"': 'job' }

/** Reads a document that uses Word's heading and list styles, such as those that this app creates. */
function styledLines(html: string): Line[] {
  const lines: Line[] = []
  for (const [, tag, content] of html.matchAll(/<(p|li|h[1-6]|p class="(?:name|job)")>(.*?)(?=<\/?(?:p|li|h[1-6]|ul|ol)\b|$)/gs)) {
    // A dash between two bold texts separates the parts of a heading.
    const text = plainText(content.replace(/<\/strong>-<strong>/g, '\t')).replace(formatMarks, '')
    const previousPart = lines.at(-1)?.markedAs
    const part = parts[tag] ?? (text.includes('\t') && (previousPart === 'entry' || previousPart === 'title') ? 'title' : undefined)
    const cells = tag === 'li' ? [text.replace(/^\u2001*/, '$&• ')] : part ? text.split(/[\t\u2002]/) : text.split(/\t| {2}\| {2}/)
    const next = toLine(cells)
    if (next.text)
      lines.push(part ? { ...next, isPoint: false, markedAs: part } : next)
  }
  return lines
}

/**
 * Whether dates are in places where this app's documents never have them: within a text, or below an entry's heading.
 */
function hasDatesInText({ markedAs, cells }: Line, index: number, lines: Line[]) {
  const below = lines[index + 1]
  return markedAs === 'entry' && (cells.some(cell => periodIn(cell)?.rest.trim())
    || (!!below && !below.markedAs && !!periodIn(below.text)?.period.startTime
      && lines.every(({ markedAs, cells }) => markedAs !== 'entry' || cells.length < 2)))
}

/** The paragraphs as plain text. List items begin with a bullet. */
function paragraphs(html: string) {
  return html
    .replace(/<li>(\u2001*)/g, '<p>$1• ')
    .replace(/<br ?\/?>/g, '</p>')
    .split(/<\/(?:p|li|h\d)>|<[ou]l>/)
    .map(plainText)
}

/** Converts tables to paragraphs, from the innermost to the outermost. */
function withoutTables(html: string): string {
  const converted = html.replace(/<table>((?:(?!<table>).)*?)<\/table>/gs, (_, rows: string) =>
    rows.split('</tr>').flatMap(row => linesOfRow(row.split('</td>').map(paragraphs))).map(text => `<p>${escapeHtml(text)}</p>`).join(''))
  return converted === html ? html : withoutTables(converted)
}

const textOf = (run: WordElement): string => run.value ?? (run.children ?? []).map(textOf).join('')
const runsIn = ({ children = [] }: WordElement): WordElement[] => children.flatMap(one => one.type === 'run' ? [one] : runsIn(one))

/** Returns a function that marks each paragraph with a character for its format. */
function markFormats() {
  const known: string[] = []
  return (paragraph: WordElement): WordElement => {
    const runs = runsIn(paragraph).filter(run => textOf(run).trim())
    const format = [paragraph.styleName, runs[0]?.fontSize, runs.every(({ isBold }) => isBold)].join()
    if (!runs.length || known.length > 200)
      return paragraph
    if (!known.includes(format))
      known.push(format)
    const mark = { type: 'run', children: [{ type: 'text', value: String.fromCharCode(0xE100 + known.indexOf(format)) }] }
    return { ...paragraph, children: [mark, ...paragraph.children ?? []] }
  }
}

/** The lines of a Word document. */
export async function linesOfWord(bytes: Buffer): Promise<Line[]> {
  const { default: mammoth } = await import('mammoth')
  const { transforms } = mammoth as unknown as { transforms: Transforms }
  const withoutHidden = transforms.run(run => run.highlight === hiddenTextColour ? { ...run, children: [] } : run)
  const withFormats = transforms.paragraph(markFormats())
  const { value } = await mammoth.convertToHtml({ buffer: await markBoxes(bytes) }, {
    convertImage: mammoth.images.imgElement(async () => ({ src: '' })),
    styleMap: ['p[style-name=\'Title\'] => p.name:fresh', 'p[style-name=\'Subtitle\'] => p.job:fresh'],
    transformDocument: document => withFormats(withoutHidden(document)),
  })
  const document = withDepth(value)
  // This app's own documents have neither tables nor dates in lower headings, such as 会计 2020-2022 below 麦田公司.
  const isForeign = /<table>|<h[3-6]>(?:(?!<\/h).)*(?:19|20)\d\d/.test(document)
  const ownLines = /<p class="name">.*<h1>.*<h2>/s.test(document) && !isForeign ? styledLines(document) : []
  if (ownLines.length && !ownLines.some(hasDatesInText))
    return placeBoxes(ownLines)
  return placeBoxes(paragraphs(withoutTables(document)).map(text => ({ ...toLine([text.replace(formatMarks, '')]), format: text.match(formatMarks)?.[0] })))
}

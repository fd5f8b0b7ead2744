import type { Line } from './line'
import { escapeHtml } from '@domain/richText'
import { hidden, markBoxes, placeBoxes } from './boxes'
import { periodIn } from './dates'
import { line, nested } from './line'
import { linesOfRow } from './rows'

/** What is read of a document before it becomes HTML. */
interface Run {
  type: string
  styleName?: string
  isBold?: boolean
  fontSize?: number
  highlight?: string
  children?: Run[]
  value?: string
}

type Transforms = Record<'paragraph' | 'run', (change: (one: Run) => Run) => (document: unknown) => unknown>

/** Letters that stand before paragraphs for their looks. */
const looks = /[\uE100-\uE1FF]/g

/** Says of each point how deep it stands in lists. */
function withDepth(html: string) {
  let depth = 0
  return html.replace(/<(\/?)(?:ul|ol)>|<li>/g, (tag, closing) => {
    if (tag === '<li>')
      return tag + nested.repeat(depth - 1)
    depth += closing ? -1 : 1
    return tag
  })
}

const plain = (html: string) => html.replace(/<[^<>]+>/g, '').replace(/&lt;/g, '<').replace(/&gt;/g, '>').replace(/&quot;/g, '"').replace(/&amp;/g, '&')

const parts: Record<string, Line['part']> = { 'h1': 'section', 'h2': 'entry', 'p class="name"': 'name', 'p class="job"': 'job' }

/** A document whose styles tell what its lines are, such as our own. Blanks as wide as a letter set facts apart. */
function styled(html: string): Line[] {
  const lines: Line[] = []
  for (const [, tag, written] of html.matchAll(/<(p|li|h[1-6]|p class="(?:name|job)")>(.*?)(?=<\/?(?:p|li|h[1-6]|ul|ol)\b|$)/gs)) {
    // A heading in one run has a dash between its parts.
    const text = plain(written.replace(/<\/strong>-<strong>/g, '\t')).replace(looks, '')
    const before = lines.at(-1)?.part
    const part = parts[tag] ?? (text.includes('\t') && (before === 'entry' || before === 'title') ? 'title' : undefined)
    const cells = tag === 'li' ? [text.replace(/^\u2001*/, '$&• ')] : part ? text.split(/[\t\u2002]/) : text.split(/\t| {2}\| {2}/)
    const next = line(cells)
    if (next.text)
      lines.push(part ? { ...next, isPoint: false, part } : next)
  }
  return lines
}

/** Others write dates behind a name, or in the text below each; in our documents they stand apart. */
function datedInText({ part, cells }: Line, index: number, lines: Line[]) {
  const below = lines[index + 1]
  return part === 'entry' && (cells.some(cell => periodIn(cell)?.rest.trim())
    || (!!below && !below.part && !!periodIn(below.text)?.period.startTime && lines.every(({ part, cells }) => part !== 'entry' || cells.length < 2)))
}

/** Paragraphs as plain texts, points with their mark. */
function paragraphs(html: string) {
  return html
    .replace(/<li>(\u2001*)/g, '<p>$1• ')
    .replace(/<br ?\/?>/g, '</p>')
    .split(/<\/(?:p|li|h\d)>|<[ou]l>/)
    .map(plain)
}

/** Tables as paragraphs, from the inside out, until none is left. */
function withoutTables(html: string): string {
  const outer = html.replace(/<table>((?:(?!<table>).)*?)<\/table>/gs, (_, rows: string) =>
    rows.split('</tr>').flatMap(row => linesOfRow(row.split('</td>').map(paragraphs))).map(text => `<p>${escapeHtml(text)}</p>`).join(''))
  return outer === html ? html : withoutTables(outer)
}

const written = (run: Run): string => run.value ?? (run.children ?? []).map(written).join('')
const runsIn = ({ children = [] }: Run): Run[] => children.flatMap(one => one.type === 'run' ? [one] : runsIn(one))

/** Puts before each paragraph a letter that stands for its look. */
function markLooks() {
  const known: string[] = []
  return (paragraph: Run): Run => {
    const runs = runsIn(paragraph).filter(run => written(run).trim())
    const look = [paragraph.styleName, runs[0]?.fontSize, runs.every(({ isBold }) => isBold)].join()
    if (!runs.length || known.length > 200)
      return paragraph
    if (!known.includes(look))
      known.push(look)
    const mark = { type: 'run', children: [{ type: 'text', value: String.fromCharCode(0xE100 + known.indexOf(look)) }] }
    return { ...paragraph, children: [mark, ...paragraph.children ?? []] }
  }
}

/** The lines of a Word document. */
export async function linesOfWord(bytes: Buffer): Promise<Line[]> {
  const { default: mammoth } = await import('mammoth')
  const { transforms } = mammoth as unknown as { transforms: Transforms }
  const shown = transforms.run(run => run.highlight === hidden ? { ...run, children: [] } : run)
  const looked = transforms.paragraph(markLooks())
  const { value } = await mammoth.convertToHtml({ buffer: await markBoxes(bytes) }, {
    convertImage: mammoth.images.imgElement(async () => ({ src: '' })),
    styleMap: ['p[style-name=\'Title\'] => p.name:fresh', 'p[style-name=\'Subtitle\'] => p.job:fresh'],
    transformDocument: document => looked(shown(document)),
  })
  const document = withDepth(value)
  // Below a 麦田公司 of the second level, others write 会计 2020-2022 in headings of the third.
  const isOther = /<table>|<h[3-6]>(?:(?!<\/h).)*(?:19|20)\d\d/.test(document)
  const ours = /<p class="name">.*<h1>.*<h2>/s.test(document) && !isOther ? styled(document) : []
  if (ours.length && !ours.some(datedInText))
    return placeBoxes(ours)
  return placeBoxes(paragraphs(withoutTables(document)).map(text => ({ ...line([text.replace(looks, '')]), look: text.match(looks)?.[0] })))
}

import type { Fact, ResumeTree } from '@domain/resumes/paper/tree'
import type { IParagraphOptions } from 'docx'
import type { Box, Label, Scenery } from './scenery'
import { readable, tint } from '@domain/resumes/paper/colours'
import { addressLength } from '@domain/resumes/paper/richText'
import { AlignmentType, FrameAnchorType, HeadingLevel, HeightRule, LineRuleType, Paragraph, ShadingType, TextRun } from 'docx'
import { linked } from './links'
import { clean, colour, halfPoints, twips } from './units'

export const looksOf = ({ size, colour: ink, isBold }: Label) => ({
  size: halfPoints(size),
  color: colour(ink),
  bold: isBold,
})

/** A text that stands beside the sections is held there by a frame, as Word calls it; all others flow. */
const frameAt = ({ x, y, width, height }: Box) => ({
  type: 'absolute' as const,
  position: { x: twips(x), y: twips(y) },
  width: twips(width),
  height: twips(height),
  rule: HeightRule.ATLEAST,
  anchor: { horizontal: FrameAnchorType.PAGE, vertical: FrameAnchorType.PAGE },
})

interface Piece { text: string, link?: string }

/** Lines of one kind, from where their label stands on the page. */
interface Block {
  label?: Label
  rows: Piece[][]
  options?: Partial<IParagraphOptions>
  /** Where they stand, if not with the others. */
  place?: Box
  /** What follows in the same line. */
  more?: TextRun[]
}

const rowsOf = (...texts: string[]) => texts.map((text): Piece[] => [{ text }])

/** Facts stand below one another beside the sections, and in one line above them. */
function factsOf(facts: Fact[], lang: ResumeTree['lang'], isBeside: boolean) {
  const rows = facts.map(({ label, text, link }): Piece[] => [
    ...(label ? [{ text: `${label}${lang ? ': ' : '：'}` }] : []),
    { text, link },
  ])
  return isBeside ? rows : [rows.flatMap((row, index) => (index ? [{ text: '  |  ' }, ...row] : row))]
}

function mottoOf({ motto }: ResumeTree, isBeside: boolean) {
  if (!motto)
    return []
  return isBeside ? rowsOf(motto.title, motto.text) : rowsOf(`${motto.title}  ${motto.text}`)
}

/** Whether something stands in a column beside the sections. */
const standsBeside = ({ x, width }: Box, { body }: Scenery) => x >= body.x + body.width || x + width <= body.x

function blocksOf(tree: ResumeTree, { labels }: Scenery, isBeside: boolean): Block[] {
  const { header, lang } = tree
  const { name, job, contacts, details, motto } = labels
  const title = { label: name, rows: rowsOf(header.name), options: { heading: HeadingLevel.TITLE } }
  const isSameLine = name && job && job.y < name.y + name.height / 2
  return [
    ...isSameLine
      ? [{ ...title, more: [new TextRun({ text: `\u2002${clean(header.job)}`, ...looksOf(job) })] }]
      : [title, { label: job, rows: rowsOf(header.job), options: { style: 'Subtitle' } }],
    { label: contacts, rows: factsOf(header.contacts, lang, isBeside) },
    { label: details, rows: factsOf(header.details, lang, isBeside) },
    { label: motto, rows: mottoOf(tree, isBeside), place: isBeside ? motto : undefined },
  ]
}

const written = (row: Piece[], looks: Partial<ReturnType<typeof looksOf>>) =>
  row.flatMap(({ text, link }) => linked(new TextRun({ text: clean(text), ...looks }), link))

/** An address beside the sections gets smaller letters before it breaks in two. */
function looksBeside(label: Label, row: Piece[], width: number) {
  const whole = row.some(({ link }) => link) ? width / addressLength(row.map(({ text }) => text).join('')) / 1.05 : Infinity
  return looksOf({ ...label, size: Math.min(label.size, whole) })
}

/** The colour of the column: some programs paint frames white that don't begin the page. */
const shadingOf = ({ style: { themeColor }, template: { look, head } }: ResumeTree) => ({
  type: ShadingType.CLEAR,
  color: 'auto',
  fill: colour(look === 7 ? tint(themeColor, 9) : look === 12 || head === 'right' ? readable(themeColor) : '#FFFFFF'),
})

/** Lines in a frame beside the sections. */
function linesBeside(tree: ResumeTree, head: Box, label: Label, { rows, place }: Block, isPainted: boolean) {
  const box = place ?? head
  return {
    looks: (row: Piece[]) => looksBeside(label, row, box.width),
    // Facts below one another stand a little apart.
    leading: label.leading + (!place && rows.length > 1 ? label.size * 0.36 : 0),
    options: { alignment: AlignmentType.LEFT, frame: frameAt(box), ...isPainted && { shading: shadingOf(tree) } },
  }
}

const aroundHead = (composing: number, { head, body }: Scenery) => ({
  alignment: [AlignmentType.CENTER, AlignmentType.LEFT, AlignmentType.RIGHT][composing],
  indent: { left: twips(head.x - body.x), right: twips(body.x + body.width - head.x - head.width) },
})

/** Lines that flow above the sections. */
const linesAbove = ({ style }: ResumeTree, scenery: Scenery, label: Label) => ({
  looks: () => looksOf(label),
  leading: label.leading,
  options: standsBeside(scenery.head, scenery) ? {} : aroundHead(style.composing, scenery),
})

/**
 * Who the resume is about, with lines as high as on the page, so that they meet what is drawn below them; and where
 * they end.
 */
export function headOf(tree: ResumeTree, scenery: Scenery, margin: number) {
  const { labels } = scenery
  const isBeside = standsBeside(scenery.head, scenery)
  const isNameAbove = !!labels.name && !standsBeside(labels.name, scenery)
  // Nor is what stands before the first line of a frame painted: it begins there.
  const head = isBeside && isNameAbove
    ? { ...scenery.head, y: (labels.contacts ?? labels.details ?? scenery.head).y, height: 0 }
    : scenery.head
  const bottom = { beside: head.y, above: margin }
  const paragraphs = blocksOf(tree, scenery, isBeside).flatMap((block) => {
    const { label, rows, place, more = [] } = block
    if (!label)
      return []
    const where = standsBeside(label, scenery) ? 'beside' : 'above'
    const before = Math.max(0, label.y - (place?.y ?? bottom[where]))
    bottom[where] = label.y + label.height
    const { looks, leading, options } = where === 'beside'
      ? linesBeside(tree, head, label, block, !!place || isNameAbove)
      : linesAbove(tree, scenery, label)
    return rows.map((row, index) => new Paragraph({
      spacing: { before: index ? 0 : twips(before), after: 0, line: twips(leading), lineRule: LineRuleType.EXACT },
      ...options,
      ...block.options,
      children: [...written(row, label === labels.name ? {} : looks(row)), ...more],
    }))
  })
  return { paragraphs, bottom: bottom.above }
}

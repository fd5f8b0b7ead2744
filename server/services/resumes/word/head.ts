import type { PersonalDetail, ResumeTree } from '@domain/resumes/paper/tree'
import type { IParagraphOptions } from 'docx'
import type { Box, Label, PageLayout } from './pageLayout'
import { readable, tint } from '@domain/resumes/paper/colours'
import { addressLength } from '@domain/resumes/paper/richText'
import { AlignmentType, FrameAnchorType, HeadingLevel, HeightRule, LineRuleType, Paragraph, ShadingType, TextRun } from 'docx'
import { linked } from './links'
import { colour, halfPoints, twips, withoutControlCharacters } from './units'

export const textStyle = ({ size, colour: ink, isBold }: Label) => ({
  size: halfPoints(size),
  color: colour(ink),
  bold: isBold,
})

/** A Word frame, which keeps a text at its place beside the sections. */
const frameAt = ({ x, y, width, height }: Box) => ({
  type: 'absolute' as const,
  position: { x: twips(x), y: twips(y) },
  width: twips(width),
  height: twips(height),
  rule: HeightRule.ATLEAST,
  anchor: { horizontal: FrameAnchorType.PAGE, vertical: FrameAnchorType.PAGE },
})

interface Piece { text: string, link?: string }

/** A part of the personal data, such as the contacts. `label` says where it is on the rendered page. */
interface Block {
  label?: Label
  rows: Piece[][]
  options?: Partial<IParagraphOptions>
  /** Where the block is on the page, if it has a Word frame of its own. */
  place?: Box
  /** Text that follows the block in the same line. */
  more?: TextRun[]
}

const rowsOf = (...texts: string[]) => texts.map((text): Piece[] => [{ text }])

/** Beside the sections, facts are listed below one another. Above them, they share a line. */
function factsOf(facts: PersonalDetail[], lang: ResumeTree['lang'], isBeside: boolean) {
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

/** Whether a box is in a column beside the sections. */
const isBesideSections = ({ x, width }: Box, { body }: PageLayout) => x >= body.x + body.width || x + width <= body.x

function blocksOf(tree: ResumeTree, { labels }: PageLayout, isBeside: boolean): Block[] {
  const { header, lang } = tree
  const { name, job, contacts, details, motto } = labels
  const title = { label: name, rows: rowsOf(header.name), options: { heading: HeadingLevel.TITLE } }
  const isSameLine = name && job && job.y < name.y + name.height / 2
  return [
    ...isSameLine
      ? [{ ...title, more: [new TextRun({ text: `\u2002${withoutControlCharacters(header.job)}`, ...textStyle(job) })] }]
      : [title, { label: job, rows: rowsOf(header.job), options: { style: 'Subtitle' } }],
    { label: contacts, rows: factsOf(header.contacts, lang, isBeside) },
    { label: details, rows: factsOf(header.details, lang, isBeside) },
    { label: motto, rows: mottoOf(tree, isBeside), place: isBeside ? motto : undefined },
  ]
}

const textRuns = (row: Piece[], looks: Partial<ReturnType<typeof textStyle>>) =>
  row.flatMap(({ text, link }) => linked(new TextRun({ text: withoutControlCharacters(text), ...looks }), link))

/** Shrinks an address beside the sections, so that it fits on one line. */
function fittingStyle(label: Label, row: Piece[], width: number) {
  const fittingSize = row.some(({ link }) => link) ? width / addressLength(row.map(({ text }) => text).join('')) / 1.05 : Infinity
  return textStyle({ ...label, size: Math.min(label.size, fittingSize) })
}

/** The colour of the side column: some programs paint frames white unless they begin the page. */
const shadingOf = ({ style: { themeColor }, template: { look, head } }: ResumeTree) => ({
  type: ShadingType.CLEAR,
  color: 'auto',
  fill: colour(look === 7 ? tint(themeColor, 9) : look === 12 || head === 'right' ? readable(themeColor) : '#FFFFFF'),
})

/** The format of lines in a frame beside the sections. */
function linesBeside(tree: ResumeTree, head: Box, label: Label, { rows, place }: Block, isPainted: boolean) {
  const box = place ?? head
  return {
    looks: (row: Piece[]) => fittingStyle(label, row, box.width),
    // Facts in a list have some space between them.
    leading: label.leading + (!place && rows.length > 1 ? label.size * 0.36 : 0),
    options: { alignment: AlignmentType.LEFT, frame: frameAt(box), ...isPainted && { shading: shadingOf(tree) } },
  }
}

const aroundHead = (composing: number, { head, body }: PageLayout) => ({
  alignment: [AlignmentType.CENTER, AlignmentType.LEFT, AlignmentType.RIGHT][composing],
  indent: { left: twips(head.x - body.x), right: twips(body.x + body.width - head.x - head.width) },
})

/** The format of lines above the sections. */
const linesAbove = ({ style }: ResumeTree, layout: PageLayout, label: Label) => ({
  looks: () => textStyle(label),
  leading: label.leading,
  options: isBesideSections(layout.head, layout) ? {} : aroundHead(style.composing, layout),
})

/**
 * The personal data at the top of a resume, and where it ends. Lines are as high as on the page, so that they match the
 * background.
 */
export function headOf(tree: ResumeTree, layout: PageLayout, margin: number) {
  const { labels } = layout
  const isBeside = isBesideSections(layout.head, layout)
  const isNameAbove = !!labels.name && !isBesideSections(labels.name, layout)
  // The space above the first line of a frame isn't painted, so the frame begins at that line.
  const head = isBeside && isNameAbove
    ? { ...layout.head, y: (labels.contacts ?? labels.details ?? layout.head).y, height: 0 }
    : layout.head
  const bottom = { beside: head.y, above: margin }
  const paragraphs = blocksOf(tree, layout, isBeside).flatMap((block) => {
    const { label, rows, place, more = [] } = block
    if (!label)
      return []
    const position = isBesideSections(label, layout) ? 'beside' : 'above'
    const before = Math.max(0, label.y - (place?.y ?? bottom[position]))
    bottom[position] = label.y + label.height
    const { looks, leading, options } = position === 'beside'
      ? linesBeside(tree, head, label, block, !!place || isNameAbove)
      : linesAbove(tree, layout, label)
    return rows.map((row, index) => new Paragraph({
      spacing: { before: index ? 0 : twips(before), after: 0, line: twips(leading), lineRule: LineRuleType.EXACT },
      ...options,
      ...block.options,
      children: [...textRuns(row, label === labels.name ? {} : looks(row)), ...more],
    }))
  })
  return { paragraphs, bottom: bottom.above }
}

import type { Paragraph, PrintedEntry, PrintedLine, ResumeTree, Run } from '@domain/resumes/paper/tree'
import type { IParagraphOptions, ParagraphChild } from 'docx'
import { mutedColour } from '@domain/resumes/paper/colours'
import { lengthOf } from '@domain/resumes/paper/richText'
import { AlignmentType, HeadingLevel, Tab, TabStopType, TextRun, Paragraph as WordParagraph } from 'docx'
import { linked } from './links'
import { titleForm } from './titles'
import { colour, twips, withoutControlCharacters } from './units'

const alignments = {
  left: AlignmentType.LEFT,
  center: AlignmentType.CENTER,
  right: AlignmentType.RIGHT,
  justify: AlignmentType.JUSTIFIED,
}
const stopTypes = { left: TabStopType.LEFT, center: TabStopType.CENTER, right: TabStopType.RIGHT }

function textRuns(runs: Run[], look: { italics?: boolean, color?: string } = {}): ParagraphChild[] {
  return runs.flatMap(({ text, strong, italic, underline, strike, link }) => linked(new TextRun({
    ...look,
    text: withoutControlCharacters(text),
    bold: strong,
    italics: italic || look.italics,
    underline: underline || link ? {} : undefined,
    strike,
  }), link))
}

/** The column for the sections: its width in twips, and how many numbered lists it has so far. */
interface Column { width: number, style: ResumeTree['style'], lists: number }

const isDetail = (part?: string) => part === 'dates' || part === 'city'

/** A line of cells, aligned by tab stops. If a text is too long for its cell, only the last cell keeps its tab stop. */
function cellsParagraph(
  { cells, italic }: PrintedLine,
  { width, style }: Column,
  options: Partial<IParagraphOptions> = {},
) {
  const last = cells.length - 1
  const spare = cells.map(({ runs, width: share }) => width * share / 100 - lengthOf(runs) * twips(style.fontSize))
  // Text before the dates may extend into their free space.
  const fits = spare.every((room, index) => room + (index === last - 1 ? Math.max(0, spare[last]) : 0) > 0)
  let start = 0
  const stops = cells.map(({ width: share, align }, index) => {
    const [left, right] = index === last ? [100 - share, 100] : [start, start += share]
    const place = { left, center: (left + right) / 2, right }[align]
    return { type: stopTypes[align], position: Math.round(width * place / 100) }
  })
  const pale = { color: colour(mutedColour(style.mainFontColor)) }
  return new WordParagraph({
    ...options,
    tabStops: fits ? stops.slice(1) : stops.slice(-1),
    children: cells.flatMap(({ runs, part }, index) => [
      ...index ? [new TextRun({ children: [fits || index === last ? new Tab() : '  '] })] : [],
      ...textRuns(runs, { italics: italic, ...isDetail(part) && pale }),
    ]),
  })
}

function textParagraph({ runs, align, mark, indent = 0 }: Paragraph, column: Column) {
  if (mark === '1.')
    column.lists++
  const level = Math.min(Math.round(indent / 20), 5)
  const list = mark === '•' ? { reference: 'dots', instance: 0 } : { reference: 'numbers', instance: column.lists }
  return new WordParagraph({
    alignment: align && alignments[align],
    indent: mark ? undefined : { left: twips(indent) },
    numbering: mark ? { ...list, level } : undefined,
    children: textRuns(runs),
  })
}

/** Adds a space after the title of a group, as the text follows on the same line. */
function groupParagraphs({ text: paragraphs }: PrintedEntry, column: Column) {
  return paragraphs.map(({ runs: [title, ...rest], indent }) => {
    const blank = title.strong && rest.length && !rest[0].text.startsWith(' ') ? [{ text: ' ' }] : []
    return textParagraph({ runs: [title, ...blank, ...rest], indent }, column)
  })
}

/** Dates that have their own column on the page go to the right margin. */
function withDates(cells: PrintedLine['cells'], dates: Run[]): PrintedLine {
  const narrower = cells.map(cell => ({ ...cell, width: cell.width * 0.76, align: 'left' as const }))
  return { cells: [...narrower, { width: 24, align: 'right', runs: dates, part: 'dates' }] }
}

function entryParagraphs({ dates, lines, text: paragraphs }: PrintedEntry, column: Column) {
  const [first, ...rest] = lines
  const heading = { heading: HeadingLevel.HEADING_2 }
  const others = rest.map(row => cellsParagraph(row, column, { keepNext: true }))
  const texts = (from = 0) => paragraphs.slice(from).map(paragraph => textParagraph(paragraph, column))
  if (!dates)
    return [...first ? [cellsParagraph(first, column, heading)] : [], ...others, ...texts()]
  // Without a heading, the dates share a line with the first paragraph.
  return first
    ? [cellsParagraph(withDates(first.cells, dates), column, heading), ...others, ...texts()]
    : [cellsParagraph(withDates([{ width: 100, align: 'left', runs: paragraphs[0]?.runs ?? [] }], dates), column), ...texts(1)]
}

/**
 * The sections of a resume, in a column of this width. The first section begins `gap` lower. Both lengths are in px.
 */
export function sectionsOf(tree: ResumeTree, columnWidth: number, gap: number) {
  const column: Column = { width: twips(columnWidth), style: tree.style, lists: 0 }
  const title = titleForm(tree)
  return tree.sections.flatMap(({ key, title: name, entries }, place) => [
    new WordParagraph({
      heading: HeadingLevel.HEADING_1,
      tabStops: [{ type: TabStopType.RIGHT, position: column.width }],
      children: title.write(withoutControlCharacters(name)),
      ...!place && { spacing: { before: twips(gap) } },
    }),
    ...entries.flatMap(item => key === 'skillOrCert' ? groupParagraphs(item, column) : entryParagraphs(item, column)),
  ])
}

import type { Entry, Line, Paragraph, ResumeTree, Run } from '@domain/resumes/paper/tree'
import type { IParagraphOptions, ParagraphChild } from 'docx'
import { quiet } from '@domain/resumes/paper/colours'
import { lengthOf } from '@domain/resumes/paper/richText'
import { AlignmentType, ExternalHyperlink, HeadingLevel, Tab, TabStopType, TextRun, Paragraph as WordParagraph } from 'docx'
import { titleForm } from './titles'
import { clean, colour, twips } from './units'

const alignments = {
  left: AlignmentType.LEFT,
  center: AlignmentType.CENTER,
  right: AlignmentType.RIGHT,
  justify: AlignmentType.JUSTIFIED,
}
const stopTypes = { left: TabStopType.LEFT, center: TabStopType.CENTER, right: TabStopType.RIGHT }

function children(runs: Run[], look: { italics?: boolean, color?: string } = {}): ParagraphChild[] {
  return runs.map(({ text, strong, italic, underline, strike, link }) => {
    const run = new TextRun({
      ...look,
      text: clean(text),
      bold: strong,
      italics: italic || look.italics,
      underline: underline || link ? {} : undefined,
      strike,
    })
    return link ? new ExternalHyperlink({ link, children: [run] }) : run
  })
}

/** The sections of a resume in a column of this width (px), the first one so far below what stands above it. */
export function sectionsOf(tree: ResumeTree, columnWidth: number, below: number) {
  const { style, sections } = tree
  const width = twips(columnWidth)
  const title = titleForm(tree)
  let lists = 0

  /** Cells stand at tab stops; a text that is too long for its cell lets all but the last follow one another. */
  function line({ cells, italic }: Line, options: Partial<IParagraphOptions> = {}) {
    const spare = cells.map(({ runs, width: share }) => width * share / 100 - lengthOf(runs) * twips(style.fontSize))
    // What stands before the dates may reach into their room.
    const fits = spare.every(
      (room, index) => room + (index === cells.length - 2 ? Math.max(0, spare[index + 1]) : 0) > 0,
    )
    let start = 0
    const stops = cells.map(({ width: share, align }, index) => {
      const [left, right] = index === cells.length - 1 ? [100 - share, 100] : [start, start += share]
      const place = { left, center: (left + right) / 2, right }[align]
      return { type: stopTypes[align], position: Math.round(width * place / 100) }
    })
    return new WordParagraph({
      ...options,
      tabStops: fits ? stops.slice(1) : stops.slice(-1),
      children: cells.flatMap(({ runs, part }, index) => [
        ...index ? [new TextRun({ children: [fits || index === cells.length - 1 ? new Tab() : '  '] })] : [],
        ...children(runs, { italics: italic, ...(part === 'dates' || part === 'city') && { color: colour(quiet(style.mainFontColor)) } }),
      ]),
    })
  }

  function text({ runs, align, mark, indent = 0 }: Paragraph) {
    if (mark === '1.')
      lists++
    return new WordParagraph({
      alignment: align && alignments[align],
      indent: mark ? undefined : { left: twips(indent) },
      numbering: mark ? { reference: mark === '•' ? 'dots' : 'numbers', level: Math.min(Math.round(indent / 20), 5), instance: mark === '•' ? 0 : lists } : undefined,
      children: children(runs),
    })
  }

  /** The title of a group runs into what it holds, with a blank between them. */
  function group({ text: paragraphs }: Entry) {
    const [title, first, ...rest] = paragraphs.flatMap(({ runs }) => runs)
    return text({ runs: first ? [title, { text: first.text.startsWith(' ') ? '' : ' ' }, first, ...rest] : [title] })
  }

  /** Dates that have a column of their own on the page stand at the right margin here. */
  function entry({ dates, lines, text: paragraphs }: Entry) {
    const [first, ...rest] = lines
    const heading = { heading: HeadingLevel.HEADING_2 }
    if (!dates) {
      return [
        ...lines.map((one, index) => line(one, index ? { keepNext: true } : heading)),
        ...paragraphs.map(one => text(one)),
      ]
    }
    const cells = first?.cells ?? [{ width: 100, align: 'left' as const, runs: paragraphs[0]?.runs ?? [] }]
    const dated = { cells: [...cells.map(cell => ({ ...cell, width: cell.width * 0.76, align: 'left' as const })), { width: 24, align: 'right' as const, runs: dates, part: 'dates' }] }
    return [
      line(dated, first && heading),
      ...rest.map(one => line(one, { keepNext: true })),
      ...paragraphs.slice(first ? 0 : 1).map(one => text(one)),
    ]
  }

  return sections.flatMap(({ key, title: name, entries }, place) => [
    new WordParagraph({
      heading: HeadingLevel.HEADING_1,
      tabStops: [{ type: TabStopType.RIGHT, position: width }],
      children: title.write(clean(name)),
      ...!place && { spacing: { before: twips(below) } },
    }),
    ...entries.flatMap(one => key === 'skillOrCert' ? group(one) : entry(one)),
  ])
}

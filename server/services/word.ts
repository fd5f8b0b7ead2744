import type { Entry, Line, Paragraph, ResumeTree, Run } from '@domain/resume/tree'
import type { ILevelsOptions, IParagraphOptions, ParagraphChild } from 'docx'
import { fontOf } from '@domain/resume/fonts'
import {
  AlignmentType,
  BorderStyle,
  convertMillimetersToTwip,
  Document,
  ExternalHyperlink,
  HeadingLevel,
  HorizontalPositionAlign,
  HorizontalPositionRelativeFrom,
  ImageRun,
  LevelFormat,
  Packer,
  Tab,
  TabStopType,
  TextRun,
  TextWrappingType,
  VerticalPositionAlign,
  VerticalPositionRelativeFrom,
  Paragraph as WordParagraph,
} from 'docx'

const twips = (px: number) => Math.round(px * 15)
const halfPoints = (px: number) => Math.round(px * 1.5)
/** Word knows colours of six digits only. */
const colour = (hex: string) => (hex.length < 7 ? hex.replace(/[\da-f]/gi, '$&$&') : hex).slice(1, 7)
/** Characters that a pasted text may hold and a Word file may not. */
// eslint-disable-next-line no-control-regex
const clean = (text: string) => text.replace(/[\u0000-\u0008\v\f\u000E-\u001F\uFFFE\uFFFF]/g, '')
const alignments = { left: AlignmentType.LEFT, center: AlignmentType.CENTER, right: AlignmentType.RIGHT, justify: AlignmentType.JUSTIFIED }
const paper = { width: 11906, height: 16838 }

const textOf = (runs: Run[]) => runs.map(run => run.text).join('')
/** How wide a text stands, in its own font size: a Chinese character fills a square, a Latin one half of it. */
const lengthOf = (text: string) => [...text].reduce((sum, char) => sum + (char > '\u2E7F' ? 1 : 0.55), 0)

function children(runs: Run[], italics = false): ParagraphChild[] {
  return runs.map(({ text, strong, italic, underline, strike, link }) => {
    const run = new TextRun({ text: clean(text), bold: strong, italics: italic || italics, underline: underline || link ? {} : undefined, strike })
    return link ? new ExternalHyperlink({ link, children: [run] }) : run
  })
}

const levels = (form: (level: number) => Pick<ILevelsOptions, 'format' | 'text'>): ILevelsOptions[] =>
  [0, 1, 2, 3, 4, 5].map(level => ({ level, ...form(level), style: { paragraph: { indent: { left: 300 * (level + 1), hanging: 300 } } } }))

/** At the right margin, beside the name and what follows it. */
function portrait({ bytes, type }: Photo) {
  return new ImageRun({
    type,
    data: bytes,
    transformation: { width: 77, height: 103 },
    floating: {
      horizontalPosition: { relative: HorizontalPositionRelativeFrom.MARGIN, align: HorizontalPositionAlign.RIGHT },
      verticalPosition: { relative: VerticalPositionRelativeFrom.MARGIN, align: VerticalPositionAlign.TOP },
      wrap: { type: TextWrappingType.SQUARE },
    },
  })
}

export interface Photo { bytes: Buffer, type: 'png' | 'jpg' }

/** A resume as a Word document that its owner can go on editing: headings, lists and tab stops, no text boxes. */
export async function wordOf(tree: ResumeTree, photo?: Photo): Promise<Buffer> {
  const { header, style, sections, lang } = tree
  const margin = convertMillimetersToTwip(Math.max(10, style.pageMargins))
  const width = paper.width - 2 * margin
  const accent = colour(style.themeColor)
  let lists = 0

  /** Cells stand at tab stops; a text that is too long for its cell lets all but the last follow one another. */
  function line({ cells, italic }: Line, options: Partial<IParagraphOptions> = {}) {
    const fits = cells.every(({ runs, width: share }) => lengthOf(textOf(runs)) * twips(style.fontSize) < width * share / 100)
    let start = 0
    const stops = cells.map(({ width: share, align }, index) => {
      const [left, right] = index === cells.length - 1 ? [100 - share, 100] : [start, start += share]
      const place = { left, center: (left + right) / 2, right }[align]
      return { type: { left: TabStopType.LEFT, center: TabStopType.CENTER, right: TabStopType.RIGHT }[align], position: Math.round(width * place / 100) }
    })
    return new WordParagraph({
      ...options,
      tabStops: fits ? stops.slice(1) : stops.slice(-1),
      children: cells.flatMap(({ runs }, index) => [
        ...index ? [new TextRun({ children: [fits || index === cells.length - 1 ? new Tab() : '  '] })] : [],
        ...children(runs, italic),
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

  /** Dates that have a column of their own on the page stand at the right margin here. */
  function entry({ dates, lines, text: paragraphs }: Entry) {
    const [first, ...rest] = lines
    const heading = { heading: HeadingLevel.HEADING_2 }
    if (!dates)
      return [...lines.map((one, index) => line(one, index ? { keepNext: true } : heading)), ...paragraphs.map(one => text(one))]
    const cells = first?.cells ?? [{ width: 100, align: 'left' as const, runs: paragraphs[0]?.runs ?? [] }]
    const dated = { cells: [...cells.map(cell => ({ ...cell, width: cell.width * 0.76, align: 'left' as const })), { width: 24, align: 'right' as const, runs: dates }] }
    return [line(dated, first && heading), ...rest.map(one => line(one, { keepNext: true })), ...paragraphs.slice(first ? 0 : 1).map(one => text(one))]
  }

  const facts = (list: typeof header.contacts) => list.map(({ label, text }) => label ? `${label}${lang ? ': ' : '：'}${text}` : text).join('  |  ')
  const alignment = [AlignmentType.CENTER, AlignmentType.LEFT, AlignmentType.RIGHT][style.composing]
  const head = [header.job, facts(header.contacts), facts(header.details)].filter(Boolean)

  const document = new Document({
    title: clean(header.name),
    styles: {
      default: {
        document: { run: { font: fontOf(style.fontFamily, lang).word, size: halfPoints(style.fontSize), color: colour(style.mainFontColor) }, paragraph: { spacing: { line: style.lineHeight * 18 } } },
        title: { run: { size: halfPoints(style.fontSize + 12), bold: true, color: accent }, paragraph: { alignment, spacing: { after: 60 } } },
        heading1: {
          run: { size: halfPoints(style.fontSize + 3), bold: true, color: accent, characterSpacing: twips(style.titleLetterSpacing) },
          paragraph: { keepNext: true, spacing: { before: twips(style.moduleMargins), after: 80 }, border: { bottom: { style: BorderStyle.SINGLE, size: 6, space: 2, color: accent } } },
        },
        heading2: { run: { size: halfPoints(style.fontSize) }, paragraph: { keepNext: true, spacing: { before: 100, after: 0 } } },
      },
    },
    numbering: {
      config: [
        { reference: 'dots', levels: levels(() => ({ format: LevelFormat.BULLET, text: '•' })) },
        { reference: 'numbers', levels: levels(level => ({ format: LevelFormat.DECIMAL, text: `%${level + 1}.` })) },
      ],
    },
    sections: [{
      properties: { page: { size: paper, margin: { top: margin, bottom: margin, left: margin, right: margin } } },
      children: [
        new WordParagraph({ heading: HeadingLevel.TITLE, children: [new TextRun(clean(header.name)), ...photo ? [portrait(photo)] : []] }),
        ...head.map(one => new WordParagraph({ alignment, text: clean(one) })),
        ...sections.flatMap(({ title, entries }) => [
          new WordParagraph({ heading: HeadingLevel.HEADING_1, text: clean(title) }),
          ...entries.flatMap(entry),
        ]),
      ],
    }],
  })
  return Packer.toBuffer(document)
}

import type { Entry, Line, Paragraph, ResumeTree, Run } from '@domain/resume/tree'
import type { ILevelsOptions, IParagraphOptions, ParagraphChild } from 'docx'
import type { Box, Label, Scenery } from './scenery'
import { readable, tint } from '@domain/resume/colours'
import { fontOf } from '@domain/resume/fonts'
import { lengthOf } from '@domain/resume/richText'
import {
  AlignmentType,
  Document,
  ExternalHyperlink,
  FrameAnchorType,
  Header,
  HeadingLevel,
  HeightRule,
  HorizontalPositionRelativeFrom,
  ImageRun,
  LevelFormat,
  LineRuleType,
  Packer,
  ShadingType,
  Tab,
  TabStopType,
  TextRun,
  TextWrappingType,
  VerticalPositionRelativeFrom,
  Paragraph as WordParagraph,
} from 'docx'
import { titleForm } from './wordTitles'

const twips = (px: number) => Math.round(px * 15)
const halfPoints = (px: number) => Math.round(px * 1.5)
/** Word knows colours of six digits only. */
const colour = (hex: string) => (hex.length < 7 ? hex.replace(/[\da-f]/gi, '$&$&') : hex).slice(1, 7)
/** Characters that a pasted text may hold and a Word file may not. */
// eslint-disable-next-line no-control-regex
const clean = (text: string) => text.replace(/[\u0000-\u0008\v\f\u000E-\u001F\uFFFE\uFFFF]/g, '')
const alignments = { left: AlignmentType.LEFT, center: AlignmentType.CENTER, right: AlignmentType.RIGHT, justify: AlignmentType.JUSTIFIED }
const paper = { width: 11906, height: 16838 }
const page: Box = { x: 0, y: 0, width: 794, height: 1123 }

function children(runs: Run[], look: { italics?: boolean, color?: string } = {}): ParagraphChild[] {
  return runs.map(({ text, strong, italic, underline, strike, link }) => {
    const run = new TextRun({ ...look, text: clean(text), bold: strong, italics: italic || look.italics, underline: underline || link ? {} : undefined, strike })
    return link ? new ExternalHyperlink({ link, children: [run] }) : run
  })
}

const levels = (form: (level: number) => Pick<ILevelsOptions, 'format' | 'text'>, color: string): ILevelsOptions[] =>
  [0, 1, 2, 3, 4, 5].map(level => ({ level, ...form(level), style: { run: { color }, paragraph: { indent: { left: 230 * (level + 1), hanging: 230 } } } }))

/** A picture at its place on the page. */
function picture(data: Buffer, { x, y, width, height }: Box, behindDocument = false) {
  const offset = (px: number) => Math.round(px * 9525)
  return new ImageRun({
    type: 'png',
    data,
    transformation: { width, height },
    floating: {
      behindDocument,
      horizontalPosition: { relative: HorizontalPositionRelativeFrom.PAGE, offset: offset(x) },
      verticalPosition: { relative: VerticalPositionRelativeFrom.PAGE, offset: offset(y) },
      wrap: { type: TextWrappingType.NONE },
    },
  })
}

/** A resume as a Word document that its owner can go on editing: headings, lists and tab stops on the template's paper. */
export async function wordOf(tree: ResumeTree, { papers, pictures, labels, head, body }: Scenery): Promise<Buffer> {
  const { header, style, sections, lang, template, motto } = tree
  const width = twips(body.width)
  const [accent, quiet] = [style.themeColor, tint(style.mainFontColor, 64)].map(one => colour(readable(one)))
  const title = titleForm(tree)
  let lists = 0

  /** Cells stand at tab stops; a text that is too long for its cell lets all but the last follow one another. */
  function line({ cells, italic }: Line, options: Partial<IParagraphOptions> = {}) {
    const spare = cells.map(({ runs, width: share }) => width * share / 100 - lengthOf(runs) * twips(style.fontSize))
    // What stands before the dates may reach into their room.
    const fits = spare.every((room, index) => room + (index === cells.length - 2 ? Math.max(0, spare[index + 1]) : 0) > 0)
    let start = 0
    const stops = cells.map(({ width: share, align }, index) => {
      const [left, right] = index === cells.length - 1 ? [100 - share, 100] : [start, start += share]
      const place = { left, center: (left + right) / 2, right }[align]
      return { type: { left: TabStopType.LEFT, center: TabStopType.CENTER, right: TabStopType.RIGHT }[align], position: Math.round(width * place / 100) }
    })
    return new WordParagraph({
      ...options,
      tabStops: fits ? stops.slice(1) : stops.slice(-1),
      children: cells.flatMap(({ runs, part }, index) => [
        ...index ? [new TextRun({ children: [fits || index === cells.length - 1 ? new Tab() : '  '] })] : [],
        ...children(runs, { italics: italic, ...(part === 'dates' || part === 'city') && { color: quiet } }),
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
    if (!dates)
      return [...lines.map((one, index) => line(one, index ? { keepNext: true } : heading)), ...paragraphs.map(one => text(one))]
    const cells = first?.cells ?? [{ width: 100, align: 'left' as const, runs: paragraphs[0]?.runs ?? [] }]
    const dated = { cells: [...cells.map(cell => ({ ...cell, width: cell.width * 0.76, align: 'left' as const })), { width: 24, align: 'right' as const, runs: dates, part: 'dates' }] }
    return [line(dated, first && heading), ...rest.map(one => line(one, { keepNext: true })), ...paragraphs.slice(first ? 0 : 1).map(one => text(one))]
  }

  const isBeside = template.head !== 'top'
  /** A text that stands beside the sections is held there by a frame, as Word calls it; all others flow. */
  const frameAt = ({ x, y, width, height }: Box) => ({
    type: 'absolute' as const,
    position: { x: twips(x), y: twips(y) },
    width: twips(width),
    height: twips(height),
    rule: HeightRule.ATLEAST,
    anchor: { horizontal: FrameAnchorType.PAGE, vertical: FrameAnchorType.PAGE },
  })

  /** The colour below the motto: some programs paint its frame white. */
  const shading = { type: ShadingType.CLEAR, color: 'auto', fill: { 7: colour(tint(style.themeColor, 9)), 12: accent }[template.look] ?? 'FFFFFF' }

  const margin = style.pageMargins * page.width / 210
  const looksOf = ({ size, colour: ink, isBold }: Label) => ({ size: halfPoints(size), color: colour(ink), bold: isBold })
  let bottom = isBeside ? head.y : margin
  /** Lines of the head as high as on the page, so that they meet what is drawn below them. */
  function lines(label: Label | undefined, texts: string[], options: Partial<IParagraphOptions> = {}, place = head, more: TextRun[] = []) {
    if (!label)
      return []
    if (place !== head)
      bottom = place.y
    const before = Math.max(0, label.y - bottom)
    bottom = label.y + label.height
    // Facts below one another stand a little apart.
    const leading = label.leading + (isBeside && place === head && texts.length > 1 ? label.size * 0.36 : 0)
    return texts.map((one, index) => new WordParagraph({
      alignment: isBeside ? AlignmentType.LEFT : [AlignmentType.CENTER, AlignmentType.LEFT, AlignmentType.RIGHT][style.composing],
      spacing: { before: index ? 0 : twips(before), after: 0, line: twips(leading), lineRule: LineRuleType.EXACT },
      ...isBeside ? { frame: frameAt(place), ...place !== head && { shading } } : { indent: { left: twips(head.x - body.x), right: twips(body.x + body.width - head.x - head.width) } },
      ...options,
      children: [new TextRun({ text: clean(one), ...label !== labels.name && looksOf(label) }), ...more],
    }))
  }

  const sameLine = labels.name && labels.job && labels.job.y < labels.name.y + labels.name.height / 2

  const factsOf = (list: typeof header.contacts) => {
    const texts = list.map(({ label, text }) => label ? `${label}${lang ? ': ' : '：'}${text}` : text)
    return isBeside ? texts : [texts.join('  |  ')]
  }

  const document = new Document({
    title: clean(header.name),
    styles: {
      default: {
        document: {
          run: { font: fontOf(style.fontFamily, lang).word, size: halfPoints(style.fontSize), color: colour(style.mainFontColor) },
          paragraph: { spacing: { line: twips(style.fontSize * style.lineHeight / (lang ? 10.6 : 10)), lineRule: LineRuleType.AT_LEAST } },
        },
        title: { run: labels.name && looksOf(labels.name) },
        heading1: {
          run: { size: halfPoints(style.fontSize * 1.25), bold: true, color: title.colour, characterSpacing: twips(style.titleLetterSpacing) },
          paragraph: { keepNext: true, spacing: { before: twips(style.moduleMargins), after: 30 }, ...title.paragraph },
        },
        heading2: { run: { size: halfPoints(style.fontSize) }, paragraph: { keepNext: true, spacing: { before: twips(style.moduleMargins * 0.45), after: 0 } } },
      },
    },
    numbering: {
      config: [
        { reference: 'dots', levels: levels(() => ({ format: LevelFormat.BULLET, text: '•' }), accent) },
        { reference: 'numbers', levels: levels(level => ({ format: LevelFormat.DECIMAL, text: `%${level + 1}.` }), accent) },
      ],
    },
    sections: [{
      properties: {
        titlePage: true,
        page: { size: paper, margin: { top: twips(margin), bottom: twips(margin), left: twips(body.x), right: paper.width - twips(body.x + body.width), header: 0, footer: 0 } },
      },
      headers: { first: new Header({ children: [] }), default: new Header({ children: [new WordParagraph({ children: [picture(papers[1], page, true)] })] }) },
      children: [
        new WordParagraph({
          spacing: { line: 20, lineRule: LineRuleType.EXACT },
          children: [picture(papers[0], page, true), ...pictures.map(({ bytes, ...box }) => picture(bytes, box))],
        }),
        ...lines(labels.name, [header.name], { heading: HeadingLevel.TITLE }, head, sameLine ? [new TextRun({ text: `\u2002${clean(header.job)}`, ...looksOf(labels.job!) })] : []),
        ...sameLine ? [] : lines(labels.job, [header.job]),
        ...lines(labels.contacts, factsOf(header.contacts)),
        ...lines(labels.details, factsOf(header.details)),
        ...lines(labels.motto, motto ? isBeside ? [motto.title, motto.text] : [`${motto.title}  ${motto.text}`] : [], {}, isBeside ? labels.motto : head),
        ...sections.flatMap(({ key, title: name, entries }, place) => [
          new WordParagraph({
            heading: HeadingLevel.HEADING_1,
            tabStops: [{ type: TabStopType.RIGHT, position: width }],
            children: title.write(clean(name)),
            ...!place && { spacing: { before: twips(Math.max(0, body.y - (isBeside ? margin : bottom))) } },
          }),
          ...entries.flatMap(one => key === 'skillOrCert' ? group(one) : entry(one)),
        ]),
      ],
    }],
  })
  return Packer.toBuffer(document)
}

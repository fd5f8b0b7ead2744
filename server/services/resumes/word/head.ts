import type { Fact, ResumeTree } from '@domain/resumes/paper/tree'
import type { IParagraphOptions } from 'docx'
import type { Box, Label, Scenery } from './scenery'
import { readable, tint } from '@domain/resumes/paper/colours'
import { lengthOf } from '@domain/resumes/paper/richText'
import { AlignmentType, ExternalHyperlink, FrameAnchorType, HeadingLevel, HeightRule, LineRuleType, Paragraph, ShadingType, TextRun } from 'docx'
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

/**
 * Who the resume is about, with lines as high as on the page, so that they meet what is drawn below them; and where
 * they end.
 */
export function headOf(
  { header, motto, style, lang, template }: ResumeTree,
  { labels, head, body }: Scenery,
  margin: number,
) {
  const isBeside = head.x >= body.x + body.width || head.x + head.width <= body.x
  /** The colour below the motto: some programs paint its frame white. */
  const shading = {
    type: ShadingType.CLEAR,
    color: 'auto',
    fill: colour({ 7: tint(style.themeColor, 9), 12: readable(style.themeColor) }[template.look] ?? '#FFFFFF'),
  }

  let bottom = isBeside ? head.y : margin
  function lines(
    label: Label | undefined,
    rows: Piece[][],
    options: Partial<IParagraphOptions> = {},
    place = head,
    more: TextRun[] = [],
  ) {
    if (!label)
      return []
    /** An address beside the sections gets smaller letters before it breaks in two. */
    const looksIn = (row: Piece[]) => {
      const whole = isBeside && row.some(({ link }) => link) ? place.width / lengthOf(row) / 1.05 : Infinity
      return label === labels.name ? {} : looksOf({ ...label, size: Math.min(label.size, whole) })
    }
    const written = (row: Piece[]) =>
      row.map(({ text, link }) => {
        const run = new TextRun({ text: clean(text), ...looksIn(row) })
        return link ? new ExternalHyperlink({ link, children: [run] }) : run
      })
    if (place !== head)
      bottom = place.y
    const before = Math.max(0, label.y - bottom)
    bottom = label.y + label.height
    // Facts below one another stand a little apart.
    const leading = label.leading + (isBeside && place === head && rows.length > 1 ? label.size * 0.36 : 0)
    return rows.map(
      (row, index) =>
        new Paragraph({
          alignment: isBeside
            ? AlignmentType.LEFT
            : [AlignmentType.CENTER, AlignmentType.LEFT, AlignmentType.RIGHT][style.composing],
          spacing: { before: index ? 0 : twips(before), after: 0, line: twips(leading), lineRule: LineRuleType.EXACT },
          ...(isBeside
            ? { frame: frameAt(place), ...(place !== head && { shading }) }
            : { indent: { left: twips(head.x - body.x), right: twips(body.x + body.width - head.x - head.width) } }),
          ...options,
          children: [...written(row), ...more],
        }),
    )
  }

  function factsOf(facts: Fact[]) {
    const rows = facts.map(({ label, text, link }): Piece[] => [
      ...(label ? [{ text: `${label}${lang ? ': ' : '：'}` }] : []),
      { text, link },
    ])
    return isBeside ? rows : [rows.flatMap((row, index) => (index ? [{ text: '  |  ' }, ...row] : row))]
  }
  const rowsOf = (...texts: string[]) => texts.map(text => [{ text }])

  const sameLine = labels.name && labels.job && labels.job.y < labels.name.y + labels.name.height / 2
  const paragraphs = [
    ...lines(
      labels.name,
      rowsOf(header.name),
      { heading: HeadingLevel.TITLE },
      head,
      sameLine ? [new TextRun({ text: `\u2002${clean(header.job)}`, ...looksOf(labels.job!) })] : [],
    ),
    ...(sameLine ? [] : lines(labels.job, rowsOf(header.job), { style: 'Subtitle' })),
    ...lines(labels.contacts, factsOf(header.contacts)),
    ...lines(labels.details, factsOf(header.details)),
    ...lines(
      labels.motto,
      motto ? (isBeside ? rowsOf(motto.title, motto.text) : rowsOf(`${motto.title}  ${motto.text}`)) : [],
      {},
      isBeside ? labels.motto : head,
    ),
  ]
  return { paragraphs, bottom: isBeside ? margin : bottom }
}

import type { Fact, ResumeTree } from '@domain/resumes/paper/tree'
import type { IParagraphOptions } from 'docx'
import type { Box, Label, Scenery } from './scenery'
import { readable, tint } from '@domain/resumes/paper/colours'
import { AlignmentType, FrameAnchorType, HeadingLevel, HeightRule, LineRuleType, Paragraph, ShadingType, TextRun } from 'docx'
import { clean, colour, halfPoints, twips } from './units'

export const looksOf = ({ size, colour: ink, isBold }: Label) => ({ size: halfPoints(size), color: colour(ink), bold: isBold })

/** A text that stands beside the sections is held there by a frame, as Word calls it; all others flow. */
const frameAt = ({ x, y, width, height }: Box) => ({
  type: 'absolute' as const,
  position: { x: twips(x), y: twips(y) },
  width: twips(width),
  height: twips(height),
  rule: HeightRule.ATLEAST,
  anchor: { horizontal: FrameAnchorType.PAGE, vertical: FrameAnchorType.PAGE },
})

/** Who the resume is about, with lines as high as on the page, so that they meet what is drawn below them; and where they end. */
export function headOf({ header, motto, style, lang, template }: ResumeTree, { labels, head, body }: Scenery, margin: number) {
  const isBeside = head.x >= body.x + body.width || head.x + head.width <= body.x
  /** The colour below the motto: some programs paint its frame white. */
  const shading = { type: ShadingType.CLEAR, color: 'auto', fill: colour({ 7: tint(style.themeColor, 9), 12: readable(style.themeColor) }[template.look] ?? '#FFFFFF') }

  let bottom = isBeside ? head.y : margin
  function lines(label: Label | undefined, texts: string[], options: Partial<IParagraphOptions> = {}, place = head, more: TextRun[] = []) {
    if (!label)
      return []
    if (place !== head)
      bottom = place.y
    const before = Math.max(0, label.y - bottom)
    bottom = label.y + label.height
    // Facts below one another stand a little apart.
    const leading = label.leading + (isBeside && place === head && texts.length > 1 ? label.size * 0.36 : 0)
    return texts.map((one, index) => new Paragraph({
      alignment: isBeside ? AlignmentType.LEFT : [AlignmentType.CENTER, AlignmentType.LEFT, AlignmentType.RIGHT][style.composing],
      spacing: { before: index ? 0 : twips(before), after: 0, line: twips(leading), lineRule: LineRuleType.EXACT },
      ...isBeside ? { frame: frameAt(place), ...place !== head && { shading } } : { indent: { left: twips(head.x - body.x), right: twips(body.x + body.width - head.x - head.width) } },
      ...options,
      children: [new TextRun({ text: clean(one), ...label !== labels.name && looksOf(label) }), ...more],
    }))
  }

  function factsOf(facts: Fact[]) {
    const texts = facts.map(({ label, text }) => label ? `${label}${lang ? ': ' : '：'}${text}` : text)
    return isBeside ? texts : [texts.join('  |  ')]
  }

  const sameLine = labels.name && labels.job && labels.job.y < labels.name.y + labels.name.height / 2
  const paragraphs = [
    ...lines(labels.name, [header.name], { heading: HeadingLevel.TITLE }, head, sameLine ? [new TextRun({ text: `\u2002${clean(header.job)}`, ...looksOf(labels.job!) })] : []),
    ...sameLine ? [] : lines(labels.job, [header.job]),
    ...lines(labels.contacts, factsOf(header.contacts)),
    ...lines(labels.details, factsOf(header.details)),
    ...lines(labels.motto, motto ? isBeside ? [motto.title, motto.text] : [`${motto.title}  ${motto.text}`] : [], {}, isBeside ? labels.motto : head),
  ]
  return { paragraphs, bottom: isBeside ? margin : bottom }
}

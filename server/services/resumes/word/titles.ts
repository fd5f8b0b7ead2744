/*
 * Turns the style of a resume's section titles into Word formatting: a text colour, borders or
 * shading for the paragraph, and a function that writes the text runs. A `bigTitle` of 0, 1 or 2
 * decides first; otherwise the `look` of the template does. `sectionsOf` calls `write` for each
 * title, and sets the tab stop at the right margin that lines beside a title run to.
 */
import type { ResumeTree } from '@domain/resumes/paper/tree'
import type { IBorderOptions, IParagraphStylePropertiesOptions } from 'docx'
import { readable, tint } from '@domain/resumes/paper/colours'
import { titleColoursOf } from '@domain/resumes/paper/titleColours'
import { BorderStyle, ShadingType, Tab, TextRun } from 'docx'
import { colour } from './units'

interface TitleForm {
  colour: string
  paragraph?: Pick<IParagraphStylePropertiesOptions, 'border' | 'shading'>
  write: (text: string) => TextRun[]
}

const filled = (fill: string) => ({ type: ShadingType.CLEAR, color: 'auto', fill })
/**
 * Word counts border sizes in eighths of a point and their distance from the text in points, so
 * the default 6 is 0.75 pt wide.
 */
const rule = (color: string, size = 6, space = 1, style: IBorderOptions['style'] = BorderStyle.SINGLE): IBorderOptions => ({ style, size, space, color })

/** Section titles in Word, as close as possible to the template, or to the style that the owner chose. */
export function titleForm({ style, template: { look } }: ResumeTree): TitleForm {
  const [accent, deep] = [colour(style.themeColor), colour(readable(style.themeColor))]
  // `tint` returns colours with a #, which Word files must not have.
  const [soft, line] = [9, 32].map(share => tint(style.themeColor, share).slice(1))
  const plain = (text: string) => [new TextRun(text)]
  /** Draws a line beside the title, at half the height of its letters, by striking through a tab. */
  const withLine = (write: TitleForm['write']) => (text: string) => [...write(text), new TextRun({ children: ['  ', new Tab()], strike: true, color: line })]
  // The no-break spaces widen the fill, so that it reaches past the first and last letter.
  const chip = (text: string) => [new TextRun({ text: `\u00A0${text}\u00A0`, color: 'FFFFFF', shading: filled(deep) })]
  const box = (text: string) => [new TextRun({ text: `\u00A0${text}\u00A0`, border: rule(accent, 6, 0) })]
  const form = (paragraph?: TitleForm['paragraph'], write: TitleForm['write'] = plain, colour = deep): TitleForm => ({ paragraph, write, colour })

  const custom = titleColoursOf(style)
  const [customText, customLine] = [colour(custom.text), colour(custom.line)]
  // There is no default here: any other value, or none, goes on to the template's `look`.
  switch (style.bigTitle) {
    case 0: return form({ border: { bottom: rule(customLine) } }, plain, customText)
    case 1: return form({ shading: filled(customLine) }, plain, customText)
    case 2: return form({ border: { left: rule(customLine, 36, 6) } }, plain, customText)
  }
  switch (look) {
    case 3: return form({ border: { left: rule(accent, 24, 6) }, shading: filled(soft) })
    case 4: return form({}, chip)
    case 5: return form({ border: { left: rule(accent, 48, 6) }, shading: filled(soft) })
    case 7: return form({}, text => [new TextRun({ text, underline: { type: 'thick', color: line } })])
    case 8: case 10: return form({ border: { left: rule(accent, 48, 6) } })
    case 9: return form({ border: { top: rule(colour(style.mainFontColor), 12, 4) } })
    // The chip comes first, then the struck-through tab, so the line starts after the filled text.
    case 12: return form({}, withLine(chip))
    case 13: return form({}, withLine(box))
    case 109: return form({ border: { bottom: rule(deep, 6, 1, BorderStyle.DOUBLE) } })
    case 111: return form({ border: { bottom: rule(line, 12) } })
    case 1: return form({ border: { bottom: rule(deep) } })
    default: return form({}, withLine(plain))
  }
}

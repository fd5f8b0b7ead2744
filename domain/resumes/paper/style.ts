import type { Lang, ResumeStyle } from '../../records'
import { newResume } from '../newResume'
import { fontOf, largestSize } from './fonts'

const isColour = (value: unknown) => /^#(?:[\da-f]{3}|[\da-f]{6})$/i.test(String(value))
const isNumber = (field: string) => typeof newResume[field as keyof typeof newResume] === 'number'
const isSet = (value: unknown) => value !== undefined && value !== null && value !== ''

/** Adds default values for missing settings, and limits the font size to what the font allows. */
export function withStyle<T extends Partial<ResumeStyle> & { lang: Lang }>(resume: T) {
  const settings: Partial<ResumeStyle> = Object.fromEntries(Object.entries(resume)
    .filter(([field, value]) => isSet(value) && (!field.endsWith('Color') || isNumber(field) || isColour(value)))
    .map(([field, value]) => [field, typeof value === 'string' && isNumber(field) ? Number(value) || 0 : value]))
  const style = { ...newResume, moduleMargins: settings.lineHeight ?? newResume.lineHeight, ...settings }
  const fontFamily = fontOf(style.fontFamily, resume.lang).id
  const fontSize = Math.min(style.fontSize, largestSize(fontFamily))
  return { ...style, fontFamily, fontSize } as unknown as T & ResumeStyle
}

/** CSS line height. It is smaller for English, as Latin letters leave more white space between the lines. */
export const leadingOf = ({ lineHeight }: Pick<ResumeStyle, 'lineHeight'>, lang: Lang) => lineHeight / (lang === 1 ? 10.6 : 10)

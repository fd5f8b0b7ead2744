import type { Lang, ResumeStyle } from '../../records'
import { newResume } from '../newResume'

const isColour = (value: unknown) => /^#(?:[\da-f]{3}|[\da-f]{6})$/i.test(String(value))
const isNumber = (field: string) => typeof newResume[field as keyof typeof newResume] === 'number'
const isSet = (value: unknown) => value !== undefined && value !== null && value !== ''

/** The resume with every setting that it lacks. A stored 0 is a choice and stays. */
export function withStyle<T extends Partial<ResumeStyle>>(resume: T) {
  const given: Partial<ResumeStyle> = Object.fromEntries(Object.entries(resume)
    .filter(([field, value]) => isSet(value) && (!field.endsWith('Color') || isNumber(field) || isColour(value)))
    .map(([field, value]) => [field, typeof value === 'string' && isNumber(field) ? Number(value) || 0 : value]))
  return { ...newResume, moduleMargins: given.lineHeight ?? newResume.lineHeight, ...given } as unknown as T
    & ResumeStyle
}

/** Height of a line, in letters. Latin ones leave more white between their lines than Chinese characters. */
export const leadingOf = ({ lineHeight }: Pick<ResumeStyle, 'lineHeight'>, lang: Lang) => lineHeight / (lang === 1 ? 10.6 : 10)

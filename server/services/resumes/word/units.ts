import { tint } from '@domain/resumes/paper/colours'

/** Word measures lengths in twentieths of a point, and font sizes in half points. */
export const twips = (px: number) => Math.round(px * 15)
export const halfPoints = (px: number) => Math.round(px * 1.5)

/** The languages for the spell check: `eastAsia` is for Chinese characters. */
export const language = { value: 'en-US', eastAsia: 'zh-CN' }

/** Colours in Word files have six digits, without #. */
export const colour = (hex: string) => tint(hex, 100).slice(1)

/** Removes control characters, which pasted texts may have and Word files must not. */
// eslint-disable-next-line no-control-regex
export const withoutControlCharacters = (text: string) => text.replace(/[\u0000-\u0008\v\f\u000E-\u001F\uFFFE\uFFFF]/g, '')

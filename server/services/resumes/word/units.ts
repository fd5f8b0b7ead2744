import { tint } from '@domain/resumes/paper/colours'

/** Word counts in twentieths of a point, and letters in halves of one. */
export const twips = (px: number) => Math.round(px * 15)
export const halfPoints = (px: number) => Math.round(px * 1.5)

/** In which spelling is checked, as Word counts it: of what is Chinese, and of all else. */
export const language = { value: 'en-US', eastAsia: 'zh-CN' }

/** Word knows colours of six digits only. */
export const colour = (hex: string) => tint(hex, 100).slice(1)

/** Without the characters that a pasted text may hold and a Word file may not. */
// eslint-disable-next-line no-control-regex
export const clean = (text: string) => text.replace(/[\u0000-\u0008\v\f\u000E-\u001F\uFFFE\uFFFF]/g, '')

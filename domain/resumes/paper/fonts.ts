import type { Lang } from '../../records'

export interface Font {
  id: number
  lang: Lang
  name: string
  /** CSS `font-family` on screen and in PDFs: similar free fonts that come with the app. */
  faces: string
  /** Weight of normal text, if it isn't 400. */
  weight?: number
  /** Font name in Word documents, which don't include the fonts themselves. */
  word: string
  /** Fallback in Word documents: a similar font that comes with Word. */
  wordFallback?: string
}

/** The fonts for resumes. `fontFamily` refers to their ids. */
export const fonts: readonly Font[] = [
  { id: 0, lang: 0, name: '微软雅黑', faces: '"Open Sans", "Noto Sans SC"', word: 'Microsoft YaHei' },
  { id: 1, lang: 0, name: '思源黑体', faces: '"Noto Sans SC"', word: 'Source Han Sans CN', wordFallback: 'Microsoft YaHei' },
  { id: 2, lang: 0, name: '思源宋体', faces: '"Noto Serif SC"', word: 'Source Han Serif CN', wordFallback: 'SimSun' },
  { id: 3, lang: 0, name: '华文楷体', faces: '"LXGW WenKai"', word: 'STKaiti', wordFallback: 'KaiTi' },
  { id: 4, lang: 0, name: 'Droid Sans Fallback', faces: '"Noto Sans SC"', weight: 300, word: 'Droid Sans Fallback', wordFallback: 'Microsoft YaHei' },
  { id: 10, lang: 1, name: 'Arial', faces: 'Arimo', word: 'Arial' },
  { id: 11, lang: 1, name: 'Helvetica', faces: '"Inter Tight"', word: 'Helvetica', wordFallback: 'Arial' },
  { id: 12, lang: 1, name: 'Palatino', faces: 'Gelasio', word: 'Palatino Linotype', wordFallback: 'Palatino' },
  { id: 13, lang: 1, name: 'Times New Roman', faces: 'Tinos', word: 'Times New Roman' },
]

/** The font with this id, or the default font of the language. */
export const fontOf = (id: number, lang: Lang) =>
  fonts.find(font => font.id === id && font.lang === lang) ?? fonts.find(font => font.lang === lang)!

/** The largest size in px at which the lines of a font don't overlap. */
export const largestSize = (fontFamily: number) => fontFamily === 0 ? 14 : [1, 2, 11, 12].includes(fontFamily) ? 15 : 16

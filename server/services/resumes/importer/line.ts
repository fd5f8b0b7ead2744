import { listSign } from '@domain/richText'
import { cleaned } from './clean'
import { inOneLanguage } from './labels'

/** One line of a document as a reader sees it. */
export interface Line {
  /** What stands apart on the line: columns of a table, a date at the right end. */
  cells: string[]
  /** Marked or numbered as one of several points. */
  isPoint: boolean
  /** How far in a list below another one it stands. */
  depth?: number
  text: string
  /**
   * What the document itself says of the line: who it is about and what they look for, a section, an entry, or more
   * of its heading.
   */
  part?: 'name' | 'job' | 'section' | 'entry' | 'title'
  /** Its letters and their size, where the document tells: headings of one kind have the same. */
  look?: string
  /** The sign that stands before it, or the kind of its number. */
  sign?: string
}

const point = new RegExp(`^\\s*(?:(?![–—]\\S)${listSign}|\\d{1,2}(?:[、)）](?!\\d{1,2}(?:年级|[月班]))|\\.(?!\\d)|\\.(?=\\d{4}[年./]))|[（([]\\d{1,2}[）)\\]]|[\\u2460-\\u2473])\\s*`)

/** Stands before a point for each list that it is nested in. */
export const nested = '\u2001'

/** "第1页 / 共2页", "Page 2", "- 3 -" */
export const isPageNumber = (text: string) => /\bPage \d+ \/ \d+$/.test(text)
  || (/\d/.test(text) && !/\d{4}/.test(text) && !text.replace(/[第页共\s\d\p{Co}/|·–—\-]|page|of/giu, ''))

const phones = [
  '1[3-9]\\d[\\s-]?\\d{4}[\\s-]?\\d{4}',
  '\\d{3,4}-\\d{7,8}',
  '\\(?\\d{3}\\)?[\\s.-]\\d{3}[\\s.-]\\d{4}',
  '\\+\\d{1,3}[\\s-]?\\d{2}',
  '0\\d{4} \\d{6}',
]
/** Whether a text tells how to reach somebody. */
export const tellsContact = (text: string) => new RegExp(`@|${phones.map(phone => `(?<!\\d)${phone}`).join('|')}`).test(text)

/** "■ 工作经历", "【证书】", "二、获奖" */
function signOf(text: string) {
  const [, sign, number] = /^\s*(?:([^\p{L}\p{N}\s+"'“(（《])|([一二三四五六七八九十]+、))/u.exec(text) ?? []
  return number ? '一' : sign
}

/** "姓" and "名：李华", so far apart that they seem to be two columns */
const isHalf = (cell = '', next = '') => /^\s*[\u4E00-\u9FFF]\s*$/.test(cell) && /^\s*[\u4E00-\u9FFF]\s*[:：]/.test(next)

export function line(cells: string[]): Line {
  const filled = cells
    .flatMap(cell => cell.split(/\t| ?(?:\.{6,}|…{3,}) ?/))
    .map((cell, index, all) => isHalf(all[index - 1], cell) ? all[index - 1] + cell : cell)
    .filter((cell, index, all) => !isHalf(cell, all[index + 1]?.replace(cell, '')))
    .flatMap(cell =>
      cleaned(cell).split(/\u3000{2,}| {3,}|(?<=[\u4E00-\u9FFF）)\da-z]) {2}(?=\S)/i),
    )
    .map(cell => inOneLanguage(cell.replace(/\s+/g, ' ').trim()))
    .filter(Boolean)
  const isPoint = point.test(`${filled[0] ?? ''} `)
  const own = isPoint ? [`${filled[0]} `.replace(point, '').trim(), ...filled.slice(1)].filter(Boolean) : filled
  const depth = cells[0]?.split(nested).length - 1
  const sign = signOf(filled[0] ?? '')
  return { cells: own, isPoint, text: own.join(' '), ...sign && { sign }, ...isPoint && depth && { depth } }
}

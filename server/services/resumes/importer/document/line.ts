import { listSign } from '@domain/richText'
import { withoutTranslation } from '../words/labels'
import { cleaned } from './clean'

/** A line of a document, as a reader sees it. */
export interface Line {
  /** Texts that stand apart from each other: columns of a table, or a date at the right margin. */
  cells: string[]
  /** Whether the line is a list item, with a bullet or a number. */
  isPoint: boolean
  /** For a list item: how many other lists its list is nested in. */
  depth?: number
  /** All cells, separated by spaces. */
  text: string
  /**
   * What the line is according to marks in the document itself: the person's name or wanted job, the title of a
   * section, the heading of an entry, or the rest of that heading.
   */
  markedAs?: 'name' | 'job' | 'section' | 'entry' | 'title'
  /** Identifies the format of the line, such as its font and size, if known. Headings of the same kind share it. */
  format?: string
  /** The sign before the line, such as ■. Headings often share a sign. Numbers such as 二、 are all stored as 一. */
  sign?: string
}

/** The sign before a list item: "•", "1.", "（2）", "③". In "1.5年经验" and "3、4月", the number belongs to the text. */
const pointSign = new RegExp(`^\\s*(?:(?![–—]\\S)${listSign}|\\d{1,2}(?:[、)）](?!\\d{1,2}(?:年级|[月班]))|\\.(?!\\d)|\\.(?=\\d{4}[年./]))|[（([]\\d{1,2}[）)\\]]|[\\u2460-\\u2473])\\s*`)

/** This character precedes an item of a nested list, once for each level. */
export const nestingMark = '\u2001'

/** A page number: "第1页 / 共2页", "Page 2", "- 3 -". */
export const isPageNumber = (text: string) => /\bPage \d+ \/ \d+$/.test(text)
  || (/\d/.test(text) && !/\d{4}/.test(text) && !text.replace(/[第页共\s\d\p{Co}/|·–—\-]|page|of/giu, ''))

/** The sign before a line: "■ 工作经历", "【证书】", "二、获奖". */
function signOf(text: string) {
  const [, sign, number] = /^\s*(?:([^\p{L}\p{N}\s+"'“(（《])|([一二三四五六七八九十]+、))/u.exec(text) ?? []
  return number ? '一' : sign
}

/** Whether spaces have split a label into two columns: "姓" and "名：李华". */
const isSplitLabel = (cell = '', next = '') => /^\s*[\u4E00-\u9FFF]\s*$/.test(cell) && /^\s*[\u4E00-\u9FFF]\s*[:：]/.test(next)

/** Cleans the texts of a line, and splits them where wide spaces separate them. */
export function toLine(cells: string[]): Line {
  const filled = cells
    .flatMap(cell => cell.split(/\t| ?(?:\.{6,}|…{3,}) ?/))
    .map((cell, index, all) => isSplitLabel(all[index - 1], cell) ? all[index - 1] + cell : cell)
    .filter((cell, index, all) => !isSplitLabel(cell, all[index + 1]?.replace(cell, '')))
    .flatMap(cell =>
      cleaned(cell).split(/\u3000{2,}| {3,}|(?<=[\u4E00-\u9FFF）)\da-z]) {2}(?=\S)/i),
    )
    .map(cell => withoutTranslation(cell.replace(/\s+/g, ' ').trim()))
    .filter(Boolean)
  const isPoint = pointSign.test(`${filled[0] ?? ''} `)
  const content = isPoint ? [`${filled[0]} `.replace(pointSign, '').trim(), ...filled.slice(1)].filter(Boolean) : filled
  const depth = cells[0]?.split(nestingMark).length - 1
  const sign = signOf(filled[0] ?? '')
  return { cells: content, isPoint, text: content.join(' '), ...sign && { sign }, ...isPoint && depth && { depth } }
}

/** The cells of a line, separated by tabs. */
export const withTabs = ({ cells }: Line) => cells.join('\t')

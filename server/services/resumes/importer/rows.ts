import type { Topic } from './headings'
import { sections } from '@domain/resumes/sections'
import { isLonePeriod, periodIn } from './dates'
import { isSection, topicOf } from './headings'
import { factNamed, fieldNamed } from './labels'

/** Without the small pictures and marks that stand before a text. */
const plain = (text: string) => text.replace(/\p{Co}/gu, '')

/** "外语水平 | CET-4 | 计算机水平 | 二级" */
export const isTwoTitles = ({ length, 0: first, 2: second }: string[]) => length === 4
  && [first, second].every(title => isSection(topicOf(title)) && !fieldNamed(title))

/**
 * Whether a row begins with the title of what stands beside it. "工作经验 | 5年" tells how much of it there is, "学历 |
 * 高中" which, and "职称 | 工程师 | 电话 | 13900000000" is one of several details.
 */
export function beginsByTitle(cells: string[]) {
  const [title, beside = '', ...others] = cells
  if (isTwoTitles(cells))
    return false
  const topic = topicOf(title)
  const isDetail = !factNamed(beside) && others.some((cell, index) => index % 2 === 0 && !!fieldNamed(cell))
  const isTold = !/^\d{1,2} ?年.{0,6}$|^[无有]$/.test(beside)
  return (topic === 'none' && !fieldNamed(title)) || (isSection(topic) && isTold && !isDetail
    && (!/^(?:最高)?学历$|程度$/.test(title) || !!periodIn(beside)?.period.startTime))
}

/** A period that is broken in a narrow cell, with its dash or without one, and a label that is written downwards. */
function inOneLine(cell: string[]) {
  const texts = cell.map(text => plain(text).trim())
  const whole = texts.every(text => text.length === 1)
    ? texts.join('')
    : [texts.join(''), texts.filter(text => text.length > 1).join('-')].find(isLonePeriod)
  return cell.length > 1 && whole ? [whole] : cell
}

/** What stands above the titles of columns tells of the person, on whichever side. */
function personFirst(columns: string[][]) {
  const parts = columns.map((column) => {
    const title = column.findIndex(text => isSection(topicOf(text)))
    return title < 0 ? [column, []] : [column.slice(0, title), column.slice(title)]
  })
  return [...parts.flatMap(([head]) => head), ...parts.flatMap(([, sections]) => sections)]
}

const bare = (cell: string[] = []) => plain(cell.join('')).replace(/\s/g, '')

/** What a row names: "项目名称 | 座椅骨架开发" begins a project, and the rows below it tell of that one. */
export function entryNamed([first, beside]: string[][]): Topic | undefined {
  const [, kind = ''] = /^(.{2,4})(?:名称|[一二三四五六七八九十\d])(?:[:：]|$)/.exec(bare(first)) ?? []
  const topic = factNamed(bare(beside)) ? undefined : topicOf(kind)
  return isSection(topic) && sections[topic].form === 'dated' ? topic : undefined
}

/** 项目职责 and 项目背景 below that, and 改善效果, which nobody here knows */
const tellsOf = (entry: Topic, title: string) => factNamed(title) === 'text'
  || (/^[\u4E00-\u9FFF]{2,8}[:：]?$/.test(title) && !factNamed(title) && !fieldNamed(title) && [entry, undefined].includes(topicOf(title)))

/**
 * The lines of a table's row: its cells side by side, or one below the other where the table only arranges the page. A
 * section may stand beside its title, which is often written downwards. Below the name of an `entry`, 项目背景 and
 * 项目业绩 begin none.
 */
export function linesOfRow(given: string[][], entry?: Topic): string[] {
  const cells = given.map(cell => inOneLine(cell.filter(text => text.trim())))
  const first = cells.findIndex(cell => cell.length)
  const others = cells.slice(first + 1)
  const title = bare(cells[first])
  const [texts = [], ...more] = others.filter(cell => cell.length)
  // "工作内容" beside "1、排班" and "2、对账": the first one is a point, too.
  const isBelow = entry && !entryNamed(given)
  const isLabel = isBelow ? tellsOf(entry, title) : texts.length > 1 && factNamed(title) === 'text'
  if (isLabel && texts.length && !more.length) {
    const label = `${title.replace(/[:：]$/, '')}：`
    return texts.length > 1 ? [label, ...texts] : [label + texts[0]]
  }
  const beginnings = others.flatMap(cell => cell.slice(0, 1)).map(plain)
  if (beginnings.length && beginsByTitle([title, ...beginnings]))
    return [title, ...linesOfRow(others)]
  // A form asks for the 简历 of somebody, too.
  const [beside = ''] = others.flat()
  if (/^(?:个人|本人|主要)?简历$/.test(title) && (factNamed(beside) === 'when' || periodIn(beside)?.period.startTime))
    return ['工作简历', ...linesOfRow(others)]
  const isLayout = cells.filter(cell => cell.length > 1).length > 1
  return isLayout ? personFirst(cells) : [cells.map(([text = '']) => text).join('\t'), ...cells.flatMap(cell => cell.slice(1))]
}

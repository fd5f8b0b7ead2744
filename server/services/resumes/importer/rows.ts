import { isLonePeriod, periodIn } from './dates'
import { isSection, topicOf } from './headings'
import { factNamed, fieldNamed } from './labels'
import { line } from './line'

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
  // "技术栈 | Vue" tells of a project.
  const topic = factNamed(title) === 'more' ? undefined : topicOf(title)
  const isDetail = !factNamed(beside) && others.some((cell, index) => index % 2 === 0 && !!fieldNamed(cell))
  const isTold = !/^\d{1,2} ?年.{0,6}$|^[无有]$/.test(beside)
  return (topic === 'none' && !fieldNamed(title)) || (isSection(topic) && isTold && !isDetail
    && (!/^(?:最高)?学历$|程度$/.test(title) || !!periodIn(beside)?.period.startTime))
}

/** A period or a label that a narrow cell breaks, and one that is written downwards: "毕业院校" above "及专业" */
function inOneLine(cell: string[]) {
  const texts = cell.map(text => plain(text).trim())
  const isWhole = (text: string) => isLonePeriod(text) || !!fieldNamed(text) || !!factNamed(text)
  const whole = texts.every(text => text.length === 1)
    ? texts.join('')
    : [texts.join(''), texts.filter(text => text.length > 1).join('-')].find(isWhole)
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

/**
 * The lines of a table's row: its cells side by side, or one below the other where the table only arranges the page. A
 * section may stand beside its title, which is often written downwards.
 */
export function linesOfRow(given: string[][]): string[] {
  const cells = given.map(cell => inOneLine(cell.filter(text => text.trim())))
  const first = cells.findIndex(cell => cell.length)
  const others = cells.slice(first + 1)
  const title = plain(cells[first]?.join('') ?? '').replace(/(?<=[\u4E00-\u9FFF：:])\s+/g, '').trim()
  const beginnings = others.flatMap(cell => cell.slice(0, 1)).map(plain)
  if (beginnings.length && beginsByTitle([title, ...beginnings]))
    return [title, ...linesOfRow(others)]
  // "工作内容" and "改善效果" stand above the list beside them.
  if (cells[first]?.length === 1 && beginnings.length === 1 && others.flat().length > 1 && line(beginnings).isPoint)
    return [factNamed(title) ? `${title.replace(/[:：]$/, '')}：` : cells[first][0], ...others.flat()]
  // A form asks for the 简历 of somebody, too.
  const [beside = ''] = others.flat()
  if (/^(?:个人|本人|主要)?简历$/.test(title) && (factNamed(beside) === 'when' || periodIn(beside)?.period.startTime))
    return ['工作简历', ...linesOfRow(others)]
  const isLayout = cells.filter(cell => cell.length > 1).length > 1
  return isLayout ? personFirst(cells) : [cells.map(([text = '']) => text).join('\t'), ...cells.flatMap(cell => cell.slice(1))]
}

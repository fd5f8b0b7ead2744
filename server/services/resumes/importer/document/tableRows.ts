import { isLonePeriod, periodIn } from '../words/dates'
import { isSection, topicOf } from '../words/headings'
import { entryFieldFor, personFieldFor } from '../words/labels'
import { toLine } from './line'

/** Removes icons. */
const withoutIcons = (text: string) => text.replace(/\p{Co}/gu, '')

/** Two titles in one row, each with its text: "外语水平 | CET-4 | 计算机水平 | 二级". */
export const isTwoTitles = ({ length, 0: first, 2: second }: string[]) => length === 4
  && [first, second].every(title => isSection(topicOf(title)) && !personFieldFor(title))

/**
 * Whether a row begins with the title of a section. "工作经验 | 5年", "学历 | 高中" and "职称 | 工程师 | 电话 | 13900000000"
 * are details of the person.
 */
export function beginsWithTitle(cells: string[]) {
  const [title, nextCell = '', ...others] = cells
  if (isTwoTitles(cells))
    return false
  // "技术栈 | Vue" belongs to a project.
  const topic = entryFieldFor(title) === 'more' ? undefined : topicOf(title)
  const isDetail = !entryFieldFor(nextCell) && others.some((cell, index) => index % 2 === 0 && !!personFieldFor(cell))
  const isText = !/^\d{1,2} ?年.{0,6}$|^[无有]$/.test(nextCell)
  return (topic === 'none' && !personFieldFor(title)) || (isSection(topic) && isText && !isDetail
    && (!/^(?:最高)?学历$|程度$/.test(title) || !!periodIn(nextCell)?.period.startTime))
}

/** Joins a period or a label that a narrow cell has broken ("毕业院校" above "及专业"), and vertical text. */
function joinBroken(cell: string[]) {
  const texts = cell.map(text => withoutIcons(text).trim())
  const isWhole = (text: string) => isLonePeriod(text) || !!personFieldFor(text) || !!entryFieldFor(text)
  const joined = texts.every(text => text.length === 1)
    ? texts.join('')
    : [texts.join(''), texts.filter(text => text.length > 1).join('-')].find(isWhole)
  return cell.length > 1 && joined ? [joined] : cell
}

/** Moves the lines above the first section title of each column to the front, as these lines are about the person. */
function personFirst(columns: string[][]) {
  const parts = columns.map((column) => {
    const title = column.findIndex(text => isSection(topicOf(text)))
    return title < 0 ? [column, []] : [column.slice(0, title), column.slice(title)]
  })
  return [...parts.flatMap(([head]) => head), ...parts.flatMap(([, sections]) => sections)]
}

/**
 * The lines of a table row: its cells side by side, or one below the other if the table is only used for the layout. A
 * section may stand beside its title, which is often vertical.
 */
export function linesOfRow(paragraphs: string[][]): string[] {
  const cells = paragraphs.map(cell => joinBroken(cell.filter(text => text.trim())))
  const first = cells.findIndex(cell => cell.length)
  const others = cells.slice(first + 1)
  const title = withoutIcons(cells[first]?.join('') ?? '').replace(/(?<=[\u4E00-\u9FFF：:])\s+/g, '').trim()
  const beginnings = others.flatMap(cell => cell.slice(0, 1)).map(withoutIcons)
  if (beginnings.length && beginsWithTitle([title, ...beginnings]))
    return [title, ...linesOfRow(others)]
  // Titles such as "工作内容" and "改善效果" go above the list beside them.
  if (cells[first]?.length === 1 && beginnings.length === 1 && others.flat().length > 1 && toLine(beginnings).isPoint)
    return [entryFieldFor(title) ? `${title.replace(/[:：]$/, '')}：` : cells[first][0], ...others.flat()]
  // In forms, the work history may be called 简历.
  const [nextCell = ''] = others.flat()
  if (/^(?:个人|本人|主要)?简历$/.test(title) && (entryFieldFor(nextCell) === 'when' || periodIn(nextCell)?.period.startTime))
    return ['工作简历', ...linesOfRow(others)]
  const isLayout = cells.filter(cell => cell.length > 1).length > 1
  return isLayout ? personFirst(cells) : [cells.map(([text = '']) => text).join('\t'), ...cells.flatMap(cell => cell.slice(1))]
}

import { isLonePeriod, periodIn } from './dates'
import { isSection, topicOf } from './headings'

/** Without the small pictures and marks that stand before a text. */
const plain = (text: string) => text.replace(/\p{Co}/gu, '')

/**
 * Whether a text is the title of what stands beside it. "工作经验 | 5年" tells how much of it there is, "学历 | 高中" which.
 */
export const isSectionTitle = (text: string, beside: string) => text.length <= 8
  && isSection(topicOf(text)) && !/^\d{1,2} ?年|^[无有]$/.test(beside)
  && (!/^(?:最高)?学历$|程度$/.test(text) || !!periodIn(beside)?.period.startTime)

/** A period that is broken in a narrow cell, with its dash or without one. */
function inOneLine(cell: string[]) {
  const texts = cell.map(text => plain(text).trim())
  const whole = [texts.join(''), texts.filter(text => text.length > 1).join('-')].find(isLonePeriod)
  return cell.length > 1 && whole ? [whole] : cell
}

/** What stands above the titles of columns tells of the person, on whichever side. */
function personFirst(columns: string[][]) {
  const parts = columns.map((column) => {
    const title = column.findIndex(text => isSection(topicOf(text)))
    return title < 0 ? [column, []] : [column.slice(0, title), column.slice(title)]
  })
  return parts.some(([, sections]) => sections.length)
    ? [...parts.flatMap(([head]) => head), ...parts.flatMap(([, sections]) => sections)]
    : columns.flat()
}

/**
 * The lines of a table's row: its cells side by side, or one below the other where the table only arranges the page. A
 * section may stand beside its title, which is often written downwards.
 */
export function linesOfRow(given: string[][]): string[] {
  const cells = given.map(cell => inOneLine(cell.filter(text => text.trim())))
  const first = cells.findIndex(cell => cell.length)
  const others = cells.slice(first + 1)
  const title = plain(cells[first]?.join('') ?? '').replace(/\s/g, '')
  if (others.some(cell => cell.length) && isSectionTitle(title, others.flat()[0]))
    return [title, ...linesOfRow(others)]
  const isLayout = cells.filter(cell => cell.length > 1).length > 1
  return isLayout ? personFirst(cells) : [cells.map(([text = '']) => text).join('\t'), ...cells.flatMap(cell => cell.slice(1))]
}

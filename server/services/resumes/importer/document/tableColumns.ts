import type { Line } from './line'
import { topicOf } from '../words/headings'
import { entryFieldFor, personFieldFor, splitLabel } from '../words/labels'
import { isHeader, isIrrelevant } from './forms'

/** Whether a cell is a label with its value in the next cell. */
const hasColon = (cell = '') => /[:：]$/.test(cell)

/** Joins labels with the value in the next cell: "职位：" and "会计". */
const joinValues = (cells: string[]) => cells.flatMap((cell, index) => {
  if (hasColon(cell) || !hasColon(cells[index - 1]))
    return hasColon(cell) && index + 1 < cells.length && !hasColon(cells[index + 1]) ? [] : [cell]
  return [cells[index - 1] + cell]
})

/** Whether a column only concerns employers: reasons for leaving, salaries, references. */
const isForEmployer = (name: string) => isIrrelevant(name) || ['expectSalary', 'phone'].includes(personFieldFor(name) ?? '')

/** Adds the name of its column to a cell, as a label: "职务：店长". */
const withLabel = (name: string, cell: string) =>
  entryFieldFor(name) === 'when' || splitLabel(name).length > 1 ? cell : `${name}：${cell}`

/** The cells of a table's row, with the names of their columns. */
function labelCells(names: string[], cells: string[]) {
  // If no column is known to hold the entry's name, the first unknown column has the name: "时间 | 培训内容 | 培训机构".
  const title = names.some(name => entryFieldFor(name) === 'name') ? undefined : names.find(name => !entryFieldFor(name))
  const values = cells.flatMap((cell, index) =>
    isForEmployer(names[index]) ? [] : names[index] === title ? cell : withLabel(names[index], cell))
  // Two columns make up the period: "开始时间 | 结束时间 | 单位".
  const isPeriod = names.slice(0, 2).every(name => entryFieldFor(name) === 'when')
  return isPeriod ? [values.slice(0, 2).join('-'), ...values.slice(2)] : values
}

/** Whether a line is only the name of a column. */
const isColumnName = ({ cells, markedAs }: Line) =>
  !markedAs && cells.length === 1 && !!entryFieldFor(cells[0]) && !hasColon(cells[0])

/**
 * Turns the names of a table's columns into labels in its rows: "2019-2022 | 麦田公司 | 会计" below "时间 | 单位 | 职务" becomes
 * "2019-2022 | 单位：麦田公司 | 职务：会计". In other lines, a label is joined with the value in the next cell.
 */
export function labelColumns(lines: Line[]): Line[] {
  /** The columns of the current table. */
  let names: string[] = []
  const namesFrom = (index: number) => index >= 0 && lines.slice(index, index + 3).filter(isColumnName).length === 3
  return lines.flatMap((line, index) => {
    // Where each cell has its own line, the column names follow one another.
    if (namesFrom(index) || namesFrom(index - 1) || namesFrom(index - 2))
      return []
    if (isHeader(line.cells, lines[index + 1]?.cells)
      && line.cells.every(cell => entryFieldFor(cell) || !personFieldFor(cell) || isForEmployer(cell))) {
      names = line.cells
      return []
    }
    if (line.markedAs)
      return [line]
    if (line.cells.length === 1 && topicOf(line.text))
      names = []
    // Columns that only concern employers may be empty.
    const minLength = names.findLastIndex(name => !isForEmployer(name)) + 1
    const isInTable = line.cells.length >= minLength && line.cells.length <= names.length && !line.isPoint
    const cells = isInTable ? labelCells(names, line.cells) : joinValues(line.cells)
    return [{ ...line, cells, text: cells.join(' ') }]
  })
}

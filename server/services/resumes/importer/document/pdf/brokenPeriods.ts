import type { PartTopic } from '../../words/headings'
import type { Line } from '../line'
import { sections } from '@domain/resumes/sections'
import { isLonePeriod, isoMonthOf } from '../../words/dates'
import { isSection } from '../../words/headings'
import { toLine } from '../line'

/** A cell whose period isn't complete, maybe with a name: "2022.09-", "Sep 2022 - Leeds City Hospital". */
const openPeriod = /^((?:[A-Z][a-z]{2,8}\.? )?(?:19|20)\d{2}(?:\S*至|\S* ?[-–—~](?: 至)?))(?: ((?!(?:[A-Z][a-z]{2,8}\.? )?(?:19|20)\d{2}|Present|至今|现在|今)\S.*))?$/
/** The end of a period, maybe with a name: "2026.06", "至今 会计". */
const endOfPeriod = /^((?:(?:[A-Z][a-z]{2,8}\.? )?(?:19|20)\d{2}|Present|至今|现在|今)\S*)(?: (\S.*))?$/
/** A line whose period ends in the next line: "麦田公司 会计 2019.03-". */
const endsOpen = /(?:19|20)\d{2}(?:[年./-]\d{1,2}月?)? ?[-–—~至]$/
/** Whether the period at the end of a line is only complete with the next line. */
export const isPeriodContinued = (text: string, next: string) => endsOpen.test(text) && endOfPeriod.test(next)

const isMonth = (text: string) => /^(?:19|20)\d{2}[年./-]\d{1,2}月?$/.test(text)

/**
 * Joins a period that is broken in a narrow column: "2022.09-" and "2026.06". The name of the entry may be between
 * them. The end moves up to the start, and the rest of its row is returned.
 */
export function joinPeriod(cells: string[], lines: Line[]): string[] {
  const isOpen = ([line]: Line[]) => !!line && openPeriod.test(line.cells[0])
  const [begun, between] = [lines.slice(-1), lines.slice(-2)].find(isOpen) ?? []
  const ended = begun && endOfPeriod.exec(cells[0].replace(/\s+/g, ' ').trim())
  if (!begun || !ended)
    return cells
  const [, start, more = ''] = openPeriod.exec(begun.cells[0])!
  Object.assign(begun, toLine([start + ended[1], more, ...begun.cells.slice(1), ...between?.cells ?? []]))
  if (between)
    lines.pop()
  return [ended[2] ?? '', ...cells.slice(1)]
}

/**
 * Joins a period beside a drawn timeline, where "2021.09" and "至今" stand below each other without a dash. The end
 * moves up to the start in the line above, `last`, and the rest of the row is returned.
 */
export function joinTimeline(cells: string[], topic?: PartTopic, last?: Line): string[] {
  const [start = '', ...more] = last?.cells ?? []
  // In a list of certificates or trainings, the next month begins another entry.
  const isSingle = isSection(topic) && (topic === 'custom' || sections[topic].form !== 'dated')
  const isLater = isMonth(cells[0]) && cells.length > 1 && isoMonthOf(cells[0]) > isoMonthOf(start)
  const isEnd = /^(?:至今|现在|今)$/.test(cells[0]) || (isLater && !isSingle)
  const isYears = [start, cells[0]].every(cell => /^(?:19|20)\d{2}$/.test(cell)) && cells.length === 1 && cells[0] > start
  // The dash is in the second line: "2021.09" and "- 至今".
  const isRest = !last?.isPoint && /^[-–—~]/.test(cells[0]) && isLonePeriod(start + cells[0])
  if (!last || !more.length || !(isYears || isRest || (isMonth(start) && isEnd)))
    return cells
  Object.assign(last, toLine([`${start}${isRest ? '' : '-'}${cells[0]}`, ...more]))
  return cells.slice(1)
}

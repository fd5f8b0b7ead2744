import type { SectionEntry } from '@domain/records'
import { graduationMonth } from '@domain/resumes/studentStatus'

/** Converts a date of a resume, such as 2024-09, to a number of months. Returns 0 if there is no date. */
export function monthOf(date = '') {
  const [year, month = 1] = date.split(/[-.]/).map(Number)
  return year ? year * 12 + month : 0
}

export const endMonth = ({ endTime, schoolName }: SectionEntry) =>
  monthOf(schoolName ? graduationMonth(endTime) : endTime)

export const hasEnded = (item: SectionEntry, now: number) =>
  !!item.endTime && !item.ifNow && endMonth(item) <= now

/** Whether an entry lies completely within the time of another one. */
export const isWithin = (item: SectionEntry, other: SectionEntry, now: number) =>
  !!item.startTime
  && monthOf(other.startTime) <= monthOf(item.startTime)
  && (!!other.ifNow || endMonth(other) >= (hasEnded(item, now) ? monthOf(item.endTime) : now))

const holidays = [[1, 2], [6, 9]]
/** Whether an entry lies within the school holidays. */
export const isInHolidays = ({ startTime, endTime }: SectionEntry) => holidays.some(([first, last]) =>
  [startTime, endTime].every((date) => {
    const month = (monthOf(date) - 1) % 12 + 1
    return month >= first && month <= last
  }))

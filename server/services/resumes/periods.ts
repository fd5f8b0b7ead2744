import type { SectionItem } from '@domain/records'
import { leaving } from '@domain/resumes/besideWork'

/** A date of a resume as a number of months; 0 where there is none. */
export function monthOf(date = '') {
  const [year, month = 1] = date.split(/[-.]/).map(Number)
  return year ? year * 12 + month : 0
}

export const endMonth = ({ endTime, schoolName }: SectionItem) => monthOf(schoolName ? leaving(endTime) : endTime)

export const hasEnded = (item: SectionItem, now: number) =>
  !!item.endTime && !item.ifNow && endMonth(item) <= now

/** Whether all of an entry lies in the time of another one. */
export const isWithin = (item: SectionItem, other: SectionItem, now: number) =>
  !!item.startTime
  && monthOf(other.startTime) <= monthOf(item.startTime)
  && (!!other.ifNow || endMonth(other) >= (hasEnded(item, now) ? monthOf(item.endTime) : now))

const holidays = [[1, 2], [6, 9]]
/** Whether it is no longer than the holidays of schools allow. */
export const isInHolidays = ({ startTime, endTime }: SectionItem) => holidays.some(([first, last]) =>
  [startTime, endTime].every((date) => {
    const month = (monthOf(date) - 1) % 12 + 1
    return month >= first && month <= last
  }))

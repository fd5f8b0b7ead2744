/**
 * Calendar dates and the texts in which they travel: "2026-03-01" and "2026-03-01 08:30:00". Such a text always means
 * the time in Beijing, wherever the server and the phone are.
 */

/** In milliseconds. */
export const oneDay = 86_400_000

/** 7 as "07", as clocks and dates write it. */
export const twoDigits = (value: number) => String(Math.floor(value)).padStart(2, '0')

const eightHours = 8 * 3_600_000
/** What clocks and calendars in Beijing show, in the UTC fields. */
const inBeijing = (date: Date) => new Date(date.getTime() + eightHours)

export const formatDate = (date: Date) => inBeijing(date).toISOString().slice(0, 10)
export const formatLongDate = (date: Date) => inBeijing(date).toISOString().slice(0, 19).replace('T', ' ')

/** The moment that a text names, in any time zone. */
export function parseLongDate(text: string) {
  const [date, time = '00:00:00'] = text.trim().split(/[ T]/)
  const [year, month = 1, day = 1] = date.split(/[-/]/)
  return Date.parse(`${year}-${twoDigits(Number(month))}-${twoDigits(Number(day))}T${time}+08:00`)
}

/** How far the server's clock is ahead of this device's, in milliseconds. */
let ahead = 0
/** Phones may be set wrong. The date of an answer tells how far, as soon as it came. */
export function setClock(date: string | null) {
  const difference = Date.parse(date ?? '') - Date.now()
  if (Math.abs(difference - ahead) > 30_000)
    ahead = difference
}
/** The present moment by the server's clock, to which everybody keeps. */
export const present = () => new Date(Date.now() + ahead)

export const addDays = (date: Date, days: number) => new Date(date.getTime() + days * oneDay)

/** The same day of a later month, or its last day where the month is shorter. */
export function addMonths(date: Date, months: number) {
  const later = inBeijing(date)
  const day = later.getUTCDate()
  later.setUTCMonth(later.getUTCMonth() + months)
  if (later.getUTCDate() !== day)
    later.setUTCDate(0)
  return new Date(later.getTime() - eightHours)
}

/** "2026-3-1 08:30:00" as people read it: "2026.03.01". A month alone begins with its first day, a year stays. */
export const dotted = (text: string) => {
  const [year, month, day = '1'] = text.split(' ')[0].split('-')
  return month ? [year, month.padStart(2, '0'), day.padStart(2, '0')].join('.') : year
}

/** Hours are those of China; whoever is elsewhere is told so. */
export const zoneNote = () => new Date().getTimezoneOffset() === -480 ? '' : '（北京时间）'

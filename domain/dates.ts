/**
 * Calendar dates and the texts in which they travel: "2026-03-01" and "2026-03-01 08:30:00". Such a text always means
 * the time in Beijing, wherever the server and the phone are.
 */

/** In milliseconds. */
export const oneDay = 86_400_000

/** 7 as "07", as clocks and dates write it. */
export const twoDigits = (value: number) => String(Math.floor(value)).padStart(2, '0')

export function formatDate(date: Date) {
  return [date.getFullYear(), twoDigits(date.getMonth() + 1), twoDigits(date.getDate())].join('-')
}

export function formatLongDate(date: Date) {
  return `${formatDate(date)} ${[date.getHours(), date.getMinutes(), date.getSeconds()].map(twoDigits).join(':')}`
}

/** The moment that a text names, in any time zone. */
export function parseLongDate(text: string) {
  const [date, time = '00:00:00'] = text.trim().split(/[ T]/)
  const [year, month, day = 1] = date.split(/[-/]/)
  return Date.parse(`${year}-${twoDigits(Number(month))}-${twoDigits(Number(day))}T${time}+08:00`)
}

export function addDays(date: Date, days: number) {
  const later = new Date(date)
  later.setDate(later.getDate() + days)
  return later
}

/** The same day of a later month, or its last day where the month is shorter. */
export function addMonths(date: Date, months: number) {
  const later = new Date(date)
  later.setMonth(later.getMonth() + months)
  if (later.getDate() !== date.getDate())
    later.setDate(0)
  return later
}

/** "2026-3-1 08:30:00" as people read it: "2026.03.01". A month alone begins with its first day. */
export const dotted = (text: string) => {
  const [year, month, day = '1'] = text.split(' ')[0].split('-')
  return [year, month.padStart(2, '0'), day.padStart(2, '0')].join('.')
}

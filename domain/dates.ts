/**
 * Calendar dates, and the texts that store them: "2026-03-01" and "2026-03-01 08:30:00". Such a text always means
 * Beijing time, wherever the server and the phone are.
 */

/** The length of a day in milliseconds. */
export const oneDay = 86_400_000

/** Writes 7 as "07", for clocks and dates. */
export const twoDigits = (value: number) => String(Math.floor(value)).padStart(2, '0')

const eightHours = 8 * 3_600_000
/** Shifts a date so that its UTC fields show Beijing time. */
const inBeijing = (date: Date) => new Date(date.getTime() + eightHours)

export const formatDate = (date: Date) => inBeijing(date).toISOString().slice(0, 10)
export const formatLongDate = (date: Date) => inBeijing(date).toISOString().slice(0, 19).replace('T', ' ')

/** The time of a stored text such as "2026-03-01 08:30:00", in milliseconds. */
export function parseLongDate(text: string) {
  const [date, time = '00:00:00'] = text.trim().split(/[ T]/)
  const [year, month = 1, day = 1] = date.split(/[-/]/)
  return Date.parse(`${year}-${twoDigits(Number(month))}-${twoDigits(Number(day))}T${time}+08:00`)
}
export const parseDate = (text: string) => new Date(parseLongDate(text))

/** How far the server's clock is ahead of this device's, in milliseconds. */
let clockOffset = 0
/** Corrects the clock by the `date` header of a response, as phones may have a wrong time. */
export function setClock(date: string | null) {
  const difference = Date.parse(date ?? '') - Date.now()
  if (Math.abs(difference - clockOffset) > 30_000)
    clockOffset = difference
}
/** The current time by the server's clock. */
export const currentTime = () => new Date(Date.now() + clockOffset)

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

/** Formats "2026-3-1 08:30:00" as "2026.03.01", "2026-3" also as "2026.03.01", and "2026" as "2026". */
export const dottedDate = (text: string) => {
  const [year, month, day = '1'] = text.split(' ')[0].split('-')
  return month ? [year, month.padStart(2, '0'), day.padStart(2, '0')].join('.') : year
}

/** A note for users in other time zones, as all times are Beijing time. */
export const zoneNote = () => new Date().getTimezoneOffset() === -480 ? '' : '（北京时间）'

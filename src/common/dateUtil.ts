import { formatDate, formatLongDate, parseLongDate } from '@domain/dates'

const today = new Date()
const year = today.getFullYear()
const month = today.getMonth()
const weekday = today.getDay()
const quarter = month - month % 3

/** Calendar dates as seen from the day the app was opened. Weeks begin on Sunday, months with 0. */
export const dateUtil = {
  parseLongDate,
  formatDate,
  formatLongDate,
  getMonthDays: (of: number) => new Date(year, of + 1, 0).getDate(),
  getQuarterStartMonth: () => quarter,
  getWeekStartDate: () => formatDate(new Date(year, month, today.getDate() - weekday)),
  getWeekEndDate: () => formatDate(new Date(year, month, today.getDate() + 6 - weekday)),
  getMonthStartDate: () => formatDate(new Date(year, month, 1)),
  getMonthEndDate: () => formatDate(new Date(year, month + 1, 0)),
  getQuarterStartDate: () => formatDate(new Date(year, quarter, 1)),
  getQuarterEndDate: () => formatDate(new Date(year, quarter + 3, 0)),
  getDateWeek: (date: Date) => `周${'日一二三四五六'[date.getDay()]}`,
  /** "2026-03-01T00:30:00Z" as the clock in Beijing shows it. */
  utc2beijing(text: string) {
    const [date, time] = text.replace('Z', '').split('T')
    return formatLongDate(new Date(new Date(`${date.replaceAll('-', '/')} ${time.split('.')[0]}`).getTime() + 8 * 3_600_000))
  },
}

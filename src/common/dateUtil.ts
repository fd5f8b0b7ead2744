import { formatDate, formatLongDate, parseLongDate } from '@domain/dates'

const today = new Date()
const year = today.getFullYear()
const month = today.getMonth()
const weekday = today.getDay()
const quarter = month - month % 3
const day = (month: number, date: number) => formatDate(new Date(Date.UTC(year, month, date)))

/**
 * Calendar dates as seen from the day the app was opened. Weeks begin on Sunday, months with 0. Only programs outside
 * this app use it.
 */
export const dateUtil = {
  parseLongDate,
  formatDate,
  formatLongDate,
  getMonthDays: (of: number) => new Date(year, of + 1, 0).getDate(),
  getQuarterStartMonth: () => quarter,
  getWeekStartDate: () => day(month, today.getDate() - weekday),
  getWeekEndDate: () => day(month, today.getDate() + 6 - weekday),
  getMonthStartDate: () => day(month, 1),
  getMonthEndDate: () => day(month + 1, 0),
  getQuarterStartDate: () => day(quarter, 1),
  getQuarterEndDate: () => day(quarter + 3, 0),
  getDateWeek: (date: Date) => `周${'日一二三四五六'[date.getDay()]}`,
  /** "2026-03-01T00:30:00Z" as the clock in Beijing shows it. */
  utc2beijing: (text: string) => formatLongDate(new Date(text)),
}

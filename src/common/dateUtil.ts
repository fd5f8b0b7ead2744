import { formatDate, formatLongDate, parseLongDate } from '@domain/dates'

const today = new Date()
const year = today.getFullYear()
const month = today.getMonth()
const weekday = today.getDay()
const quarter = month - month % 3
const day = (month: number, date: number) => formatDate(new Date(Date.UTC(year, month, date)))

/**
 * Calendar dates relative to the day on which the app was opened. Weeks begin on Sunday, and months are counted from 0.
 * The app itself doesn't use this object; it is kept for other programs.
 */
export const dateUtil = {
  parseLongDate,
  formatDate,
  formatLongDate,
  getMonthDays: (monthIndex: number) => new Date(year, monthIndex + 1, 0).getDate(),
  getQuarterStartMonth: () => quarter,
  getWeekStartDate: () => day(month, today.getDate() - weekday),
  getWeekEndDate: () => day(month, today.getDate() + 6 - weekday),
  getMonthStartDate: () => day(month, 1),
  getMonthEndDate: () => day(month + 1, 0),
  getQuarterStartDate: () => day(quarter, 1),
  getQuarterEndDate: () => day(quarter + 3, 0),
  getDateWeek: (date: Date) => `周${'日一二三四五六'[date.getDay()]}`,
  /** "2026-03-01T00:30:00Z" becomes "2026-03-01 08:30:00". */
  utc2beijing: (text: string) => formatLongDate(new Date(text)),
}

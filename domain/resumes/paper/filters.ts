import type { Lang } from '../../records'
import { twoDigits } from '../../dates'

/** Formats dates, ages and phone numbers for resumes. Dates are strings such as "2021-03" or "2021-03-15". */

const monthWords = ['Jan.', 'Feb.', 'Mar.', 'Apr.', 'May.', 'Jun.', 'Jul.', 'Aug.', 'Sept.', 'Oct.', 'Nov.', 'Dec.']

function monthOf(text: string) {
  const [, year, month] = /^(\d{4})[-/](\d{1,2})(?!\d)/.exec(text) ?? []
  return Number(month) >= 1 && Number(month) <= 12 ? { year, month: Number(month) } : undefined
}

/** Texts without a month are returned unchanged. */
const dateFilter = (write: (year: string, month: number) => string) => (text: string) => {
  const date = monthOf(text)
  return date ? write(date.year, date.month) : text
}

export const formatDateZh = dateFilter((year, month) => `${year}年${twoDigits(month)}月`)
export const formatNumberDate = dateFilter((year, month) => `${year}.${twoDigits(month)}`)
export const formatDateEn = dateFilter((year, month) => `${monthWords[month - 1]} ${year}`)

/** Reduces a date to its year. No current template uses this format. */
export const formatDateYear = (text?: string | null) => text ? Number(text.slice(0, 4)) : text

/** Formats a mobile number as "138-0000-0000". */
export const formatPhone = (text: string) => text?.length === 11 ? text.replace(/(.{4})(.{4})$/, '-$1-$2') : text

/** The digits to dial for a phone number. If the text contains two phone numbers, only the first one is used. */
export function numberToDial(phone: string) {
  // Masked numbers such as 138****0000 don't match.
  const [number] = /\+?\d[\d\s().–-]{4,}/.exec(phone) ?? /\+?\d[^*\p{L}]*/u.exec(phone) ?? ['']
  const digits = number.replace(/[^\d+]/g, '')
  return /^(?:(?:\+?86)?1\d{10}|0\d{9,11})(?=[01]\d{9,11}$)/.exec(digits)?.[0] ?? digits
}

/** Whether a Chinese mobile number has too few or too many digits. Other numbers aren't checked. */
export const isInvalidMobile = (phone = '') => /^(?:\+?86)?1(?!\d{10}$)\d+$/.test(numberToDial(phone))

export function formatAge(birthday: string, today = new Date()): number | '' {
  const [year, month, day] = (birthday ?? '').split('-').map(Number)
  const born = new Date(year, month - 1, day)
  if (
    born.getFullYear() !== year
    || born.getMonth() !== month - 1
    || born.getDate() !== day
    || year > today.getFullYear()
  ) {
    return ''
  }
  const difference = today.getMonth() - born.getMonth() || today.getDate() - born.getDate()
  return Math.max(0, today.getFullYear() - year - (difference < 0 ? 1 : 0))
}

/** Formats a month in words (`dateType` 0) or digits (1). */
export function writeDate(text: string, lang: Lang, dateType: number) {
  return dateType === 1 ? formatNumberDate(text) : lang === 1 ? formatDateEn(text) : formatDateZh(text)
}

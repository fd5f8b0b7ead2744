import { endOf } from '@domain/resumes/newestFirst'

/** The period of an entry. */
export interface Period { startTime: string, endTime: string, ifNow: 0 | 1 }

/** Whether a period lies within another one. */
export const isPeriodWithin = (one: Period, other: Period) =>
  !!other.startTime && (one.startTime || endOf(one)) >= other.startTime && endOf(one) <= `${endOf(other)}~`

const months = 'jan feb mar apr may jun jul aug sep oct nov dec'.split(' ')
const monthNames = 'jan(?:uary)?|feb(?:ruary)?|mar(?:ch)?|apr(?:il)?|may|june?|july?|aug(?:ust)?|sept?(?:ember)?|oct(?:ober)?|nov(?:ember)?|dec(?:ember)?'
const seasons: Record<string, number> = {
  ...{ 春: 3, 夏: 6, 秋: 9, 冬: 12, 寒: 1, 暑: 7 },
  ...{ spring: 3, summer: 6, fall: 9, autumn: 9, winter: 12 },
}
const seasonNames = 'spring|summer|fall|autumn|winter'

const year = '(?:19|20)\\d{2}'
const dates = [
  `(?:${monthNames}|${seasonNames})\\.?(?: \\d{1,2})?,? ?${year}`,
  `${year},? (?:${monthNames})\\.?`,
  `\\d{1,2}[/.]${year}`,
  `${year} ?年? ?(?:[春夏秋冬]季?|[寒暑]假)`,
  `${year} ?[年./-] ?\\d{1,2}(?:[./-]\\d{1,2}| ?月(?:份|\\d{1,2}日)?)?`,
  `${year}年?`,
].join('|')
const date = `(?:${dates})`
const now = '至今|迄今|现在|目前|今|在读|在职|present|now|current(?:ly)?|ongoing|today|to date'
const dash = ' ?(?:[-–—−~～〜至到]{1,3}|\\b(?:to|until|through)\\b) ?'
/** A date must not begin within another number or word. */
const dateStart = '(?<![a-z\\d./-])[自从由]?'

/** A period with two dates. In "2016.02-2018.05 月嫂", 月 belongs to the job. */
const range = new RegExp(`${dateStart}(${dates})${dash}(${dates}|${now})(?![\\d嫂-])(?:期间| ?[（(](?:预计|expected)[^（()）]{0,4}[）)])?`, 'i')
/** A period without an end: "2020年3月起", "since 2020". */
const openRange = new RegExp(`${dateStart}${date} ?(?:[起至]|[–—-]{1,2}|开始)(?=\\s|$)|since ${date}`, 'i')
const singleDate = new RegExp(`^(?:预计|毕业于|expected|graduated|graduation|anticipated|class of|in|[于:：\\s])*${date}(?:毕业|获得|取得|颁发|expected)?$`, 'i')
/** A date after a comma at the end: "BSc in Physics, May 2012", "MSc in Finance (expected Sep 2027)". */
const trailingDate = new RegExp(`^([\\x20-\\x7E]{3,80}), ((?:(?:${monthNames})\\.? |\\d{1,2}/)?${year})$`, 'i')

/** The month of a date: "2021-03" for "2021年3月", "Mar. 2021" and "3/2021", and "2021-01" for "2021". */
export function isoMonthOf(text: string) {
  const yearText = new RegExp(year).exec(text)?.[0]
  if (!yearText)
    return ''
  const monthName = new RegExp(`\\b(?:${monthNames})\\b`, 'i').exec(text)?.[0].slice(0, 3).toLowerCase() ?? ''
  const season = new RegExp(`[春夏秋冬寒暑]|\\b(?:${seasonNames})\\b`, 'i').exec(text)?.[0].toLowerCase() ?? ''
  const month = months.indexOf(monthName) + 1 || seasons[season] || Number(/\d+/.exec(text.replace(yearText, ''))?.[0] ?? 1)
  return `${yearText}-${String(Math.min(Math.max(month, 1), 12)).padStart(2, '0')}`
}

/** The year and month of a date, or the year alone if it was written without a month. */
export function dateOf(text: string) {
  const [found = ''] = new RegExp(dates, 'i').exec(text) ?? []
  return /^\d{4}年?$/.test(found) ? found.slice(0, 4) : isoMonthOf(text)
}

export const fullYear = (text: string) => Number(text) > 50 ? `19${text}` : `20${text}`
const isMonth = (text: string) => Number(text) >= 1 && Number(text) <= 12

/** The day of a date, if it has one: 1995-03-12, 1995年3月12日, 19950312. */
export function dayOf(text: string) {
  const [, year, month, day] = /((?:19|20)\d{2})(?: ?[年./-] ?|(?=\d{4}(?!\d)))(\d{1,2})(?: ?[月./-] ?|(?=\d{2}(?!\d)))(\d{1,2})(?!\d)/.exec(text) ?? []
  return day && isMonth(month) ? `${year}-${month.padStart(2, '0')}-${day.padStart(2, '0')}` : dateOf(text)
}

const shortRange = new RegExp(`(?<![\\d./-])'?(\\d{2}) ?([./年]) ?(\\d{1,2})月?${dash}(?:'?(\\d{2}) ?\\2 ?(\\d{1,2})月?|(${now}))(?![\\d./%-])`, 'gi')
const sameYear = new RegExp(`(${year}) ?([年.]) ?(\\d{1,2})月?${dash}(\\d{1,2})(月?)(?![\\d./年-])`, 'g')
const sameYearNamed = new RegExp(`\\b(${monthNames})\\b\\.?${dash}(${monthNames})\\b\\.?,? ?(${year})`, 'gi')

/** Writes short dates in full: years of two digits, and periods that leave out what both dates share. */
const completed = (text: string) => text
  // Words after the year: "2018年底".
  .replace(/(?<=\d{4}年)(?:[底末]|初(?!中))/g, '')
  // 年 is missing after the first year: "17到19年".
  .replace(/^\d{2}(?=[到至~–—-]\d{2}年\s)/, '$&年')
  // Years of two digits: "04年秋", "22年到现在", "18年到20年".
  .replace(/(?<!\d)\d{2}(?=年(?:[春夏秋冬]|[到至~–—-](?:今|现在|目前|\d{2}年)))|(?<=\d年[到至~–—-])\d{2}(?=年)/g, fullYear)
  // Months with short years, in either order: "07/09—12/09", "08年9月-12年6月", "09/17 - 05/21".
  .replace(shortRange, (whole, one: string, _, two: string, three: string | undefined, four: string, until: string) => {
    const isYearFirst = isMonth(two) && (!three || (isMonth(four) && fullYear(one) <= fullYear(three)))
    if (!isYearFirst && !(isMonth(one) && two.length === 2 && (!three || isMonth(three))))
      return whole
    const inOrder = (first: string, second: string) =>
      isYearFirst ? `${fullYear(first)}.${second}` : `${fullYear(second)}.${first}`
    return `${inOrder(one, two)}-${three ? inOrder(three, four) : until}`
  })
  // The year is only in the first date: "2021年7月至9月", "2021.07-09".
  .replace(sameYear, (whole, year: string, sign: string, from: string, to: string, month: string) =>
    isMonth(to) && Number(to) >= Number(from) && (month || sign === '.') ? `${year}.${from}-${year}.${to}` : whole)
  // The year is only in the second date: "Jun – Aug 2021".
  .replace(sameYearNamed, '$1 $3-$2 $3')

/** A duration after a period, with or without brackets: "(3 years 2 months)". */
export const duration = /[（(·\t\uE000-\uF8FF] *\d{1,2} ?(?:个月|months?|mos?|(?:年|years?|yrs?)(?: ?\d+ ?(?:个月|months?|mos?))?)(?:\s*[）)]|(?=\s|$))/i

/** Removes the period from a text, with brackets or commas around it. */
const withoutPeriod = (text: string, found: string) => text
  .replace(found, '\t')
  // Keeps the other facts in the brackets around a period: "中专（石家庄市卫生学校，护理，1997-2000）".
  .replace(/[（(]([^（()）\t]*)\t([^（()）\t]*)[）)]/, (whole, ...others: string[]) => {
    const more = others.slice(0, 2).map(text => text.replace(/^[，,]|[，,]$/g, '').trim()).filter(Boolean)
    return more.length ? `\t${more.join('，')}` : whole
  })
  .replace(duration, '')
  .replace(/[（(【[]\s*[）)】\]]/, '')

/** Finds a period, and returns it with the rest of the text: "麦田公司" for "2019.3-2022.6 麦田公司". */
export function periodIn(original: string): { period: Period, rest: string } | undefined {
  const text = completed(original)
  const [found, start, end] = range.exec(text) ?? []
  if (found) {
    const ifNow = new RegExp(`^(?:${now})$`, 'i').test(end) ? 1 : 0
    return { period: { startTime: dateOf(start), endTime: ifNow ? '' : dateOf(end), ifNow }, rest: withoutPeriod(text, found) }
  }
  const [since] = openRange.exec(text) ?? []
  if (since)
    return { period: { startTime: dateOf(since), endTime: '', ifNow: 1 }, rest: withoutPeriod(text, since) }
  const ended = (when: string, rest: string) => ({ period: { startTime: '', endTime: dateOf(when), ifNow: 0 as const }, rest })
  const [, before, last] = trailingDate.exec(text.replace(/ \(expected:? ([^()]+)\)$/i, ', $1')) ?? []
  if (last)
    return ended(last, before)
  // A single date only counts if it stands alone in its cell.
  const cells = text.split(/\t| ?[|·•] ?/)
  const dateCell = cells.findIndex(cell => singleDate.test(cell.replace(/[（）()]/g, '').trim()))
  return dateCell < 0 ? undefined : ended(cells[dateCell], cells.toSpliced(dateCell, 1).join('\t'))
}

/** Finds a date before a name: "2011年 广州美发学校", but not in "2023年度优秀员工" or "2026年春季广交会". */
export function dateBefore(text: string): { period: Period, rest: string } | undefined {
  const [found = ''] = new RegExp(`^${date}\\s+(?=\\D)`, 'i').exec(text) ?? []
  return found ? { period: { startTime: '', endTime: dateOf(found), ifNow: 0 }, rest: text.slice(found.length) } : undefined
}

/** Whether a text is only a date or a period. */
export const isLoneDate = (text: string) => periodIn(text)?.rest.trim() === ''

/** Whether a text is only a period: "2018.09 - 2022.06". */
export const isLonePeriod = (text: string) => isLoneDate(text) && !!periodIn(text)!.period.startTime

/** Years that don't say when something was won: "2019-2020学年", "2016年、2019年", "2023年度", "2027年5月到期". */
const otherYears = new RegExp(`${year} ?[-–—~至] ?(?:${year}|\\d{2} ?学?年)|${year}年?(?:[、，,] ?${year}|度)|到期|有效|exp(?:ires|\\.)`, 'i')

/** The month in which something was won, and the rest of the text, which includes years with another meaning. */
export function monthIn(text: string) {
  const [found = ''] = otherYears.test(text) ? [] : new RegExp(`(?<![\\d.])${date}(?!\\d)`, 'i').exec(text) ?? []
  return { month: dateOf(found), rest: text.replace(found, '') }
}

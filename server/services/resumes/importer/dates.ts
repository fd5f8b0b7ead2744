/** When something took place, as entries of a resume hold it. */
export interface Period { startTime: string, endTime: string, ifNow: 0 | 1 }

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
/** Not in the midst of another figure or word */
const begins = '(?<![a-z\\d./-])[自从由]?'

/** "2016.02 月嫂" names a job behind its dates. */
const range = new RegExp(`${begins}(${dates})${dash}(${dates}|${now})(?![\\d嫂-])(?:期间| ?[（(](?:预计|expected)[^（()）]{0,4}[）)])?`, 'i')
/** "2020年3月起", "since 2020" */
const open = new RegExp(`${begins}${date} ?(?:[起至]|[–—-]{1,2}|开始)(?=\\s|$)|since ${date}`, 'i')
const single = new RegExp(`^(?:预计|毕业于|expected|graduated|graduation|anticipated|class of|in|[于:：\\s])*${date}(?:毕业|获得|取得|颁发|expected)?$`, 'i')
/** "BSc in Physics, May 2012" and "MSc in Finance (expected Sep 2027)" */
const atTheEnd = new RegExp(`^([\\x20-\\x7E]{3,80}), ((?:(?:${monthNames})\\.? |\\d{1,2}/)?${year})$`, 'i')

/** "2021年3月", "Mar. 2021", "3/2021" and "2021" as "2021-03" and "2021-01". */
export function monthOf(text: string) {
  const found = new RegExp(year).exec(text)?.[0]
  if (!found)
    return ''
  const named = new RegExp(`\\b(?:${monthNames})\\b`, 'i').exec(text)?.[0].slice(0, 3).toLowerCase() ?? ''
  const season = new RegExp(`[春夏秋冬寒暑]|\\b(?:${seasonNames})\\b`, 'i').exec(text)?.[0].toLowerCase() ?? ''
  const month = months.indexOf(named) + 1 || seasons[season] || Number(/\d+/.exec(text.replace(found, ''))?.[0] ?? 1)
  return `${found}-${String(Math.min(Math.max(month, 1), 12)).padStart(2, '0')}`
}

/** A date as it was written: nobody who names the years alone is given months. */
export function dateOf(text: string) {
  const [found = ''] = new RegExp(dates, 'i').exec(text) ?? []
  return /^\d{4}年?$/.test(found) ? found.slice(0, 4) : monthOf(text)
}

export const longYear = (text: string) => Number(text) > 50 ? `19${text}` : `20${text}`
const isMonth = (text: string) => Number(text) >= 1 && Number(text) <= 12

/** The whole day, where it is written: 1995-03-12, 1995年3月12日, 19950312. */
export function dayOf(text: string) {
  const [, year, month, day] = /((?:19|20)\d{2})(?: ?[年./-] ?|(?=\d{4}(?!\d)))(\d{1,2})(?: ?[月./-] ?|(?=\d{2}(?!\d)))(\d{1,2})(?!\d)/.exec(text) ?? []
  return day && isMonth(month) ? `${year}-${month.padStart(2, '0')}-${day.padStart(2, '0')}` : dateOf(text)
}

const shortRange = new RegExp(`(?<![\\d./-])'?(\\d{2}) ?([./年]) ?(\\d{1,2})月?${dash}(?:'?(\\d{2}) ?\\2 ?(\\d{1,2})月?|(${now}))(?![\\d./%-])`, 'gi')
const sameYear = new RegExp(`(${year}) ?([年.]) ?(\\d{1,2})月?${dash}(\\d{1,2})(月?)(?![\\d./年-])`, 'g')
const sameYearNamed = new RegExp(`\\b(${monthNames})\\b\\.?${dash}(${monthNames})\\b\\.?,? ?(${year})`, 'gi')

/** Periods with years of two figures, and those whose second half leaves out what the first one says, in full. */
const inFull = (text: string) => text
  // "2018年底"
  .replace(/(?<=\d{4}年)(?:[底末]|初(?!中))/g, '')
  // "17到19年"
  .replace(/^\d{2}(?=[到至~–—-]\d{2}年\s)/, '$&年')
  // "04年秋", "22年到现在" and "18年到20年"
  .replace(/(?<!\d)\d{2}(?=年(?:[春夏秋冬]|[到至~–—-](?:今|现在|目前|\d{2}年)))|(?<=\d年[到至~–—-])\d{2}(?=年)/g, longYear)
  // "07/09—12/09" and "08年9月-12年6月", or "09/17 - 05/21" with the month first
  .replace(shortRange, (whole, one: string, _, two: string, three: string | undefined, four: string, until: string) => {
    const isYearFirst = isMonth(two) && (!three || (isMonth(four) && longYear(one) <= longYear(three)))
    if (!isYearFirst && !(isMonth(one) && two.length === 2 && (!three || isMonth(three))))
      return whole
    const written = (first: string, second: string) =>
      isYearFirst ? `${longYear(first)}.${second}` : `${longYear(second)}.${first}`
    return `${written(one, two)}-${three ? written(three, four) : until}`
  })
  // "2021年7月至9月" and "2021.07-09"
  .replace(sameYear, (whole, year: string, sign: string, from: string, to: string, month: string) =>
    isMonth(to) && Number(to) >= Number(from) && (month || sign === '.') ? `${year}.${from}-${year}.${to}` : whole)
  // "Jun – Aug 2021"
  .replace(sameYearNamed, '$1 $3-$2 $3')

/** "(3 years 2 months)", also without brackets behind a period */
export const length = /[（(·\t\uE000-\uF8FF] *\d{1,2} ?(?:个月|months?|mos?|(?:年|years?|yrs?)(?: ?\d+ ?(?:个月|months?|mos?))?)(?:\s*[）)]|(?=\s|$))/i

/** What is left of a text without its period, which may have stood in brackets or before a comma. */
const without = (text: string, found: string) => text
  .replace(found, '\t')
  // "中专（石家庄市卫生学校，护理，1997-2000）"
  .replace(/[（(]([^（()）\t]*)\t([^（()）\t]*)[）)]/, (whole, ...others: string[]) => {
    const more = others.slice(0, 2).map(text => text.replace(/^[，,]|[，,]$/g, '').trim()).filter(Boolean)
    return more.length ? `\t${more.join('，')}` : whole
  })
  .replace(length, '')
  .replace(/[（(【[]\s*[）)】\]]/, '')

/** A period in the text, and what else stands there. */
export function periodIn(written: string): { period: Period, rest: string } | undefined {
  const text = inFull(written)
  const [found, start, end] = range.exec(text) ?? []
  if (found) {
    const ifNow = new RegExp(`^(?:${now})$`, 'i').test(end) ? 1 : 0
    return { period: { startTime: dateOf(start), endTime: ifNow ? '' : dateOf(end), ifNow }, rest: without(text, found) }
  }
  const [begun] = open.exec(text) ?? []
  if (begun)
    return { period: { startTime: dateOf(begun), endTime: '', ifNow: 1 }, rest: without(text, begun) }
  const ended = (when: string, rest: string) => ({ period: { startTime: '', endTime: dateOf(when), ifNow: 0 as const }, rest })
  const [, before, last] = atTheEnd.exec(text.replace(/ \(expected:? ([^()]+)\)$/i, ', $1')) ?? []
  if (last)
    return ended(last, before)
  // A date alone counts only where nothing else stands with it.
  const cells = text.split(/\t| ?[|·•] ?/)
  const at = cells.findIndex(cell => single.test(cell.replace(/[（）()]/g, '').trim()))
  return at < 0 ? undefined : ended(cells[at], cells.toSpliced(at, 1).join('\t'))
}

/** "2011年 广州美发学校", but neither "2023年度优秀员工" nor "2026年春季广交会" */
export function dateBefore(text: string): { period: Period, rest: string } | undefined {
  const [found = ''] = new RegExp(`^${date}\\s+(?=\\D)`, 'i').exec(text) ?? []
  return found ? { period: { startTime: '', endTime: dateOf(found), ifNow: 0 }, rest: text.slice(found.length) } : undefined
}

/** A date or a period, and nothing else */
export const isLoneDate = (text: string) => periodIn(text)?.rest.trim() === ''

/** "2018.09 - 2022.06" and nothing else */
export const isLonePeriod = (text: string) => isLoneDate(text) && !!periodIn(text)!.period.startTime

/** "2019-2020学年", "2016年、2019年", "2023年度", "2027年5月到期" */
const notWon = new RegExp(`${year} ?[-–—~至] ?(?:${year}|\\d{2} ?学?年)|${year}年?(?:[、，,] ?${year}|度)|到期|有效|exp(?:ires|\\.)`, 'i')

/** The month in which something was won, and what else the text says. Other years belong to a name. */
export function monthIn(text: string) {
  const [found = ''] = notWon.test(text) ? [] : new RegExp(`(?<![\\d.])${date}(?!\\d)`, 'i').exec(text) ?? []
  return { month: dateOf(found), rest: text.replace(found, '') }
}

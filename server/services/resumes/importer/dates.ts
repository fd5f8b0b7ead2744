/** When something took place, as entries of a resume hold it. */
export interface Period { startTime: string, endTime: string, ifNow: 0 | 1 }

const monthNames = 'jan(?:uary)?|feb(?:ruary)?|mar(?:ch)?|apr(?:il)?|may|june?|july?|aug(?:ust)?|sept?(?:ember)?|oct(?:ober)?|nov(?:ember)?|dec(?:ember)?'
const months = 'jan feb mar apr may jun jul aug sep oct nov dec'.split(' ')
const seasons: Record<string, number> = { 春: 3, 夏: 6, 秋: 9, 冬: 12, spring: 3, summer: 6, fall: 9, autumn: 9, winter: 12 }
const seasonNames = 'spring|summer|fall|autumn|winter'

const year = '(?:19|20)\\d{2}'
const date = [
  `(?:${monthNames}|${seasonNames})\\.?,? ?${year}`,
  `${year},? (?:${monthNames})\\b\\.?`,
  `\\d{1,2}[/.]${year}`,
  `${year} ?年? ?[春夏秋冬]季?`,
  `${year} ?[年./-] ?\\d{1,2}(?:[./-]\\d{1,2}| ?月(?:份|\\d{1,2}日)?)?`,
  `${year}年?`,
].join('|')
const now = '至今|迄今|现在|目前|今|在读|在职|present|now|current(?:ly)?|ongoing|today|to date'
const dash = ' ?(?:[-–—−―~～〜至到]{1,3}|\\bto\\b|\\buntil\\b|\\bthrough\\b) ?'
const range = new RegExp(`(?<![a-z\\d./-])(?:自|从|由)?(${date})${dash}(${date}|${now})(?![\\d-])(?: ?(?:止|期间|就读))?`, 'i')
const single = new RegExp(`^(?:预计|毕业于|expected|graduated|graduation|anticipated|class of|in|于|[:：])*(${date})(?:毕业|获得|取得|颁发|\\(?expected\\)?)?$`, 'i')
/** "2020年3月起", "since 2020" */
const begun = new RegExp(`(?<![a-z\\d./-])(?:(?:自|从)?(${date}) ?(?:起|开始|至)(?=\\s|$)|since (${date}))`, 'i')

const shortYear = (text: string) => Number(text) > 50 ? `19${text}` : `20${text}`
const isMonth = (text: string) => Number(text) >= 1 && Number(text) <= 12

/** Dates whose second half leaves out what the first one says, and years of two figures, in full. */
function inFull(text: string) {
  return text
    // "07/09—12/09" and "08年9月-12年6月", or "09/17 - 05/21" with the month first
    .replace(new RegExp(`(?<![\\d./-]|[\\d.] )'?(\\d{2})( ?[./年] ?)(\\d{1,2})月?(${dash})(?:'?(\\d{2})\\2(\\d{1,2})月?|(${now}))(?![\\d./%-])`, 'gi'), (whole, one: string, sign: string, two: string, between: string, three: string | undefined, four: string, until: string) => {
      const isYearFirst = isMonth(two) && (!three || (isMonth(four) && shortYear(one) <= shortYear(three)))
      const isMonthFirst = isMonth(one) && two.length === 2 && (!three || isMonth(three))
      if (!isYearFirst && !isMonthFirst)
        return whole
      const written = (first: string, second: string) => isYearFirst ? `${shortYear(first)}.${second}` : `${shortYear(second)}.${first}`
      return `${written(one, two)}-${three ? written(three, four) : until}`
    })
    // "2021年7月至9月" and "2021.07-09"
    .replace(new RegExp(`(${year})( ?[年.] ?)(\\d{1,2})(月?)(${dash})(\\d{1,2})(月?)(?![\\d./年-])`, 'g'), (whole, year: string, sign: string, from: string, month: string, between: string, to: string, last: string) =>
      isMonth(to) && Number(to) >= Number(from) && (last || sign.trim() === '.') ? `${year}.${from}-${year}.${to}` : whole)
    // "Jun – Aug 2021"
    .replace(new RegExp(`\\b(${monthNames})\\b\\.?(${dash})(${monthNames})\\b\\.?,? ?(${year})`, 'gi'), '$1 $4-$3 $4')
}

/** "2021年3月", "Mar. 2021", "3/2021" and "2021" as "2021-03" and "2021-01". */
export function monthOf(text: string) {
  const found = new RegExp(year).exec(text)?.[0]
  if (!found)
    return ''
  const named = months.indexOf(new RegExp(`\\b(?:${monthNames})\\b`, 'i').exec(text)?.[0].slice(0, 3).toLowerCase() ?? '') + 1
  const season = seasons[new RegExp(`[春夏秋冬]|\\b(?:${seasonNames})\\b`, 'i').exec(text)?.[0].toLowerCase() ?? '']
  const month = named || season || Number(/\d+/.exec(text.replace(found, ''))?.[0] ?? 1)
  return `${found}-${String(Math.min(Math.max(month, 1), 12)).padStart(2, '0')}`
}

/** What is left of a text without its period, which may have stood in brackets or before a comma. */
const without = (text: string, found: string) => text.replace(found, '\t').replace(/[（(【[]\s*[）)】\]]/, '').replace(/^\s*[,，:：|]|[,，|]\s*$/g, '')

/** A period in the text, and what else stands there. */
export function periodIn(written: string): { period: Period, rest: string } | undefined {
  const text = inFull(written)
  const found = range.exec(text)
  if (found) {
    const ifNow = new RegExp(`^(?:${now})$`, 'i').test(found[2]) ? 1 : 0
    return { period: { startTime: monthOf(found[1]), endTime: ifNow ? '' : monthOf(found[2]), ifNow }, rest: without(text, found[0]) }
  }
  const open = begun.exec(text)
  if (open)
    return { period: { startTime: monthOf(open[0]), endTime: '', ifNow: 1 }, rest: without(text, open[0]) }
  // A date alone counts only where nothing else stands with it.
  const cells = text.split('\t')
  const at = cells.findIndex(cell => single.test(cell.replace(/[（）()]/g, '').trim()))
  return at < 0 ? undefined : { period: { startTime: '', endTime: monthOf(cells[at]), ifNow: 0 }, rest: cells.toSpliced(at, 1).join('\t') }
}

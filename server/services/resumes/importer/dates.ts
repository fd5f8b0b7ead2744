/** When something took place, as entries of a resume hold it. */
export interface Period { startTime: string, endTime: string, ifNow: 0 | 1 }

const months = 'jan feb mar apr may jun jul aug sep oct nov dec'.split(' ')
const monthNames = 'jan(?:uary)?|feb(?:ruary)?|mar(?:ch)?|apr(?:il)?|may|june?|july?|aug(?:ust)?|sept?(?:ember)?|oct(?:ober)?|nov(?:ember)?|dec(?:ember)?'
const year = '(?:19|20)\\d{2}'
const date = [
  `(?:${monthNames})\\.?,? ?${year}`,
  `\\d{1,2}/${year}`,
  `${year} ?[年./-] ?\\d{1,2}(?:[./-]\\d{1,2}| ?月(?:\\d{1,2}日)?)?`,
  `${year}年?`,
].join('|')
const now = '至今|迄今|现在|今|present|now|current|ongoing'
const range = new RegExp(`(?<![a-z])(${date}) ?(?:[-–—−~～至到]{1,3}|to) ?(${date}|${now})`, 'i')
const single = new RegExp(`^(?:${date})$`, 'i')

/** "2021年3月", "Mar. 2021", "3/2021" and "2021" as "2021-03" and "2021-01". */
export function monthOf(text: string) {
  const found = new RegExp(year).exec(text)?.[0]
  if (!found)
    return ''
  const named = months.indexOf(new RegExp(`\\b(?:${monthNames})\\b`, 'i').exec(text)?.[0].slice(0, 3).toLowerCase() ?? '') + 1
  const month = named || Number(/\d+/.exec(text.replace(found, ''))?.[0] ?? 1)
  return `${found}-${String(Math.min(Math.max(month, 1), 12)).padStart(2, '0')}`
}

/** A period in the text, and what else stands there. */
export function periodIn(text: string): { period: Period, rest: string } | undefined {
  const found = range.exec(text)
  if (found) {
    const ifNow = new RegExp(`^(?:${now})$`, 'i').test(found[2]) ? 1 : 0
    return { period: { startTime: monthOf(found[1]), endTime: ifNow ? '' : monthOf(found[2]), ifNow }, rest: text.replace(found[0], '\t').replace(/[（(]\s*[）)]/, '') }
  }
  // A date alone counts only where nothing else stands with it.
  const cells = text.split('\t')
  const at = cells.findIndex(cell => single.test(cell.replace(/[（）() ]/g, '')))
  return at < 0 ? undefined : { period: { startTime: '', endTime: monthOf(cells[at]), ifNow: 0 }, rest: cells.toSpliced(at, 1).join('\t') }
}

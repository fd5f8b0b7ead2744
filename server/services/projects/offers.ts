import type { Flag } from '@domain/records'
import { addDays, formatDate } from '@domain/dates'

/**
 * The values that lists of projects, camps and courses are sorted by. `taken` is the number of participants or
 * applicants. Closed offers are always last.
 */
interface SortValues { id: number, price: number, taken: number, clicks: number, isClosed?: boolean }

/** How to compare offers for each id of `projectSorts`. By default popular offers come first. */
const comparisons: ((a: SortValues, b: SortValues) => number)[] = [
  (a, b) => (b.taken * 10 + b.clicks) - (a.taken * 10 + a.clicks),
  (a, b) => b.taken - a.taken,
  (a, b) => b.id - a.id,
  (a, b) => b.price - a.price,
  (a, b) => a.price - b.price,
]

export const sorted = <T>(list: T[], sortType: number | undefined, valuesOf: (entry: T) => SortValues) => {
  const compare = comparisons[sortType ?? 0] ?? comparisons[0]
  return list
    .map(entry => ({ entry, values: valuesOf(entry) }))
    .sort((a, b) => Number(!!a.values.isClosed) - Number(!!b.values.isClosed) || compare(a.values, b.values))
    .map(({ entry }) => entry)
}

/** The start of the next term of a sample project or camp: the same weekday, at least two weeks ahead. */
function nextStart(start: string, now: Date) {
  const earliest = formatDate(addDays(now, 14))
  let next = start
  while (next < earliest)
    next = formatDate(addDays(new Date(`${next}T12:00:00`), 56))
  return next
}

/**
 * The terms that haven't begun, the next one first. Sample projects and camps are always available: once their last
 * term has begun, `repeat` adds a new one.
 */
export function openTerms<Term extends { gmtStart: string }>(
  terms: Term[],
  ifSample: Flag,
  now: Date,
  repeat: (gmtStart: string, last: Term) => Term,
) {
  const open = terms.filter(({ gmtStart }) => gmtStart > formatDate(now))
  const last = terms.at(-1)
  return open.length || !last || !ifSample ? open : [repeat(nextStart(last.gmtStart, now), last)]
}

/** The courses that a package includes. Its contents name them in the form 《Excel够用课》. */
export const courseNamesIn = (contents: string[]) =>
  contents.flatMap(content => [...content.matchAll(/《([^《》]+)》/g)].map(([, name]) => name))

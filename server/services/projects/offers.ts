import type { Flag } from '@domain/records'
import { addDays, formatDate } from '@domain/dates'

/** What lists of projects, camps and courses are sorted by. What nobody can join just now stands below all others. */
interface Sorted { id: number, price: number, taken: number, clicks: number, isClosed?: boolean }

/** Each order of `projectSorts`, under its id. What many want comes first where nothing else is asked. */
const orders: ((a: Sorted, b: Sorted) => number)[] = [
  (a, b) => (b.taken * 10 + b.clicks) - (a.taken * 10 + a.clicks),
  (a, b) => b.taken - a.taken,
  (a, b) => b.id - a.id,
  (a, b) => b.price - a.price,
  (a, b) => a.price - b.price,
]

export const sorted = <T>(list: T[], sortType: number | undefined, by: (entry: T) => Sorted) => {
  const order = orders[sortType ?? 0] ?? orders[0]
  return list
    .map(entry => ({ entry, place: by(entry) }))
    .sort((a, b) => Number(!!a.place.isClosed) - Number(!!b.place.isClosed) || order(a.place, b.place))
    .map(({ entry }) => entry)
}

/** On the same weekday, two weeks ahead or more. */
function nextRound(start: string, now: Date) {
  const earliest = formatDate(addDays(now, 14))
  let next = start
  while (next < earliest)
    next = formatDate(addDays(new Date(`${next}T12:00:00`), 56))
  return next
}

/**
 * Of all terms those that haven't begun, the next one first. The house's samples are held again and again: once the
 * last term has begun, `repeat` puts in another one like it.
 */
export function openTerms<Term extends { gmtStart: string }>(
  terms: Term[],
  ifSample: Flag,
  now: Date,
  repeat: (gmtStart: string, last: Term) => Term,
) {
  const open = terms.filter(({ gmtStart }) => gmtStart > formatDate(now))
  const last = terms.at(-1)
  return open.length || !last || !ifSample ? open : [repeat(nextRound(last.gmtStart, now), last)]
}

/** The courses that come with a package stand in its contents, as 《Excel够用课》. */
export const courseNamesIn = (contents: string[]) =>
  contents.flatMap(content => [...content.matchAll(/《([^《》]+)》/g)].map(([, name]) => name))

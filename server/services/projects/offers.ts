import { addDays, formatDate } from '@domain/dates'
import { searchWords } from '@domain/searchWords'

/** What lists of projects, camps and courses are sorted by. */
interface Sorted { id: number, price: number, taken: number, clicks: number }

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
    .sort((a, b) => order(a.place, b.place))
    .map(({ entry }) => entry)
}

/** Whether a search for these words finds a text: it must hold them all. */
export const holds = (text: string, keywords = '') =>
  searchWords(keywords).every(word => text.toLowerCase().includes(word))

/** The house's samples are held again and again: on the same weekday, two weeks ahead or more. */
export function nextRound(start: string, now: Date) {
  const earliest = formatDate(addDays(now, 14))
  let next = start
  while (next < earliest)
    next = formatDate(addDays(new Date(`${next}T12:00:00`), 56))
  return next
}

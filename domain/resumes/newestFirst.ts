import type { SectionItem } from '../records'

type Entry = Partial<SectionItem>

/** Later than any month that can be written. */
const now = '9999'

const lateness = ({ ifNow, endTime, startTime, gmtGet }: Entry) =>
  `${ifNow ? now : endTime || startTime || gmtGet || ''} ${startTime || ''}`

/** What goes on stands first, then what ended last; what has no date comes at the end. */
export const newestFirst = (a: Entry, b: Entry) => lateness(b).localeCompare(lateness(a))

/** Where a new entry stands among the others: by its time if they do, too, or else where it was put. */
export function placeOf(entry: Entry, others: Entry[]) {
  const isByTime = others.every((one, place) => !place || newestFirst(others[place - 1], one) <= 0)
  return isByTime && lateness(entry).trim()
    ? others.filter(one => newestFirst(one, entry) <= 0).length
    : entry.sort! - 1
}

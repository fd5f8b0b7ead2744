import type { SectionItem } from '../records'

type Entry = Partial<SectionItem>

/** Later than any month that can be written. */
const now = '9999'

const lateness = ({ ifNow, endTime, startTime, gmtGet }: Entry) =>
  `${ifNow ? now : endTime || startTime || gmtGet || ''} ${startTime || ''}`

/** What goes on stands first, then what ended last; what has no date comes at the end. */
export const newestFirst = (a: Entry, b: Entry) => lateness(b).localeCompare(lateness(a))

const isDated = (entry: Entry) => !!lateness(entry).trim()
/** Some write when it began, and its end later. */
const hasEnd = ({ ifNow, endTime, gmtGet }: Entry) => !!(ifNow || endTime || gmtGet)

/** Where an entry that is new, or has got its dates, stands among the others, if these stand by their time. */
export function placeByTime(entry: Entry, others: Entry[], before: Entry = {}) {
  const isByTime = others.some(isDated)
    && others.every((one, place) => !place || newestFirst(others[place - 1], one) <= 0)
  return isDated(entry) && !hasEnd(before) && newestFirst(entry, before) && isByTime
    ? others.filter(one => newestFirst(one, entry) <= 0).length
    : undefined
}

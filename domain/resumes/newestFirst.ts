import type { SectionItem } from '../records'

type Entry = Partial<SectionItem>

/** When something ended. What goes on does so later than in any month that can be written. */
export const endOf = ({ ifNow, endTime = '' }: Entry) => ifNow ? '9999' : endTime

const lateness = (entry: Entry) =>
  `${endOf(entry) || entry.startTime || entry.gmtGet || ''} ${entry.startTime || ''}`

/** What goes on stands first, then what ended last; what has no date comes at the end. */
export const newestFirst = (a: Entry, b: Entry) => lateness(b).localeCompare(lateness(a))

const isDated = (entry: Entry) => !!lateness(entry).trim()

/** Entries that begin with the oldest, the other way round. Any other order is their owner's. */
export function latestAbove<One extends Entry>(entries: One[]) {
  const isOldestFirst = entries.every((one, place) => endOf(one) > (place ? endOf(entries[place - 1]) : ''))
  return isOldestFirst ? entries.toReversed() : entries
}

/**
 * Where an entry stands that is new or has got other dates: entries that stood newest first stay so. Any other order is
 * their owner's, and what has no date stands where it was put.
 */
export function placeByTime(entry: Entry, others: Entry[], before: Entry = {}) {
  const stood = (isDated(before) ? [...others, before].sort((a, b) => a.sort! - b.sort!) : others).filter(isDated)
  const wereByTime = stood.every((one, place) => !place || newestFirst(stood[place - 1], one) <= 0)
  if (!isDated(entry) || !newestFirst(entry, before) || !others.some(isDated) || !wereByTime)
    return
  const older = others.findIndex(one => isDated(one) && newestFirst(entry, one) < 0)
  return older < 0 ? others.length : older
}

import type { SectionEntry } from '../records'

type Entry = Partial<SectionEntry>

/** End date for sorting. Ongoing entries get one that is later than all others. */
export const endOf = ({ ifNow, endTime = '' }: Entry) => ifNow ? '9999' : endTime

const sortKey = (entry: Entry) =>
  `${endOf(entry) || entry.startTime || entry.gmtGet || ''} ${entry.startTime || ''}`

/** Sorts ongoing entries first, then by end date, latest first. Entries without a date come last. */
export const newestFirst = (a: Entry, b: Entry) => sortKey(b).localeCompare(sortKey(a))

const isDated = (entry: Entry) => !!sortKey(entry).trim()

/** Reverses entries that are sorted oldest first. Keeps any other order, as the user has chosen it. */
export function reversedIfOldestFirst<T extends Entry>(entries: T[]) {
  const isOldestFirst = entries.every((entry, index) => endOf(entry) > (index ? endOf(entries[index - 1]) : ''))
  return isOldestFirst ? entries.toReversed() : entries
}

/**
 * Where to insert an entry that is new or has new dates, if the other entries are sorted newest first. Returns
 * undefined if the entry should stay where it is: it has no date, or the user has chosen another order.
 */
export function indexByDate(entry: Entry, others: Entry[], before: Entry = {}) {
  const previous = (isDated(before) ? [...others, before].sort((a, b) => a.sort! - b.sort!) : others).filter(isDated)
  const wereSorted = previous.every((item, index) => !index || newestFirst(previous[index - 1], item) <= 0)
  if (!isDated(entry) || !newestFirst(entry, before) || !others.some(isDated) || !wereSorted)
    return
  const older = others.findIndex(other => isDated(other) && newestFirst(entry, other) < 0)
  return older < 0 ? others.length : older
}

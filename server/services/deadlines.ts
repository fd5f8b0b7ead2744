import type { Stored } from '@domain/records'
import type { Provides } from '.'
import type { Records, Store } from '../store'
import { addDays, formatLongDate } from '@domain/dates'

interface Deadline extends Stored { kind: string, linkId: number, gmtDue: string }

declare module '../store' {
  interface Kinds {
    deadline: Deadline
  }
}

declare module '.' {
  interface Services { deadlines: Deadlines }
}

export const provides: Provides = { deadlines: ({ store }) => new Deadlines(store) }

/**
 * What happens by itself at a moment, such as money that goes back when nobody answers. Nothing runs in the background:
 * whatever is due is done before the next caller hears anything.
 */
export class Deadlines {
  private records: Records<Deadline>
  private works = new Map<string, (id: number) => unknown>()
  /** The next moment at which something is due: a cache. */
  private next?: string

  constructor(private store: Store) {
    this.records = store.records('deadline')
  }

  /** Whoever sets deadlines says here what happens then. */
  on(kind: string, work: (id: number) => unknown) {
    this.works.set(kind, work)
  }

  /** Takes the place of an earlier one for the same. */
  set(kind: string, linkId: number, at: Date) {
    this.clear(kind, linkId)
    this.records.insert({ kind, linkId, gmtDue: formatLongDate(at) })
  }

  clear(kind: string, linkId: number) {
    this.records.remove({ kind, linkId })
    this.next = undefined
  }

  /** There may be one for each user: an index keeps them in their order. */
  private first() {
    return this.records.page({}, { limit: 1 }, { by: 'gmtDue', latestFirst: false }).records.at(0)
  }

  /** Does what is due by now. */
  pass() {
    const now = formatLongDate(this.store.now())
    for (;;) {
      this.next ??= this.first()?.gmtDue ?? '9999'
      if (this.next > now)
        return
      const due = this.first()!
      this.next = undefined
      try {
        this.store.transaction(() => {
          this.records.remove({ id: due.id })
          this.works.get(due.kind)?.(due.linkId)
        })
      }
      catch (fault) {
        // It holds up nobody else, and is tried again tomorrow.
        console.error(`${due.kind} ${due.linkId} was due and failed:`, fault)
        this.records.update(due.id, { gmtDue: formatLongDate(addDays(this.store.now(), 1)) })
      }
    }
  }
}

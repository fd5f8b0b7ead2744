import type { Stored } from '@domain/records'
import type { Provides } from '.'
import type { Records, Store } from '../store'
import { addDays, formatLongDate, parseDate, parseLongDate } from '@domain/dates'

interface Deadline extends Stored { kind: string, linkId: number, gmtDue: string, isNews?: true }

declare module '../store' {
  interface Kinds {
    deadline: Deadline
    /** A single record. Its `gmtModify` says when this server last ran. */
    running: Stored
  }
}

declare module '.' {
  interface Services { deadlines: Deadlines }
}

export const provides: Provides = { deadlines: ({ store }) => new Deadlines(store) }

const longestPause = 10 * 60_000

/**
 * Deadlines that only send news are handled in small batches. The pause between them, in milliseconds, lets requests
 * through.
 */
const newsBatch = { size: 5, pause: 50 }

/**
 * Runs jobs at stored times, such as a refund when a tutor hasn't replied. A due job runs within a minute, and before
 * the next request is processed. Jobs that send news are the exception: they may be due for thousands of users at once,
 * so requests don't wait for them.
 */
export class Deadlines {
  private records: Records<Deadline>
  private jobs = new Map<string, (id: number, at: Date) => unknown>()
  private newsKinds = new Set<string>()
  private gapHandlers: ((from: string, length: number) => unknown)[] = []
  /** When the next job is due, as a cache. `true` has the time for jobs that send news, `false` for all others. */
  private nextDue = new Map<boolean, string>()
  private newsTimer?: NodeJS.Timeout
  private lastHeartbeat = Infinity

  constructor(private store: Store) {
    this.records = store.records('deadline')
  }

  /** Registers the job for a kind of deadline. It may run later than `at` if the server was off. */
  on(kind: string, work: (id: number, at: Date) => unknown, { isNews = false } = {}) {
    this.jobs.set(kind, work)
    if (isNews)
      this.newsKinds.add(kind)
  }

  /** Registers a function that extends users' deadlines by the time that the server was off. */
  onGap(work: (from: string, length: number) => unknown) {
    this.gapHandlers.push(work)
  }

  /** Called every minute. A longer gap means that the server was off, or its machine asleep. */
  heartbeat() {
    const running = this.store.records('running')
    this.lastHeartbeat = this.store.now().getTime()
    this.store.transaction(() => {
      const previous = running.first()
      const length = previous ? this.lastHeartbeat - parseLongDate(previous.gmtModify) : 0
      // The clock is still behind: some machines only set it some time after they have started.
      if (length < 0)
        return
      if (length > longestPause)
        this.gapHandlers.forEach(work => work(previous!.gmtModify, length))
      running.put({}, {})
    })
  }

  /** Sets a deadline for a record. It replaces an earlier one of the same kind. */
  set(kind: string, linkId: number, at: Date) {
    this.clear(kind, linkId)
    this.records.insert({ kind, linkId, gmtDue: formatLongDate(at), ...this.newsKinds.has(kind) && { isNews: true } })
  }

  isSet = (kind: string, linkId: number) => !!this.records.count({ kind, linkId })

  clear(kind: string, linkId: number) {
    this.records.remove({ kind, linkId })
    this.nextDue.clear()
  }

  /** Uses `page` because it creates an index for the sort order: there may be a deadline for each user. */
  private first(isNews: boolean) {
    return this.records.page({ isNews: isNews || null }, { limit: 1 }, { by: 'gmtDue', latestFirst: false }).records.at(0)
  }

  /** Runs all due jobs. After a sleep of the machine, a request may come before the next `heartbeat`. */
  runDue() {
    if (this.store.now().getTime() - this.lastHeartbeat > longestPause)
      this.heartbeat()
    while (this.runNext(false));
    if (this.newsTimer)
      return
    let handled = 0
    while (handled < newsBatch.size && this.runNext(true))
      handled++
    if (handled < newsBatch.size)
      return
    this.newsTimer = setTimeout(() => {
      this.newsTimer = undefined
      this.runDue()
    }, newsBatch.pause)
  }

  /** Runs the next job if it is due, and returns whether it was. */
  private runNext(isNews: boolean) {
    const dueTime = this.nextDue.get(isNews) ?? this.first(isNews)?.gmtDue ?? '9999'
    this.nextDue.set(isNews, dueTime)
    if (dueTime > formatLongDate(this.store.now()))
      return false
    const due = this.first(isNews)!
    this.nextDue.clear()
    try {
      this.store.transaction(() => {
        this.records.remove({ id: due.id })
        this.jobs.get(due.kind)?.(due.linkId, parseDate(due.gmtDue))
      })
    }
    catch (fault) {
      // The job is tried again tomorrow, so that it doesn't block the others.
      console.error(`The job "${due.kind}" for record ${due.linkId} failed:`, fault)
      this.records.update(due.id, { gmtDue: formatLongDate(addDays(this.store.now(), 1)) })
    }
    return true
  }
}

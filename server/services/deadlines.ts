import type { Stored } from '@domain/records'
import type { Provides } from '.'
import type { Records, Store } from '../store'
import { addDays, formatLongDate, parseLongDate } from '@domain/dates'

interface Deadline extends Stored { kind: string, linkId: number, gmtDue: string, isNews?: true }

declare module '../store' {
  interface Kinds {
    deadline: Deadline
    /** One, whose last change tells when this server last ran. */
    running: Stored
  }
}

declare module '.' {
  interface Services { deadlines: Deadlines }
}

export const provides: Provides = { deadlines: ({ store }) => new Deadlines(store) }

const longestPause = 10 * 60_000

/** So much news is told at once. Then as long a pause lets in whoever calls. */
const news = { atOnce: 5, pause: 50 }

/**
 * What happens by itself at a moment, such as money that goes back when nobody answers: within a minute, and before the
 * next caller hears anything. Only for news, which thousands may await at the same hour, nobody else waits.
 */
export class Deadlines {
  private records: Records<Deadline>
  private works = new Map<string, (id: number, at: Date) => unknown>()
  private newsKinds = new Set<string>()
  private gaps: ((from: string, length: number) => unknown)[] = []
  /** The next moment at which something is due, news by `true`: a cache. */
  private next = new Map<boolean, string>()
  private rest?: NodeJS.Timeout
  /** When it was last said that the server runs. */
  private ran = Infinity

  constructor(private store: Store) {
    this.records = store.records('deadline')
  }

  /** Whoever sets deadlines says here what happens then. After a rest of the server that may be later than `at`. */
  on(kind: string, work: (id: number, at: Date) => unknown, { isNews = false } = {}) {
    this.works.set(kind, work)
    if (isNews)
      this.newsKinds.add(kind)
  }

  /** Whoever gives others time to answer says here how they get back what they have lost while the server was off. */
  onGap(work: (from: string, length: number) => unknown) {
    this.gaps.push(work)
  }

  /** Said each minute. After a longer silence the server was off, or its machine asleep. */
  run() {
    const running = this.store.records('running')
    this.ran = this.store.now().getTime()
    this.store.transaction(() => {
      const last = running.first()
      const length = last ? this.ran - parseLongDate(last.gmtModify) : 0
      // A clock that still has to be set, as after a start without a battery, tells nothing.
      if (length < 0)
        return
      if (length > longestPause)
        this.gaps.forEach(work => work(last!.gmtModify, length))
      running.put({}, {})
    })
  }

  /** Takes the place of an earlier one for the same. */
  set(kind: string, linkId: number, at: Date) {
    this.clear(kind, linkId)
    this.records.insert({ kind, linkId, gmtDue: formatLongDate(at), ...this.newsKinds.has(kind) && { isNews: true } })
  }

  isSet = (kind: string, linkId: number) => !!this.records.count({ kind, linkId })

  clear(kind: string, linkId: number) {
    this.records.remove({ kind, linkId })
    this.next.clear()
  }

  /** There may be one for each user: an index keeps them in their order. */
  private first(isNews: boolean) {
    return this.records.page({ isNews: isNews || null }, { limit: 1 }, { by: 'gmtDue', latestFirst: false }).records.at(0)
  }

  /** Does what is due by now. Whoever calls first after a sleep may come before the next minute is over. */
  pass() {
    if (this.store.now().getTime() - this.ran > longestPause)
      this.run()
    while (this.meet(false));
    if (this.rest)
      return
    let told = 0
    while (told < news.atOnce && this.meet(true))
      told++
    if (told < news.atOnce)
      return
    this.rest = setTimeout(() => {
      this.rest = undefined
      this.pass()
    }, news.pause)
  }

  /** Does the first that is due by now, and answers whether there was one. */
  private meet(isNews: boolean) {
    const next = this.next.get(isNews) ?? this.first(isNews)?.gmtDue ?? '9999'
    this.next.set(isNews, next)
    if (next > formatLongDate(this.store.now()))
      return false
    const due = this.first(isNews)!
    this.next.clear()
    try {
      this.store.transaction(() => {
        this.records.remove({ id: due.id })
        this.works.get(due.kind)?.(due.linkId, new Date(parseLongDate(due.gmtDue)))
      })
    }
    catch (fault) {
      // It holds up nobody else, and is tried again tomorrow.
      console.error(`${due.kind} ${due.linkId} was due and failed:`, fault)
      this.records.update(due.id, { gmtDue: formatLongDate(addDays(this.store.now(), 1)) })
    }
    return true
  }
}

import type { Granted, Term } from '@domain/records'
import type { Provides } from '..'
import type { Store } from '../../store'
import type { Users } from '../people/users'
import { randomInt } from 'node:crypto'
import { addDays, addMonths, formatDate, formatLongDate, parseLongDate } from '@domain/dates'
import { prolonged } from '@domain/money/memberships'
import { check } from '../../refusals'

declare module '..' {
  interface Services { memberships: Memberships }
}

export const provides: Provides = { memberships: ({ store, users }) => new Memberships(store, users) }

interface Member { id: number }
/** Where the end of each membership stands. */
type End = 'gmtEnd' | 'gmtEndCourse'

const dayOf = (time: string) => Date.parse(time.slice(0, 10)) / 86_400_000
const daysBetween = (from: string, to: string) => dayOf(to) - dayOf(from)

/** Both memberships. Whatever is given begins where a running one ends, and what was given can be taken back. */
export class Memberships {
  constructor(private store: Store, private users: Users) {}

  /** Without a term it never ends. Days that are given beneath a lifetime count once that is given back. */
  giveResume(user: Member, term: Term): Granted {
    const { personalityNum, customerServiceWechat } = this.users.get(user.id)!
    // One of two advisers, from the first membership on.
    this.users.records.update(user.id, { customerServiceWechat: customerServiceWechat || randomInt(2, 4) })
    if (term.months || term.days) {
      const { days, until } = this.prolong(user, 'gmtEnd', term)
      return { resumeDays: days, resumeUntil: until }
    }
    // With it come two reports of the personality tests.
    this.users.records.update(user.id, { ifLifeMember: 1, personalityNum: personalityNum + 2 })
    return { ifLifetime: true }
  }

  /** Refuses whoever has nothing to gain by it. */
  checkResume({ id }: Member) {
    check(this.users.get(id)?.ifLifeMember ? '您已是终身会员，不需要更多天数' : undefined)
  }

  /** What else comes with a job-seeking membership. */
  readonly jobGiven: ((user: Member) => void)[] = []

  giveJob(user: Member, term: Term): Granted {
    const { days, until } = this.prolong(user, 'gmtEndCourse', term)
    this.jobGiven.forEach(serve => serve(user))
    return { jobDays: days, jobUntil: until }
  }

  /**
   * An earlier membership goes on where it was, and so many days that came later stay whole. Reports that were had
   * already are missing from the next lifetime. Answers how many days of resume membership went.
   */
  takeBack(user: Member, { resumeDays, resumeUntil, jobDays, jobUntil, ifLifetime }: Granted, later: Granted = {}) {
    const taken = this.shorten(user, 'gmtEnd', { days: resumeDays, until: resumeUntil, later: later.resumeDays })
    this.shorten(user, 'gmtEndCourse', { days: jobDays, until: jobUntil, later: later.jobDays })
    if (ifLifetime) {
      const { personalityNum } = this.users.get(user.id)!
      this.users.records.update(user.id, { ifLifeMember: 0, personalityNum: personalityNum - 2 })
    }
    return taken
  }

  /** Answers by how many days, and until when. */
  private prolong({ id }: Member, field: End, { months = 0, days = 0 }: Term) {
    const now = this.store.now()
    const before = this.users.get(id)![field]
    const end = prolonged(before, now, from => addDays(addMonths(from, months), days))
    this.users.records.update(id, { [field]: end })
    return { days: daysBetween([before, formatLongDate(now)].sort()[1], end), until: end }
  }

  /** Days that have passed already aren't taken from those that came later. */
  private shorten({ id }: Member, field: End, given: { days?: number, until?: string, later?: number }) {
    const now = this.store.now()
    const running = this.users.get(id)![field]
    if (!given.days || !running || parseLongDate(running) < now.getTime())
      return 0
    const left = (end: string) => daysBetween(formatLongDate(now), end)
    const days = Math.min(given.days, left(given.until ?? running), left(running) - (given.later ?? 0))
    if (days <= 0)
      return 0
    const end = formatDate(addDays(new Date(parseLongDate(running)), -days))
    this.users.records.update(id, { [field]: end > formatDate(now) ? `${end} 23:59:59` : formatLongDate(now) })
    return days
  }
}

import type { Term } from '@domain/records'
import type { Provides } from '..'
import type { Store } from '../../store'
import type { Users } from '../people/users'
import { randomInt } from 'node:crypto'
import { addDays, addMonths, formatDate, formatLongDate } from '@domain/dates'
import { prolonged } from '@domain/money/memberships'
import { check } from '../../refusals'

declare module '..' {
  interface Services { memberships: Memberships }
}

export const provides: Provides = { memberships: ({ store, users }) => new Memberships(store, users) }

interface Member { id: number }

/** Both memberships. Whatever is given begins where a running one ends. */
export class Memberships {
  constructor(private store: Store, private users: Users) {}

  /** Without a term it never ends. */
  giveResume(user: Member, term: Term) {
    this.checkResume(user)
    const { gmtEnd, personalityNum, customerServiceWechat } = this.users.get(user.id)!
    this.users.records.update(user.id, {
      // One of two advisers, from the first membership on.
      customerServiceWechat: customerServiceWechat || randomInt(2, 4),
      ...term.months || term.days
        ? { gmtEnd: this.end(gmtEnd, term) }
        // With it come two reports of the personality tests.
        : { ifLifeMember: 1, personalityNum: personalityNum + 2 },
    })
  }

  /** Refuses whoever has nothing to gain by it. */
  checkResume({ id }: Member) {
    check(this.users.get(id)?.ifLifeMember ? '您已是终身会员，无需再次购买' : undefined)
  }

  giveJob(user: Member, term: Term) {
    this.users.records.update(user.id, { gmtEndCourse: this.end(this.users.get(user.id)!.gmtEndCourse, term) })
  }

  /** Without a term the lifetime goes. An earlier membership goes on where it was. */
  takeResume(user: Member, term: Term) {
    const { gmtEnd, personalityNum } = this.users.get(user.id)!
    this.users.records.update(user.id, term.months || term.days
      ? { gmtEnd: this.endWithout(gmtEnd, term) }
      : { ifLifeMember: 0, personalityNum: Math.max(personalityNum - 2, 0) })
  }

  takeJob(user: Member, term: Term) {
    this.users.records.update(user.id, { gmtEndCourse: this.endWithout(this.users.get(user.id)!.gmtEndCourse, term) })
  }

  private endWithout(running: string, { months = 0, days = 0 }: Term) {
    if (!running)
      return running
    const end = new Date(running)
    // Several last days of a month lead to the same end: the latest is what the user had.
    const start = [3, 2, 1, 0]
      .map(later => addDays(addMonths(end, -months), later))
      .find(day => addMonths(day, months) <= end)!
    const before = addDays(start, -days)
    const now = this.store.now()
    return formatDate(before) > formatDate(now) ? `${formatDate(before)} 23:59:59` : formatLongDate(now)
  }

  private end(running: string, { months = 0, days = 0 }: Term) {
    return prolonged(running, this.store.now(), from => addDays(addMonths(from, months), days))
  }
}

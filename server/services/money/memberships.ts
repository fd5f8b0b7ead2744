import type { Granted, Stored, Term } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import { randomInt } from 'node:crypto'
import { addDays, addMonths, formatDate, formatLongDate, oneDay, parseLongDate } from '@domain/dates'
import { prolonged } from '@domain/money/memberships'
import { memberPoints } from '@domain/money/stores'
import { check } from '../../refusals'

/** Days of a membership that somebody was given, whatever they came with. Those that were taken back are gone. */
interface GivenTerm extends Stored {
  userId: number
  end: End
  /** None of a lifetime, as none of it can be taken from the others. */
  days: number
  /** When it was given, and when its days are over. */
  from: string
  until: string
  /** The movements by which AI points came with it. */
  aiPoints?: number[]
  /** It was bought when those of all its months still came at once. */
  hadPoints?: true
}

declare module '../../store' {
  interface Kinds { givenTerm: GivenTerm }
}

declare module '..' {
  interface Services { memberships: Memberships }
}

export const provides: Provides = { memberships: services => new Memberships(services) }

interface Member { id: number }
/** Where the end of each membership stands. */
type End = 'gmtEnd' | 'gmtEndCourse'

const lifetimeEnd = '9999-12-31 23:59:59'

const dayOf = (time: string) => Date.parse(time.slice(0, 10)) / oneDay
const daysBetween = (from: string, to: string) => dayOf(to) - dayOf(from)

/** Both memberships. Whatever is given begins where a running one ends, and what was given can be taken back. */
export class Memberships {
  readonly terms: Records<GivenTerm>

  constructor(private services: Pick<Services, 'aiPoints' | 'deadlines' | 'store' | 'users'>) {
    const { deadlines, store } = services
    this.terms = store.records('givenTerm')
    deadlines.on('memberMonth', (userId, at) => this.beginMonth(userId, at))
  }

  /** Without a term it never ends. Days that are given beneath a lifetime count once that is given back. */
  giveResume(user: Member, term: Term): Granted {
    const { gmtEnd, personalityNum, customerServiceWechat } = this.services.users.get(user.id)!
    // One of two advisers, from the first membership on.
    this.services.users.records.update(user.id, { customerServiceWechat: customerServiceWechat || randomInt(2, 4) })
    if (term.months || term.days) {
      // Days that come one after the other make no more months than they last.
      const isUnderway = gmtEnd > formatLongDate(this.services.store.now())
        && this.services.deadlines.isSet('memberMonth', user.id)
      const resumeTerm = this.prolong(user, 'gmtEnd', term)
      if (!isUnderway)
        this.beginMonth(user.id)
      return { resumeTerm }
    }
    // With it come two reports of the personality tests.
    this.services.users.records.update(user.id, { ifLifeMember: 1, personalityNum: personalityNum + 2 })
    const resumeTerm = this.note(user, 'gmtEnd', 0, lifetimeEnd)
    this.bringPoints(resumeTerm, memberPoints.lifetime, '终身会员赠送')
    return { ifLifetime: true, resumeTerm }
  }

  /** The resume membership that runs at a moment. Months differ by three days: so few are none of their own. */
  private running(userId: number, at?: Date) {
    return this.terms.find({ userId, end: 'gmtEnd' }).find(({ id }) => this.left({ id: userId }, id, at) > 3)
  }

  /** Each month of a resume membership brings AI points as it begins. */
  private beginMonth(userId: number, at = this.services.store.now()) {
    const term = this.running(userId, at)
    if (!term)
      return
    if (!term.hadPoints)
      this.bringPoints(term.id, memberPoints.monthly, '会员每月赠送')
    const next = term.hadPoints ? addDays(at, this.left({ id: userId }, term.id, at)) : addMonths(at, 1)
    this.services.deadlines.set('memberMonth', userId, next)
  }

  /** They go with the term that has brought them. */
  private bringPoints(termId: number, amount: number, reason: string) {
    const { userId, aiPoints = [] } = this.terms.get(termId)!
    const { id } = this.services.aiPoints.add({ id: userId }, amount, reason)!
    this.terms.update(termId, { aiPoints: [...aiPoints, id] })
  }

  /** Refuses whoever has nothing to gain by it. */
  checkResume({ id }: Member) {
    check(this.services.users.get(id)?.ifLifeMember ? '您已是终身会员，不需要更多天数' : undefined)
  }

  /** What else comes with a job-seeking membership. */
  readonly jobGiven: ((user: Member) => void)[] = []

  giveJob(user: Member, term: Term): Granted {
    const jobTerm = this.prolong(user, 'gmtEndCourse', term)
    this.jobGiven.forEach(serve => serve(user))
    return { jobTerm }
  }

  /**
   * Takes that back once a membership is taken back and no other one runs, but for what another one had brought:
   * `isKept` tells that of the time when it came.
   */
  readonly jobTaken: ((user: Member, isKept: (time: string) => boolean) => unknown)[] = []

  /**
   * An earlier membership goes on where it was, and all days that came later stay whole. Reports that were had
   * already are missing from the next lifetime.
   */
  takeBack(user: Member, { resumeTerm, jobTerm, ifLifetime }: Granted, reason: string) {
    const isRunning = this.running(user.id)?.id === resumeTerm
    this.terms.get(resumeTerm)?.aiPoints?.forEach(id => this.services.aiPoints.takeBack(user, id, reason))
    this.shorten(user, resumeTerm)
    this.shorten(user, jobTerm)
    if (isRunning)
      this.beginMonth(user.id)
    if (ifLifetime) {
      const { personalityNum } = this.services.users.get(user.id)!
      const ifLifeMember = this.terms.count({ userId: user.id, until: lifetimeEnd }) ? 1 : 0
      this.services.users.records.update(user.id, { ifLifeMember, personalityNum: personalityNum - 2 })
    }
    if (!jobTerm || this.services.users.get(user.id)!.ifCourseMember)
      return
    const standing = this.terms.find({ userId: user.id, end: 'gmtEndCourse' })
    const isKept = (time: string) => standing.some(({ from, until }) => from <= time && time <= until)
    this.jobTaken.forEach(takeBack => takeBack(user, isKept))
  }

  /** What still runs goes on in another account of the same person. Its AI points have come already. */
  handOver(from: Member, to: Member) {
    const { ifLifeMember, personalityNum, customerServiceWechat } = this.services.users.get(from.id)!
    const kept = this.services.users.get(to.id)!
    if (ifLifeMember) {
      this.services.users.records.update(to.id, {
        ifLifeMember,
        personalityNum: kept.personalityNum + personalityNum,
        customerServiceWechat: kept.customerServiceWechat || customerServiceWechat,
      })
      // It stays also where another one is given back.
      this.note(to, 'gmtEnd', 0, lifetimeEnd)
    }
    for (const { id, end } of this.terms.find({ userId: from.id })) {
      const days = this.left(from, id)
      if (!days)
        continue
      const { resumeTerm } = end === 'gmtEnd' ? this.giveResume(to, { days }) : this.giveJob(to, { days })
      this.terms.get(resumeTerm)?.aiPoints?.forEach(came => this.services.aiPoints.takeBack(to, came, '合并账号'))
    }
  }

  private prolong(user: Member, end: End, { months = 0, days = 0 }: Term) {
    const now = this.services.store.now()
    const before = this.services.users.get(user.id)![end]
    const until = prolonged(before, now, from => addDays(addMonths(from, months), days))
    this.services.users.records.update(user.id, { [end]: until })
    return this.note(user, end, daysBetween([before, formatLongDate(now)].sort()[1], until), until)
  }

  /** Answers the number by which it can be taken back. */
  private note({ id: userId }: Member, end: End, days: number, until: string) {
    return this.terms.insert({ userId, end, days, from: formatLongDate(this.services.store.now()), until }).id
  }

  /**
   * So many days of a term can still be taken back: none that has passed already, and none of those that came later.
   */
  left({ id: userId }: Member, termId?: number, at = this.services.store.now()) {
    const term = this.terms.get(termId)
    const running = term && this.services.users.get(userId)![term.end]
    if (!running || parseLongDate(running) < at.getTime())
      return 0
    const until = (end: string) => daysBetween(formatLongDate(at), end)
    const later = this.terms.find({ userId, end: term.end })
      .reduce((sum, { id, days }) => id > term.id ? sum + days : sum, 0)
    return Math.max(Math.min(term.days, until(term.until), until(running) - later), 0)
  }

  /** Of its last day nothing is left either, unless another one holds that day, too. */
  private shorten(user: Member, termId?: number) {
    const term = this.terms.get(termId)
    const days = this.left(user, termId)
    this.terms.remove({ id: termId ?? 0 })
    const now = formatLongDate(this.services.store.now())
    const running = term && this.services.users.get(user.id)![term.end]
    if (!term?.days || !running || running < now || term.until < now)
      return
    const end = `${formatDate(addDays(new Date(parseLongDate(running)), -days))} 23:59:59`
    const isHeld = end.slice(0, 10) > now.slice(0, 10)
      || this.terms.find({ userId: user.id, end: term.end }).some(({ days, until }) => days && until >= now)
    this.services.users.records.update(user.id, { [term.end]: isHeld ? end : now })
  }
}

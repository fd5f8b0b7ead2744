import type { GrantedItems, Stored, Term } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import { randomInt } from 'node:crypto'
import { addDays, addMonths, formatDate, formatLongDate, oneDay, parseDate, parseLongDate } from '@domain/dates'
import { extendedEnd } from '@domain/money/memberships'
import { memberPoints } from '@domain/money/stores'
import { refuseIf } from '../../refusals'

/** A period of membership that a user was given. The record is deleted when the period is taken back. */
interface GivenTerm extends Stored {
  userId: number
  end: EndField
  /** By how many days this term has postponed the end of the membership; 0 for a lifetime membership. */
  days: number
  /** When the term was given, and when it ends. */
  from: string
  until: string
  /** The ledger entries of the AI points that came with this term. */
  aiPoints?: number[]
  /** An older term, for which the AI points of all months were credited at once. */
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
/** The field of the user in which each membership's end is stored. */
type EndField = 'gmtEnd' | 'gmtEndCourse'

const lifetimeEnd = '9999-12-31 23:59:59'

const dayOf = (time: string) => Date.parse(time.slice(0, 10)) / oneDay
const daysBetween = (from: string, to: string) => dayOf(to) - dayOf(from)

/** Resume and job-seeking memberships. A new term begins after the running one, and each term can be taken back. */
export class Memberships {
  readonly terms: Records<GivenTerm>

  constructor(private services: Pick<Services, 'aiPoints' | 'deadlines' | 'store' | 'users'>) {
    const { deadlines, store } = services
    this.terms = store.records('givenTerm')
    deadlines.on('memberMonth', (userId, at) => this.beginMonth(userId, at))
  }

  /**
   * Gives a resume membership, which is for life if `term` has neither months nor days. Days that a lifetime member
   * gets in addition count if the lifetime membership is refunded.
   */
  giveResume(user: Member, term: Term): GrantedItems {
    const { gmtEnd, personalityNum, customerServiceWechat } = this.services.users.get(user.id)!
    // There are two advisers, with the numbers 2 and 3. Each new member is assigned one of them at random.
    this.services.users.records.update(user.id, { customerServiceWechat: customerServiceWechat || randomInt(2, 4) })
    if (term.months || term.days) {
      // AI points are credited once a month. Extending a running membership therefore credits none immediately.
      const hasMonthRunning = gmtEnd > formatLongDate(this.services.store.now())
        && this.services.deadlines.isSet('memberMonth', user.id)
      const resumeTerm = this.extend(user, 'gmtEnd', term)
      if (!hasMonthRunning)
        this.beginMonth(user.id)
      return { resumeTerm }
    }
    // A lifetime membership includes two reports of personality tests.
    this.services.users.records.update(user.id, { ifLifeMember: 1, personalityNum: personalityNum + 2 })
    const resumeTerm = this.storeTerm(user, 'gmtEnd', 0, lifetimeEnd)
    this.creditPoints(resumeTerm, memberPoints.lifetime, '终身会员赠送')
    return { ifLifetime: true, resumeTerm }
  }

  /**
   * The term of a resume membership that is running at a given time. Terms with up to three days left don't count, as
   * months differ in length.
   */
  private currentTerm(userId: number, at?: Date) {
    return this.terms.find({ userId, end: 'gmtEnd' }).find(({ id }) => this.daysLeft({ id: userId }, id, at) > 3)
  }

  /** Credits AI points at the beginning of each month of a resume membership. */
  private beginMonth(userId: number, at = this.services.store.now()) {
    const term = this.currentTerm(userId, at)
    if (!term)
      return
    if (!term.hadPoints)
      this.creditPoints(term.id, memberPoints.monthly, '会员每月赠送')
    const next = term.hadPoints ? addDays(at, this.daysLeft({ id: userId }, term.id, at)) : addMonths(at, 1)
    this.services.deadlines.set('memberMonth', userId, next)
  }

  /** Credits AI points and stores them in the term, so that both can be taken back together. */
  private creditPoints(termId: number, amount: number, reason: string) {
    const { userId, aiPoints = [] } = this.terms.get(termId)!
    const { id } = this.services.aiPoints.add({ id: userId }, amount, reason)!
    this.terms.update(termId, { aiPoints: [...aiPoints, id] })
  }

  /** Throws if the user has a lifetime membership, and wouldn't need more days. */
  checkResume({ id }: Member) {
    refuseIf(this.services.users.get(id)?.ifLifeMember ? '您已是终身会员，不需要更多天数' : undefined)
  }

  /** Called when a user gets a job-seeking membership, to add what else comes with it. */
  readonly onJobMembershipStart: ((user: Member) => void)[] = []

  giveJob(user: Member, term: Term): GrantedItems {
    const jobTerm = this.extend(user, 'gmtEndCourse', term)
    this.onJobMembershipStart.forEach(serve => serve(user))
    return { jobTerm }
  }

  /**
   * Called when a user's last job-seeking membership was taken back, to remove what came with it. What the user got at
   * a time for which `isKept` returns true stays, because another membership covers that time.
   */
  readonly onJobMembershipEnd: ((user: Member, isKept: (time: string) => boolean) => unknown)[] = []

  /**
   * Takes a term back after a refund. Earlier and later terms keep their days. If the free reports of a lifetime
   * membership were used, they are deducted from the user's next lifetime membership.
   */
  takeBack(user: Member, { resumeTerm, jobTerm, ifLifetime }: GrantedItems, reason: string) {
    const wasCurrent = this.currentTerm(user.id)?.id === resumeTerm
    this.terms.get(resumeTerm)?.aiPoints?.forEach(id => this.services.aiPoints.takeBack(user, id, reason))
    this.removeTerm(user, resumeTerm)
    this.removeTerm(user, jobTerm)
    if (wasCurrent)
      this.beginMonth(user.id)
    if (ifLifetime) {
      const { personalityNum } = this.services.users.get(user.id)!
      const ifLifeMember = this.terms.count({ userId: user.id, until: lifetimeEnd }) ? 1 : 0
      this.services.users.records.update(user.id, { ifLifeMember, personalityNum: personalityNum - 2 })
    }
    if (!jobTerm || this.services.users.get(user.id)!.ifCourseMember)
      return
    const remaining = this.terms.find({ userId: user.id, end: 'gmtEndCourse' })
    const isKept = (time: string) => remaining.some(({ from, until }) => from <= time && time <= until)
    this.onJobMembershipEnd.forEach(takeBack => takeBack(user, isKept))
  }

  /** Moves the rest of all memberships to another account of the same person, without new AI points. */
  handOver(from: Member, to: Member) {
    const { ifLifeMember, personalityNum, customerServiceWechat } = this.services.users.get(from.id)!
    const target = this.services.users.get(to.id)!
    if (ifLifeMember) {
      this.services.users.records.update(to.id, {
        ifLifeMember,
        personalityNum: target.personalityNum + personalityNum,
        customerServiceWechat: target.customerServiceWechat || customerServiceWechat,
      })
      // With a term of its own, this lifetime membership remains if another one is refunded.
      this.storeTerm(to, 'gmtEnd', 0, lifetimeEnd)
    }
    for (const { id, end } of this.terms.find({ userId: from.id })) {
      const days = this.daysLeft(from, id)
      if (!days)
        continue
      const { resumeTerm } = end === 'gmtEnd' ? this.giveResume(to, { days }) : this.giveJob(to, { days })
      this.terms.get(resumeTerm)?.aiPoints?.forEach(credit => this.services.aiPoints.takeBack(to, credit, '合并账号'))
    }
  }

  private extend(user: Member, end: EndField, { months = 0, days = 0 }: Term) {
    const now = this.services.store.now()
    const before = this.services.users.get(user.id)![end]
    const until = extendedEnd(before, now, from => addDays(addMonths(from, months), days))
    this.services.users.records.update(user.id, { [end]: until })
    return this.storeTerm(user, end, daysBetween([before, formatLongDate(now)].sort()[1], until), until)
  }

  /** Stores a term, and returns the id by which it can be taken back. */
  private storeTerm({ id: userId }: Member, end: EndField, days: number, until: string) {
    return this.terms.insert({ userId, end, days, from: formatLongDate(this.services.store.now()), until }).id
  }

  /** How many days of a term can still be taken back: neither past days nor those of later terms. */
  daysLeft({ id: userId }: Member, termId?: number, at = this.services.store.now()) {
    const term = this.terms.get(termId)
    const membershipEnd = term && this.services.users.get(userId)![term.end]
    if (!membershipEnd || parseLongDate(membershipEnd) < at.getTime())
      return 0
    const until = (end: string) => daysBetween(formatLongDate(at), end)
    const laterDays = this.terms.find({ userId, end: term.end })
      .reduce((sum, { id, days }) => id > term.id ? sum + days : sum, 0)
    return Math.max(Math.min(term.days, until(term.until), until(membershipEnd) - laterDays), 0)
  }

  /** Removes a term and its remaining days. Unless another term covers today, the membership then ends at once. */
  private removeTerm(user: Member, termId?: number) {
    const term = this.terms.get(termId)
    const days = this.daysLeft(user, termId)
    this.terms.remove({ id: termId ?? 0 })
    const now = formatLongDate(this.services.store.now())
    const membershipEnd = term && this.services.users.get(user.id)![term.end]
    if (!term?.days || !membershipEnd || membershipEnd < now || term.until < now)
      return
    const end = `${formatDate(addDays(parseDate(membershipEnd), -days))} 23:59:59`
    const isCovered = end.slice(0, 10) > now.slice(0, 10)
      || this.terms.find({ userId: user.id, end: term.end }).some(({ days, until }) => days && until >= now)
    this.services.users.records.update(user.id, { [term.end]: isCovered ? end : now })
  }
}

import type { Granted, Grants, Term } from '@domain/records'
import type { Provides } from '..'
import type { Users } from '../people/users'
import type { Coupons } from './coupons'
import type { Ledger } from './ledger'
import type { Memberships } from './memberships'
import { addDays, addMonths } from '@domain/dates'

declare module '..' {
  interface Services { gifts: Gifts }
}

export const provides: Provides = {
  gifts: ({ memberships, coupons, aiPoints, users }) => new Gifts(memberships, coupons, aiPoints, users),
}

/** A month of resume membership costs as much as so many AI points. */
const pointsForMonth = 75

/** How many AI points are worth a term of resume membership. */
function worth({ months = 0, days = 0 }: Term) {
  const start = new Date(2026, 0, 1)
  const length = (addDays(addMonths(start, months), days).getTime() - start.getTime()) / 86_400_000
  return Math.round(length / 30 * pointsForMonth)
}

/** Whatever comes to an account: with an order, by a code, for points, as a prize. */
export class Gifts {
  constructor(
    private memberships: Memberships,
    private coupons: Coupons,
    private aiPoints: Ledger,
    private users: Users,
  ) {}

  /** Answers what can be taken back again. Whoever has a lifetime is refused more days, so that they pay nothing. */
  give(user: { id: number }, { resumeMember, jobMember, aiPoints = 0, coupon }: Grants, reason: string): Granted {
    if (resumeMember)
      this.memberships.checkResume(user)
    if (coupon)
      this.coupons.give(user, coupon)
    return {
      ...resumeMember && this.memberships.giveResume(user, resumeMember),
      ...jobMember && this.memberships.giveJob(user, jobMember),
      ...aiPoints && { aiPoints: this.aiPoints.add(user, aiPoints, reason)!.id },
    }
  }

  /** Takes it back, as far as it is still there. What has come later stays. */
  takeBack(user: { id: number }, granted: Granted, reason: string) {
    this.aiPoints.takeBack(user, granted.aiPoints, reason)
    this.memberships.takeBack(user, granted)
  }

  /** How many AI points whoever has a lifetime gets instead of such a term; 0 for anybody else. */
  pointsInstead({ id }: { id: number }, term: Term) {
    return this.users.get(id)?.ifLifeMember ? worth(term) : 0
  }

  /**
   * Days of resume membership that somebody has earned. Whoever has a lifetime gets as much in AI points. Answers what
   * it was.
   */
  award(user: { id: number }, term: Term, reason: string) {
    const points = this.pointsInstead(user, term)
    if (points) {
      this.aiPoints.add(user, points, reason)
      return `${points}点AI点数`
    }
    this.memberships.giveResume(user, term)
    return `${term.days ? `${term.days}天` : `${term.months}个月`}简历会员`
  }
}

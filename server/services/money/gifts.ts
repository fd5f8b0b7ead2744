import type { Granted, Grants, Term } from '@domain/records'
import type { Provides, Services } from '..'
import { addDays, addMonths, oneDay } from '@domain/dates'

declare module '..' {
  interface Services { gifts: Gifts }
}

export const provides: Provides = {
  gifts: services => new Gifts(services),
}

/** A month of resume membership costs as much as so many AI points. */
const pointsForMonth = 75

/** How many AI points are worth a term of resume membership. */
function worth({ months = 0, days = 0 }: Term) {
  const start = new Date(2026, 0, 1)
  const length = (addDays(addMonths(start, months), days).getTime() - start.getTime()) / oneDay
  return Math.round(length / 30 * pointsForMonth)
}

/** Whatever comes to an account: with an order, by a code, for points, as a prize. */
export class Gifts {
  constructor(private services: Pick<Services, 'aiPoints' | 'coupons' | 'memberships' | 'users'>) {}

  /** Answers what can be taken back again. Whoever has a lifetime is refused more days, so that they pay nothing. */
  give(user: { id: number }, { resumeMember, jobMember, aiPoints = 0, coupon }: Grants, reason: string): Granted {
    if (resumeMember)
      this.services.memberships.checkResume(user)
    if (coupon)
      this.services.coupons.give(user, coupon)
    return {
      ...resumeMember && this.services.memberships.giveResume(user, resumeMember),
      ...jobMember && this.services.memberships.giveJob(user, jobMember),
      ...aiPoints && { aiPoints: this.services.aiPoints.add(user, aiPoints, reason)!.id },
    }
  }

  /** Takes it back, as far as it is still there. What has come later stays. */
  takeBack(user: { id: number }, granted: Granted, reason: string) {
    this.services.aiPoints.takeBack(user, granted.aiPoints, reason)
    this.services.memberships.takeBack(user, granted, reason)
  }

  /** How many AI points whoever has a lifetime gets instead of such a term; 0 for anybody else. */
  pointsInstead({ id }: { id: number }, term: Term) {
    return this.services.users.get(id)?.ifLifeMember ? worth(term) : 0
  }

  /**
   * Days of resume membership that somebody has earned. Whoever has a lifetime gets as much in AI points. Answers what
   * it was.
   */
  award(user: { id: number }, term: Term, reason: string) {
    const points = this.pointsInstead(user, term)
    if (points) {
      this.services.aiPoints.add(user, points, reason)
      return `${points}点AI点数`
    }
    this.services.memberships.giveResume(user, term)
    return `${term.days ? `${term.days}天` : `${term.months}个月`}简历会员`
  }
}

import type { GrantedItems, Grants, Term } from '@domain/records'
import type { Provides, Services } from '..'
import { addDays, addMonths, oneDay } from '@domain/dates'

declare module '..' {
  interface Services { gifts: Gifts }
}

export const provides: Provides = {
  gifts: services => new Gifts(services),
}

/** The value of one month of resume membership in AI points. */
const pointsPerMonth = 75

/** The value of a resume membership in AI points. */
function valueInPoints({ months = 0, days = 0 }: Term) {
  const start = new Date(2026, 0, 1)
  const length = (addDays(addMonths(start, months), days).getTime() - start.getTime()) / oneDay
  return Math.round(length / 30 * pointsPerMonth)
}

/** Gifts for a user's account: with an order, by a redeem code, for reward points, or as a prize. */
export class Gifts {
  constructor(private services: Pick<Services, 'aiPoints' | 'coupons' | 'memberships' | 'users'>) {}

  /** Returns what `takeBack` needs. Throws if the gift contains membership days that a lifetime member can't use. */
  give(user: { id: number }, { resumeMember, jobMember, aiPoints = 0, coupon }: Grants, reason: string): GrantedItems {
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

  /** Takes a gift back, except for what was already used. */
  takeBack(user: { id: number }, granted: GrantedItems, reason: string) {
    this.services.aiPoints.takeBack(user, granted.aiPoints, reason)
    this.services.memberships.takeBack(user, granted, reason)
  }

  /** The AI points that a lifetime member gets instead of membership days; 0 for all others. */
  pointsInstead({ id }: { id: number }, term: Term) {
    return this.services.users.get(id)?.ifLifeMember ? valueInPoints(term) : 0
  }

  /**
   * Rewards a user with resume membership, or with AI points if they are a lifetime member. Returns a text that names
   * the reward.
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

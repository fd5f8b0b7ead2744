import type { Grants } from '@domain/records'
import type { Provides } from '..'
import type { Coupons } from './coupons'
import type { Ledger } from './ledger'
import type { Memberships } from './memberships'

declare module '..' {
  interface Services { gifts: Gifts }
}

export const provides: Provides = {
  gifts: ({ memberships, coupons, aiPoints }) => new Gifts(memberships, coupons, aiPoints),
}

/** Whatever comes without an order: by a code, for points, from a friend. */
export class Gifts {
  constructor(private memberships: Memberships, private coupons: Coupons, private aiPoints: Ledger) {}

  give(user: { id: number }, { resumeMember, jobMember, aiPoints = 0, coupon }: Grants, reason: string) {
    if (resumeMember)
      this.memberships.giveResume(user, resumeMember)
    if (jobMember)
      this.memberships.giveJob(user, jobMember)
    if (coupon)
      this.coupons.give(user, coupon)
    this.aiPoints.add(user, aiPoints, reason)
  }
}

import type { Coupon } from '../records'

/** Values of `couponsType`. */
export const couponTypes = {
  /** A fixed amount off, from a minimum price on. */
  fullReduction: 0,
  /** A percentage off. */
  discount: 1,
  /** A fixed amount off any price. */
  voucher: 2,
} as const

/** Values of a coupon's `status`. `expired` is computed from `gmtOverdue` and never stored. */
export const couponStates = { usable: 0, used: 1, expired: 2 } as const

/** Values of `applianceType`: what a coupon can pay for. */
export const couponScopes = {
  everything: 0,
  resumeMember: 1,
  tutors: 2,
  courses: 3,
  jobMember: 4,
  personalityTests: 5,
  careerPlans: 6,
  projectFees: 7,
} as const

type Terms = Pick<Coupon, 'couponsType' | 'coupons' | 'fullAmount' | 'maxAmount'>

/** How much a coupon takes off a price, in fen: never more than the price itself. */
export function saving({ couponsType, coupons, fullAmount, maxAmount }: Terms, fee: number) {
  if (couponsType === couponTypes.discount) {
    const discount = Math.round(fee * (10 - coupons) / 10)
    return maxAmount ? Math.min(discount, maxAmount * 100) : discount
  }
  const isTooCheap = couponsType === couponTypes.fullReduction && fee < fullAmount * 100
  return isTooCheap ? 0 : Math.min(Math.round(coupons * 100), fee)
}

/**
 * Returns the coupon that saves most, or the first of several equal ones. Returns undefined if no coupon saves
 * anything.
 */
export function bestCoupon<C extends Terms>(coupons: C[], fee: number) {
  return coupons.reduce<C | undefined>(
    (best, coupon) => (saving(coupon, fee) > (best ? saving(best, fee) : 0) ? coupon : best),
    undefined,
  )
}

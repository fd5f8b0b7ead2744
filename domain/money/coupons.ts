import type { Coupon } from '../records'

type Terms = Pick<Coupon, 'couponsType' | 'coupons' | 'fullAmount' | 'maxAmount'>

/** What a coupon takes off a price, both in fen: never more than the price. */
export function saving({ couponsType, coupons, fullAmount, maxAmount }: Terms, fee: number) {
  if (couponsType === 1) {
    const share = Math.round(fee * (10 - coupons) / 10)
    return maxAmount ? Math.min(share, maxAmount * 100) : share
  }
  return couponsType === 0 && fee < fullAmount * 100 ? 0 : Math.min(Math.round(coupons * 100), fee)
}

/** The one that saves most; of equal ones the first. None where none saves anything. */
export function bestCoupon<C extends Terms>(coupons: C[], fee: number) {
  return coupons.reduce<C | undefined>(
    (best, coupon) => (saving(coupon, fee) > (best ? saving(best, fee) : 0) ? coupon : best),
    undefined,
  )
}

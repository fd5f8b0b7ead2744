import type { Area } from '../../api'
import { formatLongDate } from '@domain/dates'
import { paginate, toPage } from '../../pagination'
import { Refusal } from '../../refusals'
import { Since } from '../../store'

/** The user's coupons. */
export const couponList: Area = ({ get, post }, { coupons, now, orders }) => {
  // Whoever names no part of the list gets all of it.
  post('app/order/couponsinfo/getMyCouponList', ({ user, body }) => {
    const { status = 0, ...asked } = body
    const all = coupons.of(user, status)
    return Object.keys(asked).length ? paginate(all, asked) : toPage(all, all.length, { limit: all.length })
  })
  // Whether one has run out is told by the clock.
  post('app/order/couponsinfo/updateCoupond', () => {})

  get('app/order/couponsinfo/getCouponsById/:id', ({ user, params }) => ({
    couponsInfoEntity: coupons.valid(user).find(({ id }) => id === Number(params.id)) ?? null,
  }))

  // A coupon goes and comes back together with its order. Whoever says so again is only told that it is done.
  for (const path of ['app/member/updateCoupon', 'app/order/couponsinfo/update'] as const)
    post(path, () => {})
  get('app/order/couponsinfo/delete/:id', () => {})
  // What comes with a purchase has come by itself: the page that follows it asks whether it has.
  get('app/order/couponsinfo/sendFiveServiceCoupons', ({ user }) => {
    const lately = new Since(formatLongDate(new Date(now().getTime() - 10 * 60_000)))
    const bought = orders.records.find({ userId: user.id, status: 1, gmtPay: lately })
    if (!bought.some(({ id }) => coupons.vouchersOf(id).some(({ applianceType }) => applianceType === 2)))
      throw new Refusal('这次购买没有导师礼券')
  })
}

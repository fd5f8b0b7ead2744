import type { Area } from '../../api'
import { listPage, paged } from '../../listPage'
import { Refusal } from '../../refusals'

/** The user's coupons. */
export const couponList: Area = ({ get, post }, { coupons, orders }) => {
  // Whoever names no part of the list gets all of it.
  post('app/order/couponsinfo/getMyCouponList', ({ user, body }) => {
    const { status = 0, ...asked } = body
    const all = coupons.of(user, status)
    return Object.keys(asked).length ? paged(all, asked) : listPage(all, all.length, { limit: all.length })
  })
  // Whether one has run out is told by the clock.
  post('app/order/couponsinfo/updateCoupond', () => {})

  get('app/order/couponsinfo/getCouponsById/:id', ({ user, params }) => ({ couponsInfoEntity: coupons.valid(user).find(({ id }) => id === Number(params.id)) ?? null }))

  // A coupon goes and comes back together with its order. Whoever says so again is only told that it is done.
  for (const path of ['app/member/updateCoupon', 'app/order/couponsinfo/update'] as const)
    post(path, () => {})
  get('app/order/couponsinfo/delete/:id', () => {})
  // What comes with a purchase has come by itself.
  get('app/order/couponsinfo/sendFiveServiceCoupons', ({ user }) => {
    const bought = orders.records.first({ userId: user.id, status: 1 }, { by: 'gmtPay', latestFirst: true })
    if (!bought || !coupons.vouchersOf(bought.id).some(({ applianceType }) => applianceType === 2))
      throw new Refusal('这次购买没有导师礼券')
  })
}

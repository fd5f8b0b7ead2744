import type { Area } from '../../api'
import { formatLongDate } from '@domain/dates'
import { couponScopes, couponStates } from '@domain/money/coupons'
import { orderStates } from '@domain/money/orderStates'
import { Refusal } from '../../refusals'
import { Since } from '../../store'
import { paginate, toPage } from '../../utils/pagination'

export const couponList: Area = ({ get, post }, { coupons, now, orders }) => {
  // Clients that don't ask for a page get the whole list.
  post('app/order/couponsinfo/getMyCouponList', ({ user, body }) => {
    const { status = couponStates.usable, ...pageQuery } = body
    const found = coupons.withStatus(user, status)
    return Object.keys(pageQuery).length
      ? paginate(found, pageQuery)
      : toPage(found, found.length, { limit: found.length })
  })
  // Does nothing: whether a coupon has expired is computed when it is read.
  post('app/order/couponsinfo/updateCoupond', () => {})

  get('app/order/couponsinfo/getCouponsById/:id', ({ user, params }) => ({
    couponsInfoEntity: coupons.valid(user).find(({ id }) => id === Number(params.id)) ?? null,
  }))

  // Do nothing: the server changes coupons together with their orders. Some clients report the changes, too.
  for (const path of ['app/member/updateCoupon', 'app/order/couponsinfo/update'] as const)
    post(path, () => {})
  get('app/order/couponsinfo/delete/:id', () => {})
  // Tells the page after a payment which coupons the buyer got with the purchase. They are already in the account.
  get('app/order/couponsinfo/sendFiveServiceCoupons', ({ user }) => {
    const lastMinutes = new Since(formatLongDate(new Date(now().getTime() - 10 * 60_000)))
    const bought = orders.records.find({ userId: user.id, status: orderStates.paid, gmtPay: lastMinutes })
    const vouchers = bought.flatMap(({ id }) => coupons.vouchersOf(id))
    if (!vouchers.some(({ applianceType }) => applianceType === couponScopes.tutors))
      throw new Refusal('这次购买没有导师礼券')
  })
}

import type { Order, User } from '@domain/records'
import type { Area } from '../../api'
import { payingPaths } from '@domain/calls/money'
import { orderTypes } from '@domain/money/orders'

/**
 * Buying, and the two payment channels. They stand in for the real ones: whoever confirms has paid, and no money
 * moves.
 */
export const cashier: Area = ({ get, post }, { orders }) => {
  /** What something costs this user, and the coupons that they could take for it. */
  get('app/member/getCheckout', ({ user, query }) => {
    const ware = orders.ware(query, user)
    return { ware, couponList: orders.couponsFor(user, query, ware) }
  })

  const couponPaths = [
    ['app/member/getMyAvailableCoupon', orderTypes.resumeMember],
    ['app/member/getMyAvailableCourseMemberCoupon', orderTypes.jobMember],
    ['app/order/couponsinfo/getMyAvailablePersonalityCoupon', orderTypes.personalityReport],
    ['app/order/couponsinfo/getMyAvailableCareerCoupon', orderTypes.careerReport],
    ['app/order/couponsinfo/getMyAvailableCourseCoupon', orderTypes.course],
    ['app/order/couponsinfo/getMyAvailableServiceCoupon', orderTypes.tutorService],
    ['app/order/couponsinfo/getMyAvailableChatServiceCoupon', orderTypes.tutorService],
    ['app/order/couponsinfo/getMyAvailableServiceCouponH5', orderTypes.tutorService],
  ] as const
  for (const [path, orderType] of couponPaths) {
    post(path, ({ user, body }) => ({
      list: orders.couponsFor(user, { orderType, goodsId: body.goodsId ?? body.courseId }),
    }))
  }

  for (const path of ['app/member/createMemberOrder', 'app/member/createMemberOrderZero', 'app/member/saveZeroFromMBTI'] as const)
    post(path, ({ user, body }) => ({ orderInfo: orders.show(orders.create(user, body)) }))

  get('app/member/getOrderInfoByOutTradeNo', ({ user, query }) => ({ orderInfo: orders.show(orders.get(query.outTradeNo, user)) }))
  const isPaid = (outTradeNo: string, user: User) => ({ ifPay: orders.get(outTradeNo, user).status === 1 })
  get('app/member/checkOrderIfPayByOutTradeNo', ({ user, query }) => isPaid(query.outTradeNo, user))
  get('app/tutor/userserviceorder/v2/checkServiceOrderIsPayByOutTradeNo/:outTradeNo', ({ user, params }) => isPaid(params.outTradeNo, user))

  // Pages for one kind of goods, which count in yuan.
  const inYuan = ({
    id,
    outTradeNo,
    goodsName,
    couponsId,
    gmtCreate,
    orderFee,
    reducedFee,
    totalFee,
    status,
  }: Order) => ({
    id,
    outTradeNo,
    goodsName,
    couponsId,
    gmtCreate,
    orderFee: orderFee / 100,
    reducedFee: reducedFee / 100,
    totalFee: totalFee / 100,
    orderStatus: status === -2 ? -1 : status,
  })
  const campOrder = (order: Order) => ({ jobTrainingCampOrder: { ...inYuan(order), projectPackageId: order.goodsId } })
  get('app/course/onlinecourseorder/getCourseOrderInfoByOutTradeNo/:outTradeNo', ({ user, params }) => {
    const order = orders.get(params.outTradeNo, user)
    return { onlineCourseOrderEntity: { ...inYuan(order), courseId: order.goodsId } }
  })
  get('app/project/jobtrainingcamp/getJobTrainingCampOrderByOutTradeNo/:outTradeNo', ({ user, params }) => campOrder(orders.get(params.outTradeNo, user)))
  for (const path of ['app/project/jobtrainingcamp/saveOrder', 'app/project/jobtrainingcamp/saveByPayOrderZero'] as const) {
    post(path, ({ user, body: { projectPackageId: goodsId, totalFee, ...wish } }) =>
      campOrder(
        orders.create(user, { ...wish, orderType: orderTypes.camp, goodsId, shownFee: Math.round(totalFee * 100) }),
      ))
  }

  for (const path of payingPaths) {
    post(path, ({ user, body }) => {
      const order = orders.get(body.outTradeNo, user)
      orders.checkPayable(order)
      return { orderInfo: orders.show(orders.pay(order)) }
    })
  }
}

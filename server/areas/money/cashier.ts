import type { Order } from '@domain/records'
import type { Area } from '../../api'
import { orderTypes } from '@domain/money/orders'

/** Buying, and the two payment channels. They stand in for the real ones: whoever confirms has paid, and no money moves. */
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
  for (const [path, orderType] of couponPaths)
    post(path, ({ user, body }) => ({ list: orders.couponsFor(user, { orderType, goodsId: body.goodsId ?? body.courseId }) }))

  for (const path of ['app/member/createMemberOrder', 'app/member/createMemberOrderZero', 'app/member/saveZeroFromMBTI'] as const)
    post(path, ({ user, body }) => ({ orderInfo: orders.show(orders.create(user, body)) }))

  get('app/member/getOrderInfoByOutTradeNo', ({ user, query }) => ({ orderInfo: orders.show(orders.get(query.outTradeNo, user)) }))
  get('app/member/checkOrderIfPayByOutTradeNo', ({ user, query }) => ({ ifPay: orders.get(query.outTradeNo, user).status === 1 }))

  // Whatever a channel is told to be paid for, what counts is the order.
  function charge(order: Order) {
    orders.checkPayable(order)
    return { orderInfo: orders.show(orders.pay(order)) }
  }
  for (const kind of ['', 'CourseMember', 'AIRefuel', 'AIRefuelV2', 'PersonalityMbti', 'Career', 'Service', 'ServiceV2', 'Course', 'JobTrainingCamp'] as const)
    post(`alipay/appPay${kind}`, ({ user, body }) => charge(orders.get(body.outTradeNo, user)))
  for (const kind of ['', 'CourseMember', 'AIRefuel', 'AIRefuelV2', 'PersonalityMbti', 'Career', 'TutorService', 'TutorServiceV2', 'Course', 'JobTrainingCamp'] as const)
    post(`weixinMobile/v2/apppay${kind}`, ({ user, body }) => charge(orders.get(body.outTradeNo, user)))
}

import type { Order } from '@domain/records'
import type { Area, Call } from '../../api'
import { freePaths } from '@domain/calls/money'
import { orderTab, orderTypes } from '@domain/money/orders'
import { orderStates } from '@domain/money/orderStates'
import { aiPointPacks, resumeMemberships, writingPacks } from '@domain/money/stores'
import { refuseIf } from '../../refusals'

/**
 * The pages that sell AI points and resume memberships use the same call to list coupons. Only the id and price of the
 * product tell which page it is.
 */
function storeOf({ courseId, fullAmount = 0 }: { courseId?: number, fullAmount?: number }) {
  const isOneOf = (tiers: { goodsId: number, fee: number }[]) =>
    tiers.some(({ goodsId, fee }) => goodsId === courseId && fee === fullAmount * 100)
  return isOneOf(aiPointPacks) && !isOneOf(resumeMemberships) ? orderTypes.aiPoint : orderTypes.resumeMember
}

/** Creates orders, lists the coupons for them, and checks whether they were paid. */
export const cashier: Area = ({ get, post, waiting }, { charges, orders, sales, shownOrders }) => {
  const couponPaths = [
    ['app/member/getMyAvailableCoupon', undefined],
    ['app/member/getMyAvailableCourseMemberCoupon', orderTypes.jobMember],
    ['app/order/couponsinfo/getMyAvailablePersonalityCoupon', orderTypes.personalityReport],
    ['app/order/couponsinfo/getMyAvailableCareerCoupon', orderTypes.careerReport],
    ['app/order/couponsinfo/getMyAvailableCourseCoupon', orderTypes.course],
    ['app/order/couponsinfo/getMyAvailableServiceCoupon', orderTypes.tutorService],
    ['app/order/couponsinfo/getMyAvailableChatServiceCoupon', orderTypes.tutorService],
    ['app/order/couponsinfo/getMyAvailableServiceCouponH5', orderTypes.tutorService],
  ] as const
  for (const [path, typeOfPath] of couponPaths) {
    post(path, ({ user, body }) => {
      const orderType = body.orderType ?? typeOfPath ?? storeOf(body)
      const { goodsId = body.courseId ?? 0, linkId } = body
      const productId = linkId ? sales.resolveGoodsId({ orderType, goodsId, linkId }, user) : goodsId
      const { list, heldList } = orders.couponsFor(user, { orderType, goodsId: productId }, body.fullAmount)
      return {
        list,
        heldList: heldList.map(({ heldBy: { id, orderType, goodsId, goodsName }, ...coupon }) => {
          const tab = orderTab(orderType)
          return { ...coupon, heldBy: { tab, id: tab === 'service' ? goodsId : id, goodsName } }
        }),
      }
    })
  }

  /** Reads an order request. Two kinds of AI packs share one type, so the price shows which one is meant. */
  function requestOf({ user, body }: Call<'app/member/createMemberOrder'>) {
    const { outTradeNo, goodsId, linkId = '', couponsId, shareUserId, totalFee, orderFee = totalFee } = body
    const isForWriting = body.orderType === orderTypes.aiPoint
      && writingPacks.some(pack => pack.goodsId === goodsId && pack.fee === Math.round(orderFee ?? 0))
    const orderType = isForWriting ? orderTypes.aiWriting : body.orderType
    return {
      outTradeNo,
      orderType,
      goodsId: sales.resolveGoodsId({ orderType, goodsId, linkId }, user),
      couponsId,
      shareUserId,
      shownFee: totalFee === undefined ? undefined : Math.round(totalFee),
    }
  }
  post('app/member/createMemberOrder', call => ({ orderInfo: shownOrders.show(orders.create(call.user, requestOf(call))) }))
  // These calls mark an order as paid, so it must cost nothing, whatever price the client sends.
  for (const path of freePaths)
    post(path, call => ({ orderInfo: shownOrders.show(orders.create(call.user, { ...requestOf(call), shownFee: 0 })) }))

  get('app/member/getOrderInfoByOutTradeNo', ({ user, query }) => ({ orderInfo: shownOrders.show(orders.get(query.outTradeNo, user)) }))

  /** Whether an order is paid. Also asks the payment channel, whose notification may still be on its way. */
  async function isPaid(order: Order) {
    const isKnown = await charges.checkNow(order)
    const ifPay = orders.records.get(order.id)?.status === orderStates.paid
    return { ifPay, ...!ifPay && !isKnown && { ifUnknown: true } }
  }
  waiting.get('app/member/checkOrderIfPayByOutTradeNo', ({ user, query: { outTradeNo } }) => {
    // Payment pages may lead back to a browser in which another account is signed in.
    const mentioned = orders.mentionedIn(outTradeNo)
    const isForeign = mentioned.length > 0 && mentioned.every(({ userId }) => userId !== user.id)
    refuseIf(isForeign ? '这笔订单是用另一个账号下的。登录那个账号，就能在“我的订单”里看到付款结果' : undefined, 404)
    return isPaid(orders.get(outTradeNo, user))
  })
  waiting.guest.get('app/tutor/userserviceorder/v2/checkServiceOrderIsPayByOutTradeNo/:outTradeNo', ({ user, params }) =>
    isPaid(orders.findToPay(params.outTradeNo, user)))
}

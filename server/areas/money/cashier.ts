import type { Order } from '@domain/records'
import type { Area, Call } from '../../api'
import { freePaths } from '@domain/calls/money'
import { orderTab, orderTypes } from '@domain/money/orders'
import { aiPointPacks, resumeMemberships, writingPacks } from '@domain/money/stores'
import { check } from '../../refusals'

/** Two stores ask for their coupons in one way: what the goods cost tells them apart. */
function storeOf({ courseId, fullAmount = 0 }: { courseId?: number, fullAmount?: number }) {
  const isOneOf = (tiers: { goodsId: number, fee: number }[]) =>
    tiers.some(({ goodsId, fee }) => goodsId === courseId && fee === fullAmount * 100)
  return isOneOf(aiPointPacks) && !isOneOf(resumeMemberships) ? orderTypes.aiPoint : orderTypes.resumeMember
}

/** What somebody wants to buy, and the coupons that they could take for it. */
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
  for (const [path, ofPath] of couponPaths) {
    post(path, ({ user, body }) => {
      const orderType = body.orderType ?? ofPath ?? storeOf(body)
      const { goodsId = body.courseId ?? 0, linkId } = body
      const wanted = { orderType, goodsId: linkId ? sales.goodsOf({ orderType, goodsId, linkId }, user) : goodsId }
      const { list, heldList } = orders.couponsFor(user, wanted, body.fullAmount)
      return {
        list,
        heldList: heldList.map(({ heldBy: { id, orderType, goodsId, goodsName }, ...coupon }) => {
          const tab = orderTab(orderType)
          return { ...coupon, heldBy: { tab, id: tab === 'service' ? goodsId : id, goodsName } }
        }),
      }
    })
  }

  /** Both kinds of AI packs go by one type: the price tells them apart. Reports go by what they are about. */
  function wishOf({ user, body }: Call<'app/member/createMemberOrder'>) {
    const { outTradeNo, goodsId, linkId = '', couponsId, shareUserId, totalFee, orderFee = totalFee } = body
    const isForWriting = body.orderType === orderTypes.aiPoint
      && writingPacks.some(pack => pack.goodsId === goodsId && pack.fee === Math.round(orderFee ?? 0))
    const orderType = isForWriting ? orderTypes.aiWriting : body.orderType
    return {
      outTradeNo,
      orderType,
      goodsId: sales.goodsOf({ orderType, goodsId, linkId }, user),
      couponsId,
      shareUserId,
      shownFee: totalFee === undefined ? undefined : Math.round(totalFee),
    }
  }
  post('app/member/createMemberOrder', call => ({ orderInfo: shownOrders.show(orders.create(call.user, wishOf(call))) }))
  // Whatever is sent: only what costs nothing is paid by saying so.
  for (const path of freePaths)
    post(path, call => ({ orderInfo: shownOrders.show(orders.create(call.user, { ...wishOf(call), shownFee: 0 })) }))

  get('app/member/getOrderInfoByOutTradeNo', ({ user, query }) => ({ orderInfo: shownOrders.show(orders.get(query.outTradeNo, user)) }))

  /** Where an order may just have been paid, its channel knows first. */
  async function isPaid(order: Order) {
    const isKnown = await charges.hurry(order)
    const ifPay = orders.records.get(order.id)?.status === 1
    return { ifPay, ...!ifPay && !isKnown && { ifUnknown: true } }
  }
  waiting.get('app/member/checkOrderIfPayByOutTradeNo', ({ user, query: { outTradeNo } }) => {
    // Channels also lead back to where another account is signed in.
    const named = orders.mentionedIn(outTradeNo)
    const isForeign = named.length > 0 && named.every(({ userId }) => userId !== user.id)
    check(isForeign ? '这笔订单是用另一个账号下的。登录那个账号，就能在“我的订单”里看到付款结果' : undefined, 404)
    return isPaid(orders.get(outTradeNo, user))
  })
  waiting.guest.get('app/tutor/userserviceorder/v2/checkServiceOrderIsPayByOutTradeNo/:outTradeNo', ({ user, params }) =>
    isPaid(orders.toPay(params.outTradeNo, user)))
}

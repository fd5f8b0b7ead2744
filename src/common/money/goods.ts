import type { OrderType, Ware } from '@domain/money/orders'
import type { Coupon, HeldCoupon } from '@domain/records'
import { bestCoupon } from '@domain/money/coupons'
import { feeBeforeCoupon, orderTab, orderTypes, price } from '@domain/money/orders'
import { system } from '@/platform/device'
import { storage } from '@/platform/storage'
import { isLoggedIn } from '../login'
import { http } from '../service'
import { isSoldByPhone } from './phoneStore'

/** What somebody is about to buy, at their own price. */
export interface Goods extends Ware {
  orderType: OrderType
  /** Its number among those of its kind: of a camp the package, of a tutor the order that says what is wanted. */
  goodsId: number
  /** The test or the plan whose report it is. */
  linkId?: string
  /** The camp of a package. */
  projectId?: number
  /** What has its number already. */
  outTradeNo?: string
}

type Amounts = ReturnType<typeof price>

declare module '@/platform/storage' {
  interface Keys {
    /** The order that was made last on this device, until it is paid. */
    orderInHand: { wish: string, outTradeNo: string }
  }
}

/** As devices number their orders: the moment, digit by digit. */
export function newOrderNumber(now = new Date()) {
  return [now.getFullYear(), now.getMonth() + 1, now.getDate(), now.getHours(), now.getMinutes(), now.getSeconds(), now.getMilliseconds()].join('')
}

/** Wanting the same again is the same order, until it is paid: its number tells the server so. */
function numberFor(wish: string) {
  const last = storage.get('orderInHand')
  if (last && last.wish === wish)
    return last.outTradeNo
  const outTradeNo = newOrderNumber()
  storage.set('orderInHand', { wish, outTradeNo })
  return outTradeNo
}
export function forgetNumber(outTradeNo: string) {
  const last = storage.get('orderInHand')
  if (last && last.outTradeNo === outTradeNo)
    storage.remove('orderInHand')
}

const couponPaths = {
  [orderTypes.resumeMember]: 'app/member/getMyAvailableCoupon',
  [orderTypes.jobMember]: 'app/member/getMyAvailableCourseMemberCoupon',
  [orderTypes.aiPoint]: 'app/member/getMyAvailableCoupon',
  [orderTypes.personalityReport]: 'app/order/couponsinfo/getMyAvailablePersonalityCoupon',
  [orderTypes.careerReport]: 'app/order/couponsinfo/getMyAvailableCareerCoupon',
  [orderTypes.tutorService]: 'app/order/couponsinfo/getMyAvailableServiceCoupon',
  [orderTypes.course]: 'app/order/couponsinfo/getMyAvailableCourseCoupon',
  [orderTypes.camp]: 'app/order/couponsinfo/getMyAvailableCourseCoupon',
} as const

/** The user's coupons for it, and those that wait with an unpaid order for something else. */
export async function couponsFor(goods: Goods): Promise<{ list: Coupon[], heldList?: HeldCoupon[] }> {
  const { orderType, goodsId, linkId, noCoupons, projectId } = goods
  const path = couponPaths[orderType as keyof typeof couponPaths]
  if (!path || noCoupons || isSoldByPhone(orderType) || !isLoggedIn())
    return { list: [] }
  const fullAmount = feeBeforeCoupon(goods) / 100
  return http.load(path, { status: 0, fullAmount, courseId: projectId ?? goodsId, orderType, goodsId, linkId })
}

/** What it costs with the best of them. */
export const bestPrice = async (goods: Goods) =>
  price(goods, bestCoupon((await couponsFor(goods)).list, feeBeforeCoupon(goods)))

const inYuan = ({ orderFee, subsidyFee, reducedFee, totalFee }: Amounts) =>
  ({ orderFee: orderFee / 100, subsidyFee: subsidyFee / 100, reducedFee: reducedFee / 100, totalFee: totalFee / 100 })

/** Orders it. What costs nothing then is paid by that. Answers its number. */
export async function order(goods: Goods, amounts: Amounts, couponsId: number, shareUserId?: string) {
  const { orderType, goodsId, goodsName, linkId, projectId } = goods
  const isFree = !amounts.totalFee
  if (orderTab(orderType) === 'service') {
    const checkedOut = { id: goodsId, ...inYuan(amounts), couponsId, orderStatus: 0 }
    await http.post('app/tutor/userserviceorder/v2/updateUserServiceOrder', checkedOut)
    if (isFree)
      await http.post('tutor/userserviceorder/v2/updateUserServiceOrderStatusZero', { id: goodsId })
    return goods.outTradeNo || (await http.get('tutor/userserviceorder/getTutorServiceByOrderId/:id', { id: goodsId })).userServiceOrder.outTradeNo
  }
  const outTradeNo = numberFor([orderType, goodsId, linkId].join())
  const wish = { outTradeNo, subject: goodsName, goodsName, couponsId, shareUserId }
  if (orderTab(orderType) === 'camp') {
    const sent = { ...wish, ...inYuan(amounts), goodsId: projectId, projectId, projectPackageId: goodsId }
    await (isFree
      ? http.post('app/project/jobtrainingcamp/saveByPayOrderZero', { ...sent, orderStatus: 1 })
      : http.post('app/project/jobtrainingcamp/saveOrder', { ...sent, orderStatus: 0 }))
    return outTradeNo
  }
  const { orderFee, reducedFee, totalFee } = amounts
  const payFrom = system.platform === 'ios' ? 4 : system.platform === 'android' ? 3 : 2
  const sent = { ...wish, orderType, goodsId, linkId, orderFee, reducedFee, totalFee, payFrom }
  const free = { ...sent, status: 1 }
  if (!isFree)
    await http.post('app/member/createMemberOrder', { ...sent, status: 0 })
  else if (orderType === orderTypes.personalityReport)
    await http.post('app/member/saveZeroFromMBTI', free)
  else if (orderType === orderTypes.careerReport)
    await http.post('app/career/saveZeroFromCareer', free)
  else
    await http.post('app/member/createMemberOrderZero', free)
  return outTradeNo
}

import type { OrderType, Ware } from '@domain/money/orders'
import type { Coupon, HeldCoupon } from '@domain/records'
import { bestCoupon } from '@domain/money/coupons'
import { feeBeforeCoupon, orderTab, orderTypes, price } from '@domain/money/orders'
import { system } from '@/platform/device'
import { message } from '@/platform/dialogs'
import { Refused } from '@/platform/faults'
import { storage } from '@/platform/storage'
import { isLoggedIn } from '../login'
import { http } from '../service'
import { kindOf } from './kinds'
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

/**
 * The order in hand may be paid by now: on another device, or the cashier was closed before it heard so. That is told,
 * once, and whoever buys the same then gets another one.
 */
export async function tellOfPaid() {
  const last = storage.get('orderInHand')
  if (!last || !isLoggedIn())
    return false
  const { outTradeNo } = last
  const order = await http.get('app/member/getOrderInfoByOutTradeNo', { outTradeNo }).then(
    ({ orderInfo }) => orderInfo,
    (fault) => {
      // It never got there.
      if (fault instanceof Refused)
        return undefined
      throw fault
    },
  )
  if (order?.status !== 1)
    return false
  forgetNumber(outTradeNo)
  message(`“${order.goodsName}”已经支付成功，不用再付`, 'success', 4000)
  return true
}

/** The user's coupons for it, and those that wait with an unpaid order for something else. */
export async function couponsFor(goods: Goods): Promise<{ list: Coupon[], heldList?: HeldCoupon[] }> {
  const { orderType, goodsId, linkId, noCoupons, projectId } = goods
  const { coupons: path = 'app/member/getMyAvailableCoupon' } = kindOf(goods)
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
  const { orderType, goodsId, goodsName, linkId } = goods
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
  await (orderTab(orderType) === 'camp' ? orderCamp : orderFromStore)(goods, amounts, wish)
  // What was paid by that isn't in hand any more: the same once more is another one.
  if (isFree)
    forgetNumber(outTradeNo)
  return outTradeNo
}

interface Wish { outTradeNo: string, subject: string, goodsName: string, couponsId: number, shareUserId?: string }

async function orderCamp({ goodsId, projectId }: Goods, amounts: Amounts, wish: Wish) {
  const ordered = { goodsId: projectId, projectId, projectPackageId: goodsId }
  const sent = { ...wish, subject: 'Velto简历-求职训练营', ...inYuan(amounts), ...ordered }
  await (amounts.totalFee
    ? http.post('app/project/jobtrainingcamp/saveOrder', { ...sent, orderStatus: 0 })
    : http.post('app/project/jobtrainingcamp/saveByPayOrderZero', { ...sent, orderStatus: 1 }))
}

async function orderFromStore({ orderType, goodsId, linkId }: Goods, amounts: Amounts, wish: Wish) {
  const { orderFee, reducedFee, totalFee } = amounts
  const payFrom = system.platform === 'ios' ? 4 : system.platform === 'android' ? 3 : 2
  const sent = { ...wish, orderType, goodsId, linkId, orderFee, reducedFee, totalFee, payFrom }
  const free = { ...sent, status: 1 }
  if (totalFee)
    await http.post('app/member/createMemberOrder', { ...sent, status: 0 })
  else if (orderType === orderTypes.personalityReport)
    await http.post('app/member/saveZeroFromMBTI', free)
  else if (orderType === orderTypes.careerReport)
    await http.post('app/career/saveZeroFromCareer', free)
  else
    await http.post('app/member/createMemberOrderZero', free)
}

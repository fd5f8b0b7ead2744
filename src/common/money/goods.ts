import type { OrderType, Product } from '@domain/money/orders'
import type { Coupon, HeldCoupon } from '@domain/records'
import { bestCoupon, couponStates } from '@domain/money/coupons'
import { feeBeforeCoupon, orderAmounts, orderTab, orderTypes } from '@domain/money/orders'
import { orderStates } from '@domain/money/orderStates'
import { system } from '@/platform/device'
import { message } from '@/platform/dialogs'
import { Refused } from '@/platform/errors'
import { storage } from '@/platform/storage'
import { isLoggedIn } from '../login'
import { http } from '../service'
import { isSoldInAppStore } from './appStore'
import { productTypeOf } from './productTypes'

/** A product that the user is about to buy, with their own price. */
export interface Goods extends Product {
  orderType: OrderType
  /** The product's id within its type. For a camp that is the package, and for tutor services the unpaid order. */
  goodsId: number
  /** The test or career plan whose report is bought. */
  linkId?: string
  /** The camp that the package belongs to. */
  projectId?: number
  /** The order number, if the order exists already. */
  outTradeNo?: string
}

type Amounts = ReturnType<typeof orderAmounts>

declare module '@/platform/storage' {
  interface Keys {
    /** The latest order from this device, until it is paid. `wish` identifies the product. */
    orderInHand: { wish: string, outTradeNo: string }
  }
}

/** An order number made from the current time. */
export function newOrderNumber(now = new Date()) {
  return [now.getFullYear(), now.getMonth() + 1, now.getDate(), now.getHours(), now.getMinutes(), now.getSeconds(), now.getMilliseconds()].join('')
}

/** An unpaid order for the same product keeps its number, so that the server doesn't create another one. */
function numberFor(product: string) {
  const last = storage.get('orderInHand')
  if (last && last.wish === product)
    return last.outTradeNo
  const outTradeNo = newOrderNumber()
  storage.set('orderInHand', { wish: product, outTradeNo })
  return outTradeNo
}
export function forgetNumber(outTradeNo: string) {
  const last = storage.get('orderInHand')
  if (last && last.outTradeNo === outTradeNo)
    storage.remove('orderInHand')
}

/**
 * Checks whether the latest order was paid meanwhile, for example on another device. If so, tells the user, and returns
 * true. Buying the same product again then creates a new order.
 */
export async function reportPaidOrder() {
  const last = storage.get('orderInHand')
  if (!last || !isLoggedIn())
    return false
  const { outTradeNo } = last
  const order = await http.get('app/member/getOrderInfoByOutTradeNo', { outTradeNo }).then(
    ({ orderInfo }) => orderInfo,
    (fault) => {
      // The server doesn't know the order, because the request that should have created it was lost.
      if (fault instanceof Refused)
        return undefined
      throw fault
    },
  )
  if (order?.status !== orderStates.paid)
    return false
  forgetNumber(outTradeNo)
  message(`“${order.goodsName}”已经支付成功，不用再付`, 'success', 4000)
  return true
}

/** The user's coupons for a product, and those that are reserved for unpaid orders of other products. */
export async function couponsFor(goods: Goods): Promise<{ list: Coupon[], heldList?: HeldCoupon[] }> {
  const { orderType, goodsId, linkId, noCoupons, projectId } = goods
  const { coupons: path = 'app/member/getMyAvailableCoupon' } = productTypeOf(goods)
  if (!path || noCoupons || isSoldInAppStore(orderType) || !isLoggedIn())
    return { list: [] }
  const fullAmount = feeBeforeCoupon(goods) / 100
  const status = couponStates.usable
  return http.load(path, { status, fullAmount, courseId: projectId ?? goodsId, orderType, goodsId, linkId })
}

/** The price of a product with the best coupon. */
export const bestPrice = async (goods: Goods) =>
  orderAmounts(goods, bestCoupon((await couponsFor(goods)).list, feeBeforeCoupon(goods)))

const inYuan = ({ orderFee, subsidyFee, reducedFee, totalFee }: Amounts) =>
  ({ orderFee: orderFee / 100, subsidyFee: subsidyFee / 100, reducedFee: reducedFee / 100, totalFee: totalFee / 100 })

/** Creates an order, and returns its number. An order that costs nothing is paid at once. */
export async function placeOrder(goods: Goods, amounts: Amounts, couponsId: number, shareUserId?: string) {
  const { orderType, goodsId, goodsName, linkId } = goods
  const isFree = !amounts.totalFee
  if (orderTab(orderType) === 'service') {
    const fields = { id: goodsId, ...inYuan(amounts), couponsId, orderStatus: orderStates.unpaid }
    await http.post('app/tutor/userserviceorder/v2/updateUserServiceOrder', fields)
    if (isFree)
      await http.post('tutor/userserviceorder/v2/updateUserServiceOrderStatusZero', { id: goodsId })
    return goods.outTradeNo || (await http.get('tutor/userserviceorder/getTutorServiceByOrderId/:id', { id: goodsId })).userServiceOrder.outTradeNo
  }
  const outTradeNo = numberFor([orderType, goodsId, linkId].join())
  const fields = { outTradeNo, subject: goodsName, goodsName, couponsId, shareUserId }
  await (orderTab(orderType) === 'camp' ? orderCamp : orderFromStore)(goods, amounts, fields)
  // A free order is complete, so buying the same product again creates a new one.
  if (isFree)
    forgetNumber(outTradeNo)
  return outTradeNo
}

interface SharedFields {
  outTradeNo: string
  subject: string
  goodsName: string
  couponsId: number
  shareUserId?: string
}

async function orderCamp({ goodsId, projectId }: Goods, amounts: Amounts, fields: SharedFields) {
  const product = { goodsId: projectId, projectId, projectPackageId: goodsId }
  const campOrder = { ...fields, subject: 'Velto简历-求职训练营', ...inYuan(amounts), ...product }
  await (amounts.totalFee
    ? http.post('app/project/jobtrainingcamp/saveOrder', { ...campOrder, orderStatus: orderStates.unpaid })
    : http.post('app/project/jobtrainingcamp/saveByPayOrderZero', { ...campOrder, orderStatus: orderStates.paid }))
}

async function orderFromStore({ orderType, goodsId, linkId }: Goods, amounts: Amounts, fields: SharedFields) {
  const { orderFee, reducedFee, totalFee } = amounts
  const payFrom = system.platform === 'ios' ? 4 : system.platform === 'android' ? 3 : 2
  const memberOrder = { ...fields, orderType, goodsId, linkId, orderFee, reducedFee, totalFee, payFrom }
  const freeOrder = { ...memberOrder, status: orderStates.paid }
  if (totalFee)
    await http.post('app/member/createMemberOrder', { ...memberOrder, status: orderStates.unpaid })
  else if (orderType === orderTypes.personalityReport)
    await http.post('app/member/saveZeroFromMBTI', freeOrder)
  else if (orderType === orderTypes.careerReport)
    await http.post('app/career/saveZeroFromCareer', freeOrder)
  else
    await http.post('app/member/createMemberOrderZero', freeOrder)
}

import type { OrderTab } from '@domain/money/orders'
import type { OrderView } from './orderViews'
import { orderStates } from '@domain/money/orderStates'
import { onPageResult, openPage } from '@/platform/pages'
import { http, httpNoToken } from '../service'
import { productTypeOf } from './productTypes'

export type PaymentChannel = 'alipay' | 'wxpay'

/** The calls that prepare a payment, by channel and kind of order. */
const calls = {
  alipay: { member: 'alipay/appPay', service: 'alipay/appPayServiceV2', course: 'alipay/appPayCourse', camp: 'alipay/appPayJobTrainingCamp' },
  wxpay: {
    member: 'weixinMobile/v2/apppay',
    service: 'weixinMobile/v2/apppayTutorServiceV2',
    course: 'weixinMobile/v2/apppayCourse',
    camp: 'weixinMobile/v2/apppayJobTrainingCamp',
  },
} as const

/** Prepares a payment. Returns what opens it: a URL, a QR code, or parameters for WeChat. */
export async function preparePayment(channel: PaymentChannel, order: OrderView) {
  const { tab, outTradeNo, goodsName, goodsId, totalFee } = order
  const payment = { outTradeNo, subject: goodsName, productId: goodsId, body: goodsName, totalFee: totalFee / 100 }
  return channel === 'alipay'
    ? { url: (await http.post(calls.alipay[tab], payment)).orderString }
    : (await http.post(calls.wxpay[tab], payment)).parameterMap
}

/** Pays at the simulated cashier, where confirming a prepared payment is enough. */
export async function simulatePayment(provider: PaymentChannel, order: OrderView) {
  const payment = await preparePayment(provider, order)
  await httpNoToken.post('payment/confirm', { provider, orderInfo: JSON.stringify(payment) })
}

/** Confirms an order that costs nothing. */
export async function confirmFreeOrder({ tab, id }: OrderView) {
  await (tab === 'service'
    ? http.post('tutor/userserviceorder/v2/updateUserServiceOrderStatusZero', { id })
    : http.post('app/course/onlinecourseorder/update', { id, orderStatus: orderStates.paid }))
  return true
}

const cashier = '/pages/user/member/payMember'

/** Opens the cashier for an order. Resolves when it is closed. */
export const payOrder = (tab: OrderTab, outTradeNo: string) => openPage(cashier, { outTradeNo, from: tab })

/** Calls `next` with the page that follows the purchase, when the user returns from the cashier after paying. */
export const onPaid = (next: (successPage: string, paid: { outTradeNo: string }) => unknown) =>
  onPageResult(cashier, (orderType: number, { outTradeNo }) => next(productTypeOf({ orderType }).paid, { outTradeNo }))

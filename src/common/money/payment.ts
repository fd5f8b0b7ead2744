import type { OrderKind, SeenOrder } from './orders'
import { onAnswer, openPage } from '@/platform/pages'
import { http, httpNoToken } from '../service'
import { kindOf } from './kinds'

export type Channel = 'alipay' | 'wxpay'

/** The calls by which each of the two channels prepares the payment of an order, by its kind. */
const calls = {
  alipay: { member: 'alipay/appPay', service: 'alipay/appPayServiceV2', course: 'alipay/appPayCourse', camp: 'alipay/appPayJobTrainingCamp' },
  wxpay: {
    member: 'weixinMobile/v2/apppay',
    service: 'weixinMobile/v2/apppayTutorServiceV2',
    course: 'weixinMobile/v2/apppayCourse',
    camp: 'weixinMobile/v2/apppayJobTrainingCamp',
  },
} as const

/** Has a channel prepare a payment. Answers what opens it: an address, a code to scan, or what WeChat asks for. */
export async function preparePayment(channel: Channel, { kind, outTradeNo, goodsName, goodsId, totalFee }: SeenOrder) {
  const asked = { outTradeNo, subject: goodsName, productId: goodsId, body: goodsName, totalFee: totalFee / 100 }
  return channel === 'alipay'
    ? { url: (await http.post(calls.alipay[kind], asked)).orderString }
    : (await http.post(calls.wxpay[kind], asked)).parameterMap
}

/** Where the cashier is simulated, whoever confirms what was prepared has paid. */
export async function pretendToPay(provider: Channel, order: SeenOrder) {
  const prepared = await preparePayment(provider, order)
  await httpNoToken.post('payment/confirm', { provider, orderInfo: JSON.stringify(prepared) })
}

/** What costs nothing is only confirmed. */
export async function payNothing({ kind, id }: SeenOrder) {
  await (kind === 'service'
    ? http.post('tutor/userserviceorder/v2/updateUserServiceOrderStatusZero', { id })
    : http.post('app/course/onlinecourseorder/update', { id, orderStatus: 1 }))
  return true
}

const cashier = '/pages/user/member/payMember'

/** Leads an order to the cashier, and ends once that closes. */
export const payOrder = (kind: OrderKind, outTradeNo: string) => openPage(cashier, { outTradeNo, from: kind })

/** Leads on whoever comes back from the cashier and has paid there: `next` takes the page that follows. */
export const onPaid = (next: (successPage: string, paid: { outTradeNo: string }) => unknown) =>
  onAnswer(cashier, (orderType: number, { outTradeNo }) => next(kindOf({ orderType }).paid, { outTradeNo }))

import type { OrderKind, SeenOrder } from './orders'
import { onAnswer, openPage } from '@/platform/pages'
import { http, httpNoToken } from '../service'
import { kindOf } from './kinds'

/** The calls by which each of the two channels prepares the payment of an order, by its kind. */
const channels = {
  alipay: { member: 'alipay/appPay', service: 'alipay/appPayServiceV2', course: 'alipay/appPayCourse', camp: 'alipay/appPayJobTrainingCamp' },
  wxpay: {
    member: 'weixinMobile/v2/apppay',
    service: 'weixinMobile/v2/apppayTutorServiceV2',
    course: 'weixinMobile/v2/apppayCourse',
    camp: 'weixinMobile/v2/apppayJobTrainingCamp',
  },
} as const

/** The phone hands over what a channel has prepared to the channel's own app. This stands in for it. */
const requestPayment = (provider: keyof typeof channels, orderInfo: string) =>
  httpNoToken.post('payment/confirm', { provider, orderInfo })

export async function payBy(provider: keyof typeof channels, order: SeenOrder) {
  const { kind, outTradeNo, goodsName, goodsId, totalFee } = order
  const asked = { outTradeNo, subject: goodsName, productId: goodsId, body: goodsName, totalFee: totalFee / 100 }
  if (provider === 'alipay')
    await requestPayment(provider, (await http.post(channels.alipay[kind], asked)).orderString)
  else
    await requestPayment(provider, JSON.stringify((await http.post(channels.wxpay[kind], asked)).parameterMap))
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

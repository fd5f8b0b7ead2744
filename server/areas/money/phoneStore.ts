import type { Stored, User } from '@domain/records'
import type { Area } from '../../api'
import { randomBytes } from 'node:crypto'
import { check, Refusal } from '../../refusals'

interface PhoneSale extends Stored { outTradeNo: string, payload: string }

declare module '../../store' {
  interface Kinds {
    /** The books of the phone's store. */
    phoneSale: PhoneSale
  }
}

/** Purchases in a phone's own store. This stands in for it: whoever confirms has paid, and no money moves. */
export const phoneStore: Area = ({ post }, { orders, refunds, store }) => {
  // Where real money is taken, nothing is had by saying so.
  if (refunds.isReal) {
    for (const path of ['app/applepay/localPurchase', 'app/applepay/iospay', 'app/applepay/payMember', 'app/applepay/restoreComplateRequest'] as const)
      post(path, () => check('请用支付宝或微信支付付款') as never)
    return
  }
  const sales = store.records('phoneSale')
  orders.isCharged = ({ outTradeNo }) => sales.count({ outTradeNo }) > 0

  post('app/applepay/localPurchase', ({ user, body }) => {
    const order = orders.get(body.outTradeNo, user)
    const { outTradeNo } = order
    // Whoever asks again has not heard the answer: one order is charged once.
    const sold = sales.first({ outTradeNo })
    if (!sold && order.status === 1)
      throw new Refusal('订单已支付')
    orders.checkPayable(order)
    const { id, payload } = sold ?? sales.insert({ outTradeNo, payload: randomBytes(24).toString('base64url') })
    return { payload, transactionId: String(id) }
  })

  // A receipt that the store doesn't know pays for nothing. What it pays for the store knows as well.
  post('app/applepay/iospay', ({ user, body: { payload, transactionId } }) => {
    const sale = sales.get(transactionId)
    if (!sale || sale.payload !== payload)
      throw new Refusal('支付凭证无效')
    orders.pay(orders.get(sale.outTradeNo, user))
  })

  // Whoever has no receipt is believed as far as the store's books go.
  function paySold(sale: PhoneSale | undefined, user: User) {
    if (!sale)
      throw new Refusal('没有找到这笔支付')
    orders.pay(orders.get(sale.outTradeNo, user))
  }
  post('app/applepay/payMember', ({ user, body }) => paySold(sales.first({ outTradeNo: orders.get(body.outTradeNo, user).outTradeNo }), user))
  post('app/applepay/restoreComplateRequest', ({ user, body }) => paySold(sales.get(body.tradeNo), user))
}

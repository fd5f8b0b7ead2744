import type { Stored, User } from '@domain/records'
import type { Area } from '../../api'
import { randomBytes } from 'node:crypto'
import { orderStates } from '@domain/money/orderStates'
import { Refusal, refuseIf } from '../../refusals'

interface PhoneSale extends Stored { outTradeNo: string, payload: string }

declare module '../../store' {
  interface Kinds {
    /** Purchases that the simulated app store has recorded. */
    phoneSale: PhoneSale
  }
}

/** Simulates purchases in a phone's app store: confirming counts as paying, and no money moves. */
export const appStorePurchases: Area = ({ post }, { orders, chargeRefunds, store }) => {
  // With real payments, this simulation must not deliver anything.
  if (chargeRefunds.isReal) {
    for (const path of ['app/applepay/localPurchase', 'app/applepay/iospay', 'app/applepay/payMember', 'app/applepay/restoreComplateRequest'] as const)
      post(path, () => refuseIf('请用支付宝或微信支付付款') as never)
    return
  }
  const sales = store.records('phoneSale')
  orders.isCharged = ({ outTradeNo }) => sales.count({ outTradeNo }) > 0

  post('app/applepay/localPurchase', ({ user, body }) => {
    const order = orders.get(body.outTradeNo, user)
    const { outTradeNo } = order
    // The client repeats the request if it didn't receive the response. The order must be charged only once.
    const recorded = sales.first({ outTradeNo })
    if (!recorded && order.status === orderStates.paid)
      throw new Refusal('订单已支付')
    orders.checkPayable(order)
    const { id, payload } = recorded ?? sales.insert({ outTradeNo, payload: randomBytes(24).toString('base64url') })
    return { payload, transactionId: String(id) }
  })

  // The receipt must match a recorded sale, which also says what was bought.
  post('app/applepay/iospay', ({ user, body: { payload, transactionId } }) => {
    const sale = sales.get(transactionId)
    if (!sale || sale.payload !== payload)
      throw new Refusal('支付凭证无效')
    orders.pay(orders.get(sale.outTradeNo, user))
  })

  // These older calls send no receipt. The sale that the app store has recorded is enough.
  function payRecorded(sale: PhoneSale | undefined, user: User) {
    if (!sale)
      throw new Refusal('没有找到这笔支付')
    orders.pay(orders.get(sale.outTradeNo, user))
  }
  post('app/applepay/payMember', ({ user, body }) => payRecorded(sales.first({ outTradeNo: orders.get(body.outTradeNo, user).outTradeNo }), user))
  post('app/applepay/restoreComplateRequest', ({ user, body }) => payRecorded(sales.get(body.tradeNo), user))
}

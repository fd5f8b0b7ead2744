import type { Stored } from '@domain/records'
import type { Area } from '../../api'
import { randomBytes } from 'node:crypto'
import { Refusal } from '../../refusals'

declare module '../../store' {
  interface Kinds {
    /** The books of the phone's store. */
    phoneSale: Stored & { outTradeNo: string, payload: string }
  }
}

/** Purchases in a phone's own store. This stands in for it: whoever confirms has paid, and no money moves. */
export const phoneStore: Area = ({ post }, { orders, store }) => {
  const sales = store.records('phoneSale')

  post('app/applepay/localPurchase', ({ user, body }) => {
    const { outTradeNo, status } = orders.get(body.outTradeNo, user)
    if (status !== 0)
      throw new Refusal('订单已支付或已取消')
    const { id, payload } = sales.insert({ outTradeNo, payload: randomBytes(24).toString('base64url') })
    return { payload, transactionId: String(id) }
  })

  // A receipt that the store doesn't know pays for nothing.
  post('app/applepay/iospay', ({ user, body: { outTradeNo, payload, transactionId } }) => {
    const sale = sales.get(transactionId)
    if (!sale || sale.payload !== payload || sale.outTradeNo !== outTradeNo)
      throw new Refusal('支付凭证无效')
    orders.pay(orders.get(outTradeNo, user))
  })
}

import type { Order, Stored } from '@domain/records'
import type { Area } from '../../api'
import { randomBytes } from 'node:crypto'
import { alipayPaths, wechatPaths } from '@domain/calls/money'
import { orNotFound, Refusal } from '../../refusals'

interface Prepayment extends Stored { outTradeNo: string, prepayId: string }

declare module '../../store' {
  interface Kinds {
    /** Payments that the simulated channels have prepared. */
    prepayment: Prepayment
  }
}

/**
 * Simulates both payment channels. Like the real ones, they first prepare a payment, and then take the money when the
 * phone confirms it. Confirming counts as paying, and no money moves.
 */
export const simulatedCashier: Area = ({ guest }, { orders, chargeRefunds, store }) => {
  const prepayments = store.records('prepayment')

  guest.post('payment/confirm', ({ body }) => {
    if (chargeRefunds.isReal)
      throw new Refusal('请用支付宝或微信支付付款')
    const prepayId = /prepayId\W+(\w+)/.exec(body.orderInfo)?.[1] ?? ''
    const { outTradeNo } = orNotFound(prepayments.first({ prepayId }))
    orders.pay(orders.checkedForPayment(orNotFound(orders.records.first({ outTradeNo }))))
  })
  if (chargeRefunds.isReal)
    return

  function prepaymentOf({ outTradeNo, totalFee }: Order) {
    const { prepayId } = prepayments.first({ outTradeNo })
      ?? prepayments.insert({ outTradeNo, prepayId: randomBytes(18).toString('hex') })
    return { outTradeNo, totalFee: String(totalFee / 100), prepayId }
  }
  const prepare = (outTradeNo: string, user?: { id: number }, totalFee = 0) =>
    prepaymentOf(orders.checkedForPayment(orders.findToPay(outTradeNo, user, Math.round(totalFee * 100))))
  for (const path of alipayPaths) {
    guest.post(path, ({ user, body: { outTradeNo, totalFee } }) =>
      ({ orderString: String(new URLSearchParams(prepare(outTradeNo, user, totalFee))) }))
  }
  for (const path of wechatPaths)
    guest.post(path, ({ user, body }) => ({ parameterMap: prepare(body.outTradeNo, user, body.totalFee) }))
  guest.get('payment/channels', () => ({ alipay: true, wxpay: true, isSimulated: true }))
}

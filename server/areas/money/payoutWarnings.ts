import type { Order } from '@domain/records'
import type { Area } from '../../api'
import { withdrawalStates } from '@domain/money/earnings'
import { orderTypes, yuan } from '@domain/money/orders'
import { orderStates } from '@domain/money/orderStates'
import { wasSimulated } from '../../services/money/orders'

const { paid, refunded } = orderStates

/** Warns the staff of earnings from simulated payments, so that these aren't paid out with real money. */
export const payoutWarnings: Area = (_, services) => {
  const { chargeRefunds, charges, coupons, earnings, orders, workspaceServices } = services
  /** Whether all payments were simulated, now and in the past. */
  const isAllSimulated = !chargeRefunds.isReal && !charges.records.count()

  /**
   * Whether simulated money has paid for an order, or for the coupon, coins or camp behind it. It isn't known which
   * purchase the coins or the camp come from, so one simulated purchase of these by the same user is enough.
   */
  function isFromSimulation(order?: Order): boolean {
    if (!order || order.chargeId)
      return false
    const { couponsId, goodsId, ifCoins, orderType, userId } = order
    const hasSimulated = (orderType: number) =>
      orders.records.find({ userId, orderType, status: [paid, refunded] }).some(isFromSimulation)
    if (ifCoins)
      return hasSimulated(orderTypes.coin)
    if (orderType === orderTypes.tutorService && workspaceServices.partOf(goodsId))
      return hasSimulated(orderTypes.camp)
    return wasSimulated(order) || isFromSimulation(orders.records.get(coupons.records.get(couponsId)?.orderId))
  }
  /** The earnings from simulated payments that weren't paid out yet, in fen. Payouts use up these earnings first. */
  function simulatedRest(userId: number) {
    const incomes = earnings.incomes.find({ userId })
      .filter(({ outTradeNo }) => outTradeNo && isFromSimulation(orders.records.first({ outTradeNo })))
    const payouts = earnings.withdrawals.find({ userId, status: withdrawalStates.paid })
    return [
      ...incomes.map(({ gmtCreate, orderDeserveFee }) => ({ gmtCreate, yuan: orderDeserveFee })),
      ...payouts.map(({ gmtCreate, withdrawMoney }) => ({ gmtCreate, yuan: -withdrawMoney })),
    ]
      .sort((a, b) => a.gmtCreate.localeCompare(b.gmtCreate))
      .reduce((left, { yuan }) => Math.max(0, left + Math.round(yuan * 100)), 0)
  }
  earnings.payoutWarning = ({ id }) => {
    if (isAllSimulated)
      return '收银台是模拟的，买家没有真的付过钱：不要真的打款。'
    const fen = simulatedRest(id)
    return fen > 0
      ? `收入里有¥${yuan(fen)}来自模拟收银台，买家没有真的付过钱：这部分不要真的打款。其余的打款后，点“已打款”，并说明少了多少。`
      : ''
  }
}

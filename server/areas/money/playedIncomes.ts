import type { Order } from '@domain/records'
import type { Area } from '../../api'
import { orderTypes, yuan } from '@domain/money/orders'
import { isPlayed } from '../../services/money/orders'

/** What tutors and promoters have earned by the simulated cashier isn't paid out, also where that is back. */
export const playedIncomes: Area = (_, { coupons, earnings, orders, workspaceServices }) => {
  /**
   * Whether nobody has really paid for it, nor for what it came with. Which order that was can't always be told: not of
   * coins, nor of a camp's services once its buyer has left.
   */
  function isFromPlayed(order?: Order): boolean {
    if (!order || order.chargeId)
      return false
    const { couponsId, goodsId, ifCoins, orderType, userId } = order
    const cameWith = (orderType: number) =>
      orders.records.find({ userId, orderType, status: [1, -2] }).some(isFromPlayed)
    if (ifCoins)
      return cameWith(orderTypes.coin)
    if (orderType === orderTypes.tutorService && workspaceServices.partOf(goodsId))
      return cameWith(orderTypes.camp)
    return isPlayed(order) || isFromPlayed(orders.records.get(coupons.records.get(couponsId)?.orderId))
  }
  /** In fen. Each payout has taken along what was there by then. */
  function playedLeft(userId: number) {
    const come = earnings.incomes.find({ userId })
      .filter(({ outTradeNo }) => outTradeNo && isFromPlayed(orders.records.first({ outTradeNo })))
    const gone = earnings.withdrawals.find({ userId, status: 1 })
    return [
      ...come.map(({ gmtCreate, orderDeserveFee }) => ({ gmtCreate, yuan: orderDeserveFee })),
      ...gone.map(({ gmtCreate, withdrawMoney }) => ({ gmtCreate, yuan: -withdrawMoney })),
    ]
      .sort((a, b) => a.gmtCreate.localeCompare(b.gmtCreate))
      .reduce((left, { yuan }) => Math.max(0, left + Math.round(yuan * 100)), 0)
  }
  earnings.caution = ({ id }) => {
    const fen = playedLeft(id)
    return fen > 0
      ? `收入里有¥${yuan(fen)}来自模拟收银台，买家没有真的付过钱：这部分不要真的打款。其余的打款后，点“已打款”，并说明少了多少。`
      : ''
  }
}

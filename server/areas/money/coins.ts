import type { Order } from '@domain/records'
import type { Area } from '../../api'
import { orderTypes } from '@domain/money/orders'
import { coinPacks } from '@domain/money/stores'
import { leftOf } from '../../services/money/orders'

/** Where a phone's store doesn't let an app take money for courses, coins pay for them. */
export const coinPages: Area = ({ get }, { coins, orders, sales, shownOrders }) => {
  // Coins that are spent already have paid for something else.
  const revokeFee = ({ userId, goodsName }: Order, fee: number) =>
    coins.spend({ id: userId }, fee, `退款${goodsName}`)

  sales.open(orderTypes.coin, {
    ware(goodsId) {
      const pack = coinPacks.find(pack => pack.goodsId === goodsId)
      return pack && { ...pack, noCoupons: true, noCoins: true }
    },
    grant: (user, { orderFee, goodsName }) => coins.add(user, orderFee, `充值${goodsName}`),
    revoke: (_, order) => revokeFee(order, leftOf(order)),
    stop: order => revokeFee(order, leftOf(order)),
    revokeFee,
  })

  get('app/order/userzhibiinfo/getZhibiInfoByUserId', ({ user }) => {
    const amounts = coins.records.find({ userId: user.id }).map(({ amount }) => amount)
    const sum = (list: number[]) => list.reduce((all, amount) => all + Math.abs(amount), 0) / 100
    return {
      zhibiSum: sum(amounts.filter(amount => amount > 0)),
      zhibiUsedSum: sum(amounts.filter(amount => amount < 0)),
    }
  })

  /** Whatever hasn't all gone back: what is left of it adds up to the balance. */
  const kept = (paid: Partial<Order>) =>
    orders.records.find({ ...paid, status: [1, -2] }, { latestFirst: true }).filter(order => leftOf(order) > 0)
  get('app/order/userzhibiinfo/getZhibiDetailByUserId', ({ user: { id: userId } }) => ({
    zhibiRechargeList: kept({ userId, orderType: orderTypes.coin }).map((order) => {
      const { id, outTradeNo, gmtPay: gmtCreate } = order
      return { id, zhibi: leftOf(order) / 100, outTradeNo, gmtCreate }
    }),
    onlineCourseOrderList: kept({ userId, ifCoins: true })
      .map(order => ({ ...shownOrders.evaluated(order), totalFee: leftOf(order) / 100 })),
  }))
}

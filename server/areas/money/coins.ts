/*
 * Registers coin packs as a product of the shop and shows users what they charged and spent.
 * Payments and refunds reach the ledger through the handlers given to `sales.open`, and the two
 * pages read the ledger and the orders. Stored amounts are hundredths of the shown ones, so the
 * pages divide by 100.
 */
import type { Order } from '@domain/records'
import type { Area } from '../../api'
import { orderTypes } from '@domain/money/orders'
import { orderStates } from '@domain/money/orderStates'
import { coinPacks } from '@domain/money/stores'
import { remainingFee } from '../../services/money/orders'

/** Coins, with which users buy courses where an app store doesn't allow other payments. */
export const coinPages: Area = ({ get }, { coins, orders, sales, shownOrders }) => {
  // Throws if the buyer has already spent the coins that should be refunded.
  const revokeFee = ({ userId, goodsName }: Order, fee: number) =>
    coins.spend({ id: userId }, fee, `退款“${goodsName}”`)

  sales.open(orderTypes.coin, {
    product(goodsId) {
      // An unknown `goodsId` gives undefined instead of a product.
      const pack = coinPacks.find(pack => pack.goodsId === goodsId)
      return pack && { ...pack, noCoupons: true, noCoins: true }
    },
    // Credits the order's fee one to one: an `orderFee` of 600 adds 600 to the ledger, shown as 6.
    grant: (user, { orderFee, goodsName }) => coins.add(user, orderFee, `充值${goodsName}`),
    // Takes back only what earlier partial refunds have left, because `revokeFee` already took
    // their share.
    revoke: (_, order) => revokeFee(order, remainingFee(order)),
    stop: order => revokeFee(order, remainingFee(order)),
    revokeFee,
  })

  get('app/order/userzhibiinfo/getZhibiInfoByUserId', ({ user }) => {
    const amounts = coins.records.find({ userId: user.id }).map(({ amount }) => amount)
    // Adds up whole hundredths before dividing. Amounts of 600 and -250 give 6 received and 2.5
    // used, both positive.
    const sum = (list: number[]) => list.reduce((total, amount) => total + Math.abs(amount), 0) / 100
    return {
      zhibiSum: sum(amounts.filter(amount => amount > 0)),
      zhibiUsedSum: sum(amounts.filter(amount => amount < 0)),
    }
  })

  /** Orders that weren't completely refunded, so that their amounts add up to the balance. */
  const notRefunded = (where: Partial<Order>) => orders.records
    .find({ ...where, status: [orderStates.paid, orderStates.refunded] }, { latestFirst: true })
    .filter(order => remainingFee(order) > 0)
  get('app/order/userzhibiinfo/getZhibiDetailByUserId', ({ user: { id: userId } }) => ({
    zhibiRechargeList: notRefunded({ userId, orderType: orderTypes.coin }).map((order) => {
      // The client gets the time of payment under the name `gmtCreate`.
      const { id, outTradeNo, gmtPay: gmtCreate } = order
      return { id, zhibi: remainingFee(order) / 100, outTradeNo, gmtCreate }
    }),
    onlineCourseOrderList: notRefunded({ userId, ifCoins: true })
      .map(order => ({ ...shownOrders.evaluated(order), totalFee: remainingFee(order) / 100 })),
  }))
}

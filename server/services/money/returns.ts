import type { Order } from '@domain/records'
import type { Provides, Services } from '..'
import type { RefundPart } from './sales'
import { parseLongDate } from '@domain/dates'
import { points, yuan } from '@domain/money/orders'
import { check, Refusal } from '../../refusals'
import { leftOf } from './orders'

declare module '..' {
  interface Services { returns: Returns }
}

export const provides: Provides = { returns: services => new Returns(services) }

/** What it builds on. */
type Needed = Pick<
  Services,
  | 'aiPoints' | 'coupons' | 'deadlines' | 'earnings' | 'memberships' | 'orders' | 'points' | 'refunds' | 'sales'
  | 'store' | 'users'
>

/** Paid orders whose money goes back: all of it or a part, by the staff or by itself. */
export class Returns {
  constructor(private services: Needed) {
    const { deadlines, orders } = services
    deadlines.on('order', id => this.letLapse(orders.records.get(id)))
  }

  /** Gives all the money back: once, and with it goes whatever the order had brought to the buyer and to others. */
  refund({ id }: Pick<Order, 'id'>, reason = ''): Order {
    return this.services.store.transaction(() => {
      const order = this.toRefund(id)
      this.end(order, reason)
      this.services.points.takeBack({ id: order.userId }, order.granted?.points, `退款${order.goodsName}`)
      this.services.earnings.revoke(order.outTradeNo)
      this.services.coupons.giveBack(order, parseLongDate(order.gmtPay))
      return this.services.orders.giveBack(order, reason)
    })
  }

  /**
   * Gives a part of the money back: the order stays paid, unless a share ends it. Points and commissions go in the same
   * share; its coupon comes back only with the whole.
   */
  refundPart({ id }: Pick<Order, 'id'>, part: RefundPart): Order {
    return this.services.store.transaction(() => {
      const order = this.toRefund(id)
      const { revokePart, revokeFee, endsByShare } = this.services.sales.of(order)
      check(revokePart || !part.name ? undefined : '这笔订单没有分项，请留空服务名称')
      const left = leftOf(order)
      const share = Math.round(order.totalFee * part.share)
      // Whoever has got all their money back by shares keeps nothing, either.
      const { fee, isAll } = revokePart?.(order, part)
        ?? { fee: share, isAll: part.share === 1 || (share > 0 && share === left) }
      if (isAll)
        return this.refund(order, part.reason)
      check(fee > left ? `这笔订单只剩¥${yuan(left)}可退` : undefined)
      revokeFee?.(order, fee)
      const lost = points({ totalFee: left }) - points({ totalFee: left - fee })
      this.services.points.takeBack({ id: order.userId }, order.granted?.points, `退款${order.goodsName}`, lost)
      const refundedFee = order.totalFee - left + fee
      this.services.earnings.revoke(order.outTradeNo, { share: refundedFee / order.totalFee, isTutors: false })
      this.services.refunds.returnMoney(order, fee, part.reason)
      const parted = this.services.orders.records.update(id, { refundedFee })
      return endsByShare ? this.end(parted, part.reason) : parted
    })
  }

  private toRefund(id: number) {
    const order = this.services.orders.records.get(id)
    if (order?.status !== 1)
      throw new Refusal('只能退回已付款的订单')
    return order
  }

  /** What was bought goes, and what had come with it. */
  private end(order: Order, refundReason: string) {
    const { coupons, deadlines, orders, sales, users } = this.services
    const buyer = users.get(order.userId)
    const { revoke, stop } = sales.of(order)
    if (buyer) {
      revoke(buyer, order, refundReason)
      coupons.records.find({ orderId: order.id }).forEach(voucher => orders.withdraw(voucher))
    }
    else {
      stop?.(order, refundReason)
    }
    deadlines.clear('order', order.id)
    return orders.records.update(order.id, { status: -2, refundReason })
  }

  /** Its moment has come: the money goes back, unless something has happened meanwhile. */
  private letLapse(order?: Order) {
    if (order?.status !== 1)
      return
    const lapse = this.services.sales.of(order).lapse?.(order)
    if (lapse && lapse.at <= this.services.store.now())
      this.refund(order, lapse.reason)
    else
      this.services.orders.reward(order)
  }

  /** What had come with an order and is spent: whoever has the money back keeps it. */
  usedOf({ id: orderId, granted, userId: id }: Order) {
    const { aiPoints, coupons, memberships, orders, points } = this.services
    // One that waits with an unpaid order has paid for nothing yet.
    const vouchers = coupons.records.find({ orderId, status: 1 })
      .filter(({ id: couponsId }) => !orders.records.count({ couponsId, status: 0 }))
    const spent = points.spentOf({ id }, granted?.points)
    const spentOnAi = [granted?.aiPoints, ...memberships.terms.get(granted?.resumeTerm)?.aiPoints ?? []]
      .reduce<number>((sum, came) => sum + aiPoints.spentOf({ id }, came), 0)
    return [...vouchers.map(({ name }) => name), spent && `${spent}积分`, spentOnAi && `${spentOnAi}点AI点数`].filter(Boolean)
  }
}

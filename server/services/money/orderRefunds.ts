import type { Order } from '@domain/records'
import type { Provides, Services } from '..'
import type { RefundPart } from './sales'
import { parseLongDate } from '@domain/dates'
import { couponStates } from '@domain/money/coupons'
import { pointsForOrder, yuan } from '@domain/money/orders'
import { orderStates } from '@domain/money/orderStates'
import { Refusal, refuseIf } from '../../refusals'
import { remainingFee } from './orders'

declare module '..' {
  interface Services { orderRefunds: OrderRefunds }
}

export const provides: Provides = { orderRefunds: services => new OrderRefunds(services) }

type Dependencies = Pick<
  Services,
  | 'aiPoints' | 'coupons' | 'deadlines' | 'earnings' | 'memberships' | 'orders' | 'points' | 'chargeRefunds' | 'sales'
  | 'store' | 'users'
>

/** Refunds of paid orders, in part or completely, by the staff or automatically. */
export class OrderRefunds {
  constructor(private services: Dependencies) {
    const { deadlines, orders } = services
    deadlines.on('order', id => this.refundIfDue(orders.records.get(id)))
  }

  /** Refunds an order completely, and takes back what it gave to the buyer and to others. */
  refund({ id }: Pick<Order, 'id'>, reason = ''): Order {
    return this.services.store.transaction(() => {
      const order = this.paidOrder(id)
      this.end(order, reason)
      this.services.points.takeBack({ id: order.userId }, order.granted?.points, `退款“${order.goodsName}”`)
      this.services.earnings.revoke(order.outTradeNo)
      this.services.coupons.giveBack(order, parseLongDate(order.gmtPay))
      return this.services.orders.refundRest(order, reason)
    })
  }

  /**
   * Refunds a part of an order. The order stays paid, unless `endsByShare` is set for its type. Points and commissions
   * are reduced in proportion. The coupon that the buyer used is only released by a complete refund.
   */
  refundPart({ id }: Pick<Order, 'id'>, part: RefundPart): Order {
    return this.services.store.transaction(() => {
      const order = this.paidOrder(id)
      const { revokePart, revokeFee, endsByShare } = this.services.sales.of(order)
      refuseIf(revokePart || !part.name ? undefined : '这笔订单没有分项，请留空服务名称')
      const remaining = remainingFee(order)
      const share = Math.round(order.totalFee * part.share)
      // Several partial refunds that add up to the whole payment count as a complete refund.
      const { fee, isAll } = revokePart?.(order, part)
        ?? { fee: share, isAll: part.share === 1 || (share > 0 && share === remaining) }
      if (isAll)
        return this.refund(order, part.reason)
      refuseIf(fee > remaining ? `这笔订单只剩¥${yuan(remaining)}可退` : undefined)
      revokeFee?.(order, fee)
      const lostPoints = pointsForOrder({ totalFee: remaining }) - pointsForOrder({ totalFee: remaining - fee })
      this.services.points.takeBack({ id: order.userId }, order.granted?.points, `退款“${order.goodsName}”`, lostPoints)
      const refundedFee = order.totalFee - remaining + fee
      this.services.earnings.revoke(order.outTradeNo, { share: refundedFee / order.totalFee, isTutors: false })
      this.services.chargeRefunds.returnMoney(order, fee, part.reason)
      const updated = this.services.orders.records.update(id, { refundedFee })
      return endsByShare ? this.end(updated, part.reason) : updated
    })
  }

  private paidOrder(id: number) {
    const order = this.services.orders.records.get(id)
    if (order?.status !== orderStates.paid)
      throw new Refusal('只能退回已付款的订单')
    return order
  }

  /** Takes back the product, and the coupons that came with it. */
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
    return orders.records.update(order.id, { status: orderStates.refunded, refundReason })
  }

  /** Refunds an order whose deadline has passed, unless it was fulfilled meanwhile. */
  private refundIfDue(order?: Order) {
    if (order?.status !== orderStates.paid)
      return
    const due = this.services.sales.of(order).automaticRefund?.(order)
    if (due && due.at <= this.services.store.now())
      this.refund(order, due.reason)
    else
      this.services.orders.reward(order)
  }

  /** What the buyer has already spent of the gifts that came with an order. A refund can't take that back. */
  spentGifts({ id: orderId, granted, userId: id }: Order) {
    const { aiPoints, coupons, memberships, orders, points } = this.services
    // A coupon that is reserved for an unpaid order isn't spent yet.
    const vouchers = coupons.records.find({ orderId, status: couponStates.used })
      .filter(({ id: couponsId }) => !orders.records.count({ couponsId, status: orderStates.unpaid }))
    const spent = points.spentOf({ id }, granted?.points)
    const spentOnAi = [granted?.aiPoints, ...memberships.terms.get(granted?.resumeTerm)?.aiPoints ?? []]
      .reduce<number>((sum, creditId) => sum + aiPoints.spentOf({ id }, creditId), 0)
    return [...vouchers.map(({ name }) => name), spent && `${spent}积分`, spentOnAi && `${spentOnAi}点AI点数`].filter(Boolean)
  }
}

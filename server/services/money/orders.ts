import type { OrderType, Ware } from '@domain/money/orders'
import type { Coupon, Order, OrderLook, ShownOrder, User } from '@domain/records'
import type { Provides } from '..'
import type { Records, Store } from '../../store'
import type { Users } from '../people/users'
import type { Coupons } from './coupons'
import type { Ledger } from './ledger'
import { formatLongDate } from '@domain/dates'
import { saving } from '@domain/money/coupons'
import { points, price } from '@domain/money/orders'
import { own, Refusal } from '../../refusals'

/** One kind of things that are sold. */
export interface Sale {
  /** What the user gets under this number, and their own price for it; nothing where there is no such thing. Whoever can't buy it (any more) is refused. */
  ware: (goodsId: number, user: User) => Ware | undefined
  /** Hands over what was bought. It is asked once, in the transaction of the payment. */
  grant: (user: User, order: Order) => unknown
  /** Takes it back when the money is given back. */
  revoke?: (user: User, order: Order) => unknown
  /** The `applianceType` of its coupons, beside those that are good for everything. */
  applianceType?: number
  /** The tutor voucher that comes with it, in yuan. */
  tutorVoucher?: (order: Order) => number
  /** The page that follows the payment, with `outTradeNo`. */
  successUrl?: string
  /** How an order reads in the buyer's list. */
  look?: (order: Order) => OrderLook
}

/** What the app asks for: from outside, and looked at here. */
interface Wish { orderType?: unknown, goodsId?: unknown, couponsId?: unknown }

declare module '../../store' {
  interface Kinds {
    memberOrder: Order
  }
}

declare module '..' {
  interface Services { orders: Orders }
}

export const provides: Provides = {
  orders: ({ store, users, coupons, points, coins }) => new Orders(store, users, coupons, points, coins),
}

/** Everything that is bought: what it costs, its coupon, and what its buyer gets once it is paid. */
export class Orders {
  readonly records: Records<Order>
  private sales = new Map<number, Sale>()

  constructor(private store: Store, private users: Users, private coupons: Coupons, private points: Ledger, private coins: Ledger) {
    this.records = store.records('memberOrder')
  }

  /** An area sells something: `orders.sells(orderTypes.course, { ware: …, grant: … })`. */
  sells(orderType: OrderType, sale: Sale) {
    this.sales.set(orderType, sale)
  }

  /** One of the user's own by its number. */
  get(outTradeNo: unknown, user: User) {
    return own(this.records.first({ outTradeNo: String(outTradeNo) }), user)
  }

  /** What the user would get, and for how much. */
  ware({ orderType, goodsId }: Wish, user: User): Ware {
    const ware = this.sale(orderType).ware(Number(goodsId), user)
    if (!ware)
      throw new Refusal('商品不存在或已下架')
    return ware
  }

  /** Whether anything is sold yet that such a coupon makes cheaper. */
  take({ applianceType }: Pick<Coupon, 'applianceType'>) {
    return !applianceType || [...this.sales.values()].some(sale => sale.applianceType === applianceType)
  }

  /** The user's coupons for a purchase. One that waits with an unpaid order can still be chosen. */
  couponsFor(user: User, { orderType, goodsId }: Wish): Coupon[] {
    const { applianceType = 0 } = this.sale(orderType)
    const waiting = this.records.find({ userId: user.id, status: 0 }).map(({ couponsId }) => couponsId)
    return this.coupons.valid(user).filter(coupon =>
      (coupon.status === 0 || waiting.includes(coupon.id))
      && [0, applianceType].includes(coupon.applianceType)
      && (!coupon.courseId || coupon.courseId === Number(goodsId)))
  }

  /**
   * Writes down what the user wants to buy. Wanting the same again answers the order that waits already. Where nothing
   * is left to pay it is paid at once.
   */
  create(user: User, wish: Wish): Order {
    return this.store.transaction(() => {
      const ware = this.ware(wish, user)
      const coupon = Number(wish.couponsId) ? this.couponsFor(user, wish).find(({ id }) => id === Number(wish.couponsId)) : undefined
      if (Number(wish.couponsId) && !(coupon && saving(coupon, ware.fee)))
        throw new Refusal('该优惠券已不可用，请重新选择')

      const wanted = { userId: user.id, orderType: Number(wish.orderType), goodsId: Number(wish.goodsId), goodsName: ware.goodsName, couponsId: coupon?.id ?? 0, ...price(ware, coupon) }
      const same = this.records.first({ ...wanted, status: 0 })
      if (same)
        return same
      if (coupon) {
        this.records.find({ couponsId: coupon.id, status: 0 }).forEach(order => this.cancel(order))
        this.coupons.records.update(coupon.id, { status: 1 })
      }
      const { id, gmtCreate } = this.records.insert({ ...wanted, outTradeNo: '', status: 0, gmtPay: '' })
      const order = this.records.update(id, { outTradeNo: gmtCreate.replace(/\D/g, '') + String(id).padStart(6, '0') })
      return order.totalFee ? order : this.pay(order)
    })
  }

  /** Takes note that an order is paid, and hands over what was bought: once, however often it is told. */
  pay({ id }: Pick<Order, 'id'>): Order {
    return this.store.transaction(() => {
      const order = this.records.get(id)!
      if (order.status === 1)
        return order
      if (order.status !== 0)
        throw new Refusal('订单已取消，请重新下单')
      const buyer = this.users.get(order.userId)!
      // What it was written down for may be gone by now, or theirs already.
      this.ware(order, buyer)
      const paid = this.records.update(id, { status: 1, gmtPay: formatLongDate(this.store.now()) })
      const { grant, tutorVoucher } = this.sale(order.orderType)
      grant(buyer, paid)
      // Coins have earned theirs when they were bought.
      if (!paid.ifCoins)
        this.points.add(buyer, points(paid), `购买${paid.goodsName}`)
      const voucher = tutorVoucher?.(paid)
      if (voucher)
        this.coupons.giveTutorVoucher(buyer, voucher)
      return paid
    })
  }

  /** One coin pays one yuan. Nothing happens where there are too few. */
  payWithCoins(order: Order) {
    return this.store.transaction(() => {
      if (order.status !== 0)
        throw new Refusal('订单已支付或已取消')
      this.coins.spend({ id: order.userId }, order.totalFee, order.goodsName)
      this.records.update(order.id, { ifCoins: true })
      return this.pay(order)
    })
  }

  /** Gives up an unpaid order. Its coupon can be used again. */
  cancel({ id }: Pick<Order, 'id'>): Order {
    return this.store.transaction(() => {
      const order = this.records.get(id)
      if (order?.status !== 0)
        throw new Refusal('只能取消未付款的订单')
      this.returnCoupon(order)
      return this.records.update(id, { status: -1 })
    })
  }

  /** Gives the money of a paid order back: once, and with it go its points and whatever the sale takes back. */
  refund({ id }: Pick<Order, 'id'>): Order {
    return this.store.transaction(() => {
      const order = this.records.get(id)
      if (order?.status !== 1)
        throw new Refusal('只能退回已付款的订单')
      const buyer = this.users.get(order.userId)
      if (buyer) {
        this.sale(order.orderType).revoke?.(buyer, order)
        if (order.ifCoins)
          this.coins.add(buyer, order.totalFee, `退款${order.goodsName}`)
        else
          this.points.takeBack(buyer, points(order), `退款${order.goodsName}`)
      }
      this.returnCoupon(order)
      return this.records.update(id, { status: -2 })
    })
  }

  /** Takes an order that came to nothing off the buyer's list. */
  remove(order: Order) {
    this.store.transaction(() => {
      if (order.status === 0)
        this.cancel(order)
      else if (order.status !== -1)
        throw new Refusal('已付款的订单不能删除')
      this.records.remove({ id: order.id })
    })
  }

  /** As its buyer sees it. */
  show = (order: Order): ShownOrder => {
    const { look, tutorVoucher, successUrl = '/pages/user/member/paySuccess' } = this.sale(order.orderType)
    return { ...order, ...look?.(order), successUrl, tutorVoucher: tutorVoucher?.(order) ?? 0 }
  }

  private returnCoupon({ couponsId }: Order) {
    if (couponsId && this.coupons.records.get(couponsId))
      this.coupons.records.update(couponsId, { status: 0 })
  }

  private sale(orderType: unknown) {
    const sale = this.sales.get(Number(orderType))
    if (!sale)
      throw new Refusal('商品不存在或已下架')
    return sale
  }
}

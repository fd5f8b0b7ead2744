import type { Ware } from '@domain/money/orders'
import type { Coupon, Draft, Granted, Order, User } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import type { Goods } from './sales'
import { formatLongDate } from '@domain/dates'
import { saving } from '@domain/money/coupons'
import { feeBeforeCoupon, orderTypes, points, price, priceChanged } from '@domain/money/orders'
import { check, found, own, Refusal, refusalOf } from '../../refusals'
import { numberOf } from './numbers'

/** What the app asks for: from outside, and looked at here. */
interface Wish extends Goods {
  couponsId?: unknown
  /** What the buyer was shown as the price. */
  shownFee?: unknown
  /** Whose link has led to it. */
  shareUserId?: number
  /** The number that the buyer's device has given it. */
  outTradeNo?: string
}

declare module '../../store' {
  interface Kinds {
    memberOrder: Order
  }
}

declare module '..' {
  interface Services { orders: Orders }
}

export const provides: Provides = {
  orders: services => new Orders(services),
}

/** What something of this price costs whoever gets it for nothing. */
const free = (orderFee: number) => ({ orderFee, subsidyFee: orderFee, reducedFee: 0, totalFee: 0, couponsId: 0 })

/** What of its money hasn't gone back. */
export const leftOf = ({ totalFee, refundedFee = 0 }: Order) => totalFee - refundedFee

/** Where real money is taken by now: whether an order was paid before, at the simulated cashier. */
export const isPlayed = ({ totalFee, chargeId, ifCoins }: Order) => totalFee > 0 && !chargeId && !ifCoins

/** What it builds on. */
type Needed = Pick<
  Services,
  | 'coins' | 'commissions' | 'coupons' | 'deadlines' | 'memberships' | 'points' | 'refunds' | 'sales' | 'store'
  | 'users'
>

/** Everything that is bought: what it costs, its coupon, and what its buyer gets once it is paid. */
export class Orders {
  readonly records: Records<Order>
  /** Whether a phone's own store has taken the money, though its receipt may not have come yet. */
  isCharged = (_: Order) => false

  constructor(private services: Needed) {
    const { store, coupons, memberships } = services
    this.records = store.records('memberOrder')
    memberships.jobTaken.push((user, isKept) =>
      coupons.monthlyOf(user).filter(({ gmtCreate }) => !isKept(gmtCreate)).forEach(coupon => this.withdraw(coupon)))
  }

  /** One of the user's own, by either of its numbers. */
  get(outTradeNo: string, user: { id: number }) {
    return this.named(outTradeNo, user) ?? own(this.records.first({ outTradeNo }), user)
  }

  /** As the user's own device has numbered it. */
  private named(deviceNo: string, { id: userId }: { id: number }) {
    return deviceNo ? this.records.first({ userId, deviceNo }, { latestFirst: true }) : undefined
  }

  /** Those whose numbers stand in a text, be it ours or their devices'. */
  mentionedIn(text: string) {
    const numbers = text.match(/\d{10,}/g) ?? []
    return [...this.records.find({ outTradeNo: numbers }), ...this.records.find({ deviceNo: numbers })]
  }

  /** For whoever wants to pay, signed in or not. Two devices may have made the same number: then the price tells. */
  toPay(outTradeNo: string, user: { id: number } | undefined, totalFee = 0) {
    if (user)
      return this.get(outTradeNo, user)
    const order = this.records.first({ outTradeNo })
    const all = order || !outTradeNo ? [] : this.records.find({ deviceNo: outTradeNo, status: [0, 1] })
    const fitting = all.length > 1 ? all.filter(one => one.totalFee === totalFee) : all
    if (fitting.length > 1)
      throw new Refusal('请登录后再支付', 401)
    return found(order ?? fitting[0])
  }

  /**
   * The user's coupons that make a purchase cheaper: `price` is what it costs, in yuan. Those that wait with an unpaid
   * order for something else stand apart, each with that order.
   */
  couponsFor(
    user: User,
    { orderType, goodsId }: Goods,
    price = Infinity,
    types = [0, this.services.sales.of({ orderType }).applianceType],
  ) {
    const courseId = Number(orderType) === orderTypes.course ? Number(goodsId) : 0
    const waiting = new Map(this.records.find({ userId: user.id, status: 0 }).map(order => [order.couponsId, order]))
    const isElsewhere = ({ id }: Coupon) => {
      const order = waiting.get(id)
      return !!order && !(order.orderType === Number(orderType) && order.goodsId === Number(goodsId))
    }
    // Whoever comes back to what they have ordered pays the price that stands there, though its coupon has run out.
    const isOrdered = (coupon: Coupon) => waiting.has(coupon.id) && !isElsewhere(coupon)
    const fitting = this.services.coupons.valid(user, isOrdered).filter(coupon =>
      (coupon.status === 0 || waiting.has(coupon.id))
      && types.includes(coupon.applianceType)
      && (!coupon.courseId || coupon.courseId === courseId)
      && saving(coupon, price * 100) > 0)
    return {
      list: fitting.filter(coupon => !isElsewhere(coupon)).map(coupon => ({ ...coupon, status: 0 as const })),
      heldList: fitting.filter(isElsewhere).map(coupon => ({ ...coupon, heldBy: waiting.get(coupon.id)! })),
    }
  }

  /** Writes down what the user wants to buy. Where nothing is left to pay it is paid at once. */
  create(user: User, wish: Wish): Order {
    return this.services.store.transaction(() => {
      const order = this.place(user, wish)
      return order.totalFee ? order : this.pay(order)
    })
  }

  /**
   * Writes it down and leaves it unpaid, whatever it costs. The same number again is the same order, perhaps with
   * another coupon; without a number whoever wants the same again gets the order that waits already.
   */
  place(user: User, wish: Wish): Order {
    return this.services.store.transaction(() => {
      const { outTradeNo: deviceNo = '', shareUserId = 0 } = wish
      const named = this.named(deviceNo, user)
      const isSame = named?.orderType === Number(wish.orderType) && named.goodsId === Number(wish.goodsId)
      const known = isSame ? named : undefined
      if (known?.status === 1)
        return known
      const ware = this.services.sales.ware(wish, user)
      const coupon = this.chosen(user, wish, ware)
      const { subsidyFee, ...amounts } = price(ware, coupon)
      // Whoever has a better price by now than they saw may have it.
      if (wish.shownFee !== undefined && Number(wish.shownFee) < amounts.totalFee)
        throw new Refusal('价格有变化，请确认后再购买')

      const wanted = {
        userId: user.id,
        orderType: Number(wish.orderType),
        goodsId: Number(wish.goodsId),
        goodsName: ware.goodsName,
        couponsId: coupon?.id ?? 0,
        ...amounts,
      }
      const waiting = known?.status === 0 ? known : deviceNo ? undefined : this.records.first({ ...wanted, status: 0 })
      // A phone's store has charged the former price already: nobody pays more than stands in their order.
      if (waiting && waiting.totalFee !== wanted.totalFee && this.isCharged(waiting))
        return this.pay(waiting)
      if (waiting && waiting.couponsId !== wanted.couponsId)
        this.services.coupons.giveBack(waiting)
      if (coupon && waiting?.couponsId !== coupon.id) {
        this.cancelWith(coupon)
        this.services.coupons.records.update(coupon.id, { status: 1 })
      }
      if (waiting)
        return this.records.update(waiting.id, { ...wanted, subsidyFee, ...shareUserId && { shareUserId } })
      // Moments of different days may give the same number: it means the latest.
      if (named)
        this.records.update(named.id, { deviceNo: '' })
      return this.add({ ...wanted, subsidyFee, shareUserId, deviceNo, status: 0, gmtPay: '' })
    })
  }

  /** The coupon that was chosen. What another order waits with isn't taken from it without a word. */
  private chosen(user: User, wish: Wish, ware: Ware): Coupon | undefined {
    const id = Number(wish.couponsId)
    if (!id)
      return undefined
    const { applianceType, shownType } = this.services.sales.of(wish)
    const price = feeBeforeCoupon(ware) / 100
    const { list, heldList } = this.couponsFor(user, wish, price, [0, applianceType, shownType])
    const held = heldList.find(coupon => coupon.id === id)
    check(held && `这张优惠券正用于待付款的“${held.heldBy.goodsName}”，取消那笔订单后可以用在这里`)
    const coupon = list.find(coupon => coupon.id === id)
    if (!coupon || ware.noCoupons)
      throw new Refusal('该优惠券已不可用，请重新选择')
    return coupon
  }

  private add(order: Omit<Draft<Order>, 'outTradeNo'>) {
    const added = this.records.insert({ ...order, outTradeNo: '' })
    return this.records.update(added.id, { outTradeNo: numberOf(added) })
  }

  /** Hands over by a code all that the same brings for money. */
  redeem(user: User, { orderType, goodsId }: Pick<Order, 'orderType' | 'goodsId'>) {
    const { goodsName, fee } = this.services.sales.ware({ orderType, goodsId }, user)
    return this.pay(this.add({ orderType, goodsId, goodsName, ...free(fee), userId: user.id, status: 0, gmtPay: '' }))
  }

  /**
   * What comes with something else has a paid order of its own that cost nothing: it can be looked up and evaluated.
   */
  include({ id: userId }: Pick<User, 'id'>, goods: Pick<Order, 'orderType' | 'goodsId' | 'goodsName' | 'orderFee'>) {
    const gmtPay = formatLongDate(this.services.store.now())
    return this.add({ ...goods, ...free(goods.orderFee), userId, status: 1, gmtPay })
  }

  /**
   * Asked before any money moves: what can't be delivered is refused here. A paid order is fine, and costs nothing
   * again.
   */
  checkPayable(order: Order) {
    if (order.status === 1)
      return
    if (order.status !== 0) {
      const back = order.chargeId ? this.services.refunds.told(order.chargeId) : '已退回'
      throw new Refusal(order.status === -2 ? `款项${back}，请重新下单` : '订单已取消，请重新下单')
    }
    const buyer = this.services.users.get(order.userId)
    if (!buyer)
      throw new Refusal('下单的账号已注销')
    // It may be gone by now, theirs already, or another thing than was written down, or the house pays less of it.
    const ware = this.services.sales.ware(order, buyer)
    const isDearer = order.totalFee > 0 && feeBeforeCoupon(ware) > order.orderFee - (order.subsidyFee ?? 0)
    if (ware.fee !== order.orderFee || isDearer)
      throw new Refusal(priceChanged)
  }

  /**
   * The same for whoever is about to take the money. What a phone's store has charged, though its receipt hasn't come
   * yet, is handed over by this, and costs nothing again.
   */
  toCharge(order: Order): Order {
    const known = order.status === 0 && this.isCharged(order) ? this.pay(order) : order
    this.checkPayable(known)
    return known
  }

  /**
   * Takes note that an order was paid, and hands over what was bought: once, however often it is told. Nothing is
   * refused any more: what can't be delivered is given back. Real money has a charge.
   */
  pay({ id }: Pick<Order, 'id'>, chargeId?: number): Order {
    return this.services.store.transaction(() => {
      const order = this.records.get(id)!
      if (order.status === 1 || order.status === -2)
        return order
      const obstacle = refusalOf(() => this.checkPayable(order))
      const paid = this.records.update(id, { status: 1, gmtPay: formatLongDate(this.services.store.now()), chargeId })
      if (obstacle) {
        // The coupon of a cancelled one is back already, and may have paid for something else.
        if (order.status === 0)
          this.services.coupons.giveBack(order)
        return this.giveBack(paid, obstacle)
      }
      const { grant, recommended } = this.services.sales.of(order)
      grant(this.services.users.get(order.userId)!, paid)
      this.services.commissions.earn(paid, recommended?.(paid))
      this.reward(paid)
      return this.records.get(id)!
    })
  }

  /**
   * Its buyer pays without a channel: with coins, of which each pays one yuan, or by confirming what costs nothing.
   * Nothing happens where there are too few.
   */
  settle(order: Order, withCoins: boolean) {
    return this.services.store.transaction(() => {
      if (order.status === 1)
        throw new Refusal('订单已支付')
      const known = this.toCharge(order)
      if (known.status === 1)
        return known
      if (!withCoins) {
        check(order.totalFee ? '请先付款' : undefined)
        return this.pay(order)
      }
      if (this.services.sales.ware(order, this.services.users.get(order.userId)!).noCoins)
        throw new Refusal('职币不能购买此商品')
      this.services.coins.spend({ id: order.userId }, order.totalFee, order.goodsName)
      this.records.update(order.id, { ifCoins: true })
      return this.pay(order)
    })
  }

  /**
   * Gives the points and vouchers that come with it. Those of a question wait for two days, answered or not: nobody
   * spends them, and has their money back.
   */
  reward(order: Order) {
    const { id, goodsName, ifCoins, userId } = order
    const { lapse, vouchers } = this.services.sales.of(order)
    const lapsing = lapse?.(order)
    if (lapsing)
      return this.services.deadlines.set('order', id, lapsing.at)
    const buyer = this.services.users.get(userId)
    // Questions that were paid before an update have brought theirs at once.
    if (!buyer || order.granted?.points || this.services.coupons.vouchersOf(id).length)
      return
    // Coins have earned theirs when they were bought.
    if (!ifCoins)
      this.note(order, { points: this.services.points.add(buyer, points({ totalFee: leftOf(order) }), `购买${goodsName}`)?.id })
    vouchers?.(order).forEach(voucher => this.services.coupons.giveVoucher(buyer, voucher, id))
  }

  /** Writes down what it has given, by which it can be taken back. */
  note({ id }: Pick<Order, 'id'>, granted: Granted) {
    this.records.update(id, { granted: { ...this.records.get(id)!.granted, ...granted } })
  }

  /** All that is left of the money goes back. */
  giveBack(order: Order, refundReason: string) {
    // That of an order that was cancelled before may have paid for something else.
    const coupon = this.services.coupons.records.get(order.couponsId)?.status === 0 ? '优惠券已退回。' : ''
    this.services.refunds.returnMoney(order, leftOf(order), coupon + refundReason)
    return this.records.update(order.id, { status: -2, refundReason, refundedFee: order.totalFee })
  }

  /**
   * Gives up an unpaid order. Its coupon can be used again. What a phone's store has charged for it meanwhile goes
   * back at once, so that the money doesn't wait for a receipt.
   */
  cancel({ id }: Pick<Order, 'id'>): Order {
    return this.services.store.transaction(() => {
      const order = this.records.get(id)
      if (order?.status !== 0)
        throw new Refusal('只能取消未付款的订单')
      this.services.coupons.giveBack(order)
      const cancelled = this.records.update(id, { status: -1 })
      return this.isCharged(order) ? this.pay(cancelled) : cancelled
    })
  }

  /** Takes an order that came to nothing off the buyer's list. */
  remove(order: Order) {
    this.services.store.transaction(() => {
      if (order.status === 0)
        this.cancel(order)
      else if (order.status !== -1)
        throw new Refusal('已付款的订单不能删除')
      // One that was charged after all stays, and tells where the money went.
      this.records.remove({ id: order.id, status: -1 })
    })
  }

  /**
   * What it had come with was given back: it goes, and pays for nothing that still waits. Nor does it come back where
   * it has paid for something already.
   */
  withdraw(coupon: Coupon) {
    this.cancelWith(coupon)
    this.services.coupons.records.remove({ id: coupon.id })
  }

  private cancelWith(coupon: Coupon) {
    this.records.find({ couponsId: coupon.id, status: 0 }).forEach(order => this.cancel(order))
  }
}

import type { Product } from '@domain/money/orders'
import type { Coupon, Draft, GrantedItems, Order, User } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import type { RequestedProduct } from './sales'
import { formatLongDate } from '@domain/dates'
import { couponScopes, couponStates, saving } from '@domain/money/coupons'
import { feeBeforeCoupon, orderAmounts, orderTypes, pointsForOrder, priceChanged } from '@domain/money/orders'
import { orderStates } from '@domain/money/orderStates'
import { orNotFound, Refusal, refusalOf, refuseIf, requireOwn } from '../../refusals'
import { referenceNumber } from './numbers'

/** An order as the client requests it. The values aren't checked yet. */
interface OrderRequest extends RequestedProduct {
  couponsId?: unknown
  /** The price that the buyer saw. */
  shownFee?: unknown
  /** The user whose shared link led to this purchase. */
  shareUserId?: number
  /** The order number that the buyer's device created. */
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

/** The amounts of an order that costs the buyer nothing. */
const freeOfCharge = (fee: number) => ({ orderFee: fee, subsidyFee: fee, reducedFee: 0, totalFee: 0, couponsId: 0 })

/** The part of the payment that wasn't refunded. */
export const remainingFee = ({ totalFee, refundedFee = 0 }: Order) => totalFee - refundedFee

/** Whether an order was paid at the simulated cashier, before real payments were switched on. */
export const wasSimulated = ({ totalFee, chargeId, ifCoins }: Order) => totalFee > 0 && !chargeId && !ifCoins

const isOrderOf = (order: Order, { orderType, goodsId }: RequestedProduct) =>
  order.orderType === Number(orderType) && order.goodsId === Number(goodsId)

type Dependencies = Pick<
  Services,
  | 'coins' | 'commissions' | 'coupons' | 'deadlines' | 'memberships' | 'points' | 'chargeRefunds' | 'sales' | 'store'
  | 'users'
>

/** All purchases: their price, coupon, payment and delivery. */
export class Orders {
  readonly records: Records<Order>
  /**
   * Whether the phone's app store has charged the order, even if the receipt hasn't arrived yet.
   * `areas/money/appStore.ts` replaces this function.
   */
  isCharged = (_: Order) => false

  constructor(private services: Dependencies) {
    const { store, coupons, memberships } = services
    this.records = store.records('memberOrder')
    memberships.onJobMembershipEnd.push((user, isKept) =>
      coupons.monthlyOf(user).filter(({ gmtCreate }) => !isKept(gmtCreate)).forEach(coupon => this.withdraw(coupon)))
  }

  /** An order of the user, by our number or by that of the user's device. */
  get(outTradeNo: string, user: { id: number }) {
    return this.byDeviceNo(outTradeNo, user) ?? requireOwn(this.records.first({ outTradeNo }), user)
  }

  private byDeviceNo(deviceNo: string, { id: userId }: { id: number }) {
    return deviceNo ? this.records.first({ userId, deviceNo }, { latestFirst: true }) : undefined
  }

  /** The orders whose numbers, ours or those of devices, occur in a text. */
  mentionedIn(text: string) {
    const numbers = text.match(/\d{10,}/g) ?? []
    return [...this.records.find({ outTradeNo: numbers }), ...this.records.find({ deviceNo: numbers })]
  }

  /**
   * An order that someone wants to pay, with or without login. If two devices created the same order number, the order
   * with the price `totalFee` is meant.
   */
  findToPay(outTradeNo: string, user: { id: number } | undefined, totalFee = 0) {
    if (user)
      return this.get(outTradeNo, user)
    const order = this.records.first({ outTradeNo })
    const { unpaid, paid } = orderStates
    const candidates = order || !outTradeNo ? [] : this.records.find({ deviceNo: outTradeNo, status: [unpaid, paid] })
    const matching = candidates.length > 1 ? candidates.filter(order => order.totalFee === totalFee) : candidates
    if (matching.length > 1)
      throw new Refusal('请登录后再支付', 401)
    return orNotFound(order ?? matching[0])
  }

  /**
   * The user's coupons that reduce the price of a product (in yuan). Coupons that are reserved for unpaid orders of
   * other products are listed separately, with these orders.
   */
  couponsFor(
    user: User,
    { orderType, goodsId }: RequestedProduct,
    price = Infinity,
    scopes = [couponScopes.everything, this.services.sales.of({ orderType }).applianceType],
  ) {
    const courseId = Number(orderType) === orderTypes.course ? Number(goodsId) : 0
    const unpaidOrders = this.records.find({ userId: user.id, status: orderStates.unpaid })
    const reservedFor = new Map(unpaidOrders.map(order => [order.couponsId, order]))
    const isReservedForOther = ({ id }: Coupon) => {
      const order = reservedFor.get(id)
      return !!order && !isOrderOf(order, { orderType, goodsId })
    }
    // A coupon that was usable when this product was ordered stays valid for that order.
    const isReservedForThis = (coupon: Coupon) => reservedFor.has(coupon.id) && !isReservedForOther(coupon)
    const fitting = this.services.coupons.valid(user, isReservedForThis).filter(coupon =>
      (coupon.status === couponStates.usable || reservedFor.has(coupon.id))
      && scopes.includes(coupon.applianceType)
      && (!coupon.courseId || coupon.courseId === courseId)
      && saving(coupon, price * 100) > 0)
    return {
      list: fitting
        .filter(coupon => !isReservedForOther(coupon))
        .map(coupon => ({ ...coupon, status: couponStates.usable })),
      heldList: fitting.filter(isReservedForOther).map(coupon => ({ ...coupon, heldBy: reservedFor.get(coupon.id)! })),
    }
  }

  /** Creates an order. If it costs nothing, it is paid at once. */
  create(user: User, request: OrderRequest): Order {
    return this.services.store.transaction(() => {
      const order = this.place(user, request)
      return order.totalFee ? order : this.pay(order)
    })
  }

  /**
   * Creates an unpaid order, even if it costs nothing. If an order with the same device number exists, it is updated,
   * for example with another coupon, or returned as it is if it was paid. Without a device number, an identical unpaid
   * order is reused.
   */
  place(user: User, request: OrderRequest): Order {
    return this.services.store.transaction(() => {
      const { outTradeNo: deviceNo = '', shareUserId = 0 } = request
      const sameNumber = this.byDeviceNo(deviceNo, user)
      const existing = sameNumber && isOrderOf(sameNumber, request) ? sameNumber : undefined
      if (existing?.status === orderStates.paid)
        return existing

      const product = this.services.sales.product(request, user)
      const coupon = this.selectedCoupon(user, request, product)
      const { subsidyFee, ...amounts } = orderAmounts(product, coupon)
      // The buyer may pay less than the price that they saw, but never more.
      if (request.shownFee !== undefined && Number(request.shownFee) < amounts.totalFee)
        throw new Refusal('价格有变化，请确认后再购买')
      const fields = {
        userId: user.id,
        orderType: Number(request.orderType),
        goodsId: Number(request.goodsId),
        goodsName: product.goodsName,
        couponsId: coupon?.id ?? 0,
        status: orderStates.unpaid,
        ...amounts,
      }

      const identical = deviceNo ? undefined : this.records.first(fields)
      const unpaid = existing?.status === orderStates.unpaid ? existing : identical
      // The app store has already charged the old price, so the order is paid as it is.
      if (unpaid && unpaid.totalFee !== fields.totalFee && this.isCharged(unpaid))
        return this.pay(unpaid)
      this.reserveCoupon(coupon, unpaid)
      if (unpaid)
        return this.records.update(unpaid.id, { ...fields, subsidyFee, ...shareUserId && { shareUserId } })
      // Devices create order numbers from date and time without leading zeros, so numbers can repeat. Then the latest
      // order is meant.
      if (sameNumber)
        this.records.update(sameNumber.id, { deviceNo: '' })
      return this.add({ ...fields, subsidyFee, shareUserId, deviceNo, gmtPay: '' })
    })
  }

  /** Reserves a coupon for an order that is created or updated, and releases the one that the order had before. */
  private reserveCoupon(coupon: Coupon | undefined, existing: Order | undefined) {
    const isUnchanged = (existing?.couponsId ?? 0) === (coupon?.id ?? 0)
    if (isUnchanged)
      return
    if (existing)
      this.services.coupons.giveBack(existing)
    if (coupon) {
      this.cancelOrdersWith(coupon)
      this.services.coupons.records.update(coupon.id, { status: couponStates.used })
    }
  }

  /** The selected coupon. Throws if it is reserved for another unpaid order. */
  private selectedCoupon(user: User, request: OrderRequest, product: Product): Coupon | undefined {
    const id = Number(request.couponsId)
    if (!id)
      return undefined
    const { applianceType, alsoAccepts } = this.services.sales.of(request)
    const price = feeBeforeCoupon(product) / 100
    const scopes = [couponScopes.everything, applianceType, alsoAccepts]
    const { list, heldList } = this.couponsFor(user, request, price, scopes)
    const held = heldList.find(coupon => coupon.id === id)
    refuseIf(held && `这张优惠券正用于待付款的“${held.heldBy.goodsName}”，取消那笔订单后可以用在这里`)
    const coupon = list.find(coupon => coupon.id === id)
    if (!coupon || product.noCoupons)
      throw new Refusal('该优惠券已不可用，请重新选择')
    return coupon
  }

  private add(order: Omit<Draft<Order>, 'outTradeNo'>) {
    const added = this.records.insert({ ...order, outTradeNo: '' })
    return this.records.update(added.id, { outTradeNo: referenceNumber(added) })
  }

  /** Delivers a product for a redeem code, with everything that comes with a purchase. */
  redeem(user: User, { orderType, goodsId }: Pick<Order, 'orderType' | 'goodsId'>) {
    const { goodsName, fee } = this.services.sales.product({ orderType, goodsId }, user)
    return this.pay(this.add({ orderType, goodsId, goodsName, ...freeOfCharge(fee), userId: user.id, status: orderStates.unpaid, gmtPay: '' }))
  }

  /**
   * Creates a paid order without cost for something that came with another purchase, so that it can be found and
   * evaluated.
   */
  include({ id: userId }: Pick<User, 'id'>, goods: Pick<Order, 'orderType' | 'goodsId' | 'goodsName' | 'orderFee'>) {
    const gmtPay = formatLongDate(this.services.store.now())
    return this.add({ ...goods, ...freeOfCharge(goods.orderFee), userId, status: orderStates.paid, gmtPay })
  }

  /**
   * Checks before a payment whether the order can be delivered, and throws if not. Accepts orders that are already
   * paid.
   */
  checkPayable(order: Order) {
    if (order.status === orderStates.paid)
      return
    if (order.status !== orderStates.unpaid) {
      const progress = order.chargeId ? this.services.chargeRefunds.progress(order.chargeId) : '已退回'
      throw new Refusal(order.status === orderStates.refunded ? `款项${progress}，请重新下单` : '订单已取消，请重新下单')
    }
    const buyer = this.services.users.get(order.userId)
    if (!buyer)
      throw new Refusal('下单的账号已注销')
    // The product may be gone, already owned or changed since, or the platform may pay less of its price.
    const product = this.services.sales.product(order, buyer)
    const isMoreExpensive = order.totalFee > 0 && feeBeforeCoupon(product) > order.orderFee - (order.subsidyFee ?? 0)
    if (product.fee !== order.orderFee || isMoreExpensive)
      throw new Refusal(priceChanged)
  }

  /**
   * Checks an order right before the buyer pays, and returns its current state. If the app store has already charged
   * it, but the receipt hasn't arrived, this delivers the order, so that it isn't paid twice.
   */
  checkedForPayment(order: Order): Order {
    const current = order.status === orderStates.unpaid && this.isCharged(order) ? this.pay(order) : order
    this.checkPayable(current)
    return current
  }

  /**
   * Marks an order as paid and delivers it. Repeated calls do nothing. The money has already moved, so an order that
   * can't be delivered is refunded instead of refused. `chargeId` is set for real money.
   */
  pay({ id }: Pick<Order, 'id'>, chargeId?: number): Order {
    return this.services.store.transaction(() => {
      const order = this.records.get(id)!
      if (order.status === orderStates.paid || order.status === orderStates.refunded)
        return order
      const obstacle = refusalOf(() => this.checkPayable(order))
      const gmtPay = formatLongDate(this.services.store.now())
      const paid = this.records.update(id, { status: orderStates.paid, gmtPay, chargeId })
      if (obstacle) {
        // The coupon of a cancelled order was already released, and may be used by another order.
        if (order.status === orderStates.unpaid)
          this.services.coupons.giveBack(order)
        return this.refundRest(paid, obstacle)
      }
      const { grant, referral } = this.services.sales.of(order)
      grant(this.services.users.get(order.userId)!, paid)
      this.services.commissions.earn(paid, referral?.(paid))
      this.reward(paid)
      return this.records.get(id)!
    })
  }

  /**
   * Pays an order without a payment channel: with coins, each worth one yuan, or by confirming an order that costs
   * nothing. Throws if there are too few coins.
   */
  settle(order: Order, withCoins: boolean) {
    return this.services.store.transaction(() => {
      if (order.status === orderStates.paid)
        throw new Refusal('订单已支付')
      const current = this.checkedForPayment(order)
      if (current.status === orderStates.paid)
        return current
      if (!withCoins) {
        refuseIf(order.totalFee ? '请先付款' : undefined)
        return this.pay(order)
      }
      if (this.services.sales.product(order, this.services.users.get(order.userId)!).noCoins)
        throw new Refusal('职币不能购买此商品')
      this.services.coins.spend({ id: order.userId }, order.totalFee, order.goodsName)
      this.records.update(order.id, { ifCoins: true })
      return this.pay(order)
    })
  }

  /**
   * Gives the buyer the points and coupons that come with an order. For a question to a tutor they come after two days,
   * so that the buyer can't use them and then get a refund.
   */
  reward(order: Order) {
    const { id, goodsName, ifCoins, userId } = order
    const { automaticRefund, vouchers } = this.services.sales.of(order)
    const pendingRefund = automaticRefund?.(order)
    if (pendingRefund)
      return this.services.deadlines.set('order', id, pendingRefund.at)
    const buyer = this.services.users.get(userId)
    // Questions that were paid before this delay was introduced have brought their points and coupons already.
    if (!buyer || order.granted?.points || this.services.coupons.vouchersOf(id).length)
      return
    // Buyers got the points when they bought the coins.
    if (!ifCoins)
      this.recordGranted(order, { points: this.services.points.add(buyer, pointsForOrder({ totalFee: remainingFee(order) }), `购买“${goodsName}”`)?.id })
    vouchers?.(order).forEach(voucher => this.services.coupons.giveVoucher(buyer, voucher, id))
  }

  /** Stores what an order has given, so that a refund can take it back. */
  recordGranted({ id }: Pick<Order, 'id'>, granted: GrantedItems) {
    this.records.update(id, { granted: { ...this.records.get(id)!.granted, ...granted } })
  }

  /** Refunds the rest of the payment. */
  refundRest(order: Order, refundReason: string) {
    // The coupon of an order that was cancelled before may already be used by another order.
    const isCouponBack = this.services.coupons.records.get(order.couponsId)?.status === couponStates.usable
    this.services.chargeRefunds.returnMoney(order, remainingFee(order), (isCouponBack ? '优惠券已退回。' : '') + refundReason)
    return this.records.update(order.id, { status: orderStates.refunded, refundReason, refundedFee: order.totalFee })
  }

  /**
   * Cancels an unpaid order and releases its coupon. If the app store has charged it meanwhile, the money is refunded
   * at once, without waiting for the receipt.
   */
  cancel({ id }: Pick<Order, 'id'>): Order {
    return this.services.store.transaction(() => {
      const order = this.records.get(id)
      if (order?.status !== orderStates.unpaid)
        throw new Refusal('只能取消未付款的订单')
      this.services.coupons.giveBack(order)
      const cancelled = this.records.update(id, { status: orderStates.cancelled })
      return this.isCharged(order) ? this.pay(cancelled) : cancelled
    })
  }

  /** Deletes an unpaid or cancelled order from the buyer's list. */
  remove(order: Order) {
    this.services.store.transaction(() => {
      if (order.status === orderStates.unpaid)
        this.cancel(order)
      else if (order.status !== orderStates.cancelled)
        throw new Refusal('已付款的订单不能删除')
      // An order that was charged after all stays in the list, and shows the refund.
      this.records.remove({ id: order.id, status: orderStates.cancelled })
    })
  }

  /**
   * Removes a coupon whose purchase was refunded, and cancels unpaid orders that use it. A coupon that was already
   * spent is removed, too, so that a refund of that order doesn't make it usable again.
   */
  withdraw(coupon: Coupon) {
    this.cancelOrdersWith(coupon)
    this.services.coupons.records.remove({ id: coupon.id })
  }

  private cancelOrdersWith(coupon: Coupon) {
    this.records.find({ couponsId: coupon.id, status: orderStates.unpaid }).forEach(order => this.cancel(order))
  }
}

import type { Coupon, MemberOrder, User } from '@domain/records'
import type { Records, Store } from '../../store'
import type { Users } from '../people/users'
import type { Coupons } from './coupons'
import type { Tasks } from './tasks'
import { formatLongDate } from '@domain/dates'
import { saving } from '@domain/money/coupons'
import { kinds, points, price } from '@domain/money/orders'
import { check, own, Refusal } from '../../api'

interface Wish { orderType: unknown, goodsId: unknown, couponsId?: unknown }

declare module '../../store' {
  interface Kinds {
    memberOrder: MemberOrder
  }
}

/** Everything that is bought: what it costs, its coupon, and what its buyer gets once it is paid. */
export class Orders {
  readonly records: Records<MemberOrder>

  constructor(private store: Store, private users: Users, private coupons: Coupons, private tasks: Tasks) {
    this.records = store.records('memberOrder')
  }

  /** The user's own, the latest first. */
  of(user: { id: number }) {
    return this.records.find({ userId: user.id }, { latestFirst: true })
  }

  /** One of the user's own by its number. */
  get(outTradeNo: unknown, user: User) {
    return own(this.records.first({ outTradeNo: String(outTradeNo) }), user)
  }

  /** The user's coupons for a kind of purchase. One that waits with an unpaid order can still be chosen. */
  couponsFor(user: User, orderType: unknown): Coupon[] {
    const waiting = this.records.find({ userId: user.id, status: 0 }).map(({ couponsId }) => couponsId)
    return this.coupons.valid(user).filter(({ id, status, applianceType }) =>
      (status === 0 || waiting.includes(id)) && [0, this.kind(orderType).applianceType].includes(applianceType))
  }

  /** Writes down what the user wants to buy, unpaid. Wanting the same again answers the order that waits already. */
  create(user: User, { orderType, goodsId, couponsId }: Wish): MemberOrder {
    const ware = this.ware(orderType, goodsId)
    check(this.kind(orderType).needless(user))
    const coupon = Number(couponsId) ? this.couponsFor(user, orderType).find(({ id }) => id === Number(couponsId)) : undefined
    if (Number(couponsId) && !(coupon && saving(coupon, ware.fee)))
      throw new Refusal('该优惠券已不可用，请重新选择')

    return this.store.transaction(() => {
      const wish = { userId: user.id, orderType: Number(orderType), goodsId: ware.goodsId, goodsName: ware.goodsName, couponsId: coupon?.id ?? 0, ...price(ware, coupon) }
      const same = this.records.first({ ...wish, status: 0 })
      if (same)
        return same
      if (coupon) {
        this.records.find({ couponsId: coupon.id, status: 0 }).forEach(order => this.cancel(order))
        this.coupons.records.update(coupon.id, { status: 1 })
      }
      const { id, gmtCreate } = this.records.insert({ ...wish, outTradeNo: '', status: 0, gmtPay: '' })
      return this.records.update(id, { outTradeNo: gmtCreate.replace(/\D/g, '') + String(id).padStart(6, '0') })
    })
  }

  /** Takes note that an order is paid, and hands over what was bought: once, however often it is told. */
  pay(order: MemberOrder): MemberOrder {
    return this.store.transaction(() => {
      const { status, userId, orderType, goodsId } = this.records.get(order.id)!
      if (status === 1)
        return order
      if (status === -1)
        throw new Refusal('订单已取消，请重新下单')
      const buyer = this.users.get(userId)!
      check(this.kind(orderType).needless(buyer))
      this.grant(buyer, { orderType, goodsId })
      this.tasks.give(buyer, points(order), `购买${order.goodsName}`)
      return this.records.update(order.id, { status: 1, gmtPay: formatLongDate(this.store.now()) })
    })
  }

  /** Gives up an unpaid order. Its coupon can be used again. */
  cancel(order: MemberOrder): MemberOrder {
    return this.store.transaction(() => {
      if (this.records.get(order.id)?.status !== 0)
        throw new Refusal('只能取消未付款的订单')
      if (order.couponsId)
        this.coupons.records.update(order.couponsId, { status: 0 })
      return this.records.update(order.id, { status: -1 })
    })
  }

  /** Gives the user what is otherwise bought. */
  grant(user: User, { orderType, goodsId }: Wish) {
    const { taskId } = this.kind(orderType)
    if (taskId)
      this.tasks.finish(user, taskId)
    return this.users.records.update(user.id, this.ware(orderType, goodsId).grants(user, this.store.now()))
  }

  private kind(orderType: unknown) {
    const kind = Object.hasOwn(kinds, String(orderType)) ? kinds[Number(orderType)] : undefined
    if (!kind)
      throw new Refusal('商品不存在或已下架')
    return kind
  }

  private ware(orderType: unknown, goodsId: unknown) {
    const ware = this.kind(orderType).wares.find(ware => ware.goodsId === Number(goodsId))
    if (!ware)
      throw new Refusal('商品不存在或已下架')
    return ware
  }
}

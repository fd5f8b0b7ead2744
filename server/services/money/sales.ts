import type { OrderType, Ware } from '@domain/money/orders'
import type { Coupon, Order, OrderLook, ShownOrder, User, Voucher } from '@domain/records'
import type { Provides } from '..'
import { Refusal, refusalOf } from '../../refusals'

/** One kind of things that are sold. */
export interface Sale {
  /**
   * What the user gets under this number, and their own price for it; nothing where there is no such thing. Whoever
   * can't buy it (any more) is refused: this is asked again right before the money moves.
   */
  ware: (goodsId: number, user: User) => Ware | undefined
  /**
   * Hands over what was bought: once, in the transaction of the payment. The money has moved, so nothing is refused
   * here.
   */
  grant: (user: User, order: Order) => unknown
  /** Takes it back when the money is given back. What can't be given back any more may be refused. */
  revoke: (user: User, order: Order, reason: string) => unknown
  /** Its buyer has closed their account: what others still do for them ends all the same. */
  stop?: (order: Order, reason: string) => unknown
  /**
   * Takes back a share of it, or of one thing where an order holds several: `name` says which. Answers what that has
   * cost, in fen, and whether nothing is left.
   */
  revokePart?: (order: Order, part: RefundPart) => { fee: number, isAll: boolean }
  /** Whoever gets a share of the money back has left, and keeps nothing of it. */
  endsByShare?: true
  /** What was bought is counted like money: as much of it goes as money comes back. */
  revokeFee?: (order: Order, fee: number) => unknown
  /**
   * When a paid order comes to nothing by itself, as things stand: a question that nobody answers. Asked at the
   * payment, and again when that moment has come: unless it says otherwise by then, the money goes back.
   */
  lapse?: (order: Order) => { at: Date, reason: string } | undefined
  /** Who has recommended it, where that is kept with what was bought, and who is paid for it anyway. */
  recommended?: (order: Order) => { by: number, sellers: number[] }
  /** The number of what belongs to such a test or plan, where devices name that instead. */
  linked?: (linkId: string, user: User) => number
  /** The `applianceType` of its coupons, beside those that are good for everything. */
  applianceType?: number
  /** Those of another store that its own may have shown as well, as both ask for theirs in one way. */
  shownType?: number
  /** The coupons that come with it. */
  vouchers?: (order: Order) => Voucher[]
  /** How an order reads in the buyer's list, in each of its states. */
  look?: (order: Order) => OrderLook & Partial<Pick<ShownOrder, 'orderType' | 'goodsId' | 'linkId'>>
}

/** A share of an order, or of one thing in it. */
export interface RefundPart { share: number, name: string, reason: string }

/** Something that is sold, as the app names it: from outside, and looked at here. */
export interface Goods { orderType?: unknown, goodsId?: unknown }

declare module '..' {
  interface Services { sales: Sales }
}

export const provides: Provides = { sales: () => new Sales() }

/** What is sold: an area for each kind says what it costs, hands it over and takes it back. */
export class Sales {
  private kinds = new Map<number, Sale>()

  /** An area sells something: `sales.open(orderTypes.course, { ware: …, grant: …, revoke: … })`. */
  open(orderType: OrderType, sale: Sale) {
    this.kinds.set(orderType, sale)
  }

  of({ orderType }: Goods) {
    const sale = this.kinds.get(Number(orderType))
    if (!sale)
      throw new Refusal('商品不存在或已下架')
    return sale
  }

  /** What the user would get, and for how much. */
  ware({ orderType, goodsId }: Goods, user: User): Ware {
    const ware = this.of({ orderType }).ware(Number(goodsId), user)
    if (!ware)
      throw new Refusal('商品不存在或已下架')
    // 19.9 yuan by 100 are 1989.9999999999998 fen, which nobody can pay.
    return { ...ware, fee: Math.round(ware.fee) }
  }

  /** Why somebody can't buy this, if so. */
  whyNot(goods: Goods, user: User) {
    return refusalOf(() => this.ware(goods, user))
  }

  /** The number of what a device means by the goods that it names. */
  goodsOf({ orderType, goodsId, linkId }: { orderType: number, goodsId: number, linkId: string }, user: User) {
    const { linked } = this.of({ orderType })
    return linked ? linked(linkId, user) : goodsId
  }

  /** Whether anything is sold yet that such a coupon makes cheaper. */
  take({ applianceType }: Pick<Coupon, 'applianceType'>) {
    return !applianceType || [...this.kinds.values()].some(sale => sale.applianceType === applianceType)
  }
}

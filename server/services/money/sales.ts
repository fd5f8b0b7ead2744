import type { OrderType, Product } from '@domain/money/orders'
import type { Coupon, Order, OrderDetails, ShownOrder, User, Voucher } from '@domain/records'
import type { Provides } from '..'
import { Refusal, refusalOf } from '../../refusals'

/** How one type of product is sold. */
export interface Sale {
  /**
   * The product with this id, at the price for this user, or undefined if it doesn't exist. Throws if the user can't
   * buy it. This is checked again right before the payment.
   */
  product: (goodsId: number, user: User) => Product | undefined
  /**
   * Delivers the product, in the transaction that records the payment. Must not refuse, as the money has already moved.
   */
  grant: (user: User, order: Order) => unknown
  /** Takes the product back before a refund. Throws if that isn't possible any more. */
  revoke: (user: User, order: Order, reason: string) => unknown
  /** Replaces `revoke` if the buyer has closed their account: ends the work that others still do for the buyer. */
  stop?: (order: Order, reason: string) => unknown
  /**
   * Takes back a share of the order, or the part called `name` if the order has several. Returns the price of what was
   * taken back, in fen, and whether nothing of the order is left.
   */
  revokePart?: (order: Order, part: RefundPart) => { fee: number, isAll: boolean }
  /** Even a partial refund takes the whole product back. */
  endsByShare?: true
  /** For products that are a quantity, such as points: takes back as much as is refunded. */
  revokeFee?: (order: Order, fee: number) => unknown
  /**
   * When and why a paid order is refunded automatically, such as an unanswered question. This is checked at the payment
   * and again at the time `at`, as a tutor may have answered meanwhile.
   */
  automaticRefund?: (order: Order) => { at: Date, reason: string } | undefined
  /** Who has recommended the product, and which sellers get no commission because they are paid for the work itself. */
  referral?: (order: Order) => { by: number, sellers: number[] }
  /** Finds the product's id if the client names a test or career plan instead. */
  goodsIdOfLink?: (linkId: string, user: User) => number
  /**
   * The scope of the coupons that are made for this product, one of `couponScopes`. Coupons for everything are always
   * accepted.
   */
  applianceType?: number
  /**
   * Another scope whose coupons can pay for this product. Two stores of the app list their coupons by the same call, so
   * the app may offer coupons of the other store.
   */
  alsoAccepts?: number
  /** Coupons that come with a purchase. */
  vouchers?: (order: Order) => Voucher[]
  /** Texts and links of an order in the buyer's list. */
  details?: (order: Order) => OrderDetails & Partial<Pick<ShownOrder, 'orderType' | 'goodsId' | 'linkId'>>
}

/** What to refund: a share of the order, or of one part of it. */
export interface RefundPart { share: number, name: string, reason: string }

/** A product as the client names it. The values aren't checked yet. */
export interface RequestedProduct { orderType?: unknown, goodsId?: unknown }

declare module '..' {
  interface Services { sales: Sales }
}

export const provides: Provides = { sales: () => new Sales() }

/** The products of all types. An area registers each type, with its prices and how it is delivered. */
export class Sales {
  private types = new Map<number, Sale>()

  /** Registers a type of product: `sales.open(orderTypes.course, { product: …, grant: …, revoke: … })`. */
  open(orderType: OrderType, sale: Sale) {
    this.types.set(orderType, sale)
  }

  of({ orderType }: RequestedProduct) {
    const sale = this.types.get(Number(orderType))
    if (!sale)
      throw new Refusal('商品不存在或已下架')
    return sale
  }

  /** A product, and its price for this user. */
  product({ orderType, goodsId }: RequestedProduct, user: User): Product {
    const product = this.of({ orderType }).product(Number(goodsId), user)
    if (!product)
      throw new Refusal('商品不存在或已下架')
    // For example, 19.9 * 100 is 1989.9999999999998.
    return { ...product, fee: Math.round(product.fee) }
  }

  /** The reason why the user can't buy a product, or undefined. */
  whyNot(goods: RequestedProduct, user: User) {
    return refusalOf(() => this.product(goods, user))
  }

  /** The id of the product that a client means. */
  resolveGoodsId({ orderType, goodsId, linkId }: { orderType: number, goodsId: number, linkId: string }, user: User) {
    const { goodsIdOfLink } = this.of({ orderType })
    return goodsIdOfLink ? goodsIdOfLink(linkId, user) : goodsId
  }

  /** Whether a coupon can be used for any product that is sold. */
  hasProductFor({ applianceType }: Pick<Coupon, 'applianceType'>) {
    return !applianceType || [...this.types.values()].some(sale => sale.applianceType === applianceType)
  }
}

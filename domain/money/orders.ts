import type { Coupon, Order } from '../records'
import { saving } from './coupons'

/**
 * The types of products. For each type, a file in `server/areas` sets the prices and what buyers get:
 * `sales.open(orderTypes.course, …)`.
 */
export const orderTypes = {
  resumeMember: 0,
  jobMember: 1,
  aiPoint: 2,
  personalityReport: 3,
  careerReport: 4,
  aiWriting: 5,
  tutorService: 6,
  course: 7,
  camp: 8,
  project: 9,
  coin: 10,
} as const

export type OrderType = typeof orderTypes[keyof typeof orderTypes]

/** Shown if the price has changed since the order was created. Pages then offer to order again. */
export const priceChanged = '价格有变化，请重新下单'

/** The tabs of the page 我的订单. The page's address selects one: `from=course`. */
const tabNames = { member: '会员', service: '导师服务', course: '课程', camp: '训练营' }
export type OrderTab = keyof typeof tabNames

/** The tab that lists each type of order. */
const tabs: Record<keyof typeof orderTypes, OrderTab> = {
  resumeMember: 'member',
  jobMember: 'member',
  aiPoint: 'member',
  personalityReport: 'member',
  careerReport: 'member',
  aiWriting: 'member',
  coin: 'member',
  tutorService: 'service',
  course: 'course',
  camp: 'camp',
  project: 'camp',
}

/** The order types that a tab lists. */
export const typesIn = (tab: OrderTab): number[] =>
  Object.entries(orderTypes).flatMap(([name, type]) => tabs[name as keyof typeof orderTypes] === tab ? type : [])

export const orderTabs = Object.entries(tabNames).map(([id, name]) => ({ id: id as OrderTab, name }))
export const orderTab = (orderType: number) => orderTabs.find(({ id }) => typesIn(id).includes(orderType))!.id

/** A product and its price. */
export interface Product {
  goodsName: string
  /** The price in fen, like all amounts of orders. */
  fee: number
  /** The regular price, if `fee` is a permanent discount. */
  originalFee?: number
  /** The part of the price that the platform pays. A coupon can only reduce the rest. */
  subsidyFee?: number
  /** The label of `subsidyFee`, such as 已包含. By default it is 百万补贴. */
  subsidyName?: string
  /** Coupons can't be used for this product. */
  noCoupons?: boolean
  /** This product can't be paid with coins. */
  noCoins?: boolean
}

type Price = Pick<Product, 'fee' | 'subsidyFee'>

/** The part of the price that a coupon can reduce. */
export const feeBeforeCoupon = ({ fee, subsidyFee = 0 }: Price) => fee - subsidyFee

/** The amounts of an order. Pages show them, and the server charges the same. */
export function orderAmounts(product: Price, coupon?: Coupon) {
  const discountable = feeBeforeCoupon(product)
  const reducedFee = coupon ? saving(coupon, discountable) : 0
  return {
    orderFee: product.fee,
    subsidyFee: product.subsidyFee ?? 0,
    reducedFee,
    totalFee: discountable - reducedFee,
  } satisfies Partial<Order>
}

/** Points that the buyer earns: one for each yuan, but none for one yuan or less. */
export const pointsForOrder = ({ totalFee }: Pick<Order, 'totalFee'>) => totalFee > 1_00 ? Math.round(totalFee / 100) : 0

/** Formats fen as yuan: "96", "76.8". */
export const yuan = (fen: number) => String(fen / 100)

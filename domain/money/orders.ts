import type { Coupon, Order } from '../records'
import { saving } from './coupons'

/**
 * All that is sold, by name. The area that sells it registers its price and what it grants:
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

/** Why an order can't be paid that can be made anew. */
export const priceChanged = '价格有变化，请重新下单'

/** The parts of 我的订单. The address names one: `from=course`. */
const tabNames = { member: '会员', service: '导师服务', course: '课程', camp: '训练营' }
export type OrderTab = keyof typeof tabNames

/** In which of them each order stands. */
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

/** All that stands in one. */
export const typesIn = (tab: OrderTab): number[] =>
  Object.entries(orderTypes).flatMap(([name, type]) => tabs[name as keyof typeof orderTypes] === tab ? type : [])

export const orderTabs = Object.entries(tabNames).map(([id, name]) => ({ id: id as OrderTab, name }))
export const orderTab = (orderType: number) => orderTabs.find(({ id }) => typesIn(id).includes(orderType))!.id

/** Something that is sold. */
export interface Ware {
  goodsName: string
  /** What it costs, in fen like all amounts of orders. */
  fee: number
  /** What it costs without the lasting reduction. */
  originalFee?: number
  /** What the house pays of it. A coupon is good for the rest. */
  subsidyFee?: number
  /** How that is called where somebody has paid for it already. */
  subsidyName?: string
  /** Coupons, or coins, don't pay for it. */
  noCoupons?: boolean
  noCoins?: boolean
}

type Price = Pick<Ware, 'fee' | 'subsidyFee'>

/** What a coupon is weighed against. */
export const feeBeforeCoupon = ({ fee, subsidyFee = 0 }: Price) => fee - subsidyFee

/** What is to be paid for it: the page shows this, and the server charges it. */
export function price(ware: Price, coupon?: Coupon) {
  const rest = feeBeforeCoupon(ware)
  const reducedFee = coupon ? saving(coupon, rest) : 0
  return {
    orderFee: ware.fee,
    subsidyFee: ware.subsidyFee ?? 0,
    reducedFee,
    totalFee: rest - reducedFee,
  } satisfies Partial<Order>
}

/** Points that a purchase earns: one for each yuan paid, from the second on. */
export const points = ({ totalFee }: Pick<Order, 'totalFee'>) => totalFee > 1_00 ? Math.round(totalFee / 100) : 0

/** Fen as yuan: "96", "76.8". */
export const yuan = (fen: number) => String(fen / 100)

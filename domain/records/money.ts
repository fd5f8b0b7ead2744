import type { Stored } from '.'

/** A task that has earned its points. */
export interface FinishedTask extends Stored { userId: number, taskId: number, integral: number, day: string }

/** Something that is bought with points. */
export interface GiftPack {
  id: number
  giftName: string
  mallDesc: string
  /** Its price. */
  integral: number
  exchangeNum: number
}

/** A coupon of a user. */
export interface Coupon extends Stored {
  userId: number
  name: string
  /** 0 full reduction, 1 discount, 2 voucher. */
  couponsType: 0 | 1 | 2
  /** Yuan off, or for a discount the tenths that are paid. */
  coupons: number
  /** The amount from which a full reduction applies. */
  fullAmount: number
  /** The most that a discount saves; 0 for no limit. */
  maxAmount: number
  /** What it is good for: 0 everything, 1 resume membership, 2 tutors, 3 courses, 4 job-seeking membership, 5 tests, 6 career plans. */
  applianceType: number
  /** The only course that it is good for. */
  courseId?: number
  gmtOverdue: string
  /** 0 usable, 1 used, 2 run out; the last one is told by the clock and never stored. */
  status: 0 | 1 | 2
}

/** A purchase of any kind. Amounts are in fen, and worked out by the server alone. */
export interface Order extends Stored {
  userId: number
  /** Its number, made by the server. */
  outTradeNo: string
  /** One of `orderTypes`, and what was bought of that kind. */
  orderType: number
  goodsId: number
  goodsName: string
  orderFee: number
  reducedFee: number
  totalFee: number
  /** 0 for none. */
  couponsId: number
  /** 0 unpaid, 1 paid, -1 cancelled, -2 paid and given back. */
  status: 0 | 1 | -1 | -2
  /** When it was paid. */
  gmtPay: string
}

/** How an order reads beside its name, price and state. */
export interface OrderLook {
  /** Below `CDN_FILE_URL`; without one its kind has an icon. */
  picture?: string
  /** Lines below the name, such as who teaches. */
  notes?: string[]
  /** The state in other words than 已付款. */
  state?: string
  /** Where it leads once it is paid: going on, evaluating. The last one is the main one. */
  links?: { name: string, url: string }[]
}

export interface ShownOrder extends Order, OrderLook {
  /** The page that follows the payment. */
  successUrl: string
  /** The tutor voucher that comes with it, in yuan. */
  tutorVoucher: number
}

/** What came to a user's account of one currency, or left it where `amount` is below zero. */
export interface Movement extends Stored {
  userId: number
  amount: number
  /** What was there afterwards. */
  balance: number
  reason: string
}

import type { Stored } from '.'

/** Points that a user has earned, or spent where they are below zero. */
export interface PointsEntry { id: number, taskName: string, integral: number, gmtCreate: string }

/** Points that came or went. Those that no task has earned say what for. */
export interface FinishedTask extends Stored { userId: number, taskId: number, integral: number, day: string, reason?: string }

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
  gmtOverdue: string
  /** 0 usable, 1 used, 2 run out; the last one is told by the clock and never stored. */
  status: 0 | 1 | 2
}

/** A purchase. Amounts are in fen, and worked out by the server alone. */
export interface MemberOrder extends Stored {
  userId: number
  /** Its number, made by the server. */
  outTradeNo: string
  /** A key of `kinds` in `domain/orders`, and what was bought of that kind. */
  orderType: number
  goodsId: number
  goodsName: string
  orderFee: number
  reducedFee: number
  totalFee: number
  /** 0 for none. */
  couponsId: number
  /** 0 unpaid, 1 paid, -1 cancelled. */
  status: 0 | 1 | -1
  /** When it was paid. */
  gmtPay: string
}

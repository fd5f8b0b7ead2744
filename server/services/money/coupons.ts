import type { Coupon, CouponOffer, Flag, Order, Voucher } from '@domain/records'
import type { Provides } from '..'
import type { Records, Store } from '../../store'
import { addDays, formatDate, formatLongDate, parseLongDate } from '@domain/dates'
import { couponScopes, couponStates, couponTypes } from '@domain/money/coupons'

const { fullReduction, discount, voucher } = couponTypes

/** Coupons for new users. Landing pages promise that they are worth up to 90 yuan together. */
const welcomeGift: CouponOffer[] = [
  { name: '新手大礼包·简历会员立减券', couponsType: fullReduction, coupons: 10, fullAmount: 30, maxAmount: 0, applianceType: couponScopes.resumeMember },
  { name: '新手大礼包·导师辅导9折券', couponsType: discount, coupons: 9, fullAmount: 0, maxAmount: 65, applianceType: couponScopes.tutors },
  { name: '新手大礼包·在线课程立减券', couponsType: fullReduction, coupons: 10, fullAmount: 49, maxAmount: 0, applianceType: couponScopes.courses },
  { name: '新手大礼包·职业测评代金券', couponsType: voucher, coupons: 5, fullAmount: 0, maxAmount: 0, applianceType: couponScopes.personalityTests },
]

/** Coupons that the staff give as redeem codes, by name. */
export const couponOffers: CouponOffer[] = [
  { name: '简历会员满30减10元券', couponsType: fullReduction, coupons: 10, fullAmount: 30, maxAmount: 0, applianceType: couponScopes.resumeMember },
  { name: '简历会员8折券', couponsType: discount, coupons: 8, fullAmount: 0, maxAmount: 50, applianceType: couponScopes.resumeMember },
  { name: '全场通用5元代金券', couponsType: voucher, coupons: 5, fullAmount: 0, maxAmount: 0, applianceType: couponScopes.everything },
]

const voucherOffer = (name: string, coupons: number, applianceType: number = couponScopes.tutors): CouponOffer => ({
  name,
  couponsType: voucher,
  coupons,
  fullAmount: 0,
  maxAmount: 0,
  applianceType,
})

/** A coupon for tutor services that comes with a purchase. */
export const tutorVoucher = (yuan: number): Voucher => ({ name: '导师礼券', yuan, applianceType: couponScopes.tutors })

/** Coupons that come with courses, camps and tutor services, unless these were free. */
export const tutorVouchers = ({ totalFee }: Pick<Order, 'totalFee'>): Voucher[] => totalFee ? [tutorVoucher(5)] : []

const monthlyOffer = voucherOffer('求职会员每月10元导师券', 10)

declare module '../../store' {
  interface Kinds {
    coupon: Coupon
  }
}

declare module '..' {
  interface Services { coupons: Coupons }
}

export const provides: Provides = { coupons: ({ store }) => new Coupons(store) }

interface Owner { id: number, ifCourseMember?: Flag }

export class Coupons {
  readonly records: Records<Coupon>

  constructor(private store: Store) {
    this.records = store.records('coupon')
  }

  giveWelcomeGift(user: Owner) {
    welcomeGift.forEach(coupon => this.give(user, coupon, { days: 3 }))
  }

  /** Valid for 30 days by default. */
  give({ id: userId }: Owner, offer: CouponOffer, { days = 30, gmtOverdue = `${formatDate(addDays(this.store.now(), days))} 23:59:59`, orderId = 0 } = {}) {
    return this.records.insert({ ...offer, userId, gmtOverdue, status: couponStates.usable, ...orderId && { orderId } })
  }

  /** Gives a coupon that comes with a purchase, and is removed if the purchase is refunded. */
  giveVoucher(user: Owner, { name, yuan, applianceType }: Voucher, orderId: number) {
    return this.give(user, voucherOffer(`${yuan}元${name}`, yuan, applianceType), { orderId })
  }

  /** The coupons that came with an order. */
  vouchersOf(orderId: number): Voucher[] {
    return this.records.find({ orderId })
      .map(({ name, coupons: yuan, applianceType }) => ({ name: name.replace(`${yuan}元`, ''), yuan, applianceType }))
  }

  /** The user's coupons with this `status`. Whether a coupon has expired is computed from the current time. */
  withStatus(user: Owner, status: number): Coupon[] {
    const { usable, used, expired } = couponStates
    if (status === usable)
      return this.usable(user)
    const now = formatLongDate(this.store.now())
    return status === used
      ? this.records.find({ userId: user.id, status }, { by: 'gmtModify', latestFirst: true })
      : this.records.find({ userId: user.id, status: usable }, { by: 'gmtOverdue', latestFirst: true })
          .filter(({ gmtOverdue }) => gmtOverdue <= now)
          .map(coupon => ({ ...coupon, status: expired }))
  }

  /** Used and unused coupons that haven't expired, or that `isException` accepts. The next to expire comes first. */
  valid(user: Owner, isException = (_: Coupon) => false) {
    this.giveMonthly(user)
    const now = formatLongDate(this.store.now())
    return this.records
      .find({ userId: user.id }, { by: 'gmtOverdue' })
      .filter(coupon => coupon.gmtOverdue > now || isException(coupon))
  }

  usable(user: Owner) {
    return this.valid(user).filter(({ status }) => status === couponStates.usable)
  }

  /** The coupon of the welcome gift that expires first, if the user has any left. */
  welcomeGift(user: Owner) {
    return this.usable(user).find(coupon => welcomeGift.some(({ name }) => name === coupon.name))
  }

  /**
   * Makes a coupon usable again after its order was cancelled or refunded. With `since`, the time in which it was used
   * is added to its validity.
   */
  giveBack({ couponsId }: Partial<Pick<Order, 'couponsId'>>, since = 0) {
    const coupon = couponsId && this.records.get(couponsId)
    if (!coupon)
      return
    const lostTime = since && this.store.now().getTime() - since
    const gmtOverdue = `${formatDate(new Date(parseLongDate(coupon.gmtOverdue) + lostTime))} 23:59:59`
    this.records.update(couponsId, { status: couponStates.usable, gmtOverdue })
  }

  /** Moves usable coupons to another account of the same person. */
  handOver(from: Owner, to: Owner) {
    this.usable(from).forEach(({ id }) => this.records.update(id, { userId: to.id }))
  }

  /** Job-seeking members get a tutor coupon each month. It is created when their coupons are read. */
  private giveMonthly(user: Owner) {
    if (!user.ifCourseMember)
      return
    const now = this.store.now()
    const last = this.records.first({ userId: user.id, name: monthlyOffer.name }, { latestFirst: true })
    if (!last?.gmtCreate.startsWith(formatDate(now).slice(0, 7)))
      this.give(user, monthlyOffer, { gmtOverdue: `${formatDate(new Date(now.getFullYear(), now.getMonth() + 1, 0))} 23:59:59` })
  }

  monthlyOf({ id: userId }: Owner) {
    return this.records.find({ userId, name: monthlyOffer.name })
  }
}

import type { Coupon, CouponOffer, Flag, Order, Voucher } from '@domain/records'
import type { Provides } from '..'
import type { Records, Store } from '../../store'
import { addDays, formatDate, formatLongDate, parseLongDate } from '@domain/dates'

/** What a newcomer gets, for three days: together 90 yuan at most, as the activities say. */
const welcomeGift: CouponOffer[] = [
  { name: '新手大礼包·简历会员立减券', couponsType: 0, coupons: 10, fullAmount: 30, maxAmount: 0, applianceType: 1 },
  { name: '新手大礼包·导师辅导9折券', couponsType: 1, coupons: 9, fullAmount: 0, maxAmount: 65, applianceType: 2 },
  { name: '新手大礼包·在线课程立减券', couponsType: 0, coupons: 10, fullAmount: 49, maxAmount: 0, applianceType: 3 },
  { name: '新手大礼包·职业测评代金券', couponsType: 2, coupons: 5, fullAmount: 0, maxAmount: 0, applianceType: 5 },
]

/** What staff hand out by codes. They know each by its name. */
export const couponOffers: CouponOffer[] = [
  { name: '简历会员满30减10元券', couponsType: 0, coupons: 10, fullAmount: 30, maxAmount: 0, applianceType: 1 },
  { name: '简历会员8折券', couponsType: 1, coupons: 8, fullAmount: 0, maxAmount: 50, applianceType: 1 },
  { name: '全场通用5元代金券', couponsType: 2, coupons: 5, fullAmount: 0, maxAmount: 0, applianceType: 0 },
]

const voucher = (name: string, coupons: number, applianceType = 2): CouponOffer => ({
  name,
  couponsType: 2,
  coupons,
  fullAmount: 0,
  maxAmount: 0,
  applianceType,
})

/** Comes with a purchase, and pays for what tutors do. */
export const forTutors = (yuan: number): Voucher => ({ name: '导师礼券', yuan, applianceType: 2 })

/** Comes with courses, camps and what tutors do, unless nothing is paid for them. */
export const tutorVouchers = ({ totalFee }: Pick<Order, 'totalFee'>): Voucher[] => totalFee ? [forTutors(5)] : []

const monthly = voucher('求职会员每月10元导师券', 10)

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

  /** For thirty days, unless said otherwise. */
  give({ id: userId }: Owner, offer: CouponOffer, { days = 30, gmtOverdue = `${formatDate(addDays(this.store.now(), days))} 23:59:59`, orderId = 0 } = {}) {
    return this.records.insert({ ...offer, userId, gmtOverdue, status: 0, ...orderId && { orderId } })
  }

  /** What comes with a purchase, and goes with it. */
  giveVoucher(user: Owner, { name, yuan, applianceType }: Voucher, orderId: number) {
    return this.give(user, voucher(`${yuan}元${name}`, yuan, applianceType), { orderId })
  }

  /** Those that have come with a purchase. */
  vouchersOf(orderId: number): Voucher[] {
    return this.records.find({ orderId })
      .map(({ name, coupons: yuan, applianceType }) => ({ name: name.replace(`${yuan}元`, ''), yuan, applianceType }))
  }

  /** Those in one state, as `status` tells it; whether a coupon has run out is worked out from the clock. */
  of(user: Owner, status: number): Coupon[] {
    if (status === 0)
      return this.usable(user)
    const now = formatLongDate(this.store.now())
    return status === 1
      ? this.records.find({ userId: user.id, status }, { by: 'gmtModify', latestFirst: true })
      : this.records.find({ userId: user.id, status: 0 }, { by: 'gmtOverdue', latestFirst: true })
          .filter(({ gmtOverdue }) => gmtOverdue <= now)
          .map(coupon => ({ ...coupon, status: 2 }))
  }

  /** Those that haven't run out or still count, used or not, the one that ends first in front. */
  valid(user: Owner, stillCounts = (_: Coupon) => false) {
    this.giveMonthly(user)
    const now = formatLongDate(this.store.now())
    return this.records
      .find({ userId: user.id }, { by: 'gmtOverdue' })
      .filter(coupon => coupon.gmtOverdue > now || stillCounts(coupon))
  }

  /** Those that can still be used. */
  usable(user: Owner) {
    return this.valid(user).filter(({ status }) => status === 0)
  }

  /** The part of the welcome gift that ends first, while there is one. */
  welcomeGift(user: Owner) {
    return this.usable(user).find(coupon => welcomeGift.some(({ name }) => name === coupon.name))
  }

  /** What it was used for came to nothing: it can be used again. The time `since` when it was away doesn't count. */
  giveBack({ couponsId }: Partial<Pick<Order, 'couponsId'>>, since = 0) {
    const coupon = couponsId && this.records.get(couponsId)
    if (!coupon)
      return
    const lost = since && this.store.now().getTime() - since
    const gmtOverdue = `${formatDate(new Date(parseLongDate(coupon.gmtOverdue) + lost))} 23:59:59`
    this.records.update(couponsId, { status: 0, gmtOverdue })
  }

  /** What can still be used goes to another account of the same person. */
  handOver(from: Owner, to: Owner) {
    this.usable(from).forEach(({ id }) => this.records.update(id, { userId: to.id }))
  }

  /** Job-seeking members have a tutor voucher each month. It comes when somebody looks for it. */
  private giveMonthly(user: Owner) {
    if (!user.ifCourseMember)
      return
    const now = this.store.now()
    const last = this.records.first({ userId: user.id, name: monthly.name }, { latestFirst: true })
    if (!last?.gmtCreate.startsWith(formatDate(now).slice(0, 7)))
      this.give(user, monthly, { gmtOverdue: `${formatDate(new Date(now.getFullYear(), now.getMonth() + 1, 0))} 23:59:59` })
  }

  monthlyOf({ id: userId }: Owner) {
    return this.records.find({ userId, name: monthly.name })
  }
}

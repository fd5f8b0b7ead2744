import type { Coupon, Draft } from '@domain/records'
import type { Records, Store } from '../../store'
import { addDays, formatDate, formatLongDate } from '@domain/dates'

/** What a newcomer gets, for three days. */
const welcomeGift: Omit<Draft<Coupon>, 'userId' | 'gmtOverdue'>[] = [
  { name: '新人礼包·简历会员立减券', couponsType: 0, coupons: 10, fullAmount: 30, maxAmount: 0, applianceType: 1, status: 0 },
  { name: '新人礼包·导师辅导9折券', couponsType: 1, coupons: 9, fullAmount: 0, maxAmount: 50, applianceType: 2, status: 0 },
  { name: '新人礼包·职业测评代金券', couponsType: 2, coupons: 5, fullAmount: 0, maxAmount: 0, applianceType: 5, status: 0 },
]

/** What staff hand out by codes, and users buy with points. Codes know each by its name. */
export const couponOffers: Omit<Draft<Coupon>, 'userId' | 'gmtOverdue'>[] = [
  { name: '简历会员满30减10元券', couponsType: 0, coupons: 10, fullAmount: 30, maxAmount: 0, applianceType: 1, status: 0 },
  { name: '简历会员8折券', couponsType: 1, coupons: 8, fullAmount: 0, maxAmount: 50, applianceType: 1, status: 0 },
  { name: '全场通用5元代金券', couponsType: 2, coupons: 5, fullAmount: 0, maxAmount: 0, applianceType: 0, status: 0 },
]

declare module '../../store' {
  interface Kinds {
    coupon: Coupon
  }
}

export class Coupons {
  readonly records: Records<Coupon>

  constructor(private store: Store) {
    this.records = store.records('coupon')
  }

  giveWelcomeGift(user: { id: number }) {
    const gmtOverdue = formatLongDate(addDays(this.store.now(), 3))
    welcomeGift.forEach(coupon => this.records.insert({ ...coupon, userId: user.id, gmtOverdue }))
  }

  /** One of the offers, for thirty days. */
  give({ id: userId }: { id: number }, offer: typeof couponOffers[number]) {
    this.records.insert({ ...offer, userId, gmtOverdue: `${formatDate(addDays(this.store.now(), 30))} 23:59:59` })
  }

  /** Those in one state, as `status` tells it; whether a coupon has run out is worked out from the clock. */
  of(user: { id: number }, status: number): Coupon[] {
    if (status === 0)
      return this.usable(user)
    const now = formatLongDate(this.store.now())
    return status === 1
      ? this.records.find({ userId: user.id, status }, { by: 'gmtModify', latestFirst: true })
      : this.records.find({ userId: user.id, status: 0 }, { by: 'gmtOverdue', latestFirst: true })
          .filter(({ gmtOverdue }) => gmtOverdue <= now)
          .map(coupon => ({ ...coupon, status: 2 }))
  }

  /** Those that haven't run out, used or not, the one that ends first in front. */
  valid(user: { id: number }) {
    const now = formatLongDate(this.store.now())
    return this.records.find({ userId: user.id }, { by: 'gmtOverdue' }).filter(({ gmtOverdue }) => gmtOverdue > now)
  }

  /** Those that can still be used. */
  usable(user: { id: number }) {
    return this.valid(user).filter(({ status }) => status === 0)
  }

  /** The part of the welcome gift that ends first, while there is one. */
  welcomeGift(user: { id: number }) {
    return this.usable(user).find(coupon => welcomeGift.some(({ name }) => name === coupon.name))
  }
}

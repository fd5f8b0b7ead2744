import type { OrderType } from '@domain/money/orders'
import type { Order } from '@domain/records'
import type { Provides, Services } from '..'
import { addDays, formatLongDate, parseLongDate } from '@domain/dates'
import { commissions, membershipShare, part, registration } from '@domain/promotion/commissions'
import { Since } from '../../store'
import { friendName } from '../people/names'

declare module '..' {
  interface Services { commissions: Commissions }
}

export const provides: Provides = {
  commissions: services => new Commissions(services),
}

type Purchase = Pick<Order, 'userId' | 'orderType' | 'goodsName' | 'totalFee' | 'outTradeNo' | 'shareUserId'>

/** What it builds on. */
type Needed = Pick<
  Services,
  | 'ambassadors' | 'deadlines' | 'earnings' | 'invitations' | 'promoters' | 'store' | 'users'
>

/** What promoters and ambassadors earn by those they bring. It waits, and goes back, as all earnings do. */
export class Commissions {
  constructor(private services: Needed) {
    const { deadlines } = services
    deadlines.on('registration', id => this.rewardRegistration(id))
  }

  /** The part of a price that somebody gets when this buyer pays, or a new one. */
  share(user: { id: number }, orderType: number, buyerId = 0) {
    const commission = commissions[orderType as OrderType]
    const model = this.services.promoters.model(user)
    if (!commission || !(model || this.services.ambassadors.of(user)))
      return 0
    return commission.share ?? membershipShare(model, this.place(user, buyerId))
  }

  /** The so-manieth a friend is of those who have paid for a membership in this month, and not got it back. */
  private place({ id: userId }: { id: number }, buyerId: number) {
    const month = formatLongDate(this.services.store.now()).slice(0, 7)
    const outTradeNo = this.services.earnings.incomes.find({ userId, serviceType: 2, gmtCreate: new Since(month) })
      .map(({ outTradeNo }) => outTradeNo)
    const paid = this.services.store.records('memberOrder').find({ outTradeNo, status: 1 }, { by: 'gmtPay' })
    const payers = [...new Set(paid.map(order => order.userId))]
    return payers.includes(buyerId) ? payers.indexOf(buyerId) + 1 : payers.length + 1
  }

  /**
   * Something was paid: one person earns by it. That is whoever has recommended this very thing, or else whoever has
   * brought the buyer here. Sellers who have brought the buyer themselves are paid for that already.
   */
  earn(purchase: Purchase, { by = purchase.shareUserId, sellers = [] }: { by?: number, sellers?: number[] } = {}) {
    const buyer = this.services.users.get(purchase.userId)!
    const bringers = [by, ...this.services.invitations.bringersOf(buyer)]
    if (bringers.some(id => id && sellers.includes(id)))
      return
    const earner = bringers
      .filter(id => id && id !== buyer.id)
      .map(id => this.services.users.get(id))
      .find(user => user && this.share(user, purchase.orderType, buyer.id))
    const amount = earner && part(purchase.totalFee, this.share(earner, purchase.orderType, buyer.id))
    if (!amount)
      return
    const { goodsName: serviceName, outTradeNo, orderType } = purchase
    const { serviceType } = commissions[orderType as OrderType]!
    this.services.earnings.add(earner, { serviceType, serviceName, outTradeNo, orderDeserveFee: amount })
  }

  /** A friend registered some days ago: that counts if they have written a resume meanwhile. */
  private rewardRegistration(id: number) {
    const { inviterId, userId, gmtCreate } = this.services.invitations.records.get(id)!
    const friend = this.services.users.get(userId)
    const limit = formatLongDate(addDays(new Date(parseLongDate(gmtCreate)), registration.days))
    const hasWritten = this.services.store.records('resume').find({ userId }).some(resume => resume.gmtCreate <= limit)
    if (!friend || !hasWritten || this.services.promoters.model({ id: inviterId }) !== 2)
      return
    const reward = { serviceType: 1, serviceName: friendName(friend), orderDeserveFee: registration.reward }
    this.services.earnings.add({ id: inviterId }, reward)
  }
}

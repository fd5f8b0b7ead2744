import type { OrderType } from '@domain/money/orders'
import type { Order } from '@domain/records'
import type { Provides } from '..'
import type { Store } from '../../store'
import type { Deadlines } from '../deadlines'
import type { Earnings } from '../money/earnings'
import type { Invitations } from '../people/invitations'
import type { Users } from '../people/users'
import type { Ambassadors } from './ambassadors'
import type { Promoters } from './promoters'
import { addDays, formatLongDate, parseLongDate } from '@domain/dates'
import { commissions, membershipShare, part, registration } from '@domain/promotion/commissions'
import { Since } from '../../store'
import { friendName } from '../people/names'

declare module '..' {
  interface Services { commissions: Commissions }
}

export const provides: Provides = {
  commissions: ({ store, deadlines, earnings, invitations, users, promoters, ambassadors }) =>
    new Commissions(store, deadlines, earnings, invitations, users, promoters, ambassadors),
}

type Purchase = Pick<Order, 'userId' | 'orderType' | 'goodsName' | 'totalFee' | 'outTradeNo' | 'shareUserId'>

/** What promoters and ambassadors earn by those they bring. It waits, and goes back, as all earnings do. */
export class Commissions {
  constructor(
    private store: Store,
    deadlines: Deadlines,
    private earnings: Earnings,
    private invitations: Invitations,
    private users: Users,
    private promoters: Promoters,
    private ambassadors: Ambassadors,
  ) {
    deadlines.on('registration', id => this.rewardRegistration(id))
  }

  /** The part of a price that somebody gets when this buyer pays, or a new one. */
  share(user: { id: number }, orderType: number, buyerId = 0) {
    const commission = commissions[orderType as OrderType]
    const model = this.promoters.model(user)
    if (!commission || !(model || this.ambassadors.of(user)))
      return 0
    return commission.share ?? membershipShare(model, this.place(user, buyerId))
  }

  /** The so-manieth a friend is of those who have paid for a membership in this month, and not got it back. */
  private place({ id: userId }: { id: number }, buyerId: number) {
    const month = formatLongDate(this.store.now()).slice(0, 7)
    const outTradeNo = this.earnings.incomes.find({ userId, serviceType: 2, gmtCreate: new Since(month) })
      .map(({ outTradeNo }) => outTradeNo)
    const paid = this.store.records('memberOrder').find({ outTradeNo, status: 1 }, { by: 'gmtPay' })
    const payers = [...new Set(paid.map(order => order.userId))]
    return payers.includes(buyerId) ? payers.indexOf(buyerId) + 1 : payers.length + 1
  }

  /**
   * Something was paid: one person earns by it. That is whoever has recommended this very thing, or else whoever has
   * brought the buyer here. Sellers who have brought the buyer themselves are paid for that already.
   */
  earn(purchase: Purchase, { by = purchase.shareUserId, sellers = [] }: { by?: number, sellers?: number[] } = {}) {
    const buyer = this.users.get(purchase.userId)!
    const bringers = [by, ...this.invitations.bringersOf(buyer)]
    if (bringers.some(id => id && sellers.includes(id)))
      return
    const earner = bringers
      .filter(id => id && id !== buyer.id)
      .map(id => this.users.get(id))
      .find(user => user && this.share(user, purchase.orderType, buyer.id))
    const amount = earner && part(purchase.totalFee, this.share(earner, purchase.orderType, buyer.id))
    if (!amount)
      return
    const { goodsName: serviceName, outTradeNo, orderType } = purchase
    const { serviceType } = commissions[orderType as OrderType]!
    this.earnings.add(earner, { serviceType, serviceName, outTradeNo, orderDeserveFee: amount })
  }

  /** A friend registered some days ago: that counts if they have written a resume meanwhile. */
  private rewardRegistration(id: number) {
    const { inviterId, userId, gmtCreate } = this.invitations.records.get(id)!
    const friend = this.users.get(userId)
    const limit = formatLongDate(addDays(new Date(parseLongDate(gmtCreate)), registration.days))
    const hasWritten = this.store.records('resume').find({ userId }).some(resume => resume.gmtCreate <= limit)
    if (!friend || !hasWritten || this.promoters.model({ id: inviterId }) !== 2)
      return
    const reward = { serviceType: 1, serviceName: friendName(friend), orderDeserveFee: registration.reward }
    this.earnings.add({ id: inviterId }, reward)
  }
}

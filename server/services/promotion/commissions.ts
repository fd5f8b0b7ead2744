import type { OrderType } from '@domain/money/orders'
import type { Order } from '@domain/records'
import type { Provides, Services } from '..'
import { addDays, formatLongDate, parseDate } from '@domain/dates'
import { incomeTypes } from '@domain/money/earnings'
import { orderStates } from '@domain/money/orderStates'
import { commissionInYuan, commissions, membershipRate, modelIds, registration } from '@domain/promotion/commissions'
import { Since } from '../../store'
import { friendName } from '../people/names'

declare module '..' {
  interface Services { commissions: Commissions }
}

export const provides: Provides = {
  commissions: services => new Commissions(services),
}

type Purchase = Pick<Order, 'userId' | 'orderType' | 'goodsName' | 'totalFee' | 'outTradeNo' | 'shareUserId'>

type Dependencies = Pick<
  Services,
  | 'ambassadors' | 'deadlines' | 'earnings' | 'invitations' | 'promoters' | 'store' | 'users'
>

/** Commissions of promoters and ambassadors for purchases by people whom they have invited. */
export class Commissions {
  constructor(private services: Dependencies) {
    const { deadlines } = services
    deadlines.on('registration', id => this.rewardRegistration(id))
  }

  /** The commission rate of a user for a purchase by this buyer, or by a new buyer if `buyerId` is 0. */
  rate(user: { id: number }, orderType: number, buyerId = 0) {
    const commission = commissions[orderType as OrderType]
    const model = this.services.promoters.model(user)
    if (!commission || !(model || this.services.ambassadors.of(user)))
      return 0
    return commission.rate ?? membershipRate(model, this.rankOf(user, buyerId))
  }

  /** The rank of a buyer among the friends who have paid for a membership this month, without refunds. */
  private rankOf({ id: userId }: { id: number }, buyerId: number) {
    const month = formatLongDate(this.services.store.now()).slice(0, 7)
    const outTradeNo = this.services.earnings.incomes
      .find({ userId, serviceType: incomeTypes.membership, gmtCreate: new Since(month) })
      .map(({ outTradeNo }) => outTradeNo)
    const paid = this.services.store.records('memberOrder')
      .find({ outTradeNo, status: orderStates.paid }, { by: 'gmtPay' })
    const payers = [...new Set(paid.map(order => order.userId))]
    return payers.includes(buyerId) ? payers.indexOf(buyerId) + 1 : payers.length + 1
  }

  /**
   * Credits a commission for a purchase to the user who recommended this product, or else to the one who invited the
   * buyer. There is no commission if a seller has brought the buyer, as sellers are paid for the work itself.
   */
  earn(purchase: Purchase, { by = purchase.shareUserId, sellers = [] }: { by?: number, sellers?: number[] } = {}) {
    const buyer = this.services.users.get(purchase.userId)!
    const referrers = [by, ...this.services.invitations.referrersOf(buyer)]
    if (referrers.some(id => id && sellers.includes(id)))
      return
    const earner = referrers
      .filter(id => id && id !== buyer.id)
      .map(id => this.services.users.get(id))
      .find(user => user && this.rate(user, purchase.orderType, buyer.id))
    const amount = earner && commissionInYuan(purchase.totalFee, this.rate(earner, purchase.orderType, buyer.id))
    if (!amount)
      return
    const { goodsName: serviceName, outTradeNo, orderType } = purchase
    const { serviceType } = commissions[orderType as OrderType]!
    this.services.earnings.add(earner, { serviceType, serviceName, outTradeNo, orderDeserveFee: amount })
  }

  /** Rewards an invitation, if the invited user has written a resume within some days of registering. */
  private rewardRegistration(id: number) {
    const { inviterId, userId, gmtCreate } = this.services.invitations.records.get(id)!
    const friend = this.services.users.get(userId)
    const limit = formatLongDate(addDays(parseDate(gmtCreate), registration.days))
    const hasWritten = this.services.store.records('resume').find({ userId }).some(resume => resume.gmtCreate <= limit)
    if (!friend || !hasWritten || this.services.promoters.model({ id: inviterId }) !== modelIds.registrations)
      return
    const { reward: orderDeserveFee } = registration
    const income = { serviceType: incomeTypes.registration, serviceName: friendName(friend), orderDeserveFee }
    this.services.earnings.add({ id: inviterId }, income)
  }
}

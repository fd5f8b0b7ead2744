import type { Order } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import type { Channel, ChannelName, Channels, Charge, Opening, ReportedPayment } from './channels/channel'
import { setTimeout } from 'node:timers/promises'
import { yuan } from '@domain/money/orders'
import { orderStates } from '@domain/money/orderStates'
import { wechatIdentityRequired } from '@domain/people/codeRequests'
import { paymentLimits } from '../../limits'
import { Refusal } from '../../refusals'
import { RetryQueue } from '../retryQueue'
import { WorkQueue } from '../workQueue'

/** How the user wants to pay, and the page to return to afterwards. */
export interface PaymentRequest extends Pick<Charge, 'channel' | 'way' | 'payer'> { back: string }

declare module '../../store' {
  interface Kinds { charge: Charge }
}

declare module '..' {
  interface Settings {
    /** Payment channels for real money. Without any, the cashier is simulated. */
    channels?: Channels
  }
  interface Services { charges: Charges }
}

export const provides: Provides = {
  charges: (services, { channels = {} }) => new Charges(services, channels),
}

/** Payments with real money. Each one pays for its order, or is refunded completely. */
export class Charges {
  readonly records: Records<Charge>
  readonly queue?: RetryQueue<Charge>
  /** Requests for the same order run one after the other, so that two windows don't start two payments. */
  private paymentLocks = new WorkQueue({ concurrency: Infinity, maxPerCaller: 20, concurrencyPerCaller: 1 })

  constructor(
    private services: Pick<Services, 'address' | 'messages' | 'orders' | 'chargeRefunds' | 'store'>,
    readonly channels: Channels,
  ) {
    const { orders, chargeRefunds, store } = services
    this.records = store.records('charge')
    if (!chargeRefunds.isReal)
      return
    // Don't reuse payment pages from before a restart: they may contain a wrong key that was corrected since.
    this.records.find({ state: 'open' }).forEach(({ id }) => this.records.update(id, { holds: 0 }))
    this.queue = new RetryQueue(this.records, { state: 'open' }, charge => this.refresh(charge), store.now, paymentLimits.queries)
    // When an order is paid, cancelled or has a new price, its open charges must be closed.
    orders.records.watch(({ id }) => setImmediate(() =>
      this.openCharges(id).filter(charge => !this.isNeeded(charge)).forEach(charge => this.queue!.run(charge))))
  }

  private openCharges = (orderId: number) => this.records.find({ orderId, state: 'open' })
  private now = () => this.services.store.now().getTime()

  private isNeeded({ orderId, amount }: Charge) {
    const order = this.services.orders.records.get(orderId)
    return order?.status === orderStates.unpaid && order.totalFee === amount
  }

  /**
   * Returns what opens the payment page of an order, or undefined if the order is already paid. `currentOrder` returns
   * the order, or throws if it can't be paid, and is called again after each wait. If someone else pays for the buyer,
   * the buyer's own attempts to pay stay open.
   */
  open(currentOrder: () => Order, { back, ...method }: PaymentRequest, isBuyer: boolean): Promise<Opening | undefined> {
    return this.paymentLocks.run(String(currentOrder().id), async () => {
      const isReusable = ({ channel, way, payer, holds, opening }: Charge) =>
        channel === method.channel && way === method.way && payer === method.payer && holds > this.now() && !!opening
      const charges = this.openCharges(currentOrder().id)
      const reusable = charges.find(charge => isReusable(charge) && this.isNeeded(charge))
      const others = charges.filter(charge => charge !== reusable)
      // Earlier attempts to pay this order may have succeeded meanwhile. Otherwise they are closed if the buyer
      // replaces them, or if the price has changed. Failures are retried in the background.
      await Promise.allSettled(others.map(charge => this.refresh(charge, isBuyer)))

      const order = currentOrder()
      if (order.status === orderStates.paid)
        return undefined
      const current = reusable && this.records.get(reusable.id)!
      if (current?.state === 'open' && this.isNeeded(current))
        return current.opening
      return this.startCharge(order, method, back)
    })
  }

  /** Stores the charge before the channel is asked for it, so that every payment there can be matched to an order. */
  private async startCharge({ id: orderId, outTradeNo, userId, orderType, goodsName, totalFee }: Order, method: Omit<PaymentRequest, 'back'>, back: string) {
    const ends = this.now() + paymentLimits.valid
    const charge = this.records.insert({
      ...method,
      number: `${outTradeNo}_${this.records.count({ orderId }) + 1}`,
      orderId,
      userId,
      orderType,
      goodsName,
      amount: totalFee,
      holds: method.way === 'h5' ? this.now() + paymentLimits.h5 : ends - paymentLimits.minTimeLeft,
      ends,
      state: 'open',
      nextTry: this.now() + paymentLimits.queries.pause,
    })
    const notify = this.services.address.link(`/payments/${method.channel}`)
    try {
      const opening = await this.channels[method.channel]!.open(charge, { notify, back })
      this.records.update(charge.id, { opening })
      return opening
    }
    catch (fault) {
      const { message, cause = '' } = fault as Error
      console.warn(`${charge.number} can't be paid by ${method.channel}: ${message} ${cause}`)
      // The openid in this browser belongs to another official account.
      throw /openid/i.test(message)
        ? new Refusal('请让微信再确认一次是谁在付款', wechatIdentityRequired)
        : new Refusal('暂时无法付款，请稍后再试或换一种支付方式')
    }
  }

  /** Asks the channel for the state of a charge, and closes the charge if it isn't needed any more. */
  private async refresh(charge: Charge, isReplaced = false) {
    const channel = this.channels[charge.channel]
    if (!channel)
      return
    const isOver = this.now() > charge.ends + paymentLimits.skew
    if ((isOver || isReplaced || !this.isNeeded(charge)) && await channel.close(charge))
      return this.markEnded(charge)
    const { state, amount } = await channel.query(charge)
    if (state === 'paid') {
      // After a database was restored from a backup, a new charge may get the number of an earlier one with another
      // price.
      this.records.update(charge.id, { amount })
      this.recordPayment({ number: charge.number, amount })
    }
    else if (state === 'ended' || (state === 'unknown' && isOver)) {
      // An `unknown` charge stays open until it expires, as the buyer may still open the payment page.
      this.markEnded(charge)
    }
  }

  private markEnded({ id }: Charge) {
    if (this.records.get(id)!.state === 'open')
      this.records.update(id, { state: 'ended' })
  }

  /** Asks the channels now whether an order was paid. Returns false if one of them doesn't respond in time. */
  async checkNow({ id }: Order) {
    const checks = this.openCharges(id).map(charge => this.queue?.run(charge))
    return !checks.length || Promise.race([
      Promise.all(checks).then(results => results.every(Boolean)),
      setTimeout(paymentLimits.requestTimeout, false, { ref: false }),
    ])
  }

  /** Handles a notification from a channel. */
  async handleNotification(name: string, ...notification: Parameters<Channel['readNotification']>) {
    const channel = this.channels[name as ChannelName]
    if (!channel)
      throw new Error('This payment channel isn\'t configured any more.')
    const payment = await channel.readNotification(...notification)
    if (payment)
      this.recordPayment(payment)
  }

  /** Records a payment. Repeated reports of the same payment do nothing. */
  recordPayment({ number, amount }: ReportedPayment) {
    const charge = this.records.first({ number })
    if (charge?.amount !== amount)
      throw new Error(`${number} was paid with ${amount} fen, where ${charge?.amount ?? 'nothing'} was asked for.`)
    if (charge.state === 'paid')
      return
    try {
      this.deliverOrRefund(charge)
    }
    catch (fault) {
      // If delivery fails, the buyer gets the money back.
      console.error(`${number} was paid, and its order can't be delivered:`, fault)
      this.deliverOrRefund(charge, false)
    }
  }

  private deliverOrRefund({ id, orderId, userId, goodsName, amount }: Charge, isDeliverable = true) {
    const { messages, orders, chargeRefunds, store } = this.services
    store.transaction(() => {
      this.records.update(id, { state: 'paid' })
      const order = orders.records.get(orderId)
      const isPayable = order?.status === orderStates.unpaid || order?.status === orderStates.cancelled
      if (isDeliverable && isPayable && order.totalFee === amount)
        return void orders.pay(order, id)
      chargeRefunds.start(id, amount)
      const reason = order?.status === orderStates.paid ? '这笔订单已经付过款。' : '付款时订单已经变更或取消。'
      messages.notify(userId, '付款正在退回', `${goodsName}：¥${yuan(amount)}正在原路退回。${reason}`)
    })
  }
}

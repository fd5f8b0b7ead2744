import type { Order } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import type { Channel, ChannelName, Channels, Charge, Opening, Payment } from './channels/channel'
import { setTimeout } from 'node:timers/promises'
import { yuan } from '@domain/money/orders'
import { charging } from '../../limits'
import { Refusal } from '../../refusals'
import { RetryQueue } from '../retryQueue'
import { WorkQueue } from '../workQueue'

/** By what somebody wants to pay, and where they go on afterwards. */
export interface Wish extends Pick<Charge, 'channel' | 'way' | 'payer'> { back: string }

declare module '../../store' {
  interface Kinds { charge: Charge }
}

declare module '..' {
  interface Settings {
    /** What takes real money. Without any the cashier is simulated. */
    channels?: Channels
  }
  interface Services { charges: Charges }
}

export const provides: Provides = {
  charges: (services, { channels = {} }) => new Charges(services, channels),
}

/** Money that comes by real channels, and what becomes of it: it pays for its order, or goes back whole. */
export class Charges {
  readonly records: Records<Charge>
  readonly errands?: RetryQueue<Charge>
  /** Of one order, one after the other: two windows don't both begin to pay it. */
  private doors = new WorkQueue({ atOnce: Infinity, each: 20, abreast: 1 })

  constructor(
    private services: Pick<Services, 'address' | 'messages' | 'orders' | 'refunds' | 'store'>,
    readonly channels: Channels,
  ) {
    const { orders, refunds, store } = services
    this.records = store.records('charge')
    if (!refunds.isReal)
      return
    // What opens them is signed with a key that may have been wrong, and mended since.
    this.records.find({ state: 'open' }).forEach(({ id }) => this.records.update(id, { holds: 0 }))
    this.errands = new RetryQueue(this.records, { state: 'open' }, charge => this.follow(charge), store.now, charging.questions)
    // What was paid, cancelled or has another price by now needs no open page any more.
    orders.records.watch(({ id }) => setImmediate(() =>
      this.openOf(id).filter(charge => !this.isWanted(charge)).forEach(charge => this.errands!.run(charge))))
  }

  private openOf = (orderId: number) => this.records.find({ orderId, state: 'open' })
  private now = () => this.services.store.now().getTime()

  private isWanted({ orderId, amount }: Charge) {
    const order = this.services.orders.records.get(orderId)
    return order?.status === 0 && order.totalFee === amount
  }

  /**
   * What opens the payment of an order; nothing where it is paid already. `toCharge` answers the order as it is, or
   * refuses: it is asked again after each wait. Whoever isn't its buyer, and only knows its number, ends no other try.
   */
  open(toCharge: () => Order, { back, ...wish }: Wish, isBuyer: boolean): Promise<Opening | undefined> {
    return this.doors.run(String(toCharge().id), async () => {
      const isFitting = ({ channel, way, payer, holds, opening }: Charge) =>
        channel === wish.channel && way === wish.way && payer === wish.payer && holds > this.now() && !!opening
      const open = this.openOf(toCharge().id)
      const known = open.find(charge => isFitting(charge) && this.isWanted(charge))
      // One that can't be closed just now is followed on.
      await Promise.allSettled(open.filter(charge => charge !== known).map(charge => this.follow(charge, isBuyer)))

      const order = toCharge()
      if (order.status === 1)
        return undefined
      const same = known && this.records.get(known.id)!
      if (same?.state === 'open' && this.isWanted(same))
        return same.opening
      return this.begin(order, wish, back)
    })
  }

  /** It is written down before its channel hears of it: whatever is paid there belongs to an order here. */
  private async begin({ id: orderId, outTradeNo, userId, orderType, goodsName, totalFee }: Order, wish: Omit<Wish, 'back'>, back: string) {
    const ends = this.now() + charging.valid
    const charge = this.records.insert({
      ...wish,
      number: `${outTradeNo}_${this.records.count({ orderId }) + 1}`,
      orderId,
      userId,
      orderType,
      goodsName,
      amount: totalFee,
      holds: wish.way === 'h5' ? this.now() + charging.h5 : ends - charging.rest,
      ends,
      state: 'open',
      nextTry: this.now() + charging.questions.pause,
    })
    const notify = this.services.address.link(`/payments/${wish.channel}`)
    try {
      const opening = await this.channels[wish.channel]!.open(charge, { notify, back })
      this.records.update(charge.id, { opening })
      return opening
    }
    catch (fault) {
      const { message, cause = '' } = fault as Error
      console.warn(`${charge.number} can't be paid by ${wish.channel}: ${message} ${cause}`)
      // Who uses this browser was told to another official account.
      throw /openid/i.test(message)
        ? new Refusal('请让微信再确认一次是谁在付款', 2)
        : new Refusal('暂时无法付款，请稍后再试或换一种支付方式')
    }
  }

  /** Asks what has become of a charge, and ends it where it isn't wanted any more. */
  private async follow(charge: Charge, isReplaced = false) {
    const channel = this.channels[charge.channel]
    if (!channel)
      return
    const isOver = this.now() > charge.ends + charging.skew
    if ((isOver || isReplaced || !this.isWanted(charge)) && await channel.close(charge))
      return this.end(charge)
    const { state, amount } = await channel.look(charge)
    if (state === 'paid') {
      // A database that was set back may have given its number to another price.
      this.records.update(charge.id, { amount })
      this.take({ number: charge.number, amount })
    }
    else if (state === 'ended' || (state === 'unknown' && isOver)) {
      // A page that nobody has opened yet can still be opened until its end.
      this.end(charge)
    }
  }

  private end({ id }: Charge) {
    if (this.records.get(id)!.state === 'open')
      this.records.update(id, { state: 'ended' })
  }

  /** Whoever waits to hear whether an order was paid does so at once, or is told after some seconds that they don't. */
  async hurry({ id }: Order) {
    const questions = this.openOf(id).map(charge => this.errands?.run(charge))
    return !questions.length || Promise.race([
      Promise.all(questions).then(answers => answers.every(Boolean)),
      setTimeout(charging.attention, false, { ref: false }),
    ])
  }

  /** Hears what has come as a notification of a channel. */
  async hear(channel: string, ...told: Parameters<Channel['hear']>) {
    const known = this.channels[channel as ChannelName]
    if (!known)
      throw new Error('Its setting is gone.')
    const payment = await known.hear(...told)
    if (payment)
      this.take(payment)
  }

  /** Takes note that a channel has the money: once, however often it is told. */
  take({ number, amount }: Payment) {
    const charge = this.records.first({ number })
    if (charge?.amount !== amount)
      throw new Error(`${number} was paid with ${amount} fen, where ${charge?.amount ?? 'nothing'} was asked for.`)
    if (charge.state === 'paid')
      return
    try {
      this.settle(charge)
    }
    catch (fault) {
      // Whatever is wrong here, nobody loses money by it.
      console.error(`${number} was paid, and its order can't be delivered:`, fault)
      this.settle(charge, false)
    }
  }

  private settle({ id, orderId, userId, goodsName, amount }: Charge, isDeliverable = true) {
    const { messages, orders, refunds, store } = this.services
    store.transaction(() => {
      this.records.update(id, { state: 'paid' })
      const order = orders.records.get(orderId)
      if (isDeliverable && order && [0, -1].includes(order.status) && order.totalFee === amount)
        return void orders.pay(order, id)
      refunds.give(id, amount)
      const reason = order?.status === 1 ? '这笔订单已经付过款。' : '付款时订单已经变更或取消。'
      messages.notify(userId, '付款正在退回', `${goodsName}：¥${yuan(amount)}正在原路退回。${reason}`)
    })
  }
}

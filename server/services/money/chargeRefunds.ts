import type { Order } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import type { Channels, Charge, Refund } from './channels/channel'
import { parseLongDate } from '@domain/dates'
import { orderTab, yuan } from '@domain/money/orders'
import { refundLimits } from '../../limits'
import { RetryQueue } from '../retryQueue'
import { Declined } from './channels/channel'

declare module '../../store' {
  interface Kinds { refund: Refund }
}

declare module '..' {
  interface Services { chargeRefunds: ChargeRefunds }
}

export const provides: Provides = {
  chargeRefunds: (services, { channels = {} }) => new ChargeRefunds(services, channels),
}

/**
 * Sends refunds to the channel that took the money. This happens outside of transactions, and is retried until the
 * channel accepts or refuses. `orderRefunds` decides what is refunded.
 */
export class ChargeRefunds {
  readonly records: Records<Refund>
  private charges: Records<Charge>
  readonly queue?: RetryQueue<Refund>

  constructor(private services: Pick<Services, 'coins' | 'messages' | 'store'>, private channels: Channels) {
    const { store } = services
    this.records = store.records('refund')
    this.charges = store.records('charge')
    // If real payments were switched off, the queue passes the open refunds to the staff.
    if (this.isReal || this.charges.first())
      this.queue = new RetryQueue(this.records, { state: 'waiting' }, refund => this.process(refund), store.now, refundLimits)
  }

  /** Whether the server takes real money. Otherwise the cashier is simulated. */
  get isReal() {
    return Object.keys(this.channels).length > 0
  }

  /**
   * Refunds an order. If it was paid at the simulated cashier before real payments were switched on, no money moves.
   */
  returnMoney(order: Order, amount: number, reason: string) {
    const { userId, goodsName, ifCoins, chargeId } = order
    const fee = ifCoins || chargeId || !this.isReal ? amount : 0
    if (ifCoins)
      this.services.coins.add({ id: userId }, fee, `退款“${goodsName}”`)
    else if (chargeId && fee)
      this.start(chargeId, fee)
    const state = chargeId ? '正在' : '已'
    const money = ifCoins ? `${yuan(fee)}职币已退回账户。` : fee ? `¥${yuan(fee)}${state}原路退回。` : ''
    this.notify(order, fee ? `订单${state}退款` : '订单已取消', money + reason)
  }

  start(chargeId: number, amount: number) {
    const { number } = this.charges.get(chargeId)!
    this.records.insert({ chargeId, number: `${number}r${this.records.count({ chargeId }) + 1}`, amount, state: 'waiting' })
    this.queue?.wake()
  }

  /** The progress of a refund, as the buyer reads it. */
  progress(chargeId: number) {
    const states = this.records.find({ chargeId }).map(({ state }) => state)
    return states.some(state => state === 'waiting' || state === 'refused')
      ? '正在原路退回'
      : states.includes('byHand') ? '已退回' : '已原路退回'
  }

  private now = () => this.services.store.now().getTime()

  private async process(refund: Refund) {
    const { id, number, chargeId, gmtCreate, known = parseLongDate(gmtCreate) } = refund
    const charge = this.charges.get(chargeId)!
    const channel = this.channels[charge.channel]
    try {
      if (!channel)
        throw new Declined('', '服务器现在没有设置这个支付渠道，可能已经退了，请先在商户平台核对')
      if (await channel.refund(refund, charge))
        this.end(refund, 'done')
      else
        this.records.update(id, { known: this.now() })
    }
    catch (fault) {
      const { message } = fault as Error
      if (fault instanceof Declined) {
        // The server may use another merchant account now. Only the former account knows what was refunded.
        const trouble = /^(?:RESOURCE|ACQ\.TRADE)_NOT_EXIST/.test(fault.code)
          ? `现在的商户没有收过这笔钱，可能已经退了，请先在原来的商户平台核对（${message}）`
          : message
        // A closed refund can't be reopened, so a retry needs a new number.
        this.records.update(id, { state: 'refused', trouble, ...fault.code === 'CLOSED' && { number: `${number}_` } })
      }
      else if (this.now() > known + refundLimits.giveUpAfter) {
        this.records.update(id, { state: 'refused', trouble: `一天没有明确答复，可能已经退了，请先在商户平台核对（${message}）` })
      }
      else {
        throw fault
      }
    }
  }

  /** Retries a refused refund, after the staff have solved the problem. */
  retry({ id }: Refund) {
    this.records.update(id, { state: 'waiting', nextTry: 0, known: this.now() })
    this.queue?.wake()
  }

  end({ id, amount, chargeId }: Refund, state: 'done' | 'byHand', remark = '') {
    this.services.store.transaction(() => {
      this.records.update(id, { state, trouble: '' })
      const way = state === 'done' ? '已原路退回。' : '已退给您。'
      this.notify(this.charges.get(chargeId)!, '退款成功', `¥${yuan(amount)}${way}${remark}`)
    })
  }

  private notify({ userId, orderType, goodsName }: Pick<Order, 'userId' | 'orderType' | 'goodsName'>, title: string, text: string) {
    const page = `/pages/user/member/memberList?from=${orderTab(orderType)}`
    this.services.messages.notify(userId, title, [goodsName, text].filter(Boolean).join('：'), page)
  }
}

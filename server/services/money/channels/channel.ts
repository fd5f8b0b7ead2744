import type { WechatPayment } from '@domain/calls/money'
import type { Retryable } from '../../retryQueue'

export type ChannelName = 'alipay' | 'wxpay'
export const channelNames: Record<ChannelName, string> = { alipay: '支付宝', wxpay: '微信支付' }
export type Channels = Partial<Record<ChannelName, Channel>>

/** An attempt to pay an order with real money. */
export interface Charge extends Retryable {
  /** The id of this attempt at the payment channel. */
  number: string
  orderId: number
  /** Copied from the order, which may have been deleted when the money arrives. */
  userId: number
  orderType: number
  goodsName: string
  /** In fen. */
  amount: number
  channel: ChannelName
  /** How the channel's payment page is opened. `payer` is the openid for `jsapi`, and the IP address for `h5`. */
  way: 'wap' | 'h5' | 'native' | 'jsapi'
  payer: string
  /** What opens the payment page. */
  opening?: Opening
  /** Until when `opening` can be used again, as a timestamp in milliseconds. */
  holds: number
  /** When the payment expires, as a timestamp in milliseconds. */
  ends: number
  state: 'open' | 'paid' | 'ended'
}

/** A refund through the channel that took the money. */
export interface Refund extends Retryable {
  chargeId: number
  /** The id of this refund at the channel. Retries use the same id. */
  number: string
  /** In fen. */
  amount: number
  /** The staff must handle refused refunds. `byHand`: the staff have paid the money back another way. */
  state: 'waiting' | 'done' | 'refused' | 'byHand'
  /** Why the refund failed, in the channel's words. */
  trouble?: string
  /** When the channel last confirmed that the refund is in progress, as a timestamp in milliseconds. */
  known?: number
}

/** What the buyer's browser needs to open the payment page: a URL, or WeChat's parameters. */
export type Opening = string | WechatPayment

/** The state of a charge at its channel. `unknown`: the channel hasn't created it yet. */
export interface ChargeStatus { state: 'open' | 'paid' | 'ended' | 'unknown', amount: number }

/** A payment that a channel reports in a notification. */
export interface ReportedPayment { number: string, amount: number }

/**
 * A payment provider that takes and refunds real money. All methods throw if there is no response, or an unclear one.
 */
export interface Channel {
  open: (charge: Charge, addresses: { notify: string, back: string }) => Promise<Opening>
  query: (charge: Charge) => Promise<ChargeStatus>
  /** Returns whether the charge can't be paid any more. */
  close: (charge: Charge) => Promise<boolean>
  /** Can be retried with the same refund number. Returns whether the money has arrived, which may take days. */
  refund: (refund: Refund, charge: Charge) => Promise<boolean>
  /** Reads a notification. Returns undefined if it isn't about a payment, and throws if the signature is wrong. */
  readNotification: (body: string, header: (name: string) => string | undefined) => Promise<ReportedPayment | undefined>
}

/** The channel has refused a request for good, so that a retry is pointless. */
export class Declined extends Error {
  constructor(readonly code: string, reason: string) {
    super(reason)
  }
}

/** Cuts a text that has more than these `bytes` in UTF-8. */
export function truncated(text: string, bytes: number) {
  const room = new Uint8Array(bytes)
  return new TextDecoder().decode(room.subarray(0, new TextEncoder().encodeInto(text, room).written))
}

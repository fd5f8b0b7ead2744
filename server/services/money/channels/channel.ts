import type { WechatPayment } from '@domain/calls/money'
import type { Retryable } from '../../retryQueue'

export type ChannelName = 'alipay' | 'wxpay'
export const channelNames: Record<ChannelName, string> = { alipay: '支付宝', wxpay: '微信支付' }
export type Channels = Partial<Record<ChannelName, Channel>>

/** One try to pay an order with real money. */
export interface Charge extends Retryable {
  /** By this the channel knows it. */
  number: string
  orderId: number
  /** Of its order, which may be gone when the money comes. */
  userId: number
  orderType: number
  goodsName: string
  /** In fen. */
  amount: number
  channel: ChannelName
  /** How it is opened, and by whom where that matters: by an openid, or from a network address. */
  way: 'wap' | 'h5' | 'native' | 'jsapi'
  payer: string
  /** What opens it, once the channel has prepared it, and until when that holds, by the clock in milliseconds. */
  opening?: Opening
  holds: number
  /** From then on nobody can pay it any more. */
  ends: number
  state: 'open' | 'paid' | 'ended'
}

/** Money that goes back by the channel that it came from. */
export interface Refund extends Retryable {
  chargeId: number
  /** By this the channel knows it, however often it is asked for. */
  number: string
  /** In fen. */
  amount: number
  /** A refused one waits for the staff. */
  state: 'waiting' | 'done' | 'refused' | 'byHand'
  /** Why it isn't back yet, as the channel says it. */
  trouble?: string
  /** When somebody has last known that it is on its way, by the clock in milliseconds. */
  known?: number
}

/** What a buyer's browser opens to pay: an address, or what WeChat needs for it. */
export type Opening = string | WechatPayment

/** What has become of a charge. An `unknown` one hasn't come to its channel yet. */
export interface Standing { state: 'open' | 'paid' | 'ended' | 'unknown', amount: number }

/** A payment that a channel tells of by itself. */
export interface Payment { number: string, amount: number }

/** Where real money comes from, and goes back to. Whoever gets no answer, or none that is clear, throws any fault. */
export interface Channel {
  open: (charge: Charge, addresses: { notify: string, back: string }) => Promise<Opening>
  look: (charge: Charge) => Promise<Standing>
  /** Answers whether nobody can pay it any more. */
  close: (charge: Charge) => Promise<boolean>
  /** The same number again is the same refund. Answers whether the money is back: it may take days. */
  refund: (refund: Refund, charge: Charge) => Promise<boolean>
  /** Reads what has come as a notification: nothing where it tells of something else, a fault where it is forged. */
  hear: (body: string, header: (name: string) => string | undefined) => Promise<Payment | undefined>
}

/** A channel has said "no" for good. */
export class Declined extends Error {
  constructor(readonly code: string, reason: string) {
    super(reason)
  }
}

/** As much of a text as channels take. */
export function fitting(text: string, bytes: number) {
  const room = new Uint8Array(bytes)
  return new TextDecoder().decode(room.subarray(0, new TextEncoder().encodeInto(text, room).written))
}

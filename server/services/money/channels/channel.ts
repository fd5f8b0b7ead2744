import type { WechatPayment } from '@domain/calls/money'
import type { Charge } from '../charges'
import type { Refund } from '../refunds'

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

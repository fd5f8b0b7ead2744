import type { Person } from './people'
import { randomInt } from 'node:crypto'

export interface Refund {
  number: string
  amount: number
  state: 'open' | 'done' | 'abnormal'
  /** The channel's own number. */
  id: string
  made: Date
  done?: Date
}

export interface Charge {
  channel: 'alipay' | 'wxpay'
  kind: 'wap' | 'jsapi' | 'h5' | 'native'
  number: string
  amount: number
  subject: string
  state: 'open' | 'paid' | 'closed'
  refunds: Refund[]
  /** The channel's own number. */
  id: string
  /** To compare with what is asked for by the same number again. */
  asked: string
  notifyUrl: string
  made: Date
  /** From when on it can't be paid any more. */
  ends: Date
  paid?: Date
  closed?: Date
  buyer?: Person
  afterClose?: (charge: Charge) => void
}

/** The time in Beijing, whatever clock the machine has. */
export const beijing = (at: Date) => new Date(+at + 8 * 3_600_000).toISOString().slice(0, 19)
export const today = () => beijing(new Date()).slice(0, 10).replaceAll('-', '')
export const digits = (count: number) => Array.from({ length: count }, () => randomInt(10)).join('')

const sumOf = (refunds: Refund[]) => refunds.reduce((sum, { amount }) => sum + amount, 0)
/** What was asked back of a charge, and what of it has gone through. */
export const askedBack = ({ refunds }: Charge) => sumOf(refunds)
export const givenBack = ({ refunds }: Charge) => sumOf(refunds.filter(({ state }) => state === 'done'))

export const hasEnded = ({ ends }: Pick<Charge, 'ends'>) => ends <= new Date()

/** The charges of both channels. */
export class Charges {
  private all: Charge[] = []

  add(charge: Omit<Charge, 'state' | 'refunds' | 'made'>) {
    const added: Charge = { ...charge, state: 'open', refunds: [], made: new Date() }
    this.all.push(added)
    return added
  }

  list() {
    // Alipay closes what wasn't paid in time. WeChat Pay leaves that to the merchant.
    this.all.filter(charge => charge.channel === 'alipay' && charge.state === 'open' && hasEnded(charge)).forEach(this.close)
    return this.all
  }

  find = (fields: Partial<Charge>) => this.list().find(charge =>
    Object.entries(fields).every(([name, value]) => charge[name as keyof Charge] === value))

  close = (charge: Charge) => {
    Object.assign(charge, { state: 'closed', closed: new Date() })
    charge.afterClose?.(charge)
  }
}

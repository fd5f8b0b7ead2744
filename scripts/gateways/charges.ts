import type { Person } from './wechatUsers'
import { randomInt } from 'node:crypto'

export interface Refund {
  number: string
  amount: number
  state: 'open' | 'done' | 'abnormal'
  /** The id at Alipay or WeChat Pay. */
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
  /** The id at Alipay or WeChat Pay. */
  id: string
  /** The parameters of the request that created the charge, to compare with later requests for the same number. */
  fingerprint: string
  notifyUrl: string
  made: Date
  /** The charge can't be paid after this time. */
  ends: Date
  paid?: Date
  closed?: Date
  buyer?: Person
  afterClose?: (charge: Charge) => void
}

/** The time in Beijing, whatever time zone the machine has. */
export const beijing = (at: Date) => new Date(+at + 8 * 3_600_000).toISOString().slice(0, 19)
export const today = () => beijing(new Date()).slice(0, 10).replaceAll('-', '')
export const digits = (count: number) => Array.from({ length: count }, () => randomInt(10)).join('')

const sumOf = (refunds: Refund[]) => refunds.reduce((sum, { amount }) => sum + amount, 0)
/** The sum of all refunds of a charge, and the sum of its completed refunds. */
export const requestedRefunds = ({ refunds }: Charge) => sumOf(refunds)
export const completedRefunds = ({ refunds }: Charge) => sumOf(refunds.filter(({ state }) => state === 'done'))

export const hasEnded = ({ ends }: Pick<Charge, 'ends'>) => ends <= new Date()

/** The charges of both payment providers. */
export class Charges {
  private charges: Charge[] = []

  add(charge: Omit<Charge, 'state' | 'refunds' | 'made'>) {
    const added: Charge = { ...charge, state: 'open', refunds: [], made: new Date() }
    this.charges.push(added)
    return added
  }

  list() {
    // Alipay closes unpaid trades itself. For WeChat Pay the merchant does it.
    this.charges.filter(charge => charge.channel === 'alipay' && charge.state === 'open' && hasEnded(charge)).forEach(this.close)
    return this.charges
  }

  find = (fields: Partial<Charge>) => this.list().find(charge =>
    Object.entries(fields).every(([name, value]) => charge[name as keyof Charge] === value))

  close = (charge: Charge) => {
    Object.assign(charge, { state: 'closed', closed: new Date() })
    charge.afterClose?.(charge)
  }
}

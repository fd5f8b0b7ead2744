import type { Movement } from '@domain/records'
import type { Provides } from '..'
import type { Kinds, Records, Store } from '../../store'
import { addMonths, formatLongDate } from '@domain/dates'
import { Refusal } from '../../refusals'

/** The kinds that hold movements. */
type Currency = { [Kind in keyof Kinds]: Kinds[Kind] extends Movement ? Kind : never }[keyof Kinds]

declare module '../../store' {
  interface Kinds {
    pointsMovement: Movement
    aiPointMovement: Movement
    coinMovement: Movement
  }
}

declare module '..' {
  interface Services {
    points: Ledger
    aiPoints: Ledger
    coins: Ledger
  }
}

export const provides: Provides = {
  points: ({ store }) => new Ledger(store, 'pointsMovement', '积分不足', 12),
  aiPoints: ({ store }) => new Ledger(store, 'aiPointMovement', 'AI点数不足，请购买后重试!'),
  coins: ({ store }) => new Ledger(store, 'coinMovement', '职币余额不足'),
}

interface Owner { id: number }

/** One currency, such as points: a row for each movement, and each row says what was left. */
export class Ledger {
  readonly records: Records<Movement>

  /** With `months` it expires so long after it came. */
  constructor(private store: Store, currency: Currency, private tooFew: string, private months = 0) {
    this.records = store.records(currency) as Records<Movement>
  }

  balance(user: Owner) {
    if (this.months)
      this.expire(user)
    return this.left(user)
  }

  /** The movements, the latest first. */
  page<Shown>(user: Owner, asked: Record<string, any>, show: (movement: Movement) => Shown) {
    this.balance(user)
    return this.records.page({ userId: user.id }, asked, { show })
  }

  add(user: Owner, amount: number, reason: string): Movement | undefined {
    return this.store.transaction(() => {
      this.balance(user)
      return amount ? this.insert(user, amount, reason) : undefined
    })
  }

  /** Refuses where too few are left. */
  spend(user: Owner, amount: number, reason: string) {
    return this.store.transaction(() => {
      if (!(amount >= 0 && amount <= this.balance(user)))
        throw new Refusal(this.tooFew)
      return this.add(user, -amount, reason)
    })
  }

  /** Takes back what one movement has brought, or so much of it, as far as it is still there: what came since stays. */
  takeBack(user: Owner, takenFrom: number | undefined, reason: string, most = Infinity) {
    return this.store.transaction(() => {
      this.balance(user)
      const rest = Math.min(this.rests(user).get(takenFrom ?? 0) ?? 0, most)
      return rest ? this.insert(user, -rest, reason, takenFrom) : undefined
    })
  }

  /** How much of what one movement has brought is spent, and wasn't taken back. What has expired doesn't count. */
  spentOf(user: Owner, id?: number) {
    const came = this.records.get(id)
    if (!came || came.gmtCreate < this.oldest())
      return 0
    const takenBack = -this.records.sum({ takenFrom: came.id }, 'amount')
    return came.amount - takenBack - (this.rests(user).get(came.id) ?? 0)
  }

  /** What is still there of each movement that brought something. What came first is spent first. */
  private rests({ id: userId }: Owner) {
    const rests = new Map<number, number>()
    for (const { id, amount, takenFrom } of this.records.find({ userId })) {
      if (amount > 0) {
        rests.set(id, amount)
        continue
      }
      let gone = -amount
      for (const lot of takenFrom ? [takenFrom] : rests.keys()) {
        const rest = rests.get(lot) ?? 0
        if (rest > gone) {
          rests.set(lot, rest - gone)
          break
        }
        rests.delete(lot)
        gone -= rest
      }
    }
    return rests
  }

  private left({ id: userId }: Owner) {
    return this.records.first({ userId }, { latestFirst: true })?.balance ?? 0
  }

  private insert(user: Owner, amount: number, reason: string, takenFrom?: number) {
    const balance = this.left(user) + amount
    return this.records.insert({ userId: user.id, amount, balance, reason, ...takenFrom && { takenFrom } })
  }

  /** Whatever came before has expired. */
  private oldest() {
    return this.months ? formatLongDate(addMonths(this.store.now(), -this.months)) : ''
  }

  /** What came first is spent first. What is still there of too long ago goes now. */
  private expire({ id: userId }: Owner) {
    const limit = this.oldest()
    if ((this.records.first({ userId })?.gmtCreate ?? limit) >= limit)
      return
    const rests = this.rests({ id: userId })
    const due = this.records
      .find({ userId, id: [...rests.keys()] })
      .reduce((sum, { id, gmtCreate }) => (gmtCreate < limit ? sum + rests.get(id)! : sum), 0)
    if (due > 0)
      this.insert({ id: userId }, -due, '积分过期')
  }
}

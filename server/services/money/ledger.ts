import type { Movement } from '@domain/records'
import type { Kinds, Records, Store } from '../../store'
import { Refusal } from '../../api'

/** The kinds that hold movements. */
type Currency = { [Kind in keyof Kinds]: Kinds[Kind] extends Movement ? Kind : never }[keyof Kinds]

declare module '../../store' {
  interface Kinds {
    pointsMovement: Movement
    aiPointMovement: Movement
  }
}

interface Owner { id: number }

/** One currency, such as points: a row for each movement, and each row says what was left. */
export class Ledger {
  readonly records: Records<Movement>

  constructor(private store: Store, currency: Currency, private tooFew: string) {
    this.records = store.records(currency) as Records<Movement>
  }

  balance(user: Owner) {
    return this.records.first({ userId: user.id }, { latestFirst: true })?.balance ?? 0
  }

  add(user: Owner, amount: number, reason: string): Movement | undefined {
    return this.store.transaction(() => amount
      ? this.records.insert({ userId: user.id, amount, balance: this.balance(user) + amount, reason })
      : undefined)
  }

  /** Refuses where too few are left. */
  spend(user: Owner, amount: number, reason: string) {
    return this.store.transaction(() => {
      if (!(amount >= 0 && amount <= this.balance(user)))
        throw new Refusal(this.tooFew)
      return this.add(user, -amount, reason)
    })
  }

  /** Takes back what was given, as far as it is still there. */
  takeBack(user: Owner, amount: number, reason: string) {
    return this.spend(user, Math.min(amount, this.balance(user)), reason)
  }
}

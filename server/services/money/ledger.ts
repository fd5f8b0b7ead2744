import type { LedgerEntry } from '@domain/records'
import type { Provides } from '..'
import type { Kinds, Records, Store } from '../../store'
import { addMonths, formatLongDate } from '@domain/dates'
import { Refusal } from '../../refusals'

/** The kinds of records that are ledger entries. */
type Currency = { [Kind in keyof Kinds]: Kinds[Kind] extends LedgerEntry ? Kind : never }[keyof Kinds]

declare module '../../store' {
  interface Kinds {
    pointsMovement: LedgerEntry
    aiPointMovement: LedgerEntry
    coinMovement: LedgerEntry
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

/** The ledger of one currency, such as reward points. Each entry contains the balance after it. */
export class Ledger {
  readonly records: Records<LedgerEntry>

  /** With `months`, credits expire after that time. */
  constructor(private store: Store, currency: Currency, private insufficientMessage: string, private months = 0) {
    this.records = store.records(currency) as Records<LedgerEntry>
  }

  balance(user: Owner) {
    if (this.months)
      this.expire(user)
    return this.storedBalance(user)
  }

  /** The ledger entries, the latest first. */
  page<Shown>(user: Owner, query: Record<string, any>, show: (entry: LedgerEntry) => Shown) {
    this.balance(user)
    return this.records.page({ userId: user.id }, query, { show })
  }

  add(user: Owner, amount: number, reason: string): LedgerEntry | undefined {
    return this.store.transaction(() => {
      this.balance(user)
      return amount ? this.insert(user, amount, reason) : undefined
    })
  }

  /** Throws if the balance is too low. */
  spend(user: Owner, amount: number, reason: string) {
    return this.store.transaction(() => {
      if (!(amount >= 0 && amount <= this.balance(user)))
        throw new Refusal(this.insufficientMessage)
      return this.add(user, -amount, reason)
    })
  }

  /** Takes back a credit, but at most `maxAmount` and only what isn't spent. Later credits aren't touched. */
  takeBack(user: Owner, takenFrom: number | undefined, reason: string, maxAmount = Infinity) {
    return this.store.transaction(() => {
      this.balance(user)
      const rest = Math.min(this.unspentCredits(user).get(takenFrom ?? 0) ?? 0, maxAmount)
      return rest ? this.insert(user, -rest, reason, takenFrom) : undefined
    })
  }

  /** How much of a credit was spent. Expired credits don't count. */
  spentOf(user: Owner, id?: number) {
    const credit = this.records.get(id)
    if (!credit || credit.gmtCreate < this.expiryLimit())
      return 0
    const takenBack = -this.records.sum({ takenFrom: credit.id }, 'amount')
    return credit.amount - takenBack - (this.unspentCredits(user).get(credit.id) ?? 0)
  }

  /** The unspent rest of each credit. The oldest credits are spent first. */
  private unspentCredits({ id: userId }: Owner) {
    const rests = new Map<number, number>()
    for (const { id, amount, takenFrom } of this.records.find({ userId })) {
      if (amount > 0) {
        rests.set(id, amount)
        continue
      }
      let spent = -amount
      for (const creditId of takenFrom ? [takenFrom] : rests.keys()) {
        const rest = rests.get(creditId) ?? 0
        if (rest > spent) {
          rests.set(creditId, rest - spent)
          break
        }
        rests.delete(creditId)
        spent -= rest
      }
    }
    return rests
  }

  private storedBalance({ id: userId }: Owner) {
    return this.records.first({ userId }, { latestFirst: true })?.balance ?? 0
  }

  private insert(user: Owner, amount: number, reason: string, takenFrom?: number) {
    const balance = this.storedBalance(user) + amount
    return this.records.insert({ userId: user.id, amount, balance, reason, ...takenFrom && { takenFrom } })
  }

  /** Credits from before this time have expired. */
  private expiryLimit() {
    return this.months ? formatLongDate(addMonths(this.store.now(), -this.months)) : ''
  }

  /** Deducts what is left of expired credits. */
  private expire({ id: userId }: Owner) {
    const limit = this.expiryLimit()
    if ((this.records.first({ userId })?.gmtCreate ?? limit) >= limit)
      return
    const rests = this.unspentCredits({ id: userId })
    const expired = this.records
      .find({ userId, id: [...rests.keys()] })
      .reduce((sum, { id, gmtCreate }) => (gmtCreate < limit ? sum + rests.get(id)! : sum), 0)
    if (expired > 0)
      this.insert({ id: userId }, -expired, '积分过期')
  }
}

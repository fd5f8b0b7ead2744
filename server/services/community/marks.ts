import type { Stored } from '@domain/records'
import type { Kinds, Records, Store } from '../../store'

/** That a user has marked a thing, whose id stands in a field of its own name. */
export type Mark = Stored & { userId: number, [target: string]: any }

type Caller = { id: number } | undefined
type MarkKind = {
  [Kind in keyof Kinds]: Kinds[Kind] extends Mark ? (Mark extends Kinds[Kind] ? Kind : never) : never
}[keyof Kinds]

/** What users have marked, each thing once: liked it, collected it. */
export class Marks {
  private records: Records<Mark>

  /** `target` is the field that keeps the id of the thing. */
  constructor(store: Store, kind: MarkKind, private target = 'linkId') {
    this.records = store.records(kind) as Records<Mark>
  }

  count(id: number) {
    return this.records.count({ [this.target]: id })
  }

  /** The same for many things at once. */
  counts(ids: number[]) {
    return this.records.counts(this.target, ids)
  }

  has(user: Caller, id: number) {
    return !!user && this.records.count({ [this.target]: id, userId: user.id }) > 0
  }

  /** How many things a user has marked. */
  numberOf(user: { id: number }) {
    return this.records.count({ userId: user.id })
  }

  /** The ids of what a user has marked, the latest first. */
  of(user: { id: number }): number[] {
    return this.datedOf(user).map(({ id }) => id)
  }

  /** The same with the time at which each was marked. */
  datedOf(user: { id: number }): { id: number, at: string }[] {
    return this.records
      .find({ userId: user.id }, { latestFirst: true })
      .map(mark => ({ id: mark[this.target], at: mark.gmtCreate }))
  }

  add(user: { id: number }, id: number) {
    if (!this.has(user, id))
      this.records.insert({ userId: user.id, [this.target]: id })
  }

  remove(user: { id: number }, id?: number | string) {
    this.records.remove({ userId: user.id, [this.target]: id ?? 0 })
  }

  /** Collects a thing, or takes it out of the collection: whichever it wasn't. */
  turn(user: { id: number }, id: number) {
    const ifCollect = !this.has(user, id)
    this[ifCollect ? 'add' : 'remove'](user, id)
    return { ifCollect, msg: ifCollect ? '收藏成功' : '已取消收藏' }
  }

  /** Takes back all that anybody has set on a thing. */
  forget(id: number) {
    this.records.remove({ [this.target]: id })
  }
}

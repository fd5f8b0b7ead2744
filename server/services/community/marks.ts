import type { Stored } from '@domain/records'
import type { Kinds, Records, Store } from '../../store'

/** A like, a collected item or a follower. The id of the marked thing is in a field whose name depends on the kind. */
export type Mark = Stored & { userId: number } & Record<string, number>

type Caller = { id: number } | undefined
type MarkKind = { [Kind in keyof Kinds]: Kinds[Kind] extends Mark ? Kind : never }[keyof Kinds]

/** Marks such as likes and collections. Each user can mark a thing once. */
export class Marks {
  private records: Records<Mark>

  /** `target` is the name of the field with the id of the marked thing. */
  constructor(store: Store, kind: MarkKind, private target = 'linkId') {
    this.records = store.records(kind) as Records<Mark>
  }

  count(id: number) {
    return this.records.count({ [this.target]: id })
  }

  /** The counts for many ids, as a function. */
  counts(ids: number[]) {
    return this.records.counts(this.target, ids)
  }

  has(user: Caller, id: number) {
    return !!user && this.records.count({ [this.target]: id, userId: user.id }) > 0
  }

  /** The number of things that a user has marked. */
  numberOf(user: { id: number }) {
    return this.records.count({ userId: user.id })
  }

  /** The ids of the things that a user has marked, latest first. */
  of(user: { id: number }): number[] {
    return this.datedOf(user).map(({ id }) => id)
  }

  /** The ids of the things that a user has marked, with the times of the marks. */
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

  /** Collects a thing, or removes it from the collection. */
  toggle(user: { id: number }, id: number) {
    const ifCollect = !this.has(user, id)
    this[ifCollect ? 'add' : 'remove'](user, id)
    return { ifCollect, msg: ifCollect ? '收藏成功' : '已取消收藏' }
  }

  /** Removes all marks of a deleted thing. */
  forget(id: number) {
    this.records.remove({ [this.target]: id })
  }
}

import type { Stored } from '@domain/records'
import type { Kinds, Records, Store } from '../../store'

/**
 * A like, a collected item or a follow. The id of what was liked, collected or followed is in a field whose name
 * depends on the kind.
 */
export type Mark = Stored & { userId: number } & Record<string, number>

type Caller = { id: number } | undefined
type MarkKind = { [Kind in keyof Kinds]: Kinds[Kind] extends Mark ? Kind : never }[keyof Kinds]

/** The likes, collections or follows of all users. A user can like, collect or follow the same target only once. */
export class Marks {
  private records: Records<Mark>

  /** `target` is the name of the field with the id of what was liked, collected or followed. */
  constructor(store: Store, kind: MarkKind, private target = 'linkId') {
    this.records = store.records(kind) as Records<Mark>
  }

  count(id: number) {
    return this.records.count({ [this.target]: id })
  }

  /** Returns a function that tells how often each of these ids was liked, collected or followed. */
  counts(ids: number[]) {
    return this.records.counts(this.target, ids)
  }

  has(user: Caller, id: number) {
    return !!user && this.records.count({ [this.target]: id, userId: user.id }) > 0
  }

  /** How many items a user has liked or collected, or how many people they follow. */
  numberOf(user: { id: number }) {
    return this.records.count({ userId: user.id })
  }

  /** The ids of what a user has liked, collected or followed, latest first. */
  of(user: { id: number }): number[] {
    return this.datedOf(user).map(({ id }) => id)
  }

  /** Like `of`, with the time of each like, collection or follow. */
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

  /** Adds an item to the user's collection, or removes it if it was collected before. */
  toggle(user: { id: number }, id: number) {
    const ifCollect = !this.has(user, id)
    this[ifCollect ? 'add' : 'remove'](user, id)
    return { ifCollect, msg: ifCollect ? '收藏成功' : '已取消收藏' }
  }

  /** Deletes all likes, collections or follows of a deleted item or user. */
  forget(id: number) {
    this.records.remove({ [this.target]: id })
  }
}

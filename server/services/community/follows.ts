import type { Provides } from '..'
import type { Store } from '../../store'
import type { Mark } from './marks'
import type { Messages } from './messages'
import { Marks } from './marks'

declare module '../../store' {
  interface Kinds {
    follow: Mark
  }
}

declare module '..' {
  interface Services { follows: Follows }
}

export const provides: Provides = { follows: ({ store, messages }) => new Follows(store, messages) }

interface User { id: number }

/** Who follows whom, by the ids of their accounts. */
export class Follows {
  private marks: Marks

  constructor(store: Store, private messages: Messages) {
    this.marks = new Marks(store, 'follow', 'followUserId')
  }

  has(user: User | undefined, userId: number) {
    return this.marks.has(user, userId)
  }

  /** How many follow a user. */
  fans(userId: number) {
    return this.marks.count(userId)
  }

  /** How many a user follows. */
  numberOf(user: User) {
    return this.marks.numberOf(user)
  }

  /** Whom a user follows, the latest first. */
  of(user: User) {
    return this.marks.of(user)
  }

  add(user: User, userId: number) {
    if (user.id === userId || this.has(user, userId))
      return
    this.marks.add(user, userId)
    this.messages.tell('follow', { to: userId, by: user })
  }

  remove(user: User, userId: number) {
    this.marks.remove(user, userId)
    this.messages.untell('follow', { to: userId, by: user })
  }

  /** Whoever leaves neither follows nor is followed. */
  erase(user: User) {
    this.of(user).forEach(userId => this.remove(user, userId))
    this.marks.forget(user.id)
  }
}

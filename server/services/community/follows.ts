import type { Provides, Services } from '..'
import type { Mark } from './marks'
import { Marks } from './marks'

declare module '../../store' {
  interface Kinds {
    follow: Mark
  }
}

declare module '..' {
  interface Services { follows: Follows }
}

export const provides: Provides = { follows: services => new Follows(services) }

interface User { id: number }

/** Which users follow each other. */
export class Follows {
  private marks: Marks

  constructor(private services: Pick<Services, 'messages' | 'store'>) {
    const { store } = services
    this.marks = new Marks(store, 'follow', 'followUserId')
  }

  has(user: User | undefined, userId: number) {
    return this.marks.has(user, userId)
  }

  followerCount(userId: number) {
    return this.marks.count(userId)
  }

  /** The number of people whom a user follows. */
  followingCount(user: User) {
    return this.marks.numberOf(user)
  }

  /** The ids of the people whom a user follows, latest first. */
  of(user: User) {
    return this.marks.of(user)
  }

  add(user: User, userId: number) {
    if (user.id === userId || this.has(user, userId))
      return
    this.marks.add(user, userId)
    this.services.messages.tell('follow', { to: userId, by: user })
  }

  remove(user: User, userId: number) {
    this.marks.remove(user, userId)
    this.services.messages.retract('follow', { to: userId, by: user })
  }

  /** Removes a closed account from the followers of others, and deletes its own followers. */
  erase(user: User) {
    this.of(user).forEach(userId => this.marks.remove(user, userId))
    this.services.messages.records.remove({ oppositeUserId: user.id, kind: 'follow' })
    this.marks.forget(user.id)
  }
}

import type { Stored, User } from '@domain/records'
import type { Provides } from '..'
import type { Records, Store } from '../../store'
import type { Memberships } from '../money/memberships'
import type { Users } from './users'
import { addDays, formatLongDate } from '@domain/dates'

interface Invitation extends Stored {
  inviterId: number
  userId: number
  /** By this the person is known again who closes the account and comes back. */
  person?: string
  /** When the membership was given that this friend counted towards: each counts once. */
  rewarded?: string
}

/** So many friends within so many days earn the inviter a job-seeking membership for as long again. */
const reward = { friends: 2, days: 7 }

declare module '../../store' {
  interface Kinds {
    invitation: Invitation
  }
}

declare module '..' {
  interface Services { invitations: Invitations }
}

export const provides: Provides = {
  invitations: ({ store, users, memberships }) => new Invitations(store, users, memberships),
}

/** Who brought whom. */
export class Invitations {
  private records: Records<Invitation>

  constructor(private store: Store, private users: Users, private memberships: Memberships) {
    this.records = store.records('invitation')
  }

  /** Ties a new account to the one that invited it, named by its public id. Each person counts once, at their first registration. */
  credit(userDesId: string, invitee: User, person = String(invitee.id)) {
    const inviter = this.users.records.first({ userDesId, deleteFlag: 0 })
    if (!inviter || inviter.id === invitee.id || this.records.count({ person }))
      return
    this.records.insert({ inviterId: inviter.id, userId: invitee.id, person })
    const earning = this.earning(inviter)
    if (earning.length < reward.friends)
      return
    earning.forEach(({ id }) => this.records.update(id, { rewarded: formatLongDate(this.store.now()) }))
    this.memberships.giveJob(inviter, { days: reward.days })
  }

  /** The users that came through this one, the latest first. */
  friends(inviter: { id: number }) {
    return this.usersOf(this.of(inviter))
  }

  /** Those that count towards the next membership; while there are none, those who brought the last one. */
  recentFriends(inviter: { id: number }) {
    const earning = this.earning(inviter)
    return this.usersOf(earning.length ? earning : this.of(inviter).filter(({ rewarded }) => this.isRecent(rewarded)))
  }

  private of({ id }: { id: number }) {
    return this.records.find({ inviterId: id }, { latestFirst: true })
  }

  private earning(inviter: { id: number }) {
    return this.of(inviter).filter(({ gmtCreate, rewarded }) => !rewarded && this.isRecent(gmtCreate))
  }

  private isRecent(time = '') {
    return time > formatLongDate(addDays(this.store.now(), -reward.days))
  }

  private usersOf(invitations: Invitation[]) {
    return invitations.map(({ userId }) => this.users.get(userId)).filter(user => !!user)
  }
}

import type { Stored, User } from '@domain/records'
import type { Records, Store } from '../store'
import type { Users } from './users'
import { addDays, formatDate, formatLongDate } from '@domain/dates'

interface Invitation extends Stored { inviterId: number, userId: number }

/** So many friends within so many days earn the inviter a job-seeking membership for as long again. */
const reward = { friends: 2, days: 7 }

/** Who brought whom. */
export class Invitations {
  private records: Records<Invitation>

  constructor(private store: Store, private users: Users) {
    this.records = store.records('invitation')
  }

  /** Ties a new account to the one that invited it, named by its public id. Counts once, at the registration. */
  credit(inviterDesId: unknown, invitee: User) {
    const inviter = typeof inviterDesId === 'string' && this.users.records.first({ userDesId: inviterDesId, deleteFlag: 0 })
    if (!inviter || inviter.id === invitee.id || this.records.count({ userId: invitee.id }))
      return
    this.records.insert({ inviterId: inviter.id, userId: invitee.id })
    if (this.recentFriends(inviter).length % reward.friends === 0)
      this.extend(inviter)
  }

  /** The users that came through this one, the latest first. */
  friends(inviter: { id: number }, since = '') {
    const came = this.records.find({ inviterId: inviter.id }, { latestFirst: true }).filter(({ gmtCreate }) => gmtCreate > since)
    return came.map(({ userId }) => this.users.get(userId)).filter(user => !!user)
  }

  /** Those that count towards the membership. */
  recentFriends(inviter: { id: number }) {
    return this.friends(inviter, formatLongDate(addDays(this.store.now(), -reward.days)))
  }

  private extend({ id, gmtEndCourse }: User) {
    const now = this.store.now()
    const running = gmtEndCourse && new Date(gmtEndCourse) > now ? new Date(gmtEndCourse) : now
    this.users.records.update(id, { gmtEndCourse: `${formatDate(addDays(running, reward.days))} 23:59:59` })
  }
}

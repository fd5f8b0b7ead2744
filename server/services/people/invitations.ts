import type { Stored, User } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import { addDays, dotted, formatDate, formatLongDate } from '@domain/dates'
import { registration } from '@domain/promotion/commissions'
import { notEmpty, Since } from '../../store'

interface Invitation extends Stored {
  inviterId: number
  userId: number
  /** By this the person is known again who closes the account and comes back. */
  person?: string
  /** When the membership was given that this friend counted towards: each counts once. */
  rewarded?: string
  /** When the friend first did something with the app; '' before that earned anything. */
  gmtUsed?: string
}

/** So many friends within so many days earn the inviter a job-seeking membership for as long again. */
const reward = { friends: 2, days: 7 }

/** So many friends earn days of resume membership once they do something here, and the last of them a lifetime. */
const use = { days: 7, friends: 20 }

declare module '../../store' {
  interface Kinds {
    invitation: Invitation
  }
}

declare module '..' {
  interface Services { invitations: Invitations }
}

export const provides: Provides = {
  invitations: services => new Invitations(services),
}

/** Who brought whom. */
export class Invitations {
  readonly records: Records<Invitation>

  constructor(private services: Pick<Services, 'deadlines' | 'gifts' | 'memberships' | 'messages' | 'store' | 'users'>) {
    const { store } = services
    this.records = store.records('invitation')
    this.follow(store.records('resume'))
    this.follow(store.records('articleInfo'), ({ gmtPublish }) => gmtPublish)
    this.follow(store.records('questionInfo'))
    this.follow(store.records('jobsDelivery'))
    this.follow(store.records('courseRight'), ({ orderId, gmtCreate }) => orderId ? gmtCreate : '')
  }

  /** What friends do is seen by what they leave, on the day on which it comes. */
  private follow<T extends Stored & { userId: number }>(records: Records<T>, cameAt = ({ gmtCreate }: T) => gmtCreate) {
    records.watch(({ id }) => {
      const left = records.get(id)
      if (left && cameAt(left)?.startsWith(formatDate(this.services.store.now())))
        this.thank(left)
    })
  }

  private thank({ userId }: { userId: number }) {
    const invitation = this.records.first({ userId })
    const inviter = this.services.users.get(invitation?.inviterId)
    if (!invitation || invitation.gmtUsed !== undefined || !inviter)
      return
    const { inviterId } = this.records.update(invitation.id, { gmtUsed: formatLongDate(this.services.store.now()) })
    const friends = this.records.count({ inviterId, gmtUsed: notEmpty })
    // The friends of two accounts that became one may be more by now.
    const isLifetime = friends >= use.friends && !inviter.ifLifeMember
    if (friends > use.friends && !isLifetime)
      return
    if (isLifetime)
      this.services.memberships.giveResume(inviter, {})
    const award = isLifetime ? '终身会员' : this.services.gifts.award(inviter, { days: use.days }, '好友使用Velto简历')
    this.services.messages.notify(inviterId, `${award}已到账`, '您邀请的好友用起来了，谢谢您。', '/pages/share/shareFriendInfo')
  }

  /** Whether this friend has. */
  hasUsed = ({ id: userId }: { id: number }) => this.records.first({ userId })?.gmtUsed !== undefined

  /**
   * Ties a new account to the one that invited it, named by its public id or by the number that links carry. Each
   * person counts once, at their first registration.
   */
  credit(by: string | number, invitee: User, person = String(invitee.id)) {
    const inviter = typeof by === 'number' ? this.services.users.get(by) : this.services.users.by({ userDesId: by })
    if (!inviter || inviter.id === invitee.id || this.records.count({ person }))
      return
    const { id } = this.records.insert({ inviterId: inviter.id, userId: invitee.id, person })
    this.services.deadlines.set('registration', id, addDays(this.services.store.now(), registration.days))
    const earning = this.earning(inviter)
    const missing = reward.friends - earning.length
    if (missing <= 0) {
      earning.forEach(({ id }) => this.records.update(id, { rewarded: formatLongDate(this.services.store.now()) }))
      this.services.memberships.giveJob(inviter, { days: reward.days })
    }
    this.tell(inviter, missing)
    // Whoever came by WeChat may have begun before they gave their number.
    if (this.services.store.records('resume').count({ userId: invitee.id }))
      this.thank({ userId: invitee.id })
  }

  private tell({ id }: User, missing: number) {
    // Messages are read late.
    const lastDay = dotted(formatDate(addDays(this.services.store.now(), reward.days)))
    const [title, text, page] = missing > 0
      ? ['您邀请的好友已注册', `${lastDay}前再有${missing}位好友注册，${reward.days}天求职会员就会到账。`, '/pages/share/shareFriendInfo']
      : [`${reward.days}天求职会员已到账`, `谢谢您，${reward.friends}位好友通过您的邀请注册了。`, '/pages/user/member/course']
    this.services.messages.notify(id, title, text, page)
  }

  /** Those whom somebody has brought are awaited by another account of the same person, but for that one itself. */
  handOver(from: { id: number }, to: { id: number }) {
    this.of(from)
      .filter(({ userId }) => userId !== to.id)
      .forEach(({ id }) => this.records.update(id, { inviterId: to.id }))
  }

  /** Who has brought a user here: whoever invited them, and then whose link they came by. */
  bringersOf({ id: userId, shareLinkId }: Pick<User, 'id' | 'shareLinkId'>) {
    return [this.records.first({ userId })?.inviterId ?? 0, shareLinkId].filter(id => id)
  }

  /** How many friends each user has brought since then. */
  since(time: string) {
    const found = new Map<number, number>()
    for (const { inviterId } of this.records.find({ gmtCreate: new Since(time) }))
      found.set(inviterId, (found.get(inviterId) ?? 0) + 1)
    return found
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

  /** Friends are awaited by a day, not by an hour: all of that one counts. */
  private isRecent(time = '') {
    return time > formatDate(addDays(this.services.store.now(), -reward.days))
  }

  private usersOf(invitations: Invitation[]) {
    return invitations.map(({ userId }) => this.services.users.get(userId)).filter(user => !!user)
  }
}

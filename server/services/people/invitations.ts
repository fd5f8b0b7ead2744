import type { Stored, User } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import { addDays, dottedDate, formatDate, formatLongDate } from '@domain/dates'
import { registration } from '@domain/promotion/commissions'
import { notEmpty, Since } from '../../store'

interface Invitation extends Stored {
  inviterId: number
  userId: number
  /** A hash of the phone number, which identifies a person who closes their account and registers again. */
  person?: string
  /** When the inviter got a membership for this registration. Each friend counts once. */
  rewarded?: string
  /** When the friend first used the app. '' if that was before this reward was introduced. */
  gmtUsed?: string
}

/** If this number of `friends` register within `days`, the inviter gets a job-seeking membership for as many days. */
const registrationReward = { friends: 2, days: 7 }

/**
 * For each friend who uses the app, the inviter gets `days` of resume membership. After this number of `friends`, the
 * membership is for life.
 */
const usageReward = { days: 7, friends: 20 }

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

/** Records who invited whom, and rewards the inviters. */
export class Invitations {
  readonly records: Records<Invitation>

  constructor(private services: Pick<Services, 'deadlines' | 'gifts' | 'memberships' | 'messages' | 'store' | 'users'>) {
    const { store } = services
    this.records = store.records('invitation')
    this.watchUsage(store.records('resume'))
    this.watchUsage(store.records('articleInfo'), ({ gmtPublish }) => gmtPublish)
    this.watchUsage(store.records('questionInfo'))
    this.watchUsage(store.records('jobsDelivery'))
    this.watchUsage(store.records('courseRight'), ({ orderId, gmtCreate }) => orderId ? gmtCreate : '')
  }

  /** Rewards the inviter when a friend creates one of these records. Only records from today count. */
  private watchUsage<T extends Stored & { userId: number }>(
    records: Records<T>,
    timeOf = ({ gmtCreate }: T) => gmtCreate,
  ) {
    records.watch(({ id }) => {
      const record = records.get(id)
      if (record && timeOf(record)?.startsWith(formatDate(this.services.store.now())))
        this.rewardUsage(record)
    })
  }

  private rewardUsage({ userId }: { userId: number }) {
    const invitation = this.records.first({ userId })
    const inviter = this.services.users.get(invitation?.inviterId)
    if (!invitation || invitation.gmtUsed !== undefined || !inviter)
      return
    const { inviterId } = this.records.update(invitation.id, { gmtUsed: formatLongDate(this.services.store.now()) })
    const friends = this.records.count({ inviterId, gmtUsed: notEmpty })
    // There may be more than 20 friends if two accounts were merged.
    const isLifetime = friends >= usageReward.friends && !inviter.ifLifeMember
    if (friends > usageReward.friends && !isLifetime)
      return
    if (isLifetime)
      this.services.memberships.giveResume(inviter, {})
    const award = isLifetime ? '终身会员' : this.services.gifts.award(inviter, { days: usageReward.days }, '好友使用Velto简历')
    this.services.messages.notify(inviterId, `${award}已到账`, '您邀请的好友用起来了，谢谢您。', '/pages/share/shareFriendInfo')
  }

  /** Whether this friend has used the app. */
  hasUsedApp = ({ id: userId }: { id: number }) => this.records.first({ userId })?.gmtUsed !== undefined

  /**
   * Records who has invited a new user. `by` is the inviter's `userDesId`, or the `id` from a share link. Each person
   * counts once, even if they register again.
   */
  credit(by: string | number, invitee: User, person = String(invitee.id)) {
    const inviter = typeof by === 'number' ? this.services.users.get(by) : this.services.users.by({ userDesId: by })
    if (!inviter || inviter.id === invitee.id || this.records.count({ person }))
      return
    const { id } = this.records.insert({ inviterId: inviter.id, userId: invitee.id, person })
    this.services.deadlines.set('registration', id, addDays(this.services.store.now(), registration.days))
    const unrewarded = this.unrewarded(inviter)
    const missing = registrationReward.friends - unrewarded.length
    if (missing <= 0) {
      unrewarded.forEach(({ id }) => this.records.update(id, { rewarded: formatLongDate(this.services.store.now()) }))
      this.services.memberships.giveJob(inviter, { days: registrationReward.days })
    }
    this.notify(inviter, missing)
    // Users who signed in by WeChat may have created a resume before they entered their phone number.
    if (this.services.store.records('resume').count({ userId: invitee.id }))
      this.rewardUsage({ userId: invitee.id })
  }

  private notify({ id }: User, missing: number) {
    // An exact date, as messages may be read days later.
    const lastDay = dottedDate(formatDate(addDays(this.services.store.now(), registrationReward.days)))
    const [title, text, page] = missing > 0
      ? ['您邀请的好友已注册', `${lastDay}前再有${missing}位好友注册，${registrationReward.days}天求职会员就会到账。`, '/pages/share/shareFriendInfo']
      : [`${registrationReward.days}天求职会员已到账`, `谢谢您，${registrationReward.friends}位好友通过您的邀请注册了。`, '/pages/user/member/course']
    this.services.messages.notify(id, title, text, page)
  }

  /** Moves the invited friends of a merged account to the remaining account, which can't be its own friend. */
  handOver(from: { id: number }, to: { id: number }) {
    this.of(from)
      .filter(({ userId }) => userId !== to.id)
      .forEach(({ id }) => this.records.update(id, { inviterId: to.id }))
  }

  /** The ids of the user's inviter and of the owner of the link by which they came. */
  referrersOf({ id: userId, shareLinkId }: Pick<User, 'id' | 'shareLinkId'>) {
    return [this.records.first({ userId })?.inviterId ?? 0, shareLinkId].filter(id => id)
  }

  /** The number of friends that each user has invited since this time. */
  countsSince(time: string) {
    const counts = new Map<number, number>()
    for (const { inviterId } of this.records.find({ gmtCreate: new Since(time) }))
      counts.set(inviterId, (counts.get(inviterId) ?? 0) + 1)
    return counts
  }

  /** The users whom `inviter` has invited, latest first. */
  friends(inviter: { id: number }) {
    return this.usersOf(this.of(inviter))
  }

  /** The friends who count towards the next membership or, if there are none, those who earned the last one. */
  recentFriends(inviter: { id: number }) {
    const unrewarded = this.unrewarded(inviter)
    const rewarded = () => this.of(inviter).filter(({ rewarded }) => this.isRecent(rewarded))
    return this.usersOf(unrewarded.length ? unrewarded : rewarded())
  }

  private of({ id }: { id: number }) {
    return this.records.find({ inviterId: id }, { latestFirst: true })
  }

  /** The recent invitations that count towards the next membership. */
  private unrewarded(inviter: { id: number }) {
    return this.of(inviter).filter(({ gmtCreate, rewarded }) => !rewarded && this.isRecent(gmtCreate))
  }

  /** Counted in whole days, so that friends have time until midnight. */
  private isRecent(time = '') {
    return time > formatDate(addDays(this.services.store.now(), -registrationReward.days))
  }

  private usersOf(invitations: Invitation[]) {
    return invitations.map(({ userId }) => this.services.users.get(userId)).filter(user => !!user)
  }
}

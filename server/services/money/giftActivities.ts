import type { Coupon, CouponOffer, GiftActivity, GiftFriend, ShownActivity, Stored, User } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import { maskedPhone } from '@domain/people/maskedPhone'
import { check, Refusal } from '../../refusals'
import { fingerprint } from '../people/passwords'

interface Receipt extends Stored {
  activityId: number
  userId: number
  /** By this a number is known again that had its gift with an earlier account. */
  person: string
  /** The account whose link it came by; 0 for none. */
  friendId: number
  /** What it has brought the friend who had a lifetime already, instead of days. */
  friendPoints?: number
  couponIds: number[]
}

declare module '../../store' {
  interface Kinds {
    giftActivity: GiftActivity
    giftReceipt: Receipt
  }
}

declare module '..' {
  interface Services { giftActivities: GiftActivities }
}

export const provides: Provides = {
  giftActivities: services => new GiftActivities(services),
}

/** What each friend brings to whoever sent the link. */
const friendDays = 7

/** A gift goes to the number that somebody has proven to be theirs: that of the login. */
export function checkNumber({ tel }: User, claimed: string) {
  if (!tel || tel !== claimed)
    throw new Refusal('请用当前账号的手机号领取')
}

/** What it builds on. */
type Needed = Pick<
  Services,
  | 'coupons' | 'gifts' | 'memberships' | 'messages' | 'store' | 'users'
>

/** Gifts that are claimed by a link: each number has each of them once. */
export class GiftActivities {
  readonly records: Records<GiftActivity>
  private receipts: Records<Receipt>

  constructor(private services: Needed) {
    const { store } = services
    this.records = store.records('giftActivity')
    this.receipts = store.records('giftReceipt')
  }

  get(id: unknown) {
    const activity = this.records.get(id)
    if (!activity)
      throw new Refusal('活动不存在或已结束', 404)
    return activity
  }

  /** One whose link everybody may pass on. */
  open(id: unknown) {
    const activity = this.get(id)
    if (activity.by)
      throw new Refusal(`请通过${activity.by === 'school' ? '学校' : '推广大使或校园大使'}的链接领取`)
    return activity
  }

  shown = (activity: GiftActivity): ShownActivity => {
    const coverImg = `gift/${activity.memberLength ? 'member' : 'coupons'}.svg`
    return { ...activity, coverImg, shareImg: coverImg }
  }

  /** As links show it that somebody passes on. */
  shared(activity: GiftActivity) {
    const { shareTitle, shareContent, shareImg, coverImg, memberLength: days } = this.shown(activity)
    return { id: activity.id, shareTitle, shareContent, shareImg, coverImg, shareCoverImg: coverImg, days }
  }

  receipt(user: { id: number }, activityId: unknown) {
    return this.receipts.first({ userId: user.id, activityId: Number(activityId) })
  }

  /** Refuses where others have had all there were. */
  checkLeft({ id, places }: GiftActivity) {
    check(places !== undefined && this.receipts.count({ activityId: id }) >= places ? '这份礼物已经领完了' : undefined)
  }

  /** Answers whether it was given now. A friend's link earns days for the friend, too. */
  claim(user: User, activityId: unknown, person: string, friendDesId = '') {
    return this.services.store.transaction(() => {
      const activity = this.get(activityId)
      const { id, memberLength, coupons } = activity
      if (this.receipt(user, id))
        return false
      check(this.receipts.count({ activityId: id, person }) ? '这个手机号以前的账号已经领取过了' : undefined)
      // Whoever has nothing to gain by it leaves it to somebody else.
      if (memberLength && !coupons.length)
        this.services.memberships.checkResume(user)
      this.checkLeft(activity)
      const friend = this.services.users.by({ userDesId: friendDesId })
      const friendId = memberLength && friend && friend.id !== user.id ? friend.id : 0
      const couponIds = coupons.map((coupon: CouponOffer) => this.services.coupons.give(user, coupon).id)
      const friendPoints = this.services.gifts.pointsInstead({ id: friendId }, { days: friendDays })
      this.receipts.insert({ activityId: id, userId: user.id, person, friendId, friendPoints, couponIds })
      if (memberLength)
        this.services.memberships.giveResume(user, { days: memberLength })
      if (friendId) {
        const award = this.services.gifts.award({ id: friendId }, { days: friendDays }, '好友领取礼包')
        this.services.messages.notify(friendId, `${award}已到账`, '好友领取了您分享的礼包，您也有一份。', '/pages/my/my')
      }
      return true
    })
  }

  /** The same for whoever has followed a link; `ifReceive` tells whether they had it before. */
  async receive(
    { user, caller, token }: { user: User, caller: string, token: string },
    tel: string,
    activityId: unknown,
    friendDesId?: string,
  ) {
    checkNumber(user, tel)
    const person = await fingerprint(user.tel, caller)
    return { ifReceive: this.claim(user, activityId, person, friendDesId) ? 0 as const : 1 as const, token }
  }

  /** Who has it, the latest first. */
  receivers(activityId: number) {
    return this.receipts.find({ activityId }, { latestFirst: true }).flatMap(({ userId, gmtCreate }) => {
      const user = this.services.users.get(userId)
      return user ? [{ user, gmtCreate }] : []
    })
  }

  /**
   * Those who have claimed by this user's link, and what each has brought. What others gave the user isn't theirs to
   * pass on: there it is whatever they have passed on themselves.
   */
  friends({ id: friendId }: { id: number }, { id: activityId, by }: GiftActivity): GiftFriend[] {
    return this.receipts.find({ friendId, ...!by && { activityId } }).flatMap(({ userId, friendPoints }) => {
      const user = this.services.users.get(userId)
      return user
        ? {
            headImg: user.headImg,
            userName: user.userName || user.nickName,
            tel: maskedPhone(user.tel),
            ...friendPoints ? { memberLength: 0, aiPoints: friendPoints } : { memberLength: friendDays },
          }
        : []
    })
  }

  /** The coupons that a user has from it: those that can be used, then the used ones and those that have run out. */
  couponsOf(user: { id: number }, activityId: unknown): Coupon[] {
    const { couponIds = [] } = this.receipt(user, activityId) ?? {}
    const all = [0, 1, 2].flatMap(status => this.services.coupons.of(user, status))
    return all.filter(({ id }) => couponIds.includes(id))
  }
}

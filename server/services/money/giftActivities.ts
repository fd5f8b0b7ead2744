import type { Coupon, CouponOffer, GiftActivity, GiftFriend, ShownActivity, Stored, User } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import { couponStates } from '@domain/money/coupons'
import { maskedPhone } from '@domain/people/maskedPhone'
import { Refusal, refuseIf } from '../../refusals'
import { fingerprint } from '../people/passwords'

/** A gift that a user has claimed. */
interface ClaimedGift extends Stored {
  activityId: number
  userId: number
  /** A hash of the phone number, by which a new account with the same number is recognized. */
  person: string
  /** The user whose link was used; 0 for none. */
  friendId: number
  /** The AI points that the user `friendId` got as a reward, if a lifetime member: more days are of no use to them. */
  friendPoints?: number
  couponIds: number[]
}

declare module '../../store' {
  interface Kinds {
    giftActivity: GiftActivity
    giftReceipt: ClaimedGift
  }
}

declare module '..' {
  interface Services { giftActivities: GiftActivities }
}

export const provides: Provides = {
  giftActivities: services => new GiftActivities(services),
}

/** Days of membership that users get for each friend who claims a gift by their link. */
const friendDays = 7

/** Gifts can only be claimed with the phone number of the current account. */
export function checkNumber({ tel }: User, claimed: string) {
  if (!tel || tel !== claimed)
    throw new Refusal('请用当前账号的手机号领取')
}

type Dependencies = Pick<
  Services,
  | 'coupons' | 'gifts' | 'memberships' | 'messages' | 'store' | 'users'
>

/** Gifts that users claim by a link: once per phone number. */
export class GiftActivities {
  readonly records: Records<GiftActivity>
  private claimed: Records<ClaimedGift>

  constructor(private services: Dependencies) {
    const { store } = services
    this.records = store.records('giftActivity')
    this.claimed = store.records('giftReceipt')
  }

  get(id: unknown) {
    const activity = this.records.get(id)
    if (!activity)
      throw new Refusal('活动不存在或已结束', 404)
    return activity
  }

  /** Finds a gift whose link anyone can share. */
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

  /** The gift as a shared link shows it. */
  shared(activity: GiftActivity) {
    const { shareTitle, shareContent, shareImg, coverImg, memberLength: days } = this.shown(activity)
    return { id: activity.id, shareTitle, shareContent, shareImg, coverImg, shareCoverImg: coverImg, days }
  }

  claimedBy(user: { id: number }, activityId: unknown) {
    return this.claimed.first({ userId: user.id, activityId: Number(activityId) })
  }

  /** Throws if all gifts have been claimed. */
  checkAvailable({ id, places }: GiftActivity) {
    refuseIf(places !== undefined && this.claimed.count({ activityId: id }) >= places ? '这份礼物已经领完了' : undefined)
  }

  /**
   * Gives the user a gift, or returns false if they have claimed it before. If the gift includes membership, the friend
   * whose link was used gets a reward, too.
   */
  claim(user: User, activityId: unknown, person: string, friendDesId = '') {
    return this.services.store.transaction(() => {
      const activity = this.get(activityId)
      const { id, memberLength, coupons } = activity
      if (this.claimedBy(user, id))
        return false
      refuseIf(this.claimed.count({ activityId: id, person }) ? '这个手机号以前的账号已经领取过了' : undefined)
      // Users with a lifetime membership don't need the days, so the gift is left for others.
      if (memberLength && !coupons.length)
        this.services.memberships.checkResume(user)
      this.checkAvailable(activity)
      const friend = this.services.users.by({ userDesId: friendDesId })
      const friendId = memberLength && friend && friend.id !== user.id ? friend.id : 0
      const couponIds = coupons.map((coupon: CouponOffer) => this.services.coupons.give(user, coupon).id)
      const friendPoints = this.services.gifts.pointsInstead({ id: friendId }, { days: friendDays })
      this.claimed.insert({ activityId: id, userId: user.id, person, friendId, friendPoints, couponIds })
      if (memberLength)
        this.services.memberships.giveResume(user, { days: memberLength })
      if (friendId) {
        const award = this.services.gifts.award({ id: friendId }, { days: friendDays }, '好友领取礼包')
        this.services.messages.notify(friendId, `${award}已到账`, '好友领取了您分享的礼包，您也有一份。', '/pages/my/my')
      }
      return true
    })
  }

  /** Claims a gift by a link. `ifReceive` is 1 if the user has claimed this gift before. */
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

  /** The users who have claimed a gift, the latest first. */
  receivers(activityId: number) {
    return this.claimed.find({ activityId }, { latestFirst: true }).flatMap(({ userId, gmtCreate }) => {
      const user = this.services.users.get(userId)
      return user ? [{ user, gmtCreate }] : []
    })
  }

  /**
   * Friends who have claimed this gift by the user's link, and the user's reward for each. Gifts of promoters and
   * schools can't be passed on, so for these the list covers all other gifts that the user has shared.
   */
  friends({ id: friendId }: { id: number }, { id: activityId, by }: GiftActivity): GiftFriend[] {
    return this.claimed.find({ friendId, ...!by && { activityId } }).flatMap(({ userId, friendPoints }) => {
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

  /** The coupons of a user from this gift: first usable, then used, then expired ones. */
  couponsOf(user: { id: number }, activityId: unknown): Coupon[] {
    const { couponIds = [] } = this.claimedBy(user, activityId) ?? {}
    const allCoupons = Object.values(couponStates).flatMap(status => this.services.coupons.withStatus(user, status))
    return allCoupons.filter(({ id }) => couponIds.includes(id))
  }
}

/*
 * Stores the gifts of memberships that school employees pass on, and resolves the links that lead
 * to them. `offer` writes two records: an activity with the terms, and a gift that ties it to the
 * giver and school. Reading goes the other way: `offered` calls `get`, which calls `find` and then
 * joins the activity to the gift.
 */
import type { OfferedMembership } from '@domain/calls/schools'
import type { Stored } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import { Refusal } from '../../refusals'

/** A gift of memberships that a school employee passes on. Its activity defines the days and the number of places. */
interface SchoolGift extends Stored { userId: number, activityId: number, school: string }

/**
 * Parameters arrive as strings. `memberId` is compared with the gift's `activityId`, and `linkId`
 * with the gift's own id.
 */
interface Link { userId?: string, memberId?: string, linkId?: string }

interface Offer { days: number, places: number, title: string, text: string }

declare module '../../store' {
  interface Kinds {
    schoolGift: SchoolGift
  }
}
declare module '..' {
  interface Services { schoolGifts: SchoolGifts }
}

export const provides: Provides = {
  schoolGifts: services => new SchoolGifts(services),
}

export class SchoolGifts {
  readonly records: Records<SchoolGift>

  constructor(private services: Pick<Services, 'giftActivities' | 'store' | 'users'>) {
    const { store } = services
    this.records = store.records('schoolGift')
  }

  offer(giver: { id: number }, school: string, { days: memberLength, places, title, text }: Offer) {
    // The activity comes first because the gift stores its id.
    const { id: activityId } = this.services.giftActivities.records.insert({
      title: `${school}的${memberLength}天简历会员`,
      shareTitle: title,
      shareContent: text,
      memberLength,
      coupons: [],
      places,
      by: 'school',
    })
    return this.records.insert({ userId: giver.id, activityId, school })
  }

  /** Finds a gift by the parameters of a link, which must all match. */
  find({ userId, memberId, linkId }: Link) {
    const giver = userId && this.services.users.by({ userDesId: userId })
    // A parameter that is undefined adds no condition. An unknown giver becomes user 0 instead of
    // being dropped, so the other parameters alone can't find the gift.
    return this.records.first({
      ...userId !== undefined && { userId: giver ? giver.id : 0 },
      ...memberId !== undefined && { activityId: Number(memberId) },
      ...linkId !== undefined && { id: Number(linkId) },
    })
  }

  get(link: Link) {
    const gift = this.find(link)
    if (!gift)
      throw new Refusal('无效链接！', 404)
    return { ...gift, activity: this.services.giftActivities.get(gift.activityId) }
  }

  /** The gift as the page behind its link shows it. */
  offered(link: { userId: string, memberId: string, linkId?: string }): OfferedMembership {
    const { id: linkId, school, activity } = this.get(link)
    // The result isn't used: only an exception from here keeps the gift from being shown.
    this.services.giftActivities.checkAvailable(activity)
    return { shareMemberType: { ...this.services.giftActivities.shared(activity), school, linkId } }
  }
}

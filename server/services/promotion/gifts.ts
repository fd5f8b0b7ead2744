import type { OfferedMembership } from '@domain/calls/schools'
import type { Provides } from '..'
import type { GiftActivities } from '../money/giftActivities'
import type { Users } from '../people/users'
import type { Ambassadors } from './ambassadors'
import type { Promoters } from './promoters'
import { Refusal } from '../../refusals'

declare module '..' {
  interface Services { promotedGifts: PromotedGifts }
}

export const provides: Provides = {
  promotedGifts: ({ users, ambassadors, giftActivities, promoters }) =>
    new PromotedGifts(users, ambassadors, giftActivities, promoters),
}

/** As a link names it: by whom it comes, how many days it gives, and as what they pass it on. */
interface Link { userId: string, memberId: string, from?: string }

/** Days of membership that promoters (`kol`) and ambassadors (`xyds`) hand out. */
export class PromotedGifts {
  constructor(
    private users: Users,
    private ambassadors: Ambassadors,
    private activities: GiftActivities,
    private promoters: Promoters,
  ) {}

  /** What a link shows is what it gives. */
  get({ userId: userDesId, memberId, from }: Link) {
    const giver = this.users.by({ userDesId })
    const mayGive = giver
      && ((from === 'kol' && this.promoters.model(giver)) || (from === 'xyds' && this.ambassadors.of(giver)))
    const activity = mayGive && this.activities.records.first({ memberLength: Number(memberId), by: 'promotion' })
    if (!activity)
      throw new Refusal('无效链接!', 404)
    return activity
  }

  offered(link: Link): OfferedMembership {
    return { shareMemberType: this.activities.shared(this.get(link)) }
  }
}

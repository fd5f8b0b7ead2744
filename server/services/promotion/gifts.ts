import type { OfferedMembership } from '@domain/calls/schools'
import type { Provides } from '..'
import type { GiftActivities } from '../money/giftActivities'
import type { Users } from '../people/users'
import type { Ambassadors } from './ambassadors'
import type { Promoters } from './promoters'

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

  find({ userId: userDesId, memberId, from }: Link) {
    const giver = this.users.by({ userDesId })
    const mayGive = giver
      && ((from !== 'xyds' && this.promoters.model(giver)) || (from !== 'kol' && this.ambassadors.of(giver)))
    return mayGive
      ? this.activities.records.first({ memberLength: Number(memberId), by: 'promotion' })
      : undefined
  }

  offered(link: Link): OfferedMembership | undefined {
    const activity = this.find(link)
    return activity && { shareMemberType: this.activities.shared(activity) }
  }
}

import type { OfferedMembership } from '@domain/calls/schools'
import type { Provides, Services } from '..'
import { Refusal } from '../../refusals'

declare module '..' {
  interface Services { promotedGifts: PromotedGifts }
}

export const provides: Provides = {
  promotedGifts: services => new PromotedGifts(services),
}

/** The parameters of a gift link: the giver, the number of days, and the giver's role. */
interface Link { userId: string, memberId: string, from?: string }

/** Memberships for some days that promoters (`kol`) and ambassadors (`xyds`) can give. */
export class PromotedGifts {
  constructor(private services: Pick<Services, 'ambassadors' | 'giftActivities' | 'promoters' | 'users'>) {}

  /** Finds the gift of a link. Throws if the giver is no promoter or ambassador any more. */
  get({ userId: userDesId, memberId, from }: Link) {
    const giver = this.services.users.by({ userDesId })
    const mayGive
      = giver
        && (([undefined, 'kol'].includes(from) && this.services.promoters.model(giver))
          || ([undefined, 'xyds'].includes(from) && this.services.ambassadors.of(giver)))
    const activity
      = mayGive && this.services.giftActivities.records.first({ memberLength: Number(memberId), by: 'promotion' })
    if (!activity)
      throw new Refusal('无效链接!', 404)
    return activity
  }

  offered(link: Link): OfferedMembership {
    return { shareMemberType: this.services.giftActivities.shared(this.get(link)) }
  }
}

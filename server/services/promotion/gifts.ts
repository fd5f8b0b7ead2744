import type { OfferedMembership } from '@domain/calls/schools'
import type { Provides, Services } from '..'
import { Refusal } from '../../refusals'

declare module '..' {
  interface Services { promotedGifts: PromotedGifts }
}

export const provides: Provides = {
  promotedGifts: services => new PromotedGifts(services),
}

/** As a link names it: by whom it comes, how many days it gives, and as what they pass it on, where it says so. */
interface Link { userId: string, memberId: string, from?: string }

/** Days of membership that promoters (`kol`) and ambassadors (`xyds`) hand out. */
export class PromotedGifts {
  constructor(private services: Pick<Services, 'ambassadors' | 'giftActivities' | 'promoters' | 'users'>) {}

  /** What a link shows is what it gives. */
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

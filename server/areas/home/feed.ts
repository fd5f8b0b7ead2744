import type { OfferInfo } from '@domain/records'
import type { Area, GuestCall } from '../../api'

declare module '../../store' {
  interface Kinds {
    offerInfo: OfferInfo
  }
}

/** The community's posts, by date or by recommendation, and job offers of other users, shown between the posts. */
export const feed: Area = ({ get, guest }, { store, posts }) => {
  const offers = store.records('offerInfo')

  const recommended = ({ user, query }: GuestCall<'community/queryRecommendListFromApp'>) => ({ list: posts.recommended(query, user) })
  get('app/article/articleinfo/queryRecommendListFromAppV3', recommended)
  guest.get('community/queryRecommendListFromApp', recommended)
  guest.get('community/queryLastListFromApp', ({ user, query }) => ({ list: posts.latest(query, user) }))

  guest.get('recruitment/offermanage/getOfferInfoRandom', () => {
    const skip = Math.floor(Math.random() * offers.count())
    return { offerInfo: offers.first({}, { skip }) ?? null }
  })
}

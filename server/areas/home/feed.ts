import type { OfferInfo } from '@domain/records'
import type { Area, GuestCall } from '../../api'

declare module '../../store' {
  interface Kinds {
    offerInfo: OfferInfo
  }
}

/** The community's posts as cards, the latest or the most worthwhile first, and what stands between them. */
export const feed: Area = ({ get, guest }, { store, now, posts, tutors }) => {
  const offers = store.records('offerInfo')

  const recommended = ({ user, query }: GuestCall<'community/queryRecommendListFromApp'>) => ({ list: posts.recommended(query, user) })
  get('app/article/articleinfo/queryRecommendListFromAppV3', recommended)
  guest.get('community/queryRecommendListFromApp', recommended)
  guest.get('community/queryLastListFromApp', ({ user, query }) => ({ list: posts.latest(query, user) }))

  get('app/tutor/tutorinfo/getRecommendTutor', () => {
    const shown = tutors.all()
    return { tutorInfo: shown[now().getDate() % (shown.length || 1)] ?? null }
  })
  get('app/tutor/tutorinfo/getRandomTutorEditorCvRelatePosition', () => ({ tutorInfo: tutors.all().sort(() => Math.random() - 0.5).slice(0, 3) }))

  guest.get('recruitment/offermanage/getOfferInfoRandom', () => {
    const all = offers.find()
    return { offerInfo: all[Math.floor(Math.random() * all.length)] ?? null }
  })
}

/*
 * Serves community posts page by page, either by date or by a score that falls with age. Both
 * orders start from the full list, sorted anew for each request, and only then is a page cut out
 * and turned into cards. Smaller routes pick a tutor, pick an offer and tell whether the user may
 * ask a question.
 */
import type { FeedItem, OfferInfo, Stored, TutorInfo } from '@domain/records'
import type { Area } from '../api'
import { parseLongDate } from '@domain/dates'
import { paged } from '../api'

/** A post as it is kept: its author and tutor by their ids. */
export interface Post extends Omit<FeedItem, 'userHome' | 'tutorInfo'> {
  homepageId: number
  tutorId: number
  /** An article that tells of an interview. */
  ifInterview?: 1
}

/**
 * In milliseconds, like the times that are subtracted in `worth`.
 */
const hour = 3_600_000

/** The community's posts as cards, the latest or the most worthwhile first. */
export const feed: Area = ({ get, guest }, { store, now, profiles }) => {
  const posts = store.records<Post>('post')
  const tutors = store.records<TutorInfo>('tutorInfo')
  const offers = store.records<OfferInfo>('offerInfo')
  const questions = store.records<Stored & { userId: number }>('questionInfo')

  const card = (post: Post): FeedItem => ({ ...post, userHome: profiles.records.get(post.homepageId), tutorInfo: tutors.get(post.tutorId) })

  function page(list: Post[], query: Record<string, string>) {
    // Cutting the page first means that authors and tutors are looked up only for the posts on it.
    const { records, ...rest } = paged(list, query)
    return { list: { ...rest, records: records.map(card) } }
  }

  /** What readers made of a post, worth less the older it is. */
  function worth({ helpNum, commentNum, gmtCreate }: Post) {
    // With 3 helpful votes and 2 comments the numerator is 8: about 0.32 when new, about 0.08
    // after a day. `Math.max` keeps a post dated in the future from giving a negative base, whose
    // power would be NaN and upset the sorting.
    const age = (now().getTime() - parseLongDate(gmtCreate)) / hour
    return (1 + helpNum + 2 * commentNum) / (Math.max(age, 0) + 12) ** 1.3
  }

  const latest = () => posts.find({}, { by: 'gmtCreate', latestFirst: true })
  // The score is computed once per post, not in each comparison. Sorting is stable, so equal
  // scores stay latest first.
  const recommended = () => latest().map(post => ({ post, worth: worth(post) })).sort((a, b) => b.worth - a.worth).map(({ post }) => post)

  get('app/article/articleinfo/queryRecommendListFromAppV3', ({ query }) => page(recommended(), query))
  guest.get('community/queryRecommendListFromApp', ({ query }) => page(recommended(), query))
  guest.get('community/queryLastListFromApp', ({ query }) => page(latest(), query))

  get('app/tutor/tutorinfo/getRecommendTutor', () => {
    const shown = tutors.find({ delFlag: 0 }).filter(({ status }) => status !== 4)
    // Changes with the day of the month: of 4 tutors, the 10th shows index 2. Without tutors the
    // answer is null.
    return { tutorInfo: shown[now().getDate() % (shown.length || 1)] ?? null }
  })

  guest.get('recruitment/offermanage/getOfferInfoRandom', () => {
    const all = offers.find()
    return { offerInfo: all[Math.floor(Math.random() * all.length)] ?? null }
  })

  get('app/project/questioninfo/checkAskQuestionFromCommunityNum', ({ user }) => ({ ifCanAsk: !!user.ifMember || questions.count({ userId: user.id }) < 1 }))
}

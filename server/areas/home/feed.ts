import type { ArticleInfo, OfferInfo, User } from '@domain/records'
import type { Area } from '../../api'
import { parseLongDate } from '@domain/dates'
import { paged } from '../../api'

const hour = 3_600_000

declare module '../../store' {
  interface Kinds {
    offerInfo: OfferInfo
  }
}

/** The community's articles as cards, the latest or the most worthwhile first. */
export const feed: Area = ({ get, guest }, { store, now, articles, reactions }) => {
  const tutors = store.records('tutorInfo')
  const offers = store.records('offerInfo')
  const questions = store.records('questionInfo')

  const page = (list: ArticleInfo[], query: Record<string, string>, user?: User) => ({ list: paged(list, query, article => articles.shown(article, user)) })

  /** What readers made of an article, worth less the older it is. */
  function worth({ id, gmtCreate }: ArticleInfo) {
    const { helpNum, commentNum } = reactions.to('article', id)
    const age = (now().getTime() - parseLongDate(gmtCreate)) / hour
    return (1 + helpNum + 2 * commentNum) / (Math.max(age, 0) + 12) ** 1.3
  }

  const latest = () => articles.records.find({ status: 1 }, { by: 'gmtCreate', latestFirst: true, limit: 500 })
  const recommended = () => latest().map(article => ({ article, worth: worth(article) })).sort((a, b) => b.worth - a.worth).map(({ article }) => article)

  get('app/article/articleinfo/queryRecommendListFromAppV3', ({ user, query }) => page(recommended(), query, user))
  guest.get('community/queryRecommendListFromApp', ({ query }) => page(recommended(), query))
  guest.get('community/queryLastListFromApp', ({ query }) => ({ list: articles.records.page({ status: 1 }, query, { by: 'gmtCreate', show: article => articles.shown(article) }) }))

  const shownTutors = () => tutors.find({ delFlag: 0 }).filter(({ status }) => status !== 4)
  get('app/tutor/tutorinfo/getRecommendTutor', () => {
    const shown = shownTutors()
    return { tutorInfo: shown[now().getDate() % (shown.length || 1)] ?? null }
  })
  get('app/tutor/tutorinfo/getRandomTutorEditorCvRelatePosition', () => ({ tutorInfo: shownTutors().sort(() => Math.random() - 0.5).slice(0, 3) }))

  guest.get('recruitment/offermanage/getOfferInfoRandom', () => {
    const all = offers.find()
    return { offerInfo: all[Math.floor(Math.random() * all.length)] ?? null }
  })

  get('app/project/questioninfo/checkAskQuestionFromCommunityNum', ({ user }) => ({ ifCanAsk: !!user.ifMember || questions.count({ userId: user.id }) < 1 }))
}

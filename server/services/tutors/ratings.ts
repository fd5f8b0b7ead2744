import type { TutorInfo } from '@domain/records'
import type { Provides } from '..'
import type { Store } from '../../store'
import type { Articles } from '../community/articles'
import type { Reactions } from '../community/reactions'
import type { Market } from './market'
import { addMonths, formatDate } from '@domain/dates'
import { gradeFor, scoresOf } from '@domain/tutors/rating'

declare module '..' {
  interface Services { ratings: Ratings }
}

export const provides: Provides = {
  ratings: ({ store, articles, market, reactions }) => new Ratings(store, articles, market, reactions),
}

/** How a tutor's months are rated, and the grade that follows. */
export class Ratings {
  constructor(
    private store: Store,
    private articles: Articles,
    private market: Market,
    private reactions: Reactions,
  ) {}

  /** The last month decides. */
  gradeOf(tutor: TutorInfo) {
    return gradeFor(this.month(tutor, 1).scores)
  }

  /** What a tutor has done that month, and what it comes to. */
  month(tutor: TutorInfo, monthsAgo: number) {
    const month = formatDate(addMonths(this.store.now(), -monthsAgo)).slice(0, 7)
    // Some samples have no account, and nobody writes as 0.
    const { userId = 0, photo, job, slogan, introduction, fileName, education, cities } = tutor
    const written = this.articles.records
      .find({ userId, status: 1 })
      .filter(({ gmtCreate }) => gmtCreate.startsWith(month))
    const offers = this.market.offersOf(tutor)
    const facts = [
      photo,
      job,
      slogan,
      introduction,
      fileName.length,
      education,
      cities.length,
      offers.length,
      offers.every(({ serviceDescribe }) => serviceDescribe),
    ]
    const { liked, collected } = this.reactions
    const activity = {
      viewNum: written.reduce((sum, { views }) => sum + views, 0),
      likeCollectNum: written.reduce((sum, { id }) => sum + liked.article.count(id) + collected.article.count(id), 0),
      answerNum: this.store
        .records('questionReply')
        .find({ userId, ifReply: 1 })
        .filter(({ gmtReply }) => gmtReply.startsWith(month))
        .length,
      createArticleNum: written.length,
    }
    const scores = scoresOf({
      ...activity,
      evaluateAvg: this.market.figuresOf(tutor).evaluateAvg,
      told: facts.filter(Boolean).length / facts.length,
      kinds: new Set(offers.map(({ categoryId }) => categoryId)).size,
    })
    return { activity, scores, ifPerfectTutorInfo: facts.every(Boolean) }
  }
}

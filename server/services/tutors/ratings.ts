import type { TutorInfo } from '@domain/records'
import type { Provides, Services } from '..'
import { addMonths, formatDate } from '@domain/dates'
import { gradeFor, scoresOf } from '@domain/tutors/rating'
import { Since } from '../../store'

declare module '..' {
  interface Services { ratings: Ratings }
}

export const provides: Provides = {
  ratings: services => new Ratings(services),
}

/** How a tutor's months are rated, and the grade that follows. */
export class Ratings {
  constructor(private services: Pick<Services, 'articles' | 'reactions' | 'store' | 'tutorMarket'>) {}

  /** The last month decides. */
  gradeOf(tutor: TutorInfo) {
    return gradeFor(this.month(tutor, 1).scores)
  }

  /** What a tutor's page and services should tell, and whether they do. */
  private told({ photo, job, slogan, introduction, fileName, education, cities, ...tutor }: TutorInfo) {
    const offers = this.services.tutorMarket.offersOf(tutor)
    return [
      photo,
      job,
      slogan,
      introduction,
      fileName.length,
      education,
      cities.length,
      offers.length,
      offers.every(({ serviceDescribe }) => serviceDescribe),
    ].map(Boolean)
  }

  hasToldAll(tutor: TutorInfo) {
    return this.told(tutor).every(Boolean)
  }

  /** What a tutor has written in a month, and what it comes to with all that buyers say and read of them today. */
  month(tutor: TutorInfo, monthsAgo: number) {
    const month = formatDate(addMonths(this.services.store.now(), -monthsAgo)).slice(0, 7)
    // Some samples have no account, and nobody writes as 0.
    const { userId = 0 } = tutor
    const written = this.services.articles.records
      .find({ userId, status: [1, 3], gmtCreate: new Since(month) })
      // Whoever corrects what others have read loses nothing while it is in review.
      .filter(({ gmtCreate, status, gmtPublish }) => gmtCreate.startsWith(month) && (status === 1 || gmtPublish))
    const { liked, collected } = this.services.reactions
    const activity = {
      viewNum: written.reduce((sum, { views }) => sum + views, 0),
      likeCollectNum: written.reduce((sum, { id }) => sum + liked.article.count(id) + collected.article.count(id), 0),
      answerNum: this.services.store
        .records('questionReply')
        .find({ userId, ifReply: [1, -3], gmtReply: new Since(month) })
        .filter(({ gmtReply }) => gmtReply.startsWith(month))
        .length,
      createArticleNum: written.length,
    }
    const told = this.told(tutor)
    const scores = scoresOf({
      ...activity,
      evaluateAvg: this.services.tutorMarket.figuresOf(tutor).evaluateAvg,
      told: told.filter(Boolean).length / told.length,
      kinds: new Set(this.services.tutorMarket.offersOf(tutor).map(({ categoryId }) => categoryId)).size,
    })
    return { activity, scores }
  }
}

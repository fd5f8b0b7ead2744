import type { TutorInfo } from '@domain/records'
import type { Provides, Services } from '..'
import { answerStates, articleStates } from '@domain/community/states'
import { addMonths, formatDate } from '@domain/dates'
import { gradeFor, ratingScores } from '@domain/tutors/rating'
import { Since } from '../../store'

declare module '..' {
  interface Services { ratings: Ratings }
}

export const provides: Provides = {
  ratings: services => new Ratings(services),
}

/** Monthly ratings of tutors, and the grade that follows from them. */
export class Ratings {
  constructor(private services: Pick<Services, 'articles' | 'reactions' | 'store' | 'tutorMarket'>) {}

  /** The tutor's grade, which depends only on the last month. */
  gradeOf(tutor: TutorInfo) {
    return gradeFor(this.month(tutor, 1).scores)
  }

  /** For each part of a tutor's profile and offers, whether it is filled in. */
  private filledParts({ photo, job, slogan, introduction, fileName, education, cities, ...tutor }: TutorInfo) {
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

  isProfileComplete(tutor: TutorInfo) {
    return this.filledParts(tutor).every(Boolean)
  }

  /** What a tutor has written in a month, and the resulting scores. Readers and evaluations are counted up to today. */
  month(tutor: TutorInfo, monthsAgo: number) {
    const month = formatDate(addMonths(this.services.store.now(), -monthsAgo)).slice(0, 7)
    // Some sample tutors have no account. User 0 doesn't exist, so no texts are found for them.
    const { userId = 0 } = tutor
    const written = this.services.articles.records
      .find({ userId, status: [articleStates.published, articleStates.inReview], gmtCreate: new Since(month) })
      // A published article still counts while a correction of it is in review.
      .filter(({ gmtCreate, status, gmtPublish }) =>
        gmtCreate.startsWith(month) && (status === articleStates.published || gmtPublish))
    const { liked, collected } = this.services.reactions
    const activity = {
      viewNum: written.reduce((sum, { views }) => sum + views, 0),
      likeCollectNum: written.reduce((sum, { id }) => sum + liked.article.count(id) + collected.article.count(id), 0),
      answerNum: this.services.store
        .records('questionReply')
        .find({ userId, ifReply: [answerStates.published, answerStates.hidden], gmtReply: new Since(month) })
        .filter(({ gmtReply }) => gmtReply.startsWith(month))
        .length,
      createArticleNum: written.length,
    }
    const parts = this.filledParts(tutor)
    const scores = ratingScores({
      ...activity,
      evaluateAvg: this.services.tutorMarket.figuresOf(tutor).evaluateAvg,
      completeness: parts.filter(Boolean).length / parts.length,
      kinds: new Set(this.services.tutorMarket.offersOf(tutor).map(({ categoryId }) => categoryId)).size,
    })
    return { activity, scores }
  }
}

import type { Stored, TutorInfo } from '@domain/records'
import type { TutorRateInfo, TutorScores } from '@domain/tutors/rating'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import { addMonths, formatDate, parseLongDate } from '@domain/dates'
import { gradeFor, scoresOf } from '@domain/tutors/rating'

/** What a tutor has done in a month. */
type Activity = Pick<TutorRateInfo, 'viewNum' | 'likeCollectNum' | 'answerNum' | 'createArticleNum'>

/** How a month stood as it ended. */
interface TutorMonth extends Stored { tutorId: number, month: string, activity: Activity, scores: TutorScores }

declare module '../../store' {
  interface Kinds { tutorMonth: TutorMonth }
}

declare module '..' {
  interface Services { ratings: Ratings }
}

export const provides: Provides = {
  ratings: services => new Ratings(services),
}

/** Deadlines go by numbers: that of "2026-03" is 202603. */
const numberOf = (month: string) => Number(month.replace('-', ''))
const monthOf = (number: number) => `${number}`.replace(/(?=..$)/, '-')
const after = (month: string) => formatDate(addMonths(new Date(parseLongDate(`${month}-01`)), 1)).slice(0, 7)

const nothing: Activity = { viewNum: 0, likeCollectNum: 0, answerNum: 0, createArticleNum: 0 }

/** What it builds on. */
type Needed = Pick<
  Services,
  | 'articles' | 'deadlines' | 'reactions' | 'store' | 'tutorMarket' | 'tutors'
>

/** How a tutor's months are rated, and the grade that follows. */
export class Ratings {
  private months: Records<TutorMonth>

  constructor(private services: Needed) {
    const { store, deadlines } = services
    this.months = store.records('tutorMonth')
    deadlines.on('tutorMonth', number => this.keep(monthOf(number)))
  }

  /** The last month decides. */
  gradeOf(tutor: TutorInfo) {
    return gradeFor(this.month(tutor, 1).scores)
  }

  /** "2026-02" in March, for 1. */
  private before(monthsAgo: number) {
    return formatDate(addMonths(this.services.store.now(), -monthsAgo)).slice(0, 7)
  }

  /** What a tutor has done in a month that is over, and what it came to. Whoever is new has no such month. */
  month({ id: tutorId }: TutorInfo, monthsAgo: number): Pick<TutorMonth, 'activity' | 'scores'> {
    return this.months.first({ tutorId, month: this.before(monthsAgo) }) ?? {
      activity: nothing,
      scores: scoresOf({ ...nothing, evaluateAvg: 0, told: 0, kinds: 0 }),
    }
  }

  /** Two months are shown, and one of them counts: where there are no scores yet, they are those of today. */
  begin() {
    this.keep(this.before(2))
    this.keep(this.before(1))
  }

  /** A month is over: whatever becomes of its articles and evaluations, it keeps its scores. The next one follows. */
  private keep(month: string) {
    this.months.insertAll(
      this.services.tutors.all().map(tutor => ({ tutorId: tutor.id, month, ...this.rate(tutor, month) })),
    )
    const next = after(month)
    this.services.deadlines.clear('tutorMonth', numberOf(month))
    this.services.deadlines.set('tutorMonth', numberOf(next), new Date(parseLongDate(`${after(next)}-01`)))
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

  private rate(tutor: TutorInfo, month: string) {
    // Some samples have no account, and nobody writes as 0.
    const { userId = 0 } = tutor
    const written = this.services.articles.records
      .find({ userId, status: 1 })
      .filter(({ gmtCreate }) => gmtCreate.startsWith(month))
    const { liked, collected } = this.services.reactions
    const activity = {
      viewNum: written.reduce((sum, { views }) => sum + views, 0),
      likeCollectNum: written.reduce((sum, { id }) => sum + liked.article.count(id) + collected.article.count(id), 0),
      answerNum: this.services.store
        .records('questionReply')
        .find({ userId, ifReply: 1 })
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

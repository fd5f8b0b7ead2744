import type { TutorInfo, User } from '@domain/records'
import type { TutorRateInfo } from '@domain/tutors/rating'
import type { Area } from '../../api'
import { addMonths, formatDate } from '@domain/dates'
import { scoresOf } from '@domain/tutors/rating'

/** How a tutor's months are rated, and what would make the next one better. */
export const tutorRating: Area = (
  { get },
  { store, now, articles, courses, earnings, invitations, market, profiles, reactions, tutors, work },
) => {
  const answers = store.records('questionReply')

  function rate(user: User, tutor: TutorInfo, monthsAgo: number): TutorRateInfo {
    const month = formatDate(addMonths(now(), -monthsAgo)).slice(0, 7)
    const written = articles.records
      .find({ userId: user.id, status: 1 })
      .filter(({ gmtCreate }) => gmtCreate.startsWith(month))
    const offers = market.offersOf(tutor)
    const { photo, job, slogan, introduction, fileName, education, cities } = tutor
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
    const activity = {
      viewNum: written.reduce((sum, { views }) => sum + views, 0),
      likeCollectNum: written.reduce(
        (sum, { id }) => sum + reactions.liked.article.count(id) + reactions.collected.article.count(id),
        0,
      ),
      answerNum: answers
        .find({ userId: user.id, ifReply: 1 })
        .filter(({ gmtReply }) => gmtReply.startsWith(month))
        .length,
      createArticleNum: written.length,
    }
    return {
      ...activity,
      ...scoresOf({
        ...activity,
        evaluateAvg: market.figuresOf(tutor).evaluateAvg,
        told: facts.filter(Boolean).length / facts.length,
        kinds: new Set(offers.map(({ categoryId }) => categoryId)).size,
      }),
      grade: tutor.grade,
      noEvaluationServiceNum: work.records.count({ tutorId: tutor.id, serviceStatus: 2 }),
      ifKol: user.ifKol,
      accumulatedIncome: earnings.rewards(user),
      inviteUserNum: invitations.friends(user).length,
      ifChatService: offers.some(({ serviceType }) => serviceType === 2),
      onlineCourseNum: courses.byTutor(tutor.id).length,
      // There is no training yet.
      overCourseNum: 2,
      ifPerfectHomepage: profiles.isComplete(user),
      ifPerfectTutorInfo: facts.every(Boolean),
    }
  }

  get('app/tutor/tutorinfo/getTutorRateInfo', ({ user }) => {
    const tutorInfo = tutors.of(user) ?? null
    return {
      tutorInfo,
      tutorRateInfo: tutorInfo && rate(user, tutorInfo, 1),
      tutorRateInfoLast: tutorInfo && rate(user, tutorInfo, 2),
    }
  })
}

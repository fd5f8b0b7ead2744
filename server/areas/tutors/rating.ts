/*
 * Builds the figures by which tutors see how they are doing, for one month ago and for two months
 * ago. `rate` joins the activity and scores of the month with counts from the other services, and
 * derives the grade from the same scores. Users who aren't tutors get null in place of the
 * figures.
 */
import type { TutorInfo, User } from '@domain/records'
import type { TutorRateInfo } from '@domain/tutors/rating'
import type { Area } from '../../api'
import { isQuestion } from '@domain/tutors/items'
import { itemStates } from '@domain/tutors/itemStates'
import { gradeFor } from '@domain/tutors/rating'

/** The ratings of a tutor's last two months. */
export const tutorRating: Area = (
  { get },
  { courses, earnings, invitations, tutorMarket, profiles, ratings, tutors, tutorWork },
) => {
  function rate(user: User, tutor: TutorInfo, monthsAgo: number): TutorRateInfo {
    const { activity, scores } = ratings.month(tutor, monthsAgo)
    // The month affects `activity`, `scores` and the grade. The other figures are read without it,
    // so both ratings in one answer show them alike.
    return {
      ...activity,
      ...scores,
      grade: gradeFor(scores),
      noEvaluationServiceNum: tutorWork.records.count({ tutorId: tutor.id, serviceStatus: itemStates.confirmed }),
      ifKol: user.ifKol,
      accumulatedIncome: earnings.rewards(user),
      inviteUserNum: invitations.friends(user).length,
      ifChatService: tutorMarket.offersOf(tutor).some(isQuestion),
      onlineCourseNum: courses.byTutor(tutor.id).length,
      // A placeholder: there is no training for tutors yet.
      overCourseNum: 2,
      ifPerfectHomepage: profiles.isComplete(user),
      ifPerfectTutorInfo: ratings.isProfileComplete(tutor),
    }
  }

  get('app/tutor/tutorinfo/getTutorRateInfo', ({ user }) => {
    // With null, the `&&` below skip `rate` and pass the null on, which keeps the fields in the
    // JSON.
    const tutorInfo = tutors.of(user) ?? null
    return {
      ifRate: !!tutorInfo,
      tutorInfo,
      tutorRateInfo: tutorInfo && rate(user, tutorInfo, 1),
      tutorRateInfoLast: tutorInfo && rate(user, tutorInfo, 2),
    }
  })
}

import type { TutorInfo, User } from '@domain/records'
import type { TutorRateInfo } from '@domain/tutors/rating'
import type { Area } from '../../api'
import { itemStates } from '@domain/tutors/itemStates'
import { gradeFor } from '@domain/tutors/rating'

/** How a tutor's months are rated, and what would make the next one better. */
export const tutorRating: Area = (
  { get },
  { courses, earnings, invitations, tutorMarket, profiles, ratings, tutors, tutorWork },
) => {
  function rate(user: User, tutor: TutorInfo, monthsAgo: number): TutorRateInfo {
    const { activity, scores } = ratings.month(tutor, monthsAgo)
    return {
      ...activity,
      ...scores,
      grade: gradeFor(scores),
      noEvaluationServiceNum: tutorWork.records.count({ tutorId: tutor.id, serviceStatus: itemStates.confirmed }),
      ifKol: user.ifKol,
      accumulatedIncome: earnings.rewards(user),
      inviteUserNum: invitations.friends(user).length,
      ifChatService: tutorMarket.offersOf(tutor).some(({ serviceType }) => serviceType === 2),
      onlineCourseNum: courses.byTutor(tutor.id).length,
      // There is no training yet.
      overCourseNum: 2,
      ifPerfectHomepage: profiles.isComplete(user),
      ifPerfectTutorInfo: ratings.hasToldAll(tutor),
    }
  }

  get('app/tutor/tutorinfo/getTutorRateInfo', ({ user }) => {
    const tutorInfo = tutors.of(user) ?? null
    return {
      ifRate: !!tutorInfo,
      tutorInfo,
      tutorRateInfo: tutorInfo && rate(user, tutorInfo, 1),
      tutorRateInfoLast: tutorInfo && rate(user, tutorInfo, 2),
    }
  })
}

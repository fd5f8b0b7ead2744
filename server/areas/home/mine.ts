import type { Stored } from '@domain/records'
import type { Area } from '../../api'
import { addMonths, formatDate } from '@domain/dates'
import { shownUser } from '../../services/people/users'

type Owned = Stored & { userId: number }

declare module '../../store' {
  interface Kinds {
    schedule: Owned
  }
}

/** The user's own centre: who they are there, and how much of everything is theirs. */
export const mine: Area = ({ get }, { store, now, articles, catalogue, courses, profiles, coupons, earnings, invitations, reactions, jobs, tutors }) => {
  const answers = store.records('questionReply')
  const questions = store.records('questionInfo')
  const deliveries = store.records('jobsDelivery')
  const invited = store.records('interviewInvitation')
  const schedule = store.records('schedule')

  get('app/user/getUserHomepageAndAiPointInfo', ({ user }) => ({ user: shownUser(user), userDesId: user.userDesId, userHomepageVo: profiles.of(user) }))

  get('app/user/userhomepage/getMyCenterInfo', ({ user }) => {
    const userId = user.id
    return {
      articleNum: articles.records.count({ userId, status: 1, from: 1 }),
      interviewNum: articles.records.count({ userId, status: 1, from: 3 }),
      answerNum: answers.count({ userId, ifReply: 1 }),
      questionNum: questions.count({ userId, status: [0, 1] }),
      draftNum: articles.records.count({ userId, status: 0 }),
      deliveryNum: deliveries.count({ userId }),
      collectNum: catalogue.collected.of(user).length + reactions.collectedBy(user).length + jobs.collected.of(user).length + courses.collected.of(user).length,
      newInterview: invited.count({ userId, ifRead: 0 }) > 0,
      scheduleNum: schedule.count({ userId }),
      couponNum: coupons.usable(user).length,
    }
  })

  get('app/tutor/tutorinfo/getTutorRateInfo', ({ user }) => {
    const tutorInfo = tutors.of(user) ?? null
    const lastMonth = formatDate(addMonths(now(), -1)).slice(0, 7)
    const own = articles.records.find({ userId: user.id, status: 1 }).filter(({ gmtCreate }) => gmtCreate.startsWith(lastMonth))
    return {
      tutorInfo,
      // Orders and commissions begin to count with their own pages.
      tutorRateInfo: tutorInfo && {
        noEvaluationServiceNum: 0,
        viewNum: own.reduce((sum, { views }) => sum + views, 0),
        likeCollectNum: own.reduce((sum, { id }) => sum + reactions.liked.article.count(id) + reactions.collected.article.count(id), 0),
        answerNum: answers.find({ userId: user.id, ifReply: 1 }).filter(({ gmtReply }) => gmtReply.startsWith(lastMonth)).length,
        createArticleNum: own.length,
        ifKol: user.ifKol,
        accumulatedIncome: earnings.rewards(user),
        inviteUserNum: invitations.friends(user).length,
        ifChatService: false,
        onlineCourseNum: courses.byTutor(tutorInfo.id).length,
        overCourseNum: 0,
        ifPerfectHomepage: profiles.isComplete(user),
      },
    }
  })
}

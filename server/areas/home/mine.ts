import type { Area } from '../../api'
import { formatDate } from '@domain/dates'
import { shownUser } from '../../services/people/users'

/** The user's own centre: who they are there, and how much of everything is theirs. */
export const mine: Area = (
  { get },
  { store, articles, catalogue, courses, profiles, coupons, reactions, jobs, now, work },
) => {
  const answers = store.records('questionReply')
  const questions = store.records('questionInfo')
  const deliveries = store.records('jobsDelivery')
  const invited = store.records('interviewInvitation')

  get('app/user/getUserHomepageAndAiPointInfo', ({ user }) => ({
    user: shownUser(user),
    userDesId: user.userDesId,
    userHomepageVo: profiles.of(user),
  }))

  get('app/user/userhomepage/getMyCenterInfo', ({ user }) => {
    const userId = user.id
    const today = work.tasks(user, formatDate(now()))
    return {
      articleNum: articles.records.count({ userId, status: 1, from: 1 }),
      interviewNum: articles.records.count({ userId, status: 1, from: 3 }),
      answerNum: answers.count({ userId, ifReply: 1 }),
      questionNum: questions.count({ userId, status: [0, 1] }),
      draftNum: articles.records.count({ userId, status: 0 }),
      deliveryNum: deliveries.count({ userId }),
      collectNum:
        catalogue.collected.of(user).length
        + reactions.collectedBy(user).length
        + jobs.collected.of(user).length
        + courses.collected.of(user).length,
      newInterview: invited.count({ userId, ifRead: 0 }) > 0,
      scheduleNum: today.timed.length + today.open.length,
      couponNum: coupons.usable(user).length,
    }
  })
}

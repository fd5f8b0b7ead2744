import type { CollectNums } from '@domain/calls/home'
import type { User } from '@domain/records'
import type { Area } from '../../api'
import { answerStates, articleKinds, articleStates, questionStates } from '@domain/community/states'
import { formatDate } from '@domain/dates'
import { interviewStates } from '@domain/jobs/states'
import { shownUser } from '../../services/people/users'

/** The "mine" tab: the user's profile, and how many posts, orders, coupons and so on they have. */
export const mine: Area = ({ get }, services) => {
  const { jobApplications, appointments, articles, camps, catalogue, coupons, courses } = services
  const { positions, now, posts, profiles, projects, questions } = services

  /** How many items of each kind a user has collected, without items that aren't public any more. */
  const collectNums = (user: User): CollectNums => ({
    template: catalogue.collectedBy(user).length,
    post: posts.collectedBy(user).length,
    course: courses.collected.numberOf(user),
    position: positions.collected.numberOf(user),
    project: camps.collected.numberOf(user) + projects.collected.numberOf(user),
  })
  get('app/user/userhomepage/getMyCollectNums', ({ user }) => ({ nums: collectNums(user) }))

  get('app/user/getUserHomepageAndAiPointInfo', ({ user }) => ({
    user: shownUser(user),
    userDesId: user.userDesId,
    userHomepageVo: profiles.of(user),
  }))

  get('app/user/userhomepage/getMyCenterInfo', ({ user }) => {
    const userId = user.id
    const today = appointments.tasks(user, formatDate(now()))
    return {
      articleNum: articles.records.count({ userId, status: articleStates.published, from: articleKinds.article }),
      interviewNum: articles.records.count({ userId, status: articleStates.published, from: articleKinds.experience }),
      // Also counts answers whose question the staff have taken down, because their author can still see them.
      answerNum: questions.answers.count({ userId, ifReply: [answerStates.published, answerStates.hidden] }),
      questionNum: questions.records.count({ userId, status: [questionStates.rejected, questionStates.open] }),
      draftNum: articles.records.count({ userId, status: articleStates.draft }),
      sumPlayTime: courses.studies.sum({ userId }, 'playTime'),
      deliveryNum: jobApplications.records.count({ userId }),
      collectNum: Object.values(collectNums(user)).reduce((sum, count) => sum + count, 0),
      newInterview: jobApplications.interviewsOf(user, interviewStates.upcoming).some(({ ifRead }) => !ifRead),
      scheduleNum: today.timed.length + today.open.length,
      couponNum: coupons.usable(user).length,
    }
  })
}

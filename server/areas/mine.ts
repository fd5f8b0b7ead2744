/*
 * Answers three reads for the signed-in user: their profile, the counters of their centre, and
 * last month's figures for tutors. Everything is computed from the stored records at each request,
 * so no counter has to be kept in step. Posts are found by the id of the user's homepage, and the
 * other records by user id, so the two ids mustn't be mixed up.
 */
import type { Stored } from '@domain/records'
import type { Area } from '../api'
import type { Post } from './feed'
import { addMonths, formatDate } from '@domain/dates'
import { shownUser } from '../services/users'

type Owned = Stored & { userId: number }

/** The user's own centre: who they are there, and how much of everything is theirs. */
export const mine: Area = ({ get }, { store, now, profiles, coupons, invitations }) => {
  const posts = store.records<Post>('post')
  const questions = store.records<Owned>('questionInfo')
  const drafts = store.records<Owned>('articleDraft')
  const deliveries = store.records<Owned>('jobsDelivery')
  const collected = store.records<Owned>('collect')
  const invited = store.records<Owned & { ifRead: 0 | 1 }>('interviewInvitation')
  const schedule = store.records<Owned>('schedule')
  const tutors = store.records<Owned>('tutorInfo')

  get('app/user/getUserHomepageAndAiPointInfo', ({ user }) => ({ user: shownUser(user), userDesId: user.userDesId, userHomepageVo: profiles.of(user) }))

  get('app/user/userhomepage/getMyCenterInfo', ({ user }) => {
    const userId = user.id
    const homepageId = profiles.of(user).id
    // Articles need `ifInterview` to be null, so an interview counts in `interviewNum` but not in
    // `articleNum` as well.
    return {
      articleNum: posts.count({ homepageId, type: 0, ifInterview: null }),
      interviewNum: posts.count({ homepageId, ifInterview: 1 }),
      answerNum: posts.count({ homepageId, type: 1 }),
      questionNum: questions.count({ userId }),
      draftNum: drafts.count({ userId }),
      deliveryNum: deliveries.count({ userId }),
      collectNum: collected.count({ userId }),
      newInterview: invited.count({ userId, ifRead: 0 }) > 0,
      scheduleNum: schedule.count({ userId }),
      couponNum: coupons.usable(user).length,
    }
  })

  get('app/tutor/tutorinfo/getTutorRateInfo', ({ user }) => {
    // Without a tutor record this is null, and the `&&` below makes `tutorRateInfo` null, too.
    const tutorInfo = tutors.first({ userId: user.id }) ?? null
    // Keeps year and month, such as 2025-02 during March 2025, to compare with the start of
    // `gmtCreate`.
    const lastMonth = formatDate(addMonths(now(), -1)).slice(0, 7)
    // Selects posts by the month of their creation. The sums below are therefore the total views
    // and likes of last month's posts, not those that older posts gained in that month.
    const own = posts.find({ homepageId: profiles.of(user).id }).filter(({ gmtCreate }) => gmtCreate.startsWith(lastMonth))
    return {
      tutorInfo,
      // Orders, courses and commissions begin to count with their own pages.
      tutorRateInfo: tutorInfo && {
        noEvaluationServiceNum: 0,
        viewNum: own.reduce((sum, { views }) => sum + views, 0),
        likeCollectNum: own.reduce((sum, { helpNum }) => sum + helpNum, 0),
        answerNum: own.filter(({ type }) => type === 1).length,
        createArticleNum: own.filter(({ type }) => type === 0).length,
        ifKol: user.ifKol,
        accumulatedIncome: 0,
        inviteUserNum: invitations.friends(user).length,
        ifChatService: false,
        onlineCourseNum: 0,
        overCourseNum: 0,
        ifPerfectHomepage: profiles.isComplete(user),
      },
    }
  })
}

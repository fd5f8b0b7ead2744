/*
 * Handles following, the search for members and the lists of people invited to answer a question.
 * Members are described by communityMembers for the current reader. Closed accounts are kept out
 * at each entrance: following one is refused, recommended ones are skipped, and the search only
 * covers open accounts. The invited are read from the stored invitation messages, so these lists
 * show who was really asked.
 */
import type { MessageInfo, User } from '@domain/records'
import type { Area, GuestCall } from '../../api'
import type { PageQuery } from '../../utils/pagination'
import { Refusal, requireOwn } from '../../refusals'
import { Containing } from '../../store'
import { paginate } from '../../utils/pagination'

/** Members of the community: following, searching, and invitations to answer questions. */
export const people: Area = ({ get, post, guest }, services) => {
  const { bank, follows, communityMembers, messages, profiles, questions, tutors } = services

  /** Whether the member exists and hasn't closed their account. */
  const isMember = (userId: number) => profiles.records.first({ userId })?.ifLogOff === 0

  post('app/user/userhomepage/addFollow', ({ user, body }) => {
    if (!isMember(body.followUserId))
      throw new Refusal('该用户已注销', 404)
    follows.add(user, body.followUserId)
  })
  post('app/user/userhomepage/cancelFollow', ({ user, body }) => follows.remove(user, body.followUserId))

  // Recommends members to users who don't follow anybody yet.
  get('app/article/articleinfo/getFollowUserList', ({ user }) => {
    // Following a single member is enough to end the recommendations.
    if (follows.followingCount(user))
      return { ifShowFollowDialog: false, userHomepageVoList: [] }
    // Each member starts out as selected. The client sends the list back to
    // addFollowFromRecommendList, which follows those that still have ifFollow set.
    const userHomepageVoList = communityMembers.recommended(user, 8).map(member => ({ ...member, ifFollow: true }))
    return { ifShowFollowDialog: userHomepageVoList.length > 0, userHomepageVoList }
  })

  post('app/user/userhomepage/addFollowFromRecommendList', ({ user, body: { userHomepageVoList } }) => {
    // Accounts that were closed meanwhile are skipped.
    userHomepageVoList
      .filter(({ userId, ifFollow }) => ifFollow && isMember(userId))
      .forEach(({ userId }) => follows.add(user, userId))
  })

  // Serves guests and signed-in members alike. A guest has no user, so the members are then
  // described for nobody in particular.
  const search = ({ user, query }: GuestCall<'user/userhomepage/queryUserListBySearch'>) => ({
    list: profiles.records.page({ ifLogOff: 0, name: new Containing(query.keywords) }, query, {
      show: profile => communityMembers.member(profile, user),
    }),
  })
  guest.get('user/userhomepage/queryUserListBySearch', search)
  get('app/user/userhomepage/queryUserListBySearchLogin', search)

  // The author of a question sees who was invited to answer it.
  const answerers = (user: User, query: PageQuery & { questionId: number }) => {
    // Refuses anyone but the author of the question before a message is read.
    const { id: linkId } = requireOwn(questions.records.get(query.questionId), user)
    const show = ({ id, userId }: MessageInfo) => ({
      id,
      userHomepageVo: communityMembers.member({ userId }, user),
      tutorInfo: tutors.of({ id: userId }),
    })
    // Oldest first, which keeps the order of the invitations, so a teacher who was invited first
    // also leads the list.
    return messages.records.page({ linkId, kind: 'invitation' }, query, { latestFirst: false, show })
  }

  // With an interviewId the people are suggested for a question from the bank. Otherwise they are
  // those already invited to a community question.
  get('app/project/questioninfo/getQuestionRecommendListByQuestionIdV2', ({ user, query }) => ({
    page: query.interviewId
      ? paginate(services.answerers.suggest(bank.get(query.interviewId, user), user), query)
      : answerers(user, query),
  }))

  get('app/project/questioninfo/getQuestionAndRecommendByQuestionIdV2', ({ user, query }) => {
    // The limit of 8 overrides one in the query because it is spread last. replyNum is the total
    // of all invitations, so it can exceed the number of records sent.
    const { records, total } = answerers(user, { ...query, limit: 8 })
    const question = questions.open(query.questionId, user)
    return { questionInfo: { ...questions.shown(question, [], user), questionReplyList: records, replyNum: total } }
  })
}

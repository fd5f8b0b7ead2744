/*
 * Declares the calls for messages, following and finding members, profiles with their articles and
 * questions, and the people invited to answer a question. Several of them take an optional
 * `userId`. Only a missing or null one counts as omitted: `id` accepts '' and turns it into 0, so
 * `optional` never gets to treat it as missing.
 */
import type { All, ListPage } from '.'
import type { AnsweredQuestion, Member, Question, ShownMessage, TutorInfo, WholeProfile, Work } from '../records'
import { aliases, bool, get, id, list, number, optional, paging, post, textUpTo } from '.'

/**
 * Shared by both calls that suggest members to follow. `addFollowFromRecommendList` takes a list
 * under the same name, but keeps only `userId` and `ifFollow` of each entry. A missing `ifFollow`
 * is read as false.
 */
interface RecommendedMembers { ifShowFollowDialog: boolean, userHomepageVoList: Member[] }

/** A member or tutor who was invited to answer a question. */
export interface Answerer { id: number, userHomepageVo?: Member, tutorInfo?: TutorInfo }
/**
 * Search keywords are cut to 50 characters, not refused. `messageType` has no default: if it is
 * missing, `number` throws and the request is refused.
 */
const communityPeopleCalls = {
  'app/messageinfo/getUserMessageNoRead': get().gives<{ userMessageTypeNum: { [k: string]: number } }>(),
  'app/messageinfo/queryMessageListByType': get({ ...paging, messageType: number }).gives<{ page: ListPage<ShownMessage> }>(),
  'app/messageinfo/queryMessageListBySystem': get(paging).gives<{ page: ListPage<ShownMessage> }>(),

  'app/user/userhomepage/addFollow': post({ followUserId: id }),
  'app/user/userhomepage/cancelFollow': post({ followUserId: id }),
  'app/user/userhomepage/addFollowFromRecommendList': post({ userHomepageVoList: list({ userId: id, ifFollow: bool }) }),
  'app/article/articleinfo/getFollowUserListIndex': get().gives<RecommendedMembers>(),
  'app/article/articleinfo/getFollowUserList': get().gives<RecommendedMembers>(),
  'user/userhomepage/queryUserListBySearch': get({ ...paging, keywords: textUpTo(50) }).gives<{ list: ListPage<Member> }>(),
  'app/user/userhomepage/queryUserListBySearchLogin': get({ ...paging, keywords: textUpTo(50) }).gives<{ list: ListPage<Member> }>(),

  'app/user/userhomepage/getUserHomepageInfoByUserId': get({ userId: optional(id) }).gives<{
    /**
     * `tutorId` is '' and not null if there is none, and `userHomepageVo` can be absent, so check
     * both before use.
     */
    userVo: { userHomepageVo?: WholeProfile, tutorId: number | '', fansNum: number, followNum: number }
  }>(),
  'app/article/articleinfo/selStateNumV2': get({ userId: optional(id) }).gives<{
    /** The numbers of articles in each state, from 0 to 3. */
    stateNum0: number
    stateNum1: number
    stateNum2: number
    stateNum3: number
    /**
     * The question list calls below return this counter and the next two under the same names, so
     * rename them together.
     */
    noAnswerNum: number
    answerNum: number
    answerDraftNum: number
    askQuestionNum: number
  }>(),
  'article/articleinfo/queryPageByUserId': get({ ...paging, userId: optional(id), status: optional(number) }).gives<{ list: ListPage<Work> }>(),
  ...aliases(
    ['project/questioninfo/getUserQuestionListByUserIdQueryPageV2', 'project/questioninfo/getUserQuestionListByUserIdQueryPage'] as const,
    get({ ...paging, userId: optional(id), ifReply: optional(number) })
      .gives<{ list: ListPage<AnsweredQuestion>, noAnswerNum: number, answerNum: number, answerDraftNum: number }>(),
  ),
  'project/questioninfo/getMyQuestionListV2': get({ ...paging, userId: optional(id) }).gives<{ list: ListPage<Question> }>(),

  'app/project/questioninfo/getQuestionAndRecommendByQuestionIdV2': get({ questionId: id }).gives<{
    /**
     * The original list has to be removed with `Omit` first. A plain intersection would demand
     * entries that are both answers and `Answerer` objects.
     */
    questionInfo: Omit<Question, 'questionReplyList'> & { questionReplyList: Answerer[] }
  }>(),
  /** Who was invited to answer a question, or an interview question if there is an `interviewId`. */
  'app/project/questioninfo/getQuestionRecommendListByQuestionIdV2': get({
    ...paging,
    questionId: id,
    interviewId: optional(id),
  }).gives<{ page: ListPage<Answerer> }>(),
}
export default communityPeopleCalls

declare module '.' {
  interface Calls extends All<typeof communityPeopleCalls> {}
}

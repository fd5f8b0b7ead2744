/*
 * Gives the reply shape of the calls around people in the community: their messages, whom they
 * follow, their profiles and works, and who was asked to answer a question. Paths are the keys,
 * and `void` marks calls that bring no data. Longer lists come as a `ListPage`, while recommended
 * members come as a plain array.
 */
import type { ListPage } from '.'
import type { AnsweredQuestion, Member, Question, ShownMessage, TutorInfo, WholeProfile, Work } from '../records'

/**
 * Both calls for recommended members give this. The flag is sent beside the list, so the list's
 * length doesn't stand in for it.
 */
interface Recommended { ifShowFollowDialog: boolean, userHomepageVoList: Member[] }
/** Who was asked to answer a question: a member or a tutor. */
export interface Answerer { id: number, userHomepageVo?: Member, tutorInfo?: TutorInfo }

/**
 * Some entries need care. `tutorId` is '' rather than null when it has no number, and
 * `userHomepageVo` beside it can be absent. `questionReplyList` is taken out of `Question` before
 * it is added again, because a plain intersection would demand that its items be answers and
 * answerers at once.
 */
export interface CommunityPeopleAnswers {
  'app/messageinfo/getUserMessageNoRead': { userMessageTypeNum: { [k: string]: number } }
  'app/messageinfo/queryMessageListByType': { page: ListPage<ShownMessage> }
  'app/messageinfo/queryMessageListBySystem': { page: ListPage<ShownMessage> }

  'app/user/userhomepage/addFollow': void
  'app/user/userhomepage/cancelFollow': void
  'app/user/userhomepage/addFollowFromRecommendList': void
  'app/article/articleinfo/getFollowUserListIndex': Recommended
  'app/article/articleinfo/getFollowUserList': Recommended
  'user/userhomepage/queryUserListBySearch': { list: ListPage<Member> }
  'app/user/userhomepage/queryUserListBySearchLogin': { list: ListPage<Member> }

  'app/user/userhomepage/getUserHomepageInfoByUserId': { userVo: { userHomepageVo?: WholeProfile, tutorId: number | '', fansNum: number, followNum: number } }
  'app/article/articleinfo/selStateNumV2': {
    /** How many articles stand in each state. */
    stateNum0: number
    stateNum1: number
    stateNum2: number
    stateNum3: number
    /**
     * This count and the next two also come with `getUserQuestionListByUserIdQueryPageV2` under
     * the same names, so rename them in both places.
     */
    noAnswerNum: number
    answerNum: number
    answerDraftNum: number
    askQuestionNum: number
  }
  'article/articleinfo/queryPageByUserId': { list: ListPage<Work> }
  'project/questioninfo/getUserQuestionListByUserIdQueryPageV2': { list: ListPage<AnsweredQuestion>, noAnswerNum: number, answerNum: number, answerDraftNum: number }
  'project/questioninfo/getMyQuestionListV2': { list: ListPage<Question> }

  'app/project/questioninfo/getQuestionAndRecommendByQuestionIdV2': { questionInfo: Omit<Question, 'questionReplyList'> & { questionReplyList: Answerer[] } }
  'app/project/questioninfo/getQuestionRecommendListByQuestionIdV2': { page: ListPage<Answerer> }
}

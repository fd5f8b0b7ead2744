/*
 * Pairs call paths with the shape of the answer that a caller receives, for interview questions,
 * their replies, and questions and wording made for resumes. It contains types alone, so it adds
 * nothing at run time, and a wrong shape shows up as a type error where a path is used as a key.
 * Shapes shared by several paths are named once at the top, which keeps the variants for users
 * with and without a login in step. The records themselves come from `../records`, so a change of
 * field there reaches these answers too.
 */
import type { ListPage } from '.'
import type { Means } from '../making'
import type { CompanyEntity, Flag, GeneratedSet, Interview, InterviewCompany, InterviewGenerateInfo, InterviewInfo, InterviewInfoCollect, ShownComment, ShownGenerated, ShownInterviewReply, UserHomepageVo } from '../records'
import type { Answerer } from './communityPeople'

/**
 * Answer for one question, the same with or without a login, so a page can read both through one
 * type. `responseSkillQuestionId` and `ifUnlock` stand beside `interviewInfo` here. In `OneSet`
 * the same id is a field of the main question instead, so code that handles both shapes must look
 * in two places.
 */
interface OneQuestion { interviewInfo: Interview, responseSkillQuestionId: number, ifUnlock: boolean }
/**
 * Shared by four paths: two that look a set up by company and job, and two that start from an
 * interview id. The questions of the set are nested inside `interviewInfoCollect`, as its
 * `interviewInfoList`, and not at the top level. The intersection adds that list to the plain
 * `InterviewInfoCollect`, which other answers use without promising the list.
 */
interface OneSet {
  interviewInfoCollect: InterviewInfoCollect & { interviewInfoList: Interview[] }
  /** The question that it opens with. */
  interviewInfoMain: Interview & { responseSkillQuestionId: number }
}
/** `lockedNum` more answers wait until they are unlocked. */
interface PeersAnswers { list: ListPage<ShownInterviewReply>, ifUnlock: boolean, lockedNum: number, boutiqueAnswerNum: number }

/**
 * Keys are the literal path patterns: `:id` is part of the key, so a path with a real number in
 * it, such as `.../info/12`, is not a key of this interface. `void` marks calls whose answer
 * carries nothing to read. Paged answers differ in their wrapper: most use `list`, but
 * `queryInterviewRecommendList` and `getGenerateInterviewByPage` use `page`. `interviewReply` and
 * `jobThreeAiWriting` can be null and need a check before their fields are read.
 */
export interface QuestionsAnswers {
  // Finding questions
  'app/project/interviewinfo/queryLastListFromApp': { list: ListPage<Interview>, stuInterviewNum: number }
  'app/project/interviewinfo/queryLastListFromAppLogin': { list: ListPage<Interview>, stuInterviewNum: number }
  'app/project/interviewinfo/queryLastCompanyExamListFromApp': { list: ListPage<InterviewCompany> }
  'app/project/interviewinfo/queryInterviewListBySearchV2': { interviewInfoList: (Interview & { questionReply?: { replyInfo: string } })[], interviewCompanyList: InterviewCompany[] }
  'app/project/interviewinfo/getHotInterviewCompanyByIndustryId/:id': { hotInterviewCompanyList: InterviewCompany[] }
  'companyandposts/companyinfo/getCompanyNickNameListByLikeName': { companyInfoList: { id: number, value: string }[] }
  'app/project/interviewinfo/getInterviewByKeyword': { list: Interview[] }

  // Exam sets
  'app/project/interviewmockinfo/v2/getCompanyInfo': { companyEntity: CompanyEntity, interviewUserList: { userHomepageVo: UserHomepageVo }[] }
  'app/project/interviewinfo/queryLastCompanyExamJobListFromApp': { companyInfo: CompanyEntity, list: ListPage<InterviewInfoCollect> }
  'app/project/interviewinfo/getCompanyExamListByCompanyAndJobLogin': OneSet
  'app/project/interviewinfo/getCompanyExamListByCompanyAndJobNoLogin': OneSet
  'app/project/interviewinfo/getInterviewCollectAndAnswerByInterviewIdLogin': OneSet
  'app/project/interviewinfo/getInterviewCollectAndAnswerByInterviewIdNoLogin': OneSet

  // One question with its answers
  'app/project/interviewinfo/getInterviewAndAnswerByInterviewIdLogin': OneQuestion
  'app/project/interviewinfo/getInterviewAndAnswerByInterviewIdNoLogin': OneQuestion
  'app/project/interviewinfo/addInterviewViewByInterviewId': void
  'app/project/interviewinfo/checkIfAnswer': { interviewReply: ShownInterviewReply | null }
  'app/project/interviewinfo/queryInterviewAnswerListLogin': PeersAnswers
  'app/project/interviewinfo/queryInterviewAnswerListNoLogin': PeersAnswers
  'app/project/interviewinfo/getRecommendQuestionAndAnswerByQuestionIdLoginFromAnswer': { list: ListPage<ShownInterviewReply> }
  'app/project/interviewinfo/getRecommendQuestionAndAnswerByQuestionIdLoginFromAnswerNoLogin': { list: ListPage<ShownInterviewReply> }
  'app/taskuserfinish/unlockAnswerByIntegral': void
  'app/project/interviewinfo/addFollow': void
  'app/project/interviewinfo/cancelFollow': void
  'app/project/interviewinfo/answerQuestion': { replyId: number }
  'app/project/interviewinfo/deleteInterviewReply/:id': void
  'app/project/interviewinfo/addHelpReply': void
  'app/project/interviewinfo/cancelHelpReply': void
  'app/project/interviewinfo/saveReplyComment': void
  'app/project/interviewinfo/getAndAnswerCommentByAnswerId': { questionReplyCommentList: ShownComment[] }
  'app/project/interviewinfo/getAndAnswerCommentByAnswerIdNoLogin': { questionReplyCommentList: ShownComment[] }

  // Asking
  'app/project/interviewinfo/publishInterviewNext': { id: number }
  'app/project/interviewinfo/getInterviewById': { interviewInfo: InterviewInfo, interviewInfoTagsList: { tagName: string }[] }
  'app/project/interviewinfo/update': void
  'app/project/interviewinfo/publishInterview': void
  'app/project/interviewinfo/getInterviewAndRecommendByInterviewId': { interviewInfo: Interview, recommendList: Answerer[] }
  'app/project/interviewinfo/queryInterviewRecommendList': { page: ListPage<Answerer> }
  'app/project/interviewinfo/deleteInterview/:id': void

  // The user's own
  'app/project/interviewinfo/queryMyAnswerInterviewByPage': { list: ListPage<MyAnswer> }
  'app/project/interviewinfo/queryMyPublishInterviewByPage': { list: ListPage<Interview> }
  'app/project/interviewinfo/queryMyFollowInterviewByPage': { list: ListPage<Interview> }

  // Questions made out of a resume
  'app/user/getUserAndAiPointAndInterviewNumV2': Means
  'app/user/getUserAndAiPointAndInterviewNum': Means
  'app/project/interviewinfo/generateInterviewRecord': { id: number }
  'app/project/interviewinfo/generateInterviewV4': void
  'app/project/interviewinfo/info/:id': { interviewGenerateInfo: GeneratedSet }
  'app/project/interviewinfo/getInterviewGenerateList': { interviewGenerateInfo: GeneratedSet }
  'app/project/interviewinfo/getGenerateInterviewByPage': { page: ListPage<InterviewGenerateInfo> }
  'app/project/interviewinfo/getInterviewGenerateInfoById': { ifExist: boolean, interviewGenerateInfo: ShownGenerated, interviewReply: ShownInterviewReply | null }
  'app/project/interviewinfo/createInterviewAndAnswerQuestion': void
  'common/newjobthreedesctemp/getJobDescTempByJobIdFromGenerateInterview': { list: { templateContent: string }[] }
  'app/project/interviewinfo/generateJD': { generateJD: string }

  // Help with the wording of resumes
  'app/common/checkCvAINumFromApp': { ifCanUse: boolean, ifMember: Flag }
  'app/common/checkCvAINumFromAppV2': { ifCanUse: boolean, residueAiNum: number }
  'app/common/getCvAINumFromAppV2': { ifCanUse: boolean, residueAiNum: number }
  'app/common/aIGhostwritingV2': { writingInfo: string }
  'app/common/aIOptimizationV2': { writingInfo: string }
  'common/cvModuleCases/getCvModuleCasesByParentIdFromAI/:id': { moduleCases: { name: string }[] }
  'common/newjobthree/getJobThreeAiWritingByParams': { jobThreeAiWriting: { aiWriting: string } | null }
}

/** A question with the user's answer to it. `id` is that of the question. */
export interface MyAnswer extends Pick<ShownInterviewReply, 'replyInfo' | 'status' | 'helpNum' | 'commentNum'> {
  /**
   * Declared here because the `Pick` above takes just four fields from the reply. Two answers to
   * the same question would share this value, so it cannot tell rows of answers apart.
   */
  id: number
  /**
   * Identifies the answer itself. With `id` 12 and `replyId` 340, the row shows reply 340 to
   * question 12; mixing them up compiles, since both are plain numbers.
   */
  replyId: number
  /**
   * Just the wording of the question, whereas the lists of published and followed questions carry
   * whole `Interview` records.
   */
  question: string
}

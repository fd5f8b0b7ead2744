/*
 * Describes the requests around interview questions: finding them, reading exam sets and answers,
 * publishing, predicting questions from a resume and help with wording. Many reading calls come in
 * pairs, one for signed-in users and one whose name ends in `NoLogin`, with the same fields and
 * reply type, so a page can switch between them without other changes. Field sets and reply types
 * that several calls share are defined above the table. The comment types come from the community
 * module, because answers to questions are commented on in the same way.
 */
import type { All, ListPage } from '.'

import type { PaymentOptions } from '../aiPayment'

import type {
  CompanyEntity,
  Flag,
  GeneratedSet,
  Interview,
  InterviewCompany,
  InterviewGenerateInfo,
  InterviewInfo,
  InterviewInfoCollect,
  InterviewReply,
  ShownGenerated,
  ShownInterviewReply,
  UserHomepageVo,
} from '../records'

import type { CommentsOfAnswer } from './community'
import type { Answerer } from './communityPeople'
import { bool, get, id, list, longText, number, optional, paging, payment, post, text, textUpTo } from '.'
import { longestInstruction } from '../writing'
import { comment } from './community'

/**
 * `responseSkillQuestionId` stands beside the question here, but inside `interviewInfoMain` in
 * `ExamSetDetails`. Code that shows a question from either reply has to read it from the right
 * place.
 */
interface QuestionDetails { interviewInfo: Interview, responseSkillQuestionId: number, ifUnlock: boolean }

/**
 * Reply of the four calls that take `setQuery`. It carries the whole set and, separately, the
 * question to open, so the page needn't search the list for it.
 */
interface ExamSetDetails {
  /**
   * Adds the questions to the set's own fields. Lists of sets, as in
   * `queryLastCompanyExamJobListFromApp`, contain the plain `InterviewInfoCollect` without them,
   * so opening a set takes another request.
   */
  interviewInfoCollect: InterviewInfoCollect & { interviewInfoList: Interview[] }
  /** The question to show first. */
  interviewInfoMain: Interview & { responseSkillQuestionId: number }
}

/** `lockedNum` is the number of answers that the user still has to unlock. */
interface UsersAnswers {
  /**
   * One page of answers, while the fields below describe the reply as a whole. The calls for
   * recommended answers return only such a list, so the lock state and the counts have to come
   * from the `queryInterviewAnswerList` calls.
   */
  list: ListPage<ShownInterviewReply>
  ifUnlock: boolean
  lockedNum: number
  boutiqueAnswerNum: number
}

/**
 * `replyId` and `replyCode` are from a shared link to one answer, which the server then returns first. `ifRead`: the
 * user has seen this page of answers before, so the server doesn't count another view.
 */
const answersQuery = { questionId: id, replyId: optional(id), replyCode: optional(text), ifRead: optional(bool) }

/** Fields that the server ignores: it counts the words itself, and finds the user's only answer by the question. */
const ignoredFields = {
  id: optional(id),
  wordsNum: optional(number),
  ifReply: optional(number),
  status: optional(number),
}

/** The job for which the server generates a text or questions. */
const targetJob = { jobName: textUpTo(50), companyName: textUpTo(50), workYear: textUpTo(20) }

/** The number of all questions and exam sets in the question bank, regardless of filters. */
interface BankSize { stuInterviewNum: number, stuCollectNum: number }

/** The server finds an exam set by `collectId`, or by company and job. `interviewId` is the question to show first. */
const setQuery = { collectId: optional(id), companyId: optional(id), jobId: optional(id), interviewId: optional(id) }

/**
 * Predicting questions takes several calls in order: `generateInterviewRecord` stores the job and
 * returns an `id`, `generateInterviewV4` needs that `id` together with the resume text and the
 * payment fields, and `info/:id` reads the set. `generateInterviewV4` declares no reply type, so
 * the questions can't be taken from its result. Limits differ by purpose: 10,000 characters for a
 * job description, 20,000 for a resume. Where `ignoredFields` is spread last, a field of the same
 * name above it would be overwritten; none clashes now, and new fields must keep it so.
 */
const questionsCalls = {
  // Finding questions
  'app/project/interviewinfo/queryLastListFromApp': get({
    ...paging,
    industryId: optional(id),
    companyName: optional(text),
  }).gives<{ list: ListPage<Interview> } & BankSize>(),
  'app/project/interviewinfo/queryLastListFromAppLogin': get({
    ...paging,
    industryId: optional(id),
    companyName: optional(text),
  }).gives<{ list: ListPage<Interview> } & BankSize>(),
  'app/project/interviewinfo/queryLastCompanyExamListFromApp': get({
    ...paging,
    industryId: optional(id),
  }).gives<{ list: ListPage<InterviewCompany> } & BankSize>(),
  'app/project/interviewinfo/queryInterviewListBySearchV2': get({ keywords: textUpTo(100) }).gives<{
    /**
     * `questionReply` may be missing, for a question without an answer to show, and then there is
     * no `replyInfo` to read. Where present, it is declared with the text only, not as a full
     * answer.
     */
    interviewInfoList: (Interview & { questionReply?: { replyInfo: string } })[]
    /**
     * One search returns questions and companies in separate lists. The request has no paging
     * fields, so there is no next page to ask for.
     */
    interviewCompanyList: InterviewCompany[]
  }>(),
  'app/project/interviewinfo/getHotInterviewCompanyByIndustryId/:id': get().gives<{ hotInterviewCompanyList: InterviewCompany[] }>(),
  'companyandposts/companyinfo/getCompanyNickNameListByLikeName': get({ companyName: textUpTo(100) }).gives<{
    /**
     * The text of a suggestion is in `value`, not in a field called name. The `id` is what other
     * calls expect as `companyId`.
     */
    companyInfoList: { id: number, value: string }[]
  }>(),
  'app/project/interviewinfo/getInterviewByKeyword': get({ keyword: textUpTo(100) }).gives<{ list: Interview[] }>(),

  // Exam sets
  'app/project/interviewmockinfo/v2/getCompanyInfo': get({ id }).gives<{
    companyEntity: CompanyEntity
    /**
     * Each person is wrapped in an object, so the profile of the first is
     * `interviewUserList[0].userHomepageVo`.
     */
    interviewUserList: { userHomepageVo: UserHomepageVo }[]
  }>(),
  'app/project/interviewinfo/queryLastCompanyExamJobListFromApp': get({ ...paging, companyId: id }).gives<{
    /**
     * The same type that `getCompanyInfo` returns as `companyEntity`; only the field name differs.
     */
    companyInfo: CompanyEntity
    list: ListPage<InterviewInfoCollect>
  }>(),
  'app/project/interviewinfo/getCompanyExamListByCompanyAndJobLogin': get(setQuery).gives<ExamSetDetails>(),
  'app/project/interviewinfo/getCompanyExamListByCompanyAndJobNoLogin': get(setQuery).gives<ExamSetDetails>(),
  'app/project/interviewinfo/getInterviewCollectAndAnswerByInterviewIdLogin': get(setQuery).gives<ExamSetDetails>(),
  'app/project/interviewinfo/getInterviewCollectAndAnswerByInterviewIdNoLogin': get(setQuery).gives<ExamSetDetails>(),

  // A question and its answers
  'app/project/interviewinfo/getInterviewAndAnswerByInterviewIdLogin': get({ interviewId: id }).gives<QuestionDetails>(),
  'app/project/interviewinfo/getInterviewAndAnswerByInterviewIdNoLogin': get({ interviewId: id }).gives<QuestionDetails>(),
  'app/project/interviewinfo/addInterviewViewByInterviewId': get({ interviewId: id }),
  'app/project/interviewinfo/checkIfAnswer': get({ interviewId: id }).gives<{ interviewReply: ShownInterviewReply | null, replyFriendNum: number }>(),
  'app/project/interviewinfo/queryInterviewAnswerListLogin': get({ ...paging, ...answersQuery }).gives<UsersAnswers>(),
  'app/project/interviewinfo/queryInterviewAnswerListNoLogin': get({ ...paging, ...answersQuery }).gives<UsersAnswers>(),
  'app/project/interviewinfo/getRecommendQuestionAndAnswerByQuestionIdLoginFromAnswer': get({
    ...paging,
    ...answersQuery,
  }).gives<{ list: ListPage<ShownInterviewReply> }>(),
  'app/project/interviewinfo/getRecommendQuestionAndAnswerByQuestionIdLoginFromAnswerNoLogin': get({
    ...paging,
    ...answersQuery,
  }).gives<{ list: ListPage<ShownInterviewReply> }>(),
  'app/taskuserfinish/unlockAnswerByIntegral': post({ interviewId: id, spend: number }),
  'app/project/interviewinfo/addFollow': post({ linkId: id, linkType: optional(number) }),
  'app/project/interviewinfo/cancelFollow': post({ linkId: id, linkType: optional(number) }),
  'app/project/interviewinfo/answerQuestion': post({
    questionId: id,
    replyInfo: longText,
    ...ignoredFields,
  }).gives<{
    /**
     * The id of the answer, not of the question. Calls such as `addHelpReply` and
     * `deleteInterviewReply` need this one. `createInterviewAndAnswerQuestion` doesn't return it.
     */
    replyId: number
    /**
     * Tied to `InterviewReply`, as is the next field, so a new status added there is known here
     * without an edit.
     */
    status: InterviewReply['status']
    ifGiveIntegral: InterviewReply['ifGiveIntegral']
  }>(),
  'app/project/interviewinfo/deleteInterviewReply/:id': post(),
  'app/project/interviewinfo/addHelpReply': post({ replyId: id }),
  'app/project/interviewinfo/cancelHelpReply': post({ replyId: id }),

  // Publishing a question
  'app/project/interviewinfo/publishInterviewNext': post({ id: optional(id), question: text, questionDesc: text }).gives<{ id: number }>(),
  'app/project/interviewinfo/getInterviewById': get({ id }).gives<{ interviewInfo: InterviewInfo, interviewInfoTagsList: { tagName: string }[] }>(),
  'app/project/interviewinfo/update': post({ id, companyName: optional(textUpTo(50)), companyId: optional(id), jobName: optional(textUpTo(50)) }),
  'app/project/interviewinfo/publishInterview': post({ id, tagList: list(text) }),
  'app/project/interviewinfo/getInterviewAndRecommendByInterviewId': get({ interviewId: id }).gives<{ interviewInfo: Interview, recommendList: Answerer[] }>(),
  'app/project/interviewinfo/deleteInterview/:id': get(),

  // The user's own questions and answers
  'app/project/interviewinfo/queryMyAnswerInterviewByPage': get(paging).gives<{ list: ListPage<MyAnswer> }>(),
  'app/project/interviewinfo/queryMyPublishInterviewByPage': get(paging).gives<{ list: ListPage<Interview> }>(),
  'app/project/interviewinfo/queryMyFollowInterviewByPage': get(paging).gives<{ list: ListPage<Interview> }>(),

  // Questions predicted from a resume
  'app/user/getUserAndAiPointAndInterviewNumV2': get().gives<PaymentOptions>(),
  'app/user/getUserAndAiPointAndInterviewNum': get().gives<PaymentOptions>(),
  'app/project/interviewinfo/generateInterviewRecord': post({
    ...targetJob,
    interviewType: optional(number),
    resumeId: optional(id),
    jobId: optional(id),
    jobDescription: textUpTo(10_000),
    interviewLang: bool,
  }).gives<{ id: number }>(),
  'app/project/interviewinfo/generateInterviewV4': post({ id, resumeInfo: textUpTo(20_000), ...payment }),
  'app/project/interviewinfo/info/:id': get().gives<{ interviewGenerateInfo: GeneratedSet }>(),
  'app/project/interviewinfo/getInterviewGenerateList': get({ generateId: id }).gives<{ interviewGenerateInfo: GeneratedSet }>(),
  'app/project/interviewinfo/getGenerateInterviewByPage': get(paging).gives<{ page: ListPage<InterviewGenerateInfo> }>(),
  'app/project/interviewinfo/getInterviewGenerateInfoById': get({ generateInterviewId: id }).gives<{
    /**
     * TypeScript doesn't connect this flag with the fields below: after checking `ifExist`,
     * `interviewGenerateInfo` can still be null to the compiler and needs its own check.
     */
    ifExist: boolean
    interviewGenerateInfo: ShownGenerated | null
    /**
     * Null on its own account: a predicted question can exist before the user has answered it.
     */
    interviewReply: ShownInterviewReply | null
  }>(),
  'app/project/interviewinfo/createInterviewAndAnswerQuestion': post({
    linkGenerateId: id,
    question: text,
    companyName: text,
    jobName: text,
    questionId: id,
    replyInfo: longText,
    ifSendToInterview: bool,
    ...ignoredFields,
  }).gives<Pick<InterviewReply, 'status' | 'ifGiveIntegral'>>(),
  'common/newjobthreedesctemp/getJobDescTempByJobIdFromGenerateInterview': get({ jobId: id, workYear: text }).gives<{ list: { templateContent: string }[] }>(),
  'common/newjobthreedesctemp/save': post({ templateName: textUpTo(100), templateContent: textUpTo(10_000), jobThreeId: id }),
  'app/project/interviewinfo/generateJD': post({ ...targetJob, made: optional(textUpTo(10_000)) }).gives<{ generateJD: string }>(),

  // Help with the wording of resumes
  'app/common/checkCvAINumFromApp': get().gives<{ ifCanUse: boolean, ifMember: Flag }>(),
  'app/common/checkCvAINumFromAppV2': get().gives<{ ifCanUse: boolean, residueAiNum: number }>(),
  'app/common/getCvAINumFromAppV2': get().gives<{ ifCanUse: boolean, residueAiNum: number }>(),
  'app/common/aIGhostwritingV2': post({
    question: textUpTo(2000),
    jobName: textUpTo(50),
    workYear: textUpTo(20),
    keywords: textUpTo(500),
    original: textUpTo(longestInstruction + 1),
    aiType: optional(number),
  }).gives<{ writingInfo: string, ifChanged: boolean }>(),
  'app/common/aIOptimizationV2': post({ original: longText }).gives<{ writingInfo: string, ifChanged: boolean }>(),
  'common/cvModuleCases/getCvModuleCasesByParentIdFromAI/:id': get().gives<{ moduleCases: { name: string }[] }>(),

  // The next three calls are only used by clients outside this app.
  'app/project/interviewinfo/saveReplyComment': post({ replyId: id, ...comment }),
  'app/project/interviewinfo/getAndAnswerCommentByAnswerId': get({ ...paging, answerId: id }).gives<CommentsOfAnswer>(),
  'app/project/interviewinfo/getAndAnswerCommentByAnswerIdNoLogin': get({ ...paging, answerId: id }).gives<CommentsOfAnswer>(),
  'common/newjobthree/getJobThreeAiWritingByParams': get({ jobName: text, workYear: text }).gives<{ jobThreeAiWriting: { aiWriting: string } | null }>(),
}
export default questionsCalls

/**
 * Makes these calls known to the code that uses `Calls`. The interface `MyAnswer` below may follow
 * its use in the table, because types don't depend on the order of declarations.
 */
declare module '.' {
  interface Calls extends All<typeof questionsCalls> {}
}

/** A question with the user's answer to it. `id` is the id of the question. */
export interface MyAnswer
  extends Pick<ShownInterviewReply, 'replyInfo' | 'status' | 'rejectionReason' | 'helpNum' | 'commentNum'> {
  /**
   * Declared here instead of being picked from the answer, since it identifies the question. It
   * fits fields such as `questionId` and `interviewId`; sent as a `replyId`, it would point to an
   * unrelated answer.
   */
  id: number
  question: string
}

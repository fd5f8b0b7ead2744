/*
 * Describes the calls of the mock interview feature as a table that maps each request path to its
 * method, its accepted fields and the type of its response. `get` and `post` take the request
 * fields, and `gives` attaches the response type where one is declared. The three paths that
 * generate an interview share one set of fields, so a changed limit there affects them all. At the
 * end, the table's type is merged into `Calls`, which makes the paths known to the type checker.
 */
import type { All, ListPage } from '.'
import type { PaymentOptions } from '../aiPayment'

import type { CompanyEntity, InterviewCompany, MockRanking, ShownMock, UserHomepageVo } from '../records'
import { bool, flag, get, id, number, optional, paging, payment, post, text, textUpTo } from '.'

/** A job or a job category, with the number of questions for it. */
export interface JobWithQuestions {
  jobId: number
  jobName: string
  questionNum: number
  /** When the questions for the job last changed. */
  gmtModify: string
}
/** Settings of a new interview. The client generates its id. */
const newInterview = {
  id: textUpTo(64),
  jobName: textUpTo(50),
  jobId: optional(id),
  companyId: optional(id),
  companyName: optional(textUpTo(50)),
  workYear: optional(textUpTo(20)),
  interviewerSex: optional(flag),
  interviewLang: optional(bool),
  resumeId: optional(id),
  /** The resume as plain text. Only used if there is no resume with the id `resumeId`. */
  resumeInfo: optional(textUpTo(20_000)),
  jobDescription: optional(textUpTo(10_000)),
  /** The `userDesId` of the friend whose invitation the user has opened. */
  inviteUserId: optional(text),
  ...payment,
}

/**
 * The object has no type annotation on purpose: its exact paths and field types are read back
 * through `typeof` below, and a broad annotation would erase them. An entry without `gives`, such
 * as those that generate an interview, declares no response fields here. Fields not wrapped in
 * `optional` are required.
 */
const mockInterviewCalls = {
  'app/project/interviewmockinfo/checkIfHelp': get({ inviteUserId: text }).gives<{ helpStatus: 0 | 1 | 2 }>(),
  'app/project/interviewmockinfo/queryInterviewListByJobOneFromMock': get(paging).gives<{ list: ListPage<JobWithQuestions> }>(),
  'app/project/interviewmockinfo/queryInterviewListByJobThreeFromMock': get({
    ...paging,
    jobOneId: optional(id),
    jobName: optional(text),
  }).gives<{ list: ListPage<JobWithQuestions> }>(),
  'app/project/interviewmockinfo/queryCompanyExamListFromMockAndApp': get({
    ...paging,
    industryId: optional(id),
    /** An index of `companyOrders`. */
    sortId: optional(number),
  }).gives<{ list: ListPage<InterviewCompany> }>(),
  'app/project/interviewmockinfo/queryCompanyExamJobListFromMockAndApp': get({ ...paging, companyId: id }).gives<{
    /**
     * The intersection adds `companyId` to the company's record, under the same name as the
     * required request field.
     */
    companyInfo: CompanyEntity & { companyId: number }
    list: ListPage<JobWithQuestions>
  }>(),
  'app/project/interviewmockinfo/queryInterviewListBySearchFromMock': get({ keywords: textUpTo(50) }).gives<{
    /**
     * Both results are plain arrays rather than a `ListPage`, as the request takes only `keywords`
     * and no paging fields.
     */
    interviewInfoList: JobWithQuestions[]
    interviewCompanyList: InterviewCompany[]
  }>(),
  'app/user/getUserAndAiPointAndMockInterviewNumV2': get().gives<PaymentOptions>(),
  'app/user/getUserAndAiPointAndMockInterviewNum': get().gives<PaymentOptions>(),
  'app/project/interviewmockinfo/generateMockInterviewFromJob': post(newInterview),
  'app/project/interviewmockinfo/generateMockInterviewFromCompanyJob': post(newInterview),
  'app/project/interviewmockinfo/v2/generateMockInterview': post(newInterview),
  'app/project/interviewmockinfo/getMockInterviewInfo': get({ mockInterviewId: text }).gives<{ interviewMockInfo: ShownMock }>(),
  'app/project/interviewmockinfo/getMockInterviewInfoAndQuestionList': get({ mockInterviewId: text }).gives<{ interviewMockInfo: ShownMock }>(),
  'app/project/interviewmockinfo/uploadvideoToAliOSS': post({
    mockInterviewId: optional(text),
    answerInterviewId: optional(id),
    questionNum: number,
    answerTime: optional(number),
    responseTime: optional(number),
    pauseTime: optional(number),
    text: optional(text),
  }),
  'app/project/interviewmockinfo/getMockInterviewByPage': get(paging).gives<{ page: ListPage<ShownMock> }>(),
  'app/project/interviewmockinfo/getMockInterviewInfoReport': get({ mockInterviewId: text }).gives<{ interviewMockInfo: ShownMock }>(),
  'app/project/interviewmockinfo/getMockInterviewRankingPop': get().gives<{ interviewMockRanking: MockRanking | null, thisMonth: string }>(),
  'app/project/interviewmockinfo/getMyMockInterviewInfoThisMonth': get().gives<{
    userHomepageVo: UserHomepageVo
    thisMonth: string
    /**
     * Three numbers only, although other calls use the name `interviewMockInfo` for a whole
     * `ShownMock`. Code that handles both responses can't share a type for this field.
     */
    interviewMockInfo: { interviewNum: number, score: number, answerTime: number }
  }>(),
  'app/project/interviewmockinfo/getMockInterviewRanking': get({ rankingType: optional(number) }).gives<{ interviewMockRankingList: MockRanking[] }>(),
  'app/project/interviewmockinfo/getMockInterviewPosterByRankingId': get({ rankingId: textUpTo(40) }).gives<{ interviewMockRanking: MockRanking }>(),
  'app/project/interviewmockinfo/getInterviewMockHelpList': get({ ifCompletedInterview: flag }).gives<{
    /**
     * The flag is the number 0 or 1, not a boolean, so compare it as a number or by truthiness,
     * not with `=== true`.
     */
    interviewMockInfoList: { id: number, userName: string, ifCompletedInterview: 0 | 1, gmtModify: string }[]
  }>(),

  // This call is only used by clients outside this app.
  'project/mockInterviewImg/generateMockInterviewClothing': post({ mockInterviewId: text }),
}
export default mockInterviewCalls

declare module '.' {
  // Interfaces of the same name in one module merge, so this adds the paths above to those that
  // other files declare. It has no effect at run time: the default export carries the actual
  // table.
  interface Calls extends All<typeof mockInterviewCalls> {}
}

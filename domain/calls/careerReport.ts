import type { All } from '.'
import type { PaymentOptions } from '../aiPayment'
import type { AxisKey, ReportAdvice, ReportContent } from '../career/report'
import type { CareerPlan } from '../records'
import { get, id, number, post, text } from '.'

/** An answered test question in the report. `chosen` and `right` are the numbers of options, from 1. */
export interface ReportQuestion {
  id: number
  question: string
  options: string[]
  chosen: number
  right: number
  explanation: string
}
export interface ReportQuestionEntry { id: number, isRight: boolean }

export interface ShownCareerReport {
  /** `cogSc` is the total score of the three tests. */
  careerUserInfo: CareerPlan & { cogSc?: number }
  /** The id to use in an order for this report. */
  goodsId: number
  /** The following fields are missing until the report is unlocked and written. */
  careerReport?: Record<AxisKey, number>
  careerReportExtra?: ReportContent
  careerReportSug?: ReportAdvice[]
}

export interface ExportedFile { fileurl: string, name: string }

const unlock = post({ linkId: text, payLinkId: id })
const testOfPlan = { id: text, linkId: id }

const careerReportCalls = {
  'app/user/getUserHomepageAndCareerNumV2': get().gives<PaymentOptions>(),
  'app/career/unlockCareerReportBySchoolEquity': unlock,
  'app/career/unlockCareerReportByEquity': unlock,
  'app/career/queryCareerReportByCareerId': get({ careerId: text }).gives<ShownCareerReport>(),
  'app/career/getGenerateIfCompleted': get({ id: text }).gives<{ ifCompleted: boolean }>(),

  'career/careerquestion/queryMajorTestQuestionByCareerId': get(testOfPlan).gives<{
    majorTestQuestionList: ReportQuestionEntry[]
    majorTestQuestion: ReportQuestion
  }>(),
  'career/careerquestion/queryIndustryTestQuestionByCareerId': get(testOfPlan).gives<{
    industryTestQuestionList: ReportQuestionEntry[]
    industryTestQuestion: ReportQuestion
  }>(),
  'career/careerquestion/queryJobTestQuestionByCareerId': get(testOfPlan).gives<{
    jobTestQuestionList: ReportQuestionEntry[]
    jobTestQuestion: ReportQuestion
  }>(),
  'career/careerquestion/queryTestQuestionByTestRecordId': get({ testRecordId: number }).gives<{ testQuestion: ReportQuestion }>(),

  /** `cover` is the id of a cover in `domain/career/reportCovers`. */
  'ignore/toWord/resume/:cover/:careerId': get().gives<ExportedFile>(),
  'ignore/toWord/toPPT/:cover/:careerId': get().gives<ExportedFile>(),
}
export default careerReportCalls

declare module '.' {
  interface Calls extends All<typeof careerReportCalls> {}
}

/*
 * Gives the reply shape of the calls for mock interviews: choosing a job or company, generating an
 * interview, reading it and its report, and the rankings. Calls that generate something return
 * `void`, so the result has to be read through another call. `ShownMock` serves the interview, its
 * questions, its report and the user's own list alike.
 */
import type { ListPage } from '.'
import type { Means } from '../making'
import type { CompanyEntity, InterviewCompany, MockRanking, ShownMock, UserHomepageVo } from '../records'

/** A job, or a category of jobs, with as many questions as there are for it. */
export interface JobWithQuestions { jobId: number, jobName: string, questionNum: number }

/**
 * `getMockInterviewRankingPop` may give null for the ranking, while the poster call for a
 * ranking's id promises one. `helpStatus` has three values, so it can't be treated as a yes or no.
 */
export interface MockInterviewAnswers {
  'app/project/interviewmockinfo/checkIfHelp': { helpStatus: 0 | 1 | 2 }
  'app/project/interviewmockinfo/queryInterviewListByJobOneFromMock': { list: ListPage<JobWithQuestions> }
  'app/project/interviewmockinfo/queryInterviewListByJobThreeFromMock': { list: ListPage<JobWithQuestions> }
  'app/project/interviewmockinfo/queryCompanyExamListFromMockAndApp': { list: ListPage<InterviewCompany> }
  'app/project/interviewmockinfo/queryCompanyExamJobListFromMockAndApp': { companyInfo: CompanyEntity, list: ListPage<JobWithQuestions> }
  'app/project/interviewmockinfo/queryInterviewListBySearchFromMock': { interviewInfoList: JobWithQuestions[], interviewCompanyList: InterviewCompany[] }
  'app/user/getUserAndAiPointAndMockInterviewNumV2': Means
  'app/project/interviewmockinfo/generateMockInterviewFromJob': void
  'app/project/interviewmockinfo/generateMockInterviewFromCompanyJob': void
  'app/project/interviewmockinfo/v2/generateMockInterview': void
  'app/project/interviewmockinfo/getMockInterviewInfo': { interviewMockInfo: ShownMock }
  'app/project/interviewmockinfo/getMockInterviewInfoAndQuestionList': { interviewMockInfo: ShownMock }
  'app/project/interviewmockinfo/uploadvideoToAliOSS': void
  'app/project/interviewmockinfo/getMyMockInterviewByPage': { list: ListPage<ShownMock> }
  'project/mockInterviewImg/generateMockInterviewClothing': void
  'app/project/interviewmockinfo/getMockInterviewInfoReport': { interviewMockInfo: ShownMock }
  'app/project/interviewmockinfo/getMockInterviewRankingPop': { interviewMockRanking: MockRanking | null, thisMonth: string }
  'app/project/interviewmockinfo/getMyMockInterviewInfoThisMonth': {
    userHomepageVo: UserHomepageVo
    thisMonth: string
    /**
     * Three totals, not a `ShownMock`, although other calls use this name for one. Code written
     * for an interview can't take this object.
     */
    interviewMockInfo: { interviewNum: number, bestScore: number, answerTime: number }
  }
  'app/project/interviewmockinfo/getMockInterviewRanking': { interviewMockRankingList: MockRanking[] }
  'app/project/interviewmockinfo/getMockInterviewPosterByRankingId': { interviewMockRanking: MockRanking }
  'app/project/interviewmockinfo/getInterviewMockHelpList': { interviewMockInfoList: { id: number, userName: string, ifCompletedInterview: 0 | 1, gmtModify: string }[] }
}

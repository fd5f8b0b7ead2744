/*
 * Lists what guests can choose for a mock interview: jobs by category, by name or by search, and
 * companies with their exam sets. Each request combines the job tables with counts and dates from
 * the question bank, and companies also get their number of mock interviews. Nothing is stored
 * here.
 */
import type { Job } from '@domain/tables/jobs'
import type { Area } from '../../api'
import { jobCategories, jobs as jobTable } from '@domain/tables/jobs'
import { jobsMeant } from '../../services/professions/jobsMeant'
import { searchJobs } from '../../services/professions/searchJobs'
import { similarJobs } from '../../services/professions/similarJobs'
import { jobQuestions } from '../../services/questions/content'
import { countQuestionsAbout } from '../../services/questions/prediction'
import { paginate } from '../../utils/pagination'

/** The jobs and companies for which there are mock interviews. */
export const mockSubjects: Area = ({ guest }, { bank, positions, mockInterviews }) => {
  /** When the questions for a job last changed. Jobs without questions of their own use the general ones (id 0). */
  const lastChange = (field: 'jobId' | 'jobOneId', id: number) => [id, 0]
    .map(id => bank.records.page({ [field]: id }, { limit: 1 }, { by: 'gmtModify' }).records[0]?.gmtModify)
    .find(Boolean) ?? ''
  const shown = (job: Job) => ({
    jobId: job.id,
    jobName: job.nameThree,
    questionNum: countQuestionsAbout(job),
    gmtModify: lastChange('jobId', job.id),
  })
  // Questions belong to a category by the first part of their heading, which is compared with the
  // category's name.
  const ofCategory = (name: string) => jobQuestions().filter(({ heading: [nameOne] }) => nameOne === name)
  guest.get('app/project/interviewmockinfo/queryInterviewListByJobOneFromMock', ({ query }) => ({
    list: paginate(jobCategories, query, ({ id: jobId, nameOne: jobName }) =>
      ({ jobId, jobName, questionNum: ofCategory(jobName).length, gmtModify: lastChange('jobOneId', jobId) })),
  }))

  /** The job that a text means, and the most similar ones. */
  function findJobs(text: string) {
    // Only the first job that the text means is used, followed by the first group of similar ones.
    // A text that means no job gives an empty list.
    const [job] = jobsMeant(text)
    return job ? [job, ...similarJobs(job)[0]] : []
  }
  function ofCategoryId(id?: number) {
    const category = jobCategories.find(category => category.id === id)?.nameOne
    // Jobs marked as hot come first, and the others keep the table's order. Since filter makes a
    // new array, sorting leaves the shared table alone.
    return jobTable.filter(({ nameOne }) => nameOne === category).sort((a, b) => Number(b.hot) - Number(a.hot))
  }
  // A job name takes precedence over the category's id if both are sent.
  guest.get('app/project/interviewmockinfo/queryInterviewListByJobThreeFromMock', ({ query }) => ({
    list: paginate(query.jobName ? findJobs(query.jobName) : ofCategoryId(query.jobOneId), query, shown),
  }))
  guest.get('app/project/interviewmockinfo/queryCompanyExamListFromMockAndApp', ({ query }) => {
    const companies = bank.companiesWithSets(query.industryId).map(mockInterviews.withMockCount)
    // 0 or no sortId keeps the bank's order, 1 sorts by questions and 2 by mock interviews,
    // highest first. The array sorted is the new one from map.
    const order = ([undefined, 'questionNum', 'views'] as const)[query.sortId ?? 0]
    return { list: paginate(order ? companies.sort((a, b) => b[order] - a[order]) : companies, query) }
  })
  guest.get('app/project/interviewmockinfo/queryCompanyExamJobListFromMockAndApp', ({ query }) => ({
    companyInfo: { ...positions.company(query.companyId), companyId: query.companyId },
    list: bank.sets.page({ companyId: query.companyId }, query, {
      latestFirst: false,
      show: ({ jobId, jobName, questionNum, gmtModify }) => ({ jobId, jobName, questionNum, gmtModify }),
    }),
  }))
  guest.get('app/project/interviewmockinfo/queryInterviewListBySearchFromMock', ({ query }) => {
    const wanted = query.keywords.toLowerCase()
    // Every name includes the empty string, so without this check an empty search would list all
    // companies.
    const matches = (name: string) => !!wanted && name.toLowerCase().includes(wanted)
    return {
      interviewInfoList: searchJobs(wanted, 20).map(shown),
      interviewCompanyList: bank
        .companiesWithSets()
        .filter(({ companyName, companyNickName }) => matches(companyName) || matches(companyNickName))
        .map(mockInterviews.withMockCount),
    }
  })
}

import type { Job } from '@domain/tables/jobs'
import type { Area } from '../../api'
import { jobCategories, jobs as jobTable } from '@domain/tables/jobs'
import { paged } from '../../listPage'
import { jobMeant, nearJobs, searchJobs } from '../../services/professions/professions'
import { jobQuestions } from '../../services/questions/content'
import { numberAbout } from '../../services/questions/prediction'

/** What an interview can be practised for: jobs, and companies with questions of their own. */
export const mockSubjects: Area = ({ guest }, { bank, jobs }) => {
  const withQuestions = (jobId: number, jobName: string, questionNum: number) => ({ jobId, jobName, questionNum })
  const shown = (job: Job) => withQuestions(job.id, job.nameThree, numberAbout(job))
  const ofCategory = (name: string) => jobQuestions().filter(({ one: [nameOne] }) => nameOne === name)
  guest.get('app/project/interviewmockinfo/queryInterviewListByJobOneFromMock', ({ query }) => ({
    list: paged(jobCategories, query, ({ id, nameOne }) => withQuestions(id, nameOne, ofCategory(nameOne).length)),
  }))

  /** The job that a text means, and those closest to it. */
  function meant(text: string) {
    const job = jobMeant(text)
    return job ? [job, ...nearJobs(job)[0]] : []
  }
  function ofCategoryId(id?: number) {
    const category = jobCategories.find(category => category.id === id)?.nameOne
    return jobTable.filter(({ nameOne }) => nameOne === category).sort((a, b) => Number(b.hot) - Number(a.hot))
  }
  guest.get('app/project/interviewmockinfo/queryInterviewListByJobThreeFromMock', ({ query }) => ({
    list: paged(query.jobName ? meant(query.jobName) : ofCategoryId(query.jobOneId), query, shown),
  }))
  guest.get('app/project/interviewmockinfo/queryCompanyExamListFromMockAndApp', ({ query }) => ({
    list: paged(bank.companiesWithSets(query.industryId), query),
  }))
  guest.get('app/project/interviewmockinfo/queryCompanyExamJobListFromMockAndApp', ({ query }) => ({
    companyInfo: jobs.company(query.companyId),
    list: bank.sets.page({ companyId: query.companyId }, query, {
      latestFirst: false,
      show: ({ jobId, jobName, questionNum }) => withQuestions(jobId, jobName, questionNum),
    }),
  }))
  guest.get('app/project/interviewmockinfo/queryInterviewListBySearchFromMock', ({ query }) => {
    const wanted = query.keywords.toLowerCase()
    const holds = (name: string) => !!wanted && name.toLowerCase().includes(wanted)
    return {
      interviewInfoList: searchJobs(wanted, 20).map(shown),
      interviewCompanyList: bank
        .companiesWithSets()
        .filter(({ companyName, companyNickName }) => holds(companyName) || holds(companyNickName)),
    }
  })
}

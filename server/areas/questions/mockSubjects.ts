import type { Area } from '../../api'
import { jobCategories, jobs as jobTable } from '@domain/tables/jobs'
import { paged } from '../../listPage'
import { searchJobs } from '../../services/professions/professions'
import { jobQuestions } from '../../services/questions/content'
import { questionsAbout } from '../../services/questions/prediction'

/** What an interview can be practised for: jobs, and companies with questions of their own. */
export const mockSubjects: Area = ({ guest }, { bank, jobs }) => {
  const withQuestions = (jobId: number, jobName: string, questionNum: number) => ({ jobId, jobName, questionNum })
  const ofCategory = (name: string) => jobQuestions().filter(({ one: [nameOne] }) => nameOne === name)
  guest.get('app/project/interviewmockinfo/queryInterviewListByJobOneFromMock', ({ query }) => {
    const wanted = jobTable.find(({ id }) => id === query.jobId)
    const list = jobCategories.filter(({ nameOne }) => !wanted || nameOne === wanted.nameOne)
    return { list: paged(list, query, ({ id, nameOne }) => withQuestions(id, nameOne, ofCategory(nameOne).length)) }
  })
  guest.get('app/project/interviewmockinfo/queryInterviewListByJobThreeFromMock', ({ query }) => {
    const category = jobCategories.find(({ id }) => id === query.jobOneId)?.nameOne
    const list = jobTable.filter(({ nameOne }) => nameOne === category).sort((a, b) => Number(b.hot) - Number(a.hot))
    return {
      list: paged(list, query, ({ id, nameThree }) => withQuestions(id, nameThree, questionsAbout(nameThree).length)),
    }
  })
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
      interviewInfoList: searchJobs(wanted, 20).map(({ id, nameThree }) =>
        withQuestions(id, nameThree, questionsAbout(nameThree).length),
      ),
      interviewCompanyList: bank
        .companiesWithSets()
        .filter(({ companyName, companyNickName }) => holds(companyName) || holds(companyNickName)),
    }
  })
}

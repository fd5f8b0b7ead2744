/*
 * Turns company records into a titled group of rows, using the full name where a company has no
 * nickname; each row's `open` passes on its own id.
 */
import type { InterviewCompany } from '@domain/records'

/** Companies as a group of search results for `FoundQuestions`. */
export const foundCompanies = (companies: InterviewCompany[], open: (companyId: number) => unknown) => ({
  title: '公司真题',
  rows: companies.map(({ companyId, companyName, companyNickName, companyLogo, questionNum, views, jobNum }) => ({
    id: companyId,
    title: companyNickName || companyName,
    logo: companyLogo,
    counts: [[questionNum, '题目'], [views, '面试'], [jobNum, '岗位']] as [number, string][],
    open: () => open(companyId),
  })),
})

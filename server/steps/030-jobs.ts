import type { Position } from '@domain/records'
import type { Step } from '.'
import { educations, experiences, jobTypes, payUnits } from '@domain/jobs/positions'
import { html } from '@domain/marked'
import { companyIn, fields } from './texts/company'
import text from './texts/jobs.md?raw'

/** "12-18K·14薪" or "150-200元/天" as the fields of a position. */
function pay(text: string) {
  const [, from, to, unit, months = ''] = /^(\d+)-(\d+)(K|元\/[小时天周]+)(?:·(\d+)薪)?$/.exec(text) ?? ['', '-1', '0', 'K']
  return { compensationUnit: payUnits.indexOf(unit) as Position['compensationUnit'], salaryMoneyLowest: Number(from), salaryMoneyLimit: Number(to), monthSalary: months && Number(months) }
}

/** The house's own examples of what good employers offer. */
export const fill: Step = ({ jobs }) => {
  text.trim().split(/^# /m).slice(1).forEach((company, index) => {
    const [head, ...positions] = company.split(/^\* /m)
    const { facts, mail } = companyIn(head)
    const { id: companyId } = jobs.companies.insert({ ...facts, companyLogo: `sample/company${index + 1}.svg` })
    for (const position of positions) {
      const [line, ...description] = position.split('\n')
      const [jobName, jobThree, workCity, kind, experience, education, salary, keywords] = fields(line)
      jobs.records.insert({
        companyId,
        jobName,
        jobThree,
        workCity,
        jobType: jobTypes.indexOf(kind) as Position['jobType'],
        jobExperience: Math.max(experiences.indexOf(experience), 0),
        educationBackground: Math.max(educations.indexOf(education), 0),
        ...pay(salary),
        keywords,
        jobDescription: html(description.join('\n')),
        resumeEmail: `jobs@${mail}.example`,
        jobStatus: 1,
        ifSample: 1,
        views: 0,
      })
    }
  })
}

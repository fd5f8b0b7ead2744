import type { Position } from '@domain/records'
import { educations, experiences, jobTypes, payUnits } from '@domain/jobs/positions'
import { html } from '@domain/marked'
import { fields } from './company'

/** "12-18K·14薪" or "150-200元/天" as the fields of a position. */
function pay(text: string) {
  const [, from, to, unit, months = ''] = /^(\d+)-(\d+)(K|元\/[小时天周]+)(?:·(\d+)薪)?$/.exec(text) ?? ['', '-1', '0', 'K']
  return {
    compensationUnit: payUnits.indexOf(unit) as Position['compensationUnit'],
    salaryMoneyLowest: Number(from),
    salaryMoneyLimit: Number(to),
    monthSalary: months && Number(months),
  }
}

/** A position as its text tells it: a line of facts, then its description. Only samples have an invented address. */
export function positionIn(text: string, companyId: number, resumeEmail: string) {
  const [line, ...description] = text.trim().split('\n')
  const [jobName, jobThree, workCity, kind, experience, education, salary, keywords] = fields(line)
  return {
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
    resumeEmail,
    jobStatus: 1 as const,
    ifSample: Number(resumeEmail.endsWith('.example')) as Position['ifSample'],
    views: 0,
  }
}

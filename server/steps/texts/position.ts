/*
 * Turns the text of one position into a record, without storing it. `positionIn` takes the first
 * line apart at its bars and looks up each choice in its list, `pay` splits the salary, and the
 * remaining lines become the description. The first value that isn't accepted throws an error
 * quoting the line, so no partial record is returned.
 */
import type { Position } from '@domain/records'
import { educations, experiences, jobTypes, payUnits } from '@domain/jobs/positions'
import { simpleHtml } from '@domain/outline'
import { jobMeant } from '../../services/professions/jobsMeant'
import { cityIn, codeIn, fields, misread, words } from './company'

/** Reads a salary such as "12-18K·14薪", "150-200元/天" or "面议". */
function pay(line: string, text = '') {
  // `12-18K·14薪` gives 12, 18, `K` and 14. 面议 has no digits to match, so it is stored as -1 to 0
  // in K. Other text leaves `unit` undefined and throws.
  const [, from, to, unit, months = ''] = text === '面议'
    ? ['', '-1', '0', 'K']
    : /^(\d+)-(\d+)(K|元\/(?:小时|天|周))(?:·(\d+)薪)?$/.exec(text) ?? []
  if (!unit)
    throw misread(text, 'like 12-18K, 12-18K·14薪, 150-200元/天 or 面议', line)
  return {
    compensationUnit: payUnits.indexOf(unit) as Position['compensationUnit'],
    salaryMoneyLowest: Number(from),
    salaryMoneyLimit: Number(to),
    monthSalary: months && Number(months),
  }
}

/** Reads a position: a line with its data, then the description. An invented mail address marks it as a sample. */
export function positionIn(text: string, companyId: number, resumeEmail: string) {
  const [line, ...description] = text.trim().split('\n')
  const [jobName, jobThree = '', workCity = '', kind, experience, education, salary, keywords] = fields(line)
  if (!jobMeant(jobThree))
    throw misread(jobThree, 'a job like those of domain/tables/jobs.tsv', line)
  return {
    companyId,
    jobName,
    jobThree,
    workCity: cityIn(line, workCity),
    jobType: codeIn(line, jobTypes, kind) as Position['jobType'],
    jobExperience: codeIn(line, experiences, experience),
    educationBackground: codeIn(line, educations, education),
    ...pay(line, salary),
    keywords: words(keywords),
    jobDescription: simpleHtml(description.join('\n')),
    resumeEmail,
    jobStatus: 1 as const,
    ifSample: Number(resumeEmail.endsWith('.example')) as Position['ifSample'],
    views: 0,
  }
}

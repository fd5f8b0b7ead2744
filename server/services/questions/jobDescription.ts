import type { Job } from '@domain/tables/jobs'
import type { JobData } from '../professions/jobData'
import { professionOf } from '../professions/internships'
import { jobDataFor } from '../professions/jobData'
import { jobMeant } from '../professions/jobsMeant'
import { jobTitleFor } from '../professions/jobTitles'
import text from './texts/job-descriptions.md?raw'

export interface JobFacts {
  jobName: string
  companyName?: string
  workYear: string
  /** The previous description, if the user asks for another one. */
  made?: string
}

declare module '../aiTasks' {
  interface AiTaskTypes {
    jobDescription: { facts: JobFacts, text: string }
  }
}

/** The texts must also suit drivers and nurses, who don't become managers after ten years. */
const experience: Record<string, string> = {
  '在校生': '在校学生或应届毕业生，实习每周能到岗三天以上',
  '1年以内': '应届毕业生或有一年以内相关经验，愿意从基础工作做起',
  '1-3年': '有一至三年相关经验，能独立完成日常工作',
  '3-5年': '有三至五年相关经验，能独立负责日常工作，并指导新人',
  '5-10年': '有五年以上相关经验，能处理少见的难题，并带好新人',
  '10年以上': '有十年以上相关经验，遇到难题能拿主意，并带好新人',
}

/** Certificates that are mandatory. Others are an advantage. */
const licences = /执业证|执业医师|执业兽医|从业资格|教师资格|作业证|操作证|驾驶证|执照|健康证|法律职业资格|导游资格|保安员证|指导员（游泳）/

/** Texts for jobs that aren't in the table. Duties begin with "- ", requirements with "+ ". */
const categories = new Map(
  text
    .trim()
    .split(/^# /m)
    .slice(1)
    .map((part) => {
      const [name, ...lines] = part.trim().split('\n')
      return [name, lines]
    }),
)
const linesOf = (category: string, mark: string) =>
  categories
    .get(category)!
    .filter(line => line.startsWith(mark))
    .map(line => line.slice(2))

function requirementsFor(job: Job, { tools, certificates }: JobData, workYear: string) {
  const required = certificates.filter(name => licences.test(name))
  const isBeginner = workYear === '在校生' || professionOf(job) !== job
  return [
    ...(tools.length ? [`${isBeginner ? '了解' : '会使用'}${tools.slice(0, 4).join('、')}`] : []),
    ...(certificates.length && !isBeginner
      ? [
          required.length
            ? `持有${required[0]}`
            : `有${certificates
              .slice(0, 2)
              .join('或')
              .replace(/证书?$/, '')}证书更好`,
        ]
      : []),
  ]
}

const numbered = (list: string[]) => list.map((line, index) => `${index + 1}. ${line}`).join('\n')
export const formatDescription = (duties: string[], demands: string[]) => `岗位职责：\n${numbered(duties)}\n\n任职要求：\n${numbered(demands)}`

/** A typical description of a job. For an unknown job it only says what is true of most jobs. */
export function describeJob(facts: JobFacts) {
  const { workYear } = facts
  const jobName = jobTitleFor(facts.jobName)
  const job = jobMeant(jobName)
  const work = jobDataFor(jobName)
  const category = ['', '在校生', '1年以内'].includes(workYear) ? '实习与管培' : '其他工作'
  const general = (mark: string) => linesOf(category, mark).map(line => line.replace('{job}', jobName))
  const requirements = job && work ? requirementsFor(job, work, workYear) : general('+ ')
  return formatDescription(
    work ? work.duties.slice(0, 6) : general('- '),
    [experience[workYear] ?? '有相关的学习或工作经历', ...requirements],
  )
}

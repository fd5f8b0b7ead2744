import { jobs } from '@domain/tables/jobs'
import text from './texts/job-descriptions.md?raw'

export interface JobFacts { jobName: string, companyName: string, workYear: string }

declare module '../making' {
  interface Works { jobDescription: { facts: JobFacts, text: string } }
}

const experience: Record<string, string> = {
  '在校生': '在校学生，每周能到岗三天以上',
  '1年以内': '应届毕业生或有一年以内相关经验，愿意从基础工作做起',
  '1-3年': '有一至三年相关经验，能独立完成日常工作',
  '3-5年': '有三至五年相关经验，能独立负责一块业务，并指导新人',
  '5-10年': '有五年以上相关经验，能制定计划并带领小组完成',
  '10年以上': '有十年以上相关经验，能带领团队，对结果负责',
}

/** By the first level of the jobs: "- " what one does, "+ " what one must be able to do. */
const categories = new Map(text.trim().split(/^# /m).slice(1).map((part) => {
  const [name, ...lines] = part.trim().split('\n')
  return [name, lines]
}))

/** A job that isn't in the tables is described as one for beginners. */
const linesOf = (jobName: string, mark: string) => categories.get(jobs.find(({ nameThree }) => nameThree === jobName)?.nameOne ?? '实习与管培')!
  .filter(line => line.startsWith(mark))
  .map(line => line.slice(2).replace('{job}', jobName))

/** What one does in a job. */
export const dutiesOf = (jobName: string) => linesOf(jobName, '- ')

/** What an employer would probably write about a job. */
export function describeJob({ jobName, companyName, workYear }: JobFacts) {
  const numbered = (list: string[]) => list.map((line, index) => `${index + 1}. ${line}`).join('\n')
  return [
    `${companyName} ${jobName}`.trim(),
    `岗位职责：\n${numbered(dutiesOf(jobName))}`,
    `任职要求：\n${numbered([...linesOf(jobName, '+ '), experience[workYear] ?? '有相关的学习或工作经历'])}`,
  ].join('\n\n')
}

import type { Job } from '@domain/tables/jobs'
import { parseTable } from '@domain/tables/rows'
import { lazy } from '../../utils/lazy'
import dutyTable from './duties.tsv?raw'
import { professionOf } from './internships'
import { jobMeant, jobsMeant } from './jobsMeant'
import { groupKey, jobKey, splitList } from './names'

/**
 * What people do in a job (`duties`), their tools and certificates, and what shows their results (`counted`), such as
 * 合格率. A list is empty if nothing is typical.
 */
export interface JobData {
  duties: string[]
  tools: string[]
  certificates: string[]
  counted: string[]
}

/** Data for single jobs by `jobKey`, and for groups of jobs by `groupKey`. */
export const jobDataByKey = lazy(
  () =>
    new Map(
      parseTable<Record<'level' | 'name' | keyof JobData, string>>(dutyTable).map(
        ({ level, name, duties, tools, certificates, counted }): [string, JobData] => [
          level + name,
          {
            duties: splitList(duties),
            tools: splitList(tools),
            certificates: splitList(certificates),
            counted: splitList(counted),
          },
        ],
      ),
    ),
)

/** The data for this job or its profession. Undefined if there are only data for its group of jobs. */
export const ownJobDataOf = (job: Job) =>
  jobDataByKey().get(jobKey(job)) ?? jobDataByKey().get(jobKey(professionOf(job)))

/** The data for a job, or else for its group. */
export const jobDataOf = (job: Job): JobData => ownJobDataOf(job) ?? jobDataByKey().get(groupKey(professionOf(job)))!

/** The data for the job that a text means. If the text can mean several jobs, the data for their group. */
export function jobDataFor(text: string): JobData | undefined {
  const job = jobMeant(text)
  const common = job && jobsMeant(text).length > 1 ? jobDataByKey().get(groupKey(professionOf(job))) : undefined
  return common ?? (job && jobDataOf(job))
}

import text from './jobs.tsv?raw'
import { groupBy, parseTable } from './rows'

export interface Job {
  id: number
  nameOne: string
  nameTwo: string
  nameThree: string
  nameThreeEn: string
  /** Whether the job is popular with graduates. */
  hot: boolean
}

/** Jobs in three levels. */
export const jobs: readonly Job[] = parseTable<Omit<Job, 'hot'> & { hot: string }>(text).map((job, index) => ({ ...job, id: index + 1, hot: job.hot === '1' }))

const groups = groupBy(jobs, 'nameTwo').map(([nameTwo, newJobThreeList], index) => ({
  id: index + 1,
  nameOne: newJobThreeList[0].nameOne,
  nameTwo,
  newJobThreeList,
}))

/** The tree of all jobs: categories, groups, jobs. */
export const jobCategories = groupBy(groups, 'nameOne').map(([nameOne, jobTwoList], index) => ({ id: index + 1, nameOne, jobTwoList }))

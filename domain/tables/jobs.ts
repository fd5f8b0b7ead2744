import text from './jobs.tsv?raw'
import { rows } from './rows'

export interface Job {
  id: number
  nameOne: string
  nameTwo: string
  nameThree: string
  nameThreeEn: string
  /** What graduates look for most. */
  hot: boolean
}

/** Jobs in three levels. */
export const jobs: readonly Job[] = rows<Omit<Job, 'hot'> & { hot: string }>(text).map((job, index) => ({ ...job, id: index + 1, hot: job.hot === '1' }))

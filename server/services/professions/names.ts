import type { Job } from '@domain/tables/jobs'
import { jobs } from '@domain/tables/jobs'

/** Splits a cell of a table: 销售代表、客户经理. */
export const splitList = (text = '') => text.split('、').filter(Boolean)

/** The jobs of the app's table by their names. */
export const jobByName = new Map(jobs.map((job): [string, Job] => [job.nameThree, job]))
/** The jobs in a cell of a table. */
export const jobsNamed = (names?: string) => splitList(names).map(name => jobByName.get(name)!)

/**
 * The keys of rows in near.tsv and duties.tsv. Some rows are for a single job (`level` 3, as in `nameThree`), and
 * others for a whole group of jobs (`level` 2, as in `nameTwo`).
 */
export const jobKey = ({ nameThree }: Job) => `3${nameThree}`
export const groupKey = ({ nameTwo }: Job) => `2${nameTwo}`

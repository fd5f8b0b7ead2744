import type { Job } from '@domain/tables/jobs'
import { parseTable } from '@domain/tables/rows'
import { lazy } from '../../utils/lazy'
import internshipTable from './internships.tsv?raw'
import { jobByName, jobsNamed } from './names'

/** For each internship, the professions that it leads to. */
const internships = lazy(
  () =>
    new Map(
      parseTable<{ internship: string, profession: string, also: string }>(internshipTable).map(
        ({ internship, profession, also }): [Job, Job[]] => [
          jobByName.get(internship)!,
          [...jobsNamed(profession), ...jobsNamed(also)],
        ],
      ),
    ),
)

/** The professions that an internship leads to, the likeliest first. Any other job is its own profession. */
export const possibleProfessions = (job: Job) => internships().get(job) ?? [job]
/** The profession of a job: Java开发工程师 for Java开发实习生, and for itself. */
export const professionOf = (job: Job) => possibleProfessions(job)[0]

/** The internship that leads to a profession. */
export const internshipFor = (profession: Job) =>
  [...internships()].find(([{ nameThree }, [likeliest]]) => nameThree.endsWith('实习生') && likeliest === profession)?.[0]

import type { Job } from '@domain/tables/jobs'
import { jobs } from '@domain/tables/jobs'
import { parseTable } from '@domain/tables/rows'
import { lazy } from '../../utils/lazy'
import { possibleProfessions, professionOf } from './internships'
import { jobsByWord, jobsMeant, searchKey, spanManyTrades } from './jobsMeant'
import { groupKey, jobKey, jobsNamed, splitList } from './names'
import nearTable from './near.tsv?raw'

/**
 * Similar jobs by `jobKey`, and similar groups of jobs by `groupKey`. Each has three lists of names, from the most to
 * the least similar.
 */
const nearRows = lazy(
  () =>
    new Map(
      parseTable<Record<'level' | 'name' | 'near3' | 'near2' | 'near1', string>>(nearTable).map(
        ({ level, name, near3, near2, near1 }) => [level + name, [near3, near2, near1].map(splitList)],
      ),
    ),
)
/** All jobs of these groups. Only 司机 is left out: its group has office jobs, which aren't similar. */
const jobsInGroups = (names: string[]) => jobs.filter(({ nameTwo, nameThree }) => names.includes(nameTwo) && nameThree !== '司机')
const similarCache = new Map<Job, Job[][]>()

/** Other jobs for which a user with this job could apply, in groups from the most to the least similar. */
export function similarJobs(job: Job): Job[][] {
  const profession = professionOf(job)
  const cached = similarCache.get(profession)
  if (cached)
    return cached
  const specific = nearRows()
    .get(jobKey(profession))
    ?.map(names => jobsNamed(names.join('、')))
  const groups = specific ?? [[profession.nameTwo], ...(nearRows().get(groupKey(profession)) ?? [])].map(jobsInGroups)
  const near = groups.map(group => group.filter(other => other !== profession))
  similarCache.set(profession, near)
  return near
}

/** The distance between two jobs: 0 for the same profession, `Infinity` if they have nothing in common. */
export function jobDistance(wanted: Job, other: Job) {
  const [profession, ...also] = possibleProfessions(other)
  if (professionOf(wanted) === profession)
    return 0
  // 管培生 is both a job and the name of its group, so it can be any job in the group.
  const isWholeGroup = wanted.nameThree === wanted.nameTwo && wanted.nameTwo === other.nameTwo
  if (isWholeGroup || also.includes(professionOf(wanted)))
    return 1
  return similarJobs(wanted).findIndex(group => group.includes(profession)) + 1 || Infinity
}

/** Endings of job titles that describe the rank, not the work. */
const rank = /(?:专员|助理|代表|工程师|经理|员|实习生)$/

const isLeader = ({ nameThree }: Job) => /主管$|总监$|^首席|主任$|(?<!班组)长$|(?<!产品|项目|客户|投资)经理$/.test(nameThree)

/**
 * Whether `job` is the same as `other`, or a special form of it: 总账会计 is a 会计, and 护士长 a 护士. But a 会计 isn't a 会计主管, and
 * a 主管 isn't an 助理.
 */
export function isKindOf(job: Job, other: Job) {
  const work = other.nameThree.replace(rank, '')
  const steps = jobDistance(job, other)
  const differsInRank = isLeader(job) ? other.nameThree.endsWith('助理') : isLeader(other)
  return steps === 0 || (steps === 1 && !differsInRank && work.length > 1 && professionOf(job).nameThree.includes(work))
}

/**
 * All jobs that a name can refer to, including special forms: 店长 can also be the manager of a restaurant, and HR an
 * assistant.
 */
export function jobsWithSameName(text: string) {
  const key = searchKey(text)
  const meant = jobsMeant(text)
  const trades = meant.map(({ nameOne }) => nameOne)
  const unambiguous = [...jobsByWord()].filter(([word, found]) => word.endsWith(key) && found.length === 1)
  const jobsWithName = new Set(unambiguous.flatMap(([, found]) => found))
  const isCalled = (job: Job) => jobsWithName.has(job) && (spanManyTrades(meant) || trades.includes(job.nameOne))
  return jobs.filter(job => isCalled(professionOf(job)) || meant.some(other => isKindOf(job, other)))
}

import type { Job } from '@domain/tables/jobs'
import type { Schooling } from './facts'
import { jobs } from '@domain/tables/jobs'
import { majorNamed } from '@domain/tables/majors'
import { professionOf } from '../../professions/professions'
import { closestMajor } from '../kinship'
import { fits, majorEntries, nearestWritten, subjectNamed } from '../library'
import { majorWords, sharesMajors } from './rules'

type Relation = '对口' | '相近' | '远' | ''

/** An internship takes the majors of what it leads to. */
function relationOf(major: string, wanted: Job, isClosed: boolean): Relation {
  const job = professionOf(wanted)
  const known = majorNamed(major)
  if (!known)
    return ''
  // Colleges and universities have names of their own for the same studies.
  if ([known.name, `${known.name}学`, `大数据与${known.name}`].some(name => fits(name, job.nameThree)))
    return '对口'
  const words = majorWords(job)
  if (words.includes('不限'))
    return ''
  if (words.some(word => known.name.includes(word)) && !words.includes(`-${known.name}`))
    return '对口'
  // Where nobody has written about a job, its neighbour tells which majors it takes.
  const written = nearestWritten(subjectNamed(3, job.nameThree)!)
  if (!isClosed && written.parents[1] === job.nameTwo && fits(known.name, written.name))
    return sharesMajors(job) ? '对口' : '相近'
  const classOf = (name: string) => subjectNamed(1, name)?.parents[1]
  const fitting = [...majorEntries().keys()].filter(name => fits(name, job.nameThree))
  const kin = closestMajor[known.name] ?? closestMajor[known.class]
  if (fitting.some(name => name === kin || classOf(name) === known.class))
    return '相近'
  // Marketing leads to much of what is called 运营: whether it is far from one of these jobs, nobody can say.
  const leadsNear = jobs.some(({ nameOne, nameThree }) => nameOne === job.nameOne && fits(known.name, nameThree))
  return !isClosed && leadsNear ? '' : '远'
}

const order: Relation[] = ['对口', '相近', '', '远']

/** The studies that speak most for the job, the latest first. */
export function studiesFor(job: Job, schooling: Schooling[], isClosed: boolean) {
  const studies = schooling.filter(({ major, level }) => major && level !== '高中').map(one => ({ ...one, relation: relationOf(one.major, job, isClosed) }))
  return studies.sort((a, b) => order.indexOf(a.relation) - order.indexOf(b.relation) || b.end.localeCompare(a.end))[0]
}

/** Whether a school of trades has taught the very one: such nurses may sit their exam. */
export const hasLearned = (job: Job, schooling: Schooling[]) =>
  schooling.some(({ major }) => major && relationOf(major, job, true) === '对口')

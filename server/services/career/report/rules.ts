import type { Job } from '@domain/tables/jobs'
import { parseOutline } from '@domain/outline'
import { lazy } from '../../../utils/lazy'
import { professionOf } from '../../professions/internships'
import { splitList } from '../../professions/names'
import { isKindOf } from '../../professions/similarJobs'
import { jobEntries } from '../library'
import factTexts from '../texts/reportFacts.md?raw'
import { degreeLevels } from './facts'

const tables = lazy(() => new Map(parseOutline(factTexts, '# *').map(section => [section.fields[0], section.below('*').map(({ fields }) => fields)])))
const table = (name: string) => tables().get(name)!

function degreeFor({ nameOne, nameTwo, nameThree }: Job) {
  const rowOf = (name: string) => table('degree').find(([, groups]) => splitList(groups).includes(name))
  const [needed] = rowOf(nameThree) ?? rowOf(nameTwo) ?? rowOf(nameOne) ?? [jobEntries().has(nameThree) ? '大专' : '']
  return needed
}
export const needsNoDegree = (job: Job) => degreeFor(job) === '不限'

/** The degree that a job usually requires, if that is known and higher than `degree`; otherwise ''. */
export function degreeAbove(degree: string, job: Job) {
  const needed = degreeFor(job)
  return degree && degreeLevels.indexOf(needed) > degreeLevels.indexOf(degree) ? needed : ''
}

/** A small project by which anybody can practise a job alone within a month. */
export function practiceFor(job: Job) {
  const { nameTwo, nameThree } = professionOf(job)
  const taskOf = (name: string) => table('practice').find(([own]) => own === name)?.[1]
  return taskOf(nameThree) ?? taskOf(nameTwo)!
}

/** How to get the next degree, as a student or beside a job. */
export const routeFrom = (degree: string, isStudent: boolean) =>
  table('route').find(([who, from]) => from === degree && who === (isStudent ? '在校生' : '职场人'))?.[2] ?? ''

/** Returns 0 for the largest cities, 1 for other large cities, and 2 for the rest. */
export function citySize(city: string) {
  const size = table('city').findIndex(([, cities]) => splitList(cities).some(name => city.startsWith(name)))
  return size < 0 ? 2 : size
}

/** The certificate that is mandatory for a job, how to get it, and its names in resumes. */
export function requiredCertificate({ nameThree }: Job) {
  const [name, , way, resumeNames] = table('certificates').find(([, jobs]) => splitList(jobs).includes(nameThree)) ?? []
  return name ? { name, way, resumeNames: splitList(resumeNames) } : undefined
}

const isEngineer = ({ nameThree }: Job) => nameThree.endsWith('工程师')

/** Whether experience in a job also counts for the wanted job: experience as a 总账会计 counts for a 税务会计. */
export const isSameWork = (job: Job, wanted: Job) =>
  table('same').some(([all]) => [job, wanted].every(({ nameThree }) => splitList(all).includes(nameThree)))
  // Technicians aren't engineers.
  || (isKindOf(job, wanted) && (isEngineer(job) || !isEngineer(wanted)))

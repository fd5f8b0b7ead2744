import type { Job } from '@domain/tables/jobs'
import { marked } from '@domain/marked'
import { lazy } from '../../../lazy'
import { isKindOf } from '../../professions/professions'
import { jobEntries } from '../library'
import factTexts from '../texts/reportFacts.md?raw'
import { levels } from './facts'

const names = (text = '') => text.split('、').filter(Boolean)

const facts = lazy(() => new Map(marked(factTexts, '# *').map(section => [section.fields[0], section.below('*').map(({ fields }) => fields)])))
const table = (name: string) => facts().get(name)!

/** The degree that such jobs usually ask for, where it is known and higher than somebody's own. */
export function degreeAbove(degree: string, { nameOne, nameTwo, nameThree }: Job) {
  const rowOf = (one: string) => table('degree').find(([, groups]) => names(groups).includes(one))
  const [needed] = rowOf(nameThree) ?? rowOf(nameTwo) ?? rowOf(nameOne) ?? [jobEntries().has(nameThree) ? '大专' : '']
  return degree && levels.indexOf(needed) > levels.indexOf(degree) ? needed : ''
}

/** How one comes by the next degree, as a student or beside one's work. */
export const routeFrom = (degree: string, isStudent: boolean) =>
  table('route').find(([who, from]) => from === degree && who === (isStudent ? '在校生' : '职场人'))?.[2] ?? ''

/** 0 the largest cities, 1 large ones, 2 all others. */
export function sizeOf(city: string) {
  const size = table('city').findIndex(([, cities]) => names(cities).some(name => city.startsWith(name)))
  return size < 0 ? 2 : size
}

/** The certificate without which nobody may do a job, the way to it, and what resumes call it. */
export function certificateFor({ nameThree }: Job) {
  const [name, , way, callings] = table('certificates').find(([, jobs]) => names(jobs).includes(nameThree)) ?? []
  return name ? { name, way, callings: names(callings) } : undefined
}

const isEngineer = ({ nameThree }: Job) => nameThree.endsWith('工程师')

/** Whether somebody with this job knows the wanted one: a 总账会计 that of a 税务会计. */
export const isSameWork = (job: Job, wanted: Job) =>
  table('same').some(([all]) => [job, wanted].every(({ nameThree }) => names(all).includes(nameThree)))
  // Whoever repairs machines doesn't design them.
  || (isKindOf(job, wanted) && (isEngineer(job) || !isEngineer(wanted)))

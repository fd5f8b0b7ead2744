import type { Job } from '@domain/tables/jobs'
import { marked } from '@domain/marked'
import { once } from '../../../once'
import { isKindOf } from '../../professions/professions'
import { jobEntries } from '../library'
import factTexts from '../texts/reportFacts.md?raw'
import { levels } from './facts'

const names = (text = '') => text.split('、').filter(Boolean)

const facts = once(() => new Map(marked(factTexts, '# *').map(section => [section.fields[0], section.below('*').map(({ fields }) => fields)])))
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

const isListedFor = ({ nameThree }: Job, other: Job) =>
  table('same').some(([name, others]) => name === nameThree && names(others).includes(other.nameThree))

/** Whether a job is the wanted one, maybe under a name that says more or less: a 会计 knows the work of a 总账会计. */
export function isSameWork(job: Job, wanted: Job) {
  // A 护士长 does more than a 护士, and a 司机 may not drive every lorry.
  const isNarrower = isKindOf(wanted, job)
    && wanted.nameThree.endsWith(job.nameThree.slice(-2))
    && certificateFor(wanted)?.name === certificateFor(job)?.name
  return isKindOf(job, wanted) || isNarrower || isListedFor(job, wanted) || isListedFor(wanted, job)
}

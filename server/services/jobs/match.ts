import type { PositionFacts } from '@domain/jobs/positionSearch'
import type { JobInfo, UserJobInfo } from '@domain/records'
import { mainIndustry } from '@domain/tables/industries'
import { jobMeant, jobsMeant, stepsTo } from '../professions/professions'

export type Wishes = Pick<UserJobInfo, 'preferenceJob' | 'preferenceCity' | 'preferenceIndustry' | 'jobType'>

/** Whoever looks at a position looks for the like of it. */
export const wishesOf = ({ jobThree, workCity, jobType, companyEntity }: JobInfo): Wishes => ({
  preferenceJob: jobThree,
  preferenceCity: workCity,
  preferenceIndustry: companyEntity?.industryName ?? '',
  jobType,
})

const names = (list = '') => list.split(',').filter(Boolean)

/** Steps from the nearest of these kinds of work to another one. An everyday word means all that it can mean. */
export function stepsFrom(wanted: string[]) {
  const jobs = wanted.flatMap(jobsMeant)
  // A thousand positions are of the same kind.
  const known = new Map<string, number>()
  return (name: string) => {
    if (!known.has(name)) {
      const job = jobMeant(name)
      known.set(name, job ? Math.min(Infinity, ...jobs.map(one => stepsTo(one, job))) : Infinity)
    }
    return known.get(name)!
  }
}

/** The main industry that somebody looks for work in. */
export const wantedIndustry = (wishes?: Pick<Wishes, 'preferenceIndustry'>) => mainIndustry(names(wishes?.preferenceIndustry)[0])

function industryPoints(wanted: string[], own = '') {
  const main = mainIndustry(own)
  return wanted.includes(own) ? 2 : main && wanted.some(name => mainIndustry(name) === main) ? 1 : 0
}

/** Positions for graduates are whole jobs, too. */
const fullTime = [1, 4]
const kindsLike = (jobType: unknown) => fullTime.includes(Number(jobType)) ? fullTime : [Number(jobType)]

/** Further away it is another trade. */
export const nearestSteps = 3
/** How many grades there are of kind, work within reach, work, place and industry. */
const scales = [2, 2, nearestSteps + 2, 2, 3]

/**
 * How well a position fits what somebody looks for, as one number. The kind counts first, as an intern can't take a
 * whole job, then the work, the place and the industry. But in their city even the closest kind of work goes
 * before the very same elsewhere.
 */
export function matching(wishes?: Wishes): (position: PositionFacts) => number {
  if (!wishes)
    return () => 0
  const steps = stepsFrom(names(wishes.preferenceJob))
  const kinds = kindsLike(wishes.jobType)
  const cities = names(wishes.preferenceCity)
  const wantedIndustries = names(wishes.preferenceIndustry)
  return (position) => {
    const kind = kinds.includes(position.jobType) ? 1 : 0
    const work = Math.max(nearestSteps + 1 - steps(position.jobThree), 0)
    const place = cities.includes(position.workCity) ? 1 : 0
    const inReach = place && work >= nearestSteps ? 1 : 0
    const industry = industryPoints(wantedIndustries, position.industryName)
    return [kind, inReach, work, place, industry].reduce((sum, points, index) => sum * scales[index] + points, 0)
  }
}

/** The highest grade first, and otherwise in their order. */
export const inGrades = (positions: PositionFacts[], gradeOf: (position: PositionFacts) => number) =>
  positions
    .map(position => ({ position, grade: gradeOf(position) }))
    .sort((a, b) => b.grade - a.grade)

/** Whether a position is what somebody looks for: their work or the closest to it, in their city and of their kind. */
export function suiting(wanted: string[], { preferenceCity = '', jobType = '' }: Partial<Wishes> = {}) {
  const steps = stepsFrom(wanted)
  const cities = names(preferenceCity)
  const kinds = kindsLike(jobType)
  return (position: PositionFacts) =>
    (!wanted.length || steps(position.jobThree) < 2)
    && (!cities.length || cities.includes(position.workCity))
    && (!jobType || kinds.includes(position.jobType))
}

import type { PositionFacts } from '@domain/jobs/positionSearch'
import type { JobInfo, UserJobInfo } from '@domain/records'
import { jobTypes } from '@domain/jobs/positions'
import { mainIndustry } from '@domain/tables/industries'
import { jobMeant, stepsTo } from '../professions/professions'

export type Wishes = Pick<UserJobInfo, 'preferenceJob' | 'preferenceCity' | 'preferenceIndustry' | 'jobType'>

/** Whoever looks at a position looks for the like of it. */
export const wishesOf = ({ jobThree, workCity, jobType, companyEntity }: JobInfo): Wishes => ({
  preferenceJob: jobThree,
  preferenceCity: workCity,
  preferenceIndustry: companyEntity?.industryName ?? '',
  jobType,
})

const names = (list = '') => list.split(',').filter(Boolean)

/** For the same profession, for the closest ones, and so on outwards. */
const workPoints = [8, 6, 4, 3, 2]

/** Steps from the nearest of these kinds of work to another one. */
export function stepsFrom(wanted: string[]) {
  const jobs = wanted.flatMap(name => jobMeant(name) ?? [])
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

/** Whether a searched word is what people call a job: 历史老师 finds 中学历史教师. */
export function meaning() {
  const known = new Map<string, ReturnType<typeof stepsFrom>>()
  return (word: string, jobThree: string) => {
    // Many of them wait at tables, yet 兼职 says how somebody works.
    if (jobTypes.includes(word))
      return false
    if (!known.has(word))
      known.set(word, stepsFrom([word]))
    return known.get(word)!(jobThree) === 0
  }
}

/** The main industry that somebody looks for work in. */
export const wantedIndustry = (wishes?: Pick<Wishes, 'preferenceIndustry'>) => mainIndustry(names(wishes?.preferenceIndustry)[0])

function industryPoints(wanted: string[], own = '') {
  const main = mainIndustry(own)
  return wanted.includes(own) ? 2 : main && wanted.some(name => mainIndustry(name) === main) ? 1 : 0
}

/** How well a position fits what somebody looks for: the work counts most, then the place, then kind and industry. */
export function matching(wishes?: Wishes): (position: PositionFacts) => number {
  if (!wishes)
    return () => 0
  const steps = stepsFrom(names(wishes.preferenceJob))
  const cities = names(wishes.preferenceCity)
  const wantedIndustries = names(wishes.preferenceIndustry)
  return position =>
    (workPoints[steps(position.jobThree)] ?? 0)
    + (cities.includes(position.workCity) ? 4 : 0)
    + (Number(wishes.jobType) === position.jobType ? 2 : 0)
    + industryPoints(wantedIndustries, position.industryName)
}

/** Positions for graduates are whole jobs, too. */
const fullTime = [1, 4]

/** Whether a position is what somebody looks for: their work or the closest to it, in their city and of their kind. */
export function suiting(wanted: string[], { preferenceCity = '', jobType = '' }: Partial<Wishes> = {}) {
  const steps = stepsFrom(wanted)
  const cities = names(preferenceCity)
  const kinds = fullTime.includes(Number(jobType)) ? fullTime : [Number(jobType)]
  return (position: PositionFacts) =>
    steps(position.jobThree) < 2
    && (!cities.length || cities.includes(position.workCity))
    && (!jobType || kinds.includes(position.jobType))
}

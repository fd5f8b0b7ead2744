import type { PositionFacts } from '@domain/jobs/positionSearch'
import type { JobInfo, UserJobInfo } from '@domain/records'
import { jobTypeCodes } from '@domain/jobs/states'
import { mainIndustry } from '@domain/tables/industries'
import { jobMeant, jobsMeant } from '../professions/jobsMeant'
import { jobDistance } from '../professions/similarJobs'

export type Preferences = Pick<UserJobInfo, 'preferenceJob' | 'preferenceCity' | 'preferenceIndustry' | 'jobType'>

/** The job preferences that a position would match best. They are used to find similar positions. */
export const preferencesLike = ({ jobThree, workCity, jobType, companyEntity }: JobInfo): Preferences => ({
  preferenceJob: jobThree,
  preferenceCity: workCity,
  preferenceIndustry: companyEntity?.industryName ?? '',
  jobType,
})

const names = (list = '') => list.split(',').filter(Boolean)

/** Returns a function that tells how far a job is from the nearest `wanted` job. 0 means the same job. */
export function stepsFrom(wanted: string[]) {
  const jobs = wanted.flatMap(jobsMeant)
  // Cached, as many positions are for the same job.
  const distances = new Map<string, number>()
  return (name: string) => {
    if (!distances.has(name)) {
      const job = jobMeant(name)
      distances.set(name, job ? Math.min(Infinity, ...jobs.map(wantedJob => jobDistance(wantedJob, job))) : Infinity)
    }
    return distances.get(name)!
  }
}

/** The industry group of the first industry that the user looks for. */
export const wantedIndustry = (preferences?: Pick<Preferences, 'preferenceIndustry'>) => mainIndustry(names(preferences?.preferenceIndustry)[0])

function industryPoints(wanted: string[], offered = '') {
  const main = mainIndustry(offered)
  return wanted.includes(offered) ? 2 : main && wanted.some(name => mainIndustry(name) === main) ? 1 : 0
}

/** Positions for graduates are full-time, too. */
const fullTime: number[] = [jobTypeCodes.fullTime, jobTypeCodes.campus]
const jobTypesLike = (jobType: unknown) => fullTime.includes(Number(jobType)) ? fullTime : [Number(jobType)]

/** Jobs that are further apart than this count as unrelated. */
export const maxRelatedSteps = 3
/**
 * The number of grades for each criterion: type of job, related work in the right city, similarity of the work, city,
 * industry.
 */
const scales = [2, 2, maxRelatedSteps + 2, 2, 3]

/**
 * Returns a function that grades how well a position matches. The criteria count in the order of `scales`: the type of
 * job first, then whether it is related work in the right city, which is better than the same work elsewhere.
 */
export function gradeByPreferences(preferences?: Preferences): (position: PositionFacts) => number {
  if (!preferences)
    return () => 0
  const steps = stepsFrom(names(preferences.preferenceJob))
  const kinds = jobTypesLike(preferences.jobType)
  const cities = names(preferences.preferenceCity)
  const wantedIndustries = names(preferences.preferenceIndustry)
  return (position) => {
    const kind = kinds.includes(position.jobType) ? 1 : 0
    const work = Math.max(maxRelatedSteps + 1 - steps(position.jobThree), 0)
    const place = cities.includes(position.workCity) ? 1 : 0
    const inReach = place && work >= maxRelatedSteps ? 1 : 0
    const industry = industryPoints(wantedIndustries, position.industryName)
    return [kind, inReach, work, place, industry].reduce((sum, points, index) => sum * scales[index] + points, 0)
  }
}

/** Sorts positions by grade, best first. Those of the same grade keep their order. */
export const sortedByGrade = (positions: PositionFacts[], gradeOf: (position: PositionFacts) => number) =>
  positions
    .map(position => ({ position, grade: gradeOf(position) }))
    .sort((a, b) => b.grade - a.grade)

/** Returns a filter for positions: the same or closely related work, in the right city and of the right type. */
export function suitableFor(wanted: string[], { preferenceCity = '', jobType = '' }: Partial<Preferences> = {}) {
  const steps = stepsFrom(wanted)
  const cities = names(preferenceCity)
  const kinds = jobTypesLike(jobType)
  return (position: PositionFacts) =>
    (!wanted.length || steps(position.jobThree) < 2)
    && (!cities.length || cities.includes(position.workCity))
    && (!jobType || kinds.includes(position.jobType))
}

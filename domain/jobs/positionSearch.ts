import type { CompanyEntity, JobInfo, Position, UserJobInfo } from '../records'
import { industries } from '../tables/industries'
import { jobs } from '../tables/jobs'

/** What a list of positions can be narrowed down by. */
export interface PositionFilter {
  keyWord?: string
  city?: string
  jobType?: number
  jobExperience?: number
  /** One level of education, or several. */
  educationBackground?: number | number[]
  /** A group of the table of industries. */
  industry?: string
  companyId?: number
}

/** Students and graduates are also meant where no experience is asked for. */
const takes = (asked: number, wanted: number) => asked === wanted || asked === 0 || (asked === 8 && (wanted === 1 || wanted === 2))

/** Students, graduates, or anybody. */
export const takesBeginners = ({ jobExperience }: Position) => [0, 1, 2, 8].includes(jobExperience)

const names = (list = '') => list.split(',').filter(Boolean)

/** An entry of a table, then the groups that it stands in. */
function jobLevels(name: string) {
  const job = jobs.find(({ nameThree }) => nameThree === name)
  return [name, job?.nameTwo, job?.nameOne]
}
const industryLevels = (name: string) => [name, industries.find(industry => industry.name === name)?.main]

/** Every word of the search has to stand somewhere in the position or its company. */
export function fits(position: Position, company: CompanyEntity | undefined, { keyWord = '', city, jobType, jobExperience, educationBackground = 0, industry, companyId }: PositionFilter) {
  const levels = [educationBackground].flat().filter(Boolean)
  const text = [position.jobName, position.jobThree, position.workCity, position.keywords, company?.companyName, company?.companyNickName, company?.industryName].join(' ').toLowerCase()
  return keyWord.toLowerCase().split(/\s+/).every(word => text.includes(word))
    && (!city || position.workCity === city)
    && (!jobType || position.jobType === jobType)
    && (!jobExperience || takes(position.jobExperience, jobExperience))
    && (!levels.length || [0, ...levels].includes(position.educationBackground))
    && (!industry || industryLevels(company?.industryName ?? '')[1] === industry)
    && (!companyId || position.companyId === companyId)
}

/** The points of the nearest wanted entry: the same one, another of its group and so on. */
function nearest(wanted: string, own: string, levels: (name: string) => (string | undefined)[], points: number[]) {
  const ownLevels = levels(own)
  return Math.max(0, ...names(wanted).map(name => points[levels(name).findIndex((level, place) => level && level === ownLevels[place])] ?? 0))
}

export type Wishes = Pick<UserJobInfo, 'preferenceJob' | 'preferenceCity' | 'preferenceIndustry' | 'jobType'>

/** Whoever looks at a position looks for the like of it. */
export const wishesOf = ({ jobThree, workCity, jobType, companyEntity }: JobInfo): Wishes =>
  ({ preferenceJob: jobThree, preferenceCity: workCity, preferenceIndustry: companyEntity?.industryName ?? '', jobType })

/** How well a position fits what somebody looks for: the work counts most, then the place, then kind and industry. */
export function matchOf(position: Position, company: CompanyEntity | undefined, wishes?: Wishes) {
  if (!wishes)
    return 0
  return nearest(wishes.preferenceJob, position.jobThree, jobLevels, [8, 6, 3])
    + (names(wishes.preferenceCity).includes(position.workCity) ? 4 : 0)
    + (Number(wishes.jobType) === position.jobType ? 2 : 0)
    + nearest(wishes.preferenceIndustry, company?.industryName ?? '', industryLevels, [2, 1])
}

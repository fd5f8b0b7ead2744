import type { CompanyEntity, Position, UserJobInfo } from '../records'
import { industries } from '../tables/industries'
import { jobs } from '../tables/jobs'

/** What a list of positions can be narrowed down by. */
export interface PositionFilter { keyWord?: string, city?: string, jobType?: number, jobExperience?: number, companyId?: number }

/** Students and graduates are also meant where no experience is asked for. */
const takes = (asked: number, wanted: number) => asked === wanted || asked === 0 || (asked === 8 && (wanted === 1 || wanted === 2))

/** Every word of the search has to stand somewhere in the position or its company. */
export function fits(position: Position, company: CompanyEntity | undefined, { keyWord = '', city, jobType, jobExperience, companyId }: PositionFilter) {
  const text = [position.jobName, position.jobThree, position.workCity, position.keywords, company?.companyName, company?.companyNickName, company?.industryName].join(' ').toLowerCase()
  return keyWord.toLowerCase().split(/\s+/).every(word => text.includes(word))
    && (!city || position.workCity === city)
    && (!jobType || position.jobType === jobType)
    && (!jobExperience || takes(position.jobExperience, jobExperience))
    && (!companyId || position.companyId === companyId)
}

const names = (list = '') => list.split(',').filter(Boolean)

/** An entry of a table, then the groups that it stands in. */
function jobLevels(name: string) {
  const job = jobs.find(({ nameThree }) => nameThree === name)
  return [name, job?.nameTwo, job?.nameOne]
}
const industryLevels = (name: string) => [name, industries.find(industry => industry.name === name)?.main]

/** The points of the nearest wanted entry: the same one, another of its group and so on. */
function nearest(wanted: string, own: string, levels: (name: string) => (string | undefined)[], points: number[]) {
  const ownLevels = levels(own)
  return Math.max(0, ...names(wanted).map(name => points[levels(name).findIndex((level, place) => level && level === ownLevels[place])] ?? 0))
}

/** How well a position fits what somebody looks for: the work counts most, then the place, then kind and industry. */
export function matchOf(position: Position, company: CompanyEntity | undefined, wishes?: UserJobInfo) {
  if (!wishes)
    return 0
  return nearest(wishes.preferenceJob, position.jobThree, jobLevels, [8, 6, 3])
    + (names(wishes.preferenceCity).includes(position.workCity) ? 4 : 0)
    + (Number(wishes.jobType) === position.jobType ? 2 : 0)
    + nearest(wishes.preferenceIndustry, company?.industryName ?? '', industryLevels, [2, 1])
}

import type { CompanyEntity, Position } from '../records'
import { industries } from '../tables/industries'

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

const mainIndustry = (name: string) => industries.find(industry => industry.name === name)?.main

/** Every word of the search has to stand somewhere in the position or its company. */
export function fits(position: Position, company: CompanyEntity | undefined, { keyWord = '', city, jobType, jobExperience, educationBackground = 0, industry, companyId }: PositionFilter) {
  const levels = [educationBackground].flat().filter(Boolean)
  const text = [position.jobName, position.jobThree, position.workCity, position.keywords, company?.companyName, company?.companyNickName, company?.industryName].join(' ').toLowerCase()
  return keyWord.toLowerCase().split(/\s+/).every(word => text.includes(word))
    && (!city || position.workCity === city)
    && (!jobType || position.jobType === jobType)
    && (!jobExperience || takes(position.jobExperience, jobExperience))
    && (!levels.length || [0, ...levels].includes(position.educationBackground))
    && (!industry || mainIndustry(company?.industryName ?? '') === industry)
    && (!companyId || position.companyId === companyId)
}

import type { CompanyEntity, Position } from '../records'
import { mainIndustry } from '../tables/industries'
import { educations, jobTypes } from './positions'

/** The filters of the list of positions. */
export interface PositionFilter {
  city?: string
  jobType?: number
  jobExperience?: number
  /** An index of `educationLevels`. */
  educationBackground?: number
  /** A main industry from the table of industries. */
  industry?: string
  companyId?: number
}

/**
 * Whether a position suits the experience that the user has chosen as a filter. `required` is 0 if the position needs
 * no experience, and 8 if it is for students and graduates.
 */
const fitsExperience = (required: number, wanted: number) =>
  required === wanted || required === 0 || (required === 8 && (wanted === 1 || wanted === 2))

/** Whether the position is open to people without experience. */
export const takesBeginners = ({ jobExperience }: Pick<Position, 'jobExperience'>) => [0, 1, 2, 8].includes(jobExperience)

/** The fields of a position and its company for filtering, sorting and searching. Small enough to keep in memory. */
export type PositionFacts = Pick<Position, 'id' | 'companyId' | 'jobThree' | 'workCity' | 'jobType' | 'jobExperience' | 'educationBackground'> & {
  industryName: string
  /** Texts for the search, in lower case: the name, all short texts, and the description. */
  name: string
  words: string
  text: string
}

/** Benefits in job descriptions, and other words by which users search for them. */
const synonyms: [offer: RegExp, words: string][] = [
  [/包吃住/, '包吃包住 管吃管住'],
  [/包.?[住宿]|宿舍/, '有宿舍 提供住宿'],
  [/在家办公/, '居家办公'],
  [/不上夜班|早班/, '长白班'],
  [/兼顾家庭|返岗友好/, '宝妈'],
]

export function searchFactsOf(position: Position, company?: CompanyEntity): PositionFacts {
  const { id, companyId, jobThree, workCity, jobType, jobExperience, educationBackground, jobName, keywords } = position
  const { companyName, companyNickName, industryName = '' } = company ?? {}
  const name = `${jobName} ${jobThree}`.toLowerCase()
  // The word 学历 is added, so that a search for teachers at a 高中 doesn't find positions that require 高中.
  const kinds = [jobTypes[jobType], `${educations[educationBackground]}学历`]
  const forBeginners = takesBeginners({ jobExperience }) ? `无经验 没经验 ${educationBackground ? '' : '零基础 不要学历 无学历要求 初中学历 高中生'}` : ''
  const also = synonyms.flatMap(([offer, words]) => offer.test(keywords) ? words : [])
  const words = [name, workCity, ...kinds, forBeginners, keywords, ...also, companyName, companyNickName, industryName]
    .join(' ')
    .toLowerCase()
  const text = String(position.jobDescription ?? '').replace(/<[^<>]*>/g, '').toLowerCase()
  const filterFields = { jobThree, workCity, jobType, jobExperience, educationBackground, industryName }
  return { id, companyId, ...filterFields, name, words, text }
}

/** Converts an index of `educations` to one of `educationLevels`, where 中专 and 高中 are one level. */
const levelOf = (education: number) => education && Math.max(education - 1, 1)

/** Returns a function that checks a position against a filter. */
export function matchesFilter(
  { city, jobType, jobExperience, educationBackground, industry, companyId }: PositionFilter,
) {
  return (position: PositionFacts) =>
    (!companyId || position.companyId === companyId)
    && (!city || position.workCity === city)
    && (!jobType || position.jobType === jobType)
    && (!jobExperience || fitsExperience(position.jobExperience, jobExperience))
    && (!educationBackground || [0, educationBackground].includes(levelOf(position.educationBackground)))
    && (!industry || mainIndustry(position.industryName) === industry)
}

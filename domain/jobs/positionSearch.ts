import type { CompanyEntity, Position } from '../records'
import { mainIndustry } from '../tables/industries'
import { educations, jobTypes } from './positions'

/** What a list of positions can be narrowed down by. */
export interface PositionFilter {
  city?: string
  jobType?: number
  jobExperience?: number
  /** The place in `educationLevels`. */
  educationBackground?: number
  /** A group of the table of industries. */
  industry?: string
  companyId?: number
}

/** Students and graduates are also meant where no experience is asked for. */
const takes = (asked: number, wanted: number) =>
  asked === wanted || asked === 0 || (asked === 8 && (wanted === 1 || wanted === 2))

/** Students, graduates, or anybody. */
export const takesBeginners = ({ jobExperience }: Pick<Position, 'jobExperience'>) => [0, 1, 2, 8].includes(jobExperience)

/** What lists are made by, of a position and its company: less than the whole records. */
export type PositionFacts = Pick<Position, 'id' | 'companyId' | 'jobThree' | 'workCity' | 'jobType' | 'jobExperience' | 'educationBackground'> & {
  industryName: string
  /** What it is called, all else that a search looks through first, and its description, in small letters. */
  name: string
  words: string
  text: string
}

/** What positions promise, as others write it. */
const alsoWritten: [promise: RegExp, words: string][] = [
  [/包吃住/, '包吃包住 管吃管住'],
  [/包.?[住宿]|宿舍/, '有宿舍 提供住宿'],
  [/在家办公/, '居家办公'],
  [/不上夜班|早班/, '长白班'],
  [/兼顾家庭|返岗友好/, '宝妈'],
]

export function factsOf(position: Position, company?: CompanyEntity): PositionFacts {
  const { id, companyId, jobThree, workCity, jobType, jobExperience, educationBackground, jobName, keywords } = position
  const { companyName, companyNickName, industryName = '' } = company ?? {}
  const name = `${jobName} ${jobThree}`.toLowerCase()
  // 高中学历 doesn't mean teachers of a 高中.
  const kinds = [jobTypes[jobType], `${educations[educationBackground]}学历`]
  const forBeginners = takesBeginners({ jobExperience }) ? `无经验 没经验 ${educationBackground ? '' : '零基础 不要学历 无学历要求 初中学历 高中生'}` : ''
  const also = alsoWritten.flatMap(([promise, words]) => promise.test(keywords) ? words : [])
  const words = [name, workCity, ...kinds, forBeginners, keywords, ...also, companyName, companyNickName, industryName]
    .join(' ')
    .toLowerCase()
  const text = String(position.jobDescription ?? '').replace(/<[^<>]*>/g, '').toLowerCase()
  const asked = { jobThree, workCity, jobType, jobExperience, educationBackground, industryName }
  return { id, companyId, ...asked, name, words, text }
}

/** 中专 and 高中 are one level. */
const levelOf = (education: number) => education && Math.max(education - 1, 1)

/** Whether a position passes a filter. */
export function fitting(
  { city, jobType, jobExperience, educationBackground, industry, companyId }: PositionFilter,
) {
  return (position: PositionFacts) =>
    (!companyId || position.companyId === companyId)
    && (!city || position.workCity === city)
    && (!jobType || position.jobType === jobType)
    && (!jobExperience || takes(position.jobExperience, jobExperience))
    && (!educationBackground || [0, educationBackground].includes(levelOf(position.educationBackground)))
    && (!industry || mainIndustry(position.industryName) === industry)
}

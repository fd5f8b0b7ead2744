import type { CompanyEntity, JobInfo, Position } from '../records'
import { positionStates } from './states'

/** Names of the units of pay, by `compensationUnit`. Monthly pay is in thousands of yuan. */
export const payUnits = ['', '元/小时', '元/天', '元/周', 'K']

type Pay = Pick<Position, 'compensationUnit' | 'salaryMoneyLowest' | 'salaryMoneyLimit' | 'monthSalary'>

/** The pay of a position, such as "12-18K·14薪", "150-200元/天" or "面议". */
export function salaryText({
  compensationUnit: unit,
  salaryMoneyLowest: from,
  salaryMoneyLimit: to,
  monthSalary,
}: Pay) {
  if (!payUnits[unit] || (unit === 4 && from === -1))
    return '面议'
  if (unit === 4 && from === 0)
    return '100K以上'
  return `${from}${to ? `-${to}` : ''}${payUnits[unit]}${unit === 4 && monthSalary ? `·${monthSalary}薪` : ''}`
}

/** Whether a position is closed. Positions in lists may have no `jobStatus`, and are open. */
export const isPositionClosed = ({ jobStatus }: Partial<Position>) => jobStatus === positionStates.closed

// The index of each name is its code.
export const jobTypes = ['', '全职', '实习', '兼职', '校招']
export const experiences = ['经验不限', '在校生', '应届生', '1年以内', '1-3年', '3-5年', '5-10年', '10年以上', '在校/应届生']
export const educations = ['学历不限', '中专', '高中', '大专', '本科', '硕士', '博士']
/** The education levels by which users filter positions. */
export const educationLevels = ['', '高中/中专/中技及以下', '大专及等同学历', '本科/学士及等同学历', '硕士/研究生及等同学历', '博士及以上']
export const companySizes = ['', '0-20人', '20-99人', '100-499人', '500-999人', '1000-9999人', '10000人以上']
export const financingStages = ['', '未融资', '天使轮', 'A轮', 'B轮', 'C轮', 'D轮及以上', '已上市', '不需要融资']

/** Job type, experience and education, in words. */
export const positionTags = ({ jobType, jobExperience, educationBackground }: Position) => [
  jobTypes[jobType] || jobTypes[1],
  (jobExperience && experiences[jobExperience]) || '工作年限不限',
  educations[educationBackground] ?? educations[0],
]

export const companyName = ({ companyEntity, companyName }: JobInfo) => companyEntity?.companyNickName || companyName

/** Industry, financing stage and size, as far as they are known. */
export const companyTags = ({ industryName, financingStage, companySize }: CompanyEntity) =>
  [industryName, financingStages[financingStage], companySizes[companySize]].filter(Boolean)

/**
 * Describes a position on one line, for shared links. `withName` adds the job's name, for links whose title doesn't
 * contain it.
 */
export function positionLine(job: JobInfo, withName = false) {
  const { jobName, workCity, jobExperience, educationBackground, jobType, salaryMoneyLimit } = job
  return [
    companyName(job),
    withName && jobName,
    workCity,
    experiences[jobExperience],
    educations[educationBackground],
    jobTypes[jobType],
    salaryMoneyLimit && salaryText({ ...job, monthSalary: '' }),
  ].filter(Boolean).join('|')
}

import type { User, UserJobInfo } from '../records'
import { formatDate, oneDay } from '../dates'
import { formatAge } from '../resumes/paper/filters'
import { levelNames } from '../resumes/resumeCodes'

export const educationNames: Record<string, string> = { 2: '中专', 3: '大专', 4: '本科', 5: '硕士', 6: '博士' }

export const jobTypeNames: Record<string, string> = { 1: '全职', 2: '实习', 3: '兼职', 4: '应届求职' }

/** Whether somebody is free, by the type of job that they look for. Interns and part-timers aren't asked. */
export const jobStateNames: Record<string, Record<string, string>> = {
  1: { 1: '在职-月内到岗', 2: '在职-考虑机会', 3: '已离职-立即到岗' },
  4: { 1: '在校-月内到岗', 2: '在校-毕业后到岗', 3: '离校-随时到岗' },
}

const month = 30 * oneDay

function yearsSince(date: string, now: Date) {
  // Read by hand: not every browser takes "2024-06" for a date.
  const [year, monthNumber = 1, day = 1] = date.split('-').map(Number)
  const months = (now.getTime() - new Date(year, monthNumber - 1, day).getTime()) / month
  return `${Math.round(months / 12) || 1}年`
}

/** "3年", "应届生" or "在校生", from when somebody leaves school, or from when they began to work. */
export function workYears(
  graduationYear: string,
  { jobType, toWorkDate }: Partial<UserJobInfo> = {},
  now = new Date(),
) {
  const left = Number.parseInt(graduationYear) - now.getFullYear()
  if (left > 1)
    return '在校生'
  if (left >= 0)
    return '应届生'
  // 到岗时间 is asked for the next job: whoever gave this month, or one that has just passed, has worked since school.
  const aYearAgo = formatDate(new Date(now.getTime() - 12 * month))
  const began = Number(jobType) === 1 && toWorkDate && toWorkDate < aYearAgo ? toWorkDate : graduationYear
  return yearsSince(began, now)
}

/** What one reads beside the name on the card of the online resume. */
export function profileTexts(
  { birthday, educationBackground, graduationYear }: User,
  jobInfo?: UserJobInfo,
  now = new Date(),
) {
  const age = formatAge(birthday, now)
  return [
    age !== '' && `${age}岁`,
    levelNames[educationBackground]?.[0],
    graduationYear && workYears(graduationYear, jobInfo, now),
  ].filter(text => !!text) as string[]
}

/** How soon somebody can begin. */
export function availability({ jobType, jobState, internshipStart }: Partial<UserJobInfo>) {
  if (Number(jobType) === 2)
    return internshipStart ? `预计到岗：${internshipStart.slice(0, 7)}` : ''
  return jobStateNames[jobType ?? '']?.[jobState ?? ''] ?? ''
}

/** From July to October are three months; within one month it is that one. */
export function monthsBetween(start: string, end: string) {
  const [from, to] = [start, end].map((date) => {
    const [year, month] = date.split('-').map(Number)
    return 12 * year + month
  })
  return Math.abs(to - from) || 1
}

/** What kind of job somebody looks for, where, and for how long. */
export function goalTexts({ jobType, preferenceCity, onceAWeek, internshipStart, internshipEnd }: UserJobInfo) {
  const isIntern = Number(jobType) === 2
  return [
    jobTypeNames[jobType],
    preferenceCity?.replaceAll(',', ' '),
    isIntern && onceAWeek && `每周实习${onceAWeek}天`,
    isIntern && internshipStart && internshipEnd && `可实习${monthsBetween(internshipStart, internshipEnd)}月`,
  ].filter(text => !!text) as string[]
}

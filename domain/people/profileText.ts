import type { User, UserJobInfo } from '../records'
import { formatDate, oneDay } from '../dates'
import { hasLeftSchool } from '../resumes/besideWork'
import { formatAge } from '../resumes/paper/filters'
import { levelNames } from '../resumes/resumeCodes'

export const educationNames: Record<string, string> = { 2: '中专', 3: '大专', 4: '本科', 5: '硕士', 6: '博士' }

export const jobTypeNames: Record<string, string> = { 1: '全职', 2: '实习', 3: '兼职', 4: '应届求职' }

/** Whether somebody is free, by the type of job that they look for. Interns and part-timers aren't asked. */
const jobStateNames: Record<string, Record<string, string>> = {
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
  // 到岗时间 is asked for the next job: this month, or one that has just passed, doesn't tell when somebody began.
  const aYearAgo = formatDate(new Date(now.getTime() - 12 * month))
  return yearsSince(Number(jobType) === 1 && toWorkDate && toWorkDate < aYearAgo ? toWorkDate : graduationYear, now)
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
    graduationYear && workYears(graduationYear, jobInfo, now),
    levelNames[educationBackground]?.[0],
  ].filter(text => !!text) as string[]
}

/** From July to October are three months; within one month it is that one, and back to an earlier one none. */
function monthsBetween(start: string, end: string) {
  const [from, to] = [start, end].map((date) => {
    const [year, month] = date.split('-').map(Number)
    return 12 * year + month
  })
  return to < from ? 0 : to - from || 1
}

/** What is still ahead of an internship: when it begins, unless that has passed, and how many months it can last. */
export function internshipAhead({ internshipStart = '', internshipEnd = '' }: Partial<UserJobInfo>) {
  const thisMonth = formatDate(new Date()).slice(0, 7)
  const start = internshipStart < thisMonth ? '' : internshipStart
  const months = internshipStart && internshipEnd >= thisMonth ? monthsBetween(start || thisMonth, internshipEnd) : 0
  return { start, months }
}

/** The answers that fit somebody: whoever has left school since they chose one is no longer 在校. */
export const jobStatesFor = (user: Partial<User> = {}, jobType: number | string = '') =>
  Object.fromEntries(Object.entries(jobStateNames[jobType] ?? {})
    .filter(([, name]) => !name.startsWith('在校') || !hasLeftSchool(user)))

/** How soon somebody can begin. */
export function availability(user?: Partial<User>, wishes: Partial<UserJobInfo> = {}) {
  const { jobType, jobState } = wishes
  if (Number(jobType) !== 2)
    return jobStatesFor(user, jobType)[jobState ?? ''] ?? ''
  const { start } = internshipAhead(wishes)
  return start && `预计到岗：${start.slice(0, 7)}`
}

/** What kind of job somebody looks for, where, and for how long. */
export function goalTexts(wishes: UserJobInfo) {
  const { jobType, preferenceCity, onceAWeek } = wishes
  const isIntern = Number(jobType) === 2
  const { months } = internshipAhead(wishes)
  return [
    jobTypeNames[jobType],
    preferenceCity?.replaceAll(',', ' '),
    isIntern && onceAWeek && `每周实习${onceAWeek}天`,
    isIntern && months && `可实习${months}月`,
  ].filter(text => !!text) as string[]
}

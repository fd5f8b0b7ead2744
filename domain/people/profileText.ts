import type { User, UserJobInfo } from '../records'
import { formatDate, oneDay } from '../dates'
import { jobTypeCodes } from '../jobs/states'
import { formatAge } from '../resumes/paper/filters'
import { levelNames } from '../resumes/resumeCodes'
import { hasLeftSchool } from '../resumes/studentStatus'

export const educationNames: Record<string, string> = { 2: '中专', 3: '大专', 4: '本科', 5: '硕士', 6: '博士' }

export const jobTypeNames: Record<string, string> = { 1: '全职', 2: '实习', 3: '兼职', 4: '应届求职' }

/** When users can begin to work, by job type. Interns and part-timers aren't asked. */
const jobStateNames: Record<string, Record<string, string>> = {
  1: { 1: '在职-月内到岗', 2: '在职-考虑机会', 3: '已离职-立即到岗' },
  4: { 1: '在校-月内到岗', 2: '在校-毕业后到岗', 3: '离校-随时到岗' },
}

const month = 30 * oneDay

function yearsSince(date: string, now: Date) {
  // Not every browser can parse "2024-06" as a date.
  const [year, monthNumber = 1, day = 1] = date.split('-').map(Number)
  const months = (now.getTime() - new Date(year, monthNumber - 1, day).getTime()) / month
  return `${Math.round(months / 12) || 1}年`
}

/**
 * The user's work experience in words: "在校生", "应届生", or the years at work, such as "3年". If the user may have had a
 * break, it is the years since graduation, such as "毕业3年".
 */
export function experienceText(
  graduationYear: string,
  { jobType, toWorkDate }: Partial<UserJobInfo> = {},
  now = new Date(),
) {
  const yearsToGraduation = Number.parseInt(graduationYear) - now.getFullYear()
  if (yearsToGraduation > 1)
    return '在校生'
  if (yearsToGraduation >= 0)
    return '应届生'
  // `toWorkDate` is when the user can begin the next job. If this date is over a year ago, the user has probably worked
  // since.
  const aYearAgo = formatDate(new Date(now.getTime() - 12 * month))
  const isWorking = Number(jobType) === jobTypeCodes.fullTime && toWorkDate && toWorkDate < aYearAgo
  return isWorking ? yearsSince(toWorkDate, now) : `毕业${yearsSince(graduationYear, now)}`
}

/** Age, experience and education, for the card of the online resume. */
export function profileTexts(
  { birthday, educationBackground, graduationYear }: User,
  jobInfo?: UserJobInfo,
  now = new Date(),
) {
  const age = formatAge(birthday, now)
  return [
    age !== '' && `${age}岁`,
    graduationYear && experienceText(graduationYear, jobInfo, now),
    levelNames[educationBackground]?.[0],
  ].filter(text => !!text) as string[]
}

/**
 * Counts the months between two dates. From July to October it is three, from July to July one. Returns 0 if the end is
 * before the start.
 */
function monthsBetween(start: string, end: string) {
  const [from, to] = [start, end].map((date) => {
    const [year, month] = date.split('-').map(Number)
    return 12 * year + month
  })
  return to < from ? 0 : to - from || 1
}

/** The part of an internship that is still ahead: its start, or '' if it has begun, and the number of months. */
export function internshipAhead({ internshipStart = '', internshipEnd = '' }: Partial<UserJobInfo>) {
  const thisMonth = formatDate(new Date()).slice(0, 7)
  const start = internshipStart < thisMonth ? '' : internshipStart
  const months = internshipStart && internshipEnd >= thisMonth ? monthsBetween(start || thisMonth, internshipEnd) : 0
  return { start, months }
}

/**
 * The options for 求职状态 (when the user can begin a job). Options for students are left out once the user has left
 * school.
 */
export const jobStatesFor = (user: Partial<User> = {}, jobType: number | string = '') =>
  Object.fromEntries(Object.entries(jobStateNames[jobType] ?? {})
    .filter(([, name]) => !name.startsWith('在校') || !hasLeftSchool(user)))

/** When the user can begin to work. */
export function availability(user?: Partial<User>, preferences: Partial<UserJobInfo> = {}) {
  const { jobType, jobState } = preferences
  if (Number(jobType) !== jobTypeCodes.internship)
    return jobStatesFor(user, jobType)[jobState ?? ''] ?? ''
  const { start } = internshipAhead(preferences)
  return start && `预计到岗：${start.slice(0, 7)}`
}

/** Job type, cities and duration that the user looks for. */
export function jobPreferenceTexts(preferences: UserJobInfo) {
  const { jobType, preferenceCity, onceAWeek } = preferences
  const isIntern = Number(jobType) === jobTypeCodes.internship
  const { months } = internshipAhead(preferences)
  return [
    jobTypeNames[jobType],
    preferenceCity?.replaceAll(',', ' '),
    isIntern && onceAWeek && `每周实习${onceAWeek}天`,
    isIntern && months && `可实习${months}月`,
  ].filter(text => !!text) as string[]
}

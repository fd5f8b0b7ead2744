import type { User, UserJobInfo } from './records'
import { formatAge } from './resume/filters'

export const educationNames: Record<string, string> = { 2: '中专', 3: '大专', 4: '本科', 5: '硕士', 6: '博士' }

const month = 30 * 24 * 3_600_000

function yearsSince(date: string, now: Date) {
  // Read by hand: not every browser takes "2024-06" for a date.
  const [year, monthNumber = 1, day = 1] = date.split('-').map(Number)
  const months = (now.getTime() - new Date(year, monthNumber - 1, day).getTime()) / month
  return `${Math.round(months / 12) || 1}年`
}

/** "3年", "应届生" or "在校生", from when somebody leaves school, or from when they began to work. */
export function workYears(graduationYear: string, { jobType, toWorkDate }: Partial<UserJobInfo> = {}, now = new Date()) {
  const left = Number.parseInt(graduationYear) - now.getFullYear()
  if (left > 1)
    return '在校生'
  if (left >= 0)
    return '应届生'
  return yearsSince(Number(jobType) === 1 && toWorkDate ? toWorkDate : graduationYear, now)
}

/** What one reads beside the name on the card of the online resume. */
export function profileTexts({ birthday, educationBackground, graduationYear }: User, jobInfo?: UserJobInfo, now = new Date()) {
  const age = formatAge(birthday, now)
  return [
    age !== '' && `${age}岁`,
    educationNames[educationBackground],
    graduationYear && workYears(graduationYear, jobInfo, now),
  ].filter(text => !!text) as string[]
}

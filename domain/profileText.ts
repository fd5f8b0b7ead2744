import type { User, UserJobInfo } from './records'

export const educationNames: Record<string, string> = { 2: '中专', 3: '大专', 4: '本科', 5: '硕士', 6: '博士' }

const month = 30 * 24 * 3_600_000

/** Completed years since a birthday such as "2003-05-20". */
export function ageOf(birthday: string, now = new Date()) {
  const [year, monthNumber, day] = birthday.split(/\D/).map(Number)
  const hadBirthday = now.getMonth() + 1 > monthNumber || (now.getMonth() + 1 === monthNumber && now.getDate() >= day)
  return now.getFullYear() - year - (hadBirthday ? 0 : 1)
}

function yearsSince(date: string, now: Date) {
  const months = (now.getTime() - new Date(date.replaceAll('-', '/')).getTime()) / month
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
  return [
    birthday && `${ageOf(birthday, now)}岁`,
    educationNames[educationBackground],
    graduationYear && workYears(graduationYear, jobInfo, now),
  ].filter(text => !!text) as string[]
}

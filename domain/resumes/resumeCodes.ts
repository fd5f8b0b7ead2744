import type { Lang } from '../records'
import type { Bilingual } from './sections'

/** Names of codes, in Chinese and English. */
type Names = Record<string | number, Bilingual>

export const genderNames: Names = { 1: ['男', 'Male'], 2: ['女', 'Female'] }
export const politicalStatusNames: Names = {
  1: ['中共党员', 'Communist Party Member'],
  2: ['中共预备党员', 'Probationary Party Member'],
  3: ['共青团员', 'League Member'],
  4: ['群众', 'The Masses'],
  5: ['民主党派', 'Minor Party Member'],
  6: ['无党派人士', 'Nonparty Personage'],
}
export const marriageNames: Names = { 1: ['未婚', 'Unmarried'], 2: ['已婚', 'Married'], 3: ['保密', 'Secret'] }
/** Values of `applyStatus`, the type of work that a resume is for. */
export const applyStatusCodes = { fullTime: 1, internship: 2 } as const
export const applyStatusNames: Names = {
  [applyStatusCodes.fullTime]: ['全职', 'Full-time'],
  [applyStatusCodes.internship]: ['实习', 'Internship'],
}

const counts = [1, 2, 3, 4, 5, 6]
const counted = (count: number, unit: string) => `${count} ${unit}${count === 1 ? '' : 's'}`
export const onceAWeekNames: Names = Object.fromEntries(counts.map(days => [days, [`${days}天`, `${counted(days, 'day')} a week`]]))
/** Length of an internship. Forms offer up to six months, but job preferences can have any length. */
export function internshipName(months: unknown, lang: Lang = 0) {
  const count = /^\d+$/.test(String(months)) ? Number(months) : 0
  return count ? [`${count}个月`, counted(count, 'month')][lang] : ''
}
export const internshipNames: Names = Object.fromEntries(
  counts.map(months => [months, [internshipName(months), internshipName(months, 1)]]),
)

/** Values of `educationBackground` in an education entry. */
export const degrees = {
  juniorHighSchool: 0,
  vocationalSchool: 1,
  highSchool: 2,
  juniorCollege: 3,
  bachelor: 4,
  master: 5,
  phd: 6,
  exchange: 7,
  secondBachelor: 8,
  secondMaster: 9,
} as const

/** Degrees that are printed on resumes. */
export const degreeNames: Names = {
  1: ['中专/中技', 'Vocational School'],
  2: ['高中', 'High School'],
  3: ['大专', 'Associate'],
  4: ['本科', 'Bachelor'],
  5: ['硕士', 'Master'],
  6: ['博士', 'PhD'],
  7: ['交换生', 'Exchange Student'],
  8: ['本科第二学位', 'Second Bachelor'],
  9: ['研究生第二学位', 'Second Master'],
}

/** All degrees that users can choose. The lowest one isn't printed on resumes. */
export const levelNames: Names = {
  0: ['初中及以下', 'Junior High School'],
  ...degreeNames,
}

const withoutMajor: readonly number[] = [degrees.juniorHighSchool, degrees.highSchool]
/** Whether a degree has no major: junior and senior high school. */
export const isBelowMajors = (level: unknown) => level !== '' && withoutMajor.includes(Number(level ?? Number.NaN))

import type { Resume, SectionItem, User, UserJobInfo } from '../records'
import { formatDate } from '../dates'
import { isBreak } from './breaks'
import { endOf } from './newestFirst'

/** Work that one does beside something else, or to learn it. */
export const isSideJob = (title = '') => /实习|见习|兼职|\bintern(?:ship)?\b|part-time/i.test(title)

/** Work that somebody lives by. */
export const isOwnWork = (job: SectionItem) => !isSideJob(job.jobName) && !isBreak(job)

/**
 * Whether somebody studied beside a job: one that had begun before, and went on into the next year. Such studies make
 * nobody a student, and say nothing of when they began to work.
 */
export const isBesideWork = ({ startTime = '' }: SectionItem, practice: SectionItem[] = []) => practice.some(job =>
  !!job.startTime && job.startTime < startTime && endOf(job).slice(0, 4) > startTime.slice(0, 4) && isOwnWork(job))

/** When a school ends. Whoever names no month leaves in June, as nearly all do. */
export const leaving = (endTime = '') => /^\d{4}$/.test(endTime) ? `${endTime}-06` : endTime

export const goesOn = ({ endTime, ifNow }: Partial<SectionItem>, today = formatDate(new Date())) =>
  !!ifNow || !endTime || leaving(endTime).slice(0, 7) >= today.slice(0, 7)

/** Whether the year has passed that somebody's profile names. */
export const hasLeftSchool = ({ graduationYear }: Partial<User>, today?: string) =>
  !goesOn({ endTime: graduationYear }, today)

/** Whether a year of leaving school can be that of this one: profiles may still name that of an earlier one. */
export const mayEndIn = (graduationYear = '', { startTime = '' }: SectionItem) =>
  graduationYear.slice(0, 4) > startTime.slice(0, 4)

const lateness = (school: SectionItem) => leaving(endOf(school)) || school.startTime || ''
/** Exchanges and second degrees, whose codes begin with 7, count least. */
const degree = ({ educationBackground }: SectionItem) => Number(educationBackground) % 7

/** Of schools that end together the highest is one's own, and of equal ones the first: an exchange begins later. */
export const latestSchool = (education: SectionItem[] = []) => education
  .filter(({ schoolName }) => schoolName)
  .toSorted((a, b) => lateness(b).localeCompare(lateness(a))
    || degree(b) - degree(a)
    || (a.startTime ?? '').localeCompare(b.startTime ?? ''))
  .at(0)

/** Whether somebody is a student: as they say themselves, unless they have left school, or else by their resume. */
export function isStudent(
  said: UserJobInfo['identityType'] | undefined,
  { education, practice = [] }: Partial<Resume['info'][0]>,
  today: string,
) {
  const school = latestSchool(education)
  if (school && !goesOn(school, today))
    return false
  if (said || !school)
    return Number(said) === 1
  // Whoever works may have left out when they left school.
  return !isBesideWork(school, practice) && (!!endOf(school) || !practice.some(isOwnWork))
}

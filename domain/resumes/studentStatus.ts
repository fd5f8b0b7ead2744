import type { Resume, SectionEntry, User, UserJobInfo } from '../records'
import { formatDate } from '../dates'
import { identityTypes } from '../people/identityTypes'
import { isCareerBreak } from './careerBreaks'
import { endOf } from './newestFirst'

/** Whether a job title is that of an internship or a part-time job. */
export const isSideJob = (title = '') => /实习|见习|兼职|\bintern(?:ship)?\b|part-time/i.test(title)

/** Whether an entry is a regular job, not an internship, a part-time job or a career break. */
export const isRegularJob = (job: SectionEntry) => !isSideJob(job.jobName) && !isCareerBreak(job)

/**
 * Whether the user had a regular job while attending a school. The job must have started before the school, and have
 * lasted into the next calendar year. The user then counts neither as a student nor, after graduating, as a beginner.
 */
export const wasAlongsideJob = ({ startTime = '' }: SectionEntry, practice: SectionEntry[] = []) => practice.some(job =>
  !!job.startTime && job.startTime < startTime && endOf(job).slice(0, 4) > startTime.slice(0, 4) && isRegularJob(job))

/** The month in which a school ends. If only the year is known, it is June, as at nearly all schools. */
export const graduationMonth = (endTime = '') => /^\d{4}$/.test(endTime) ? `${endTime}-06` : endTime

export const hasNotEnded = ({ endTime, ifNow }: Partial<SectionEntry>, today = formatDate(new Date())) =>
  !!ifNow || !endTime || graduationMonth(endTime).slice(0, 7) >= today.slice(0, 7)

/** Whether the graduation year in a user's profile has passed. */
export const hasLeftSchool = ({ graduationYear }: Partial<User>, today?: string) =>
  !hasNotEnded({ endTime: graduationYear }, today)

/**
 * Whether the graduation year in a user's profile can belong to this school. The year may still be that of an earlier
 * school.
 */
export const canEndIn = (graduationYear = '', { startTime = '' }: SectionEntry) =>
  graduationYear.slice(0, 4) > startTime.slice(0, 4)

const endDate = (school: SectionEntry) => graduationMonth(endOf(school)) || school.startTime || ''
/** Ranks a school by its degree. Exchanges and second degrees, with the codes 7 to 9, rank low. */
const degreeRank = ({ educationBackground }: SectionEntry) => Number(educationBackground) % 7

/**
 * The school that ends last. If several end at the same time, it is the one with the highest degree, or else the one
 * that started first: exchanges start later than the actual studies.
 */
export const latestSchool = (education: SectionEntry[] = []) => education
  .filter(({ schoolName }) => schoolName)
  .toSorted((a, b) => endDate(b).localeCompare(endDate(a))
    || degreeRank(b) - degreeRank(a)
    || (a.startTime ?? '').localeCompare(b.startTime ?? ''))
  .at(0)

/** Whether the user is a student. What users say themselves only counts until they have finished school. */
export function isStudent(
  identityType: UserJobInfo['identityType'] | undefined,
  { education, practice = [] }: Partial<Resume['info'][0]>,
  today: string,
) {
  const school = latestSchool(education)
  if (school && !hasNotEnded(school, today))
    return false
  if (identityType || !school)
    return Number(identityType) === identityTypes.student
  // Users with a regular job may just have omitted when they finished school.
  return !wasAlongsideJob(school, practice) && (!!endOf(school) || !practice.some(isRegularJob))
}

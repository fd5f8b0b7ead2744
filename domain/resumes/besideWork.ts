import type { Resume, SectionItem, UserJobInfo } from '../records'
import { addMonths, formatDate, parseLongDate } from '../dates'
import { isBreak } from './breaks'

/** Work that one does beside something else, or to learn it. */
export const isSideJob = (title = '') => /实习|见习|兼职|\bintern(?:ship)?\b|part-time/i.test(title)

/** Work that somebody lives by. */
export const isOwnWork = (job: SectionItem) => !isSideJob(job.jobName) && !isBreak(job)

/**
 * Whether somebody studied beside a job: one that had begun before, and went on for months. Such studies make nobody a
 * student, and say nothing of when they began to work.
 */
export function isBesideWork({ startTime }: SectionItem, practice: SectionItem[] = []) {
  // An impossible date says as little as none.
  const begun = startTime && parseLongDate(startTime)
  if (!begun)
    return false
  const settled = formatDate(addMonths(new Date(begun), 3)).slice(0, 7)
  return practice.some(job =>
    !!job.startTime
    && job.startTime < startTime
    && (!!job.ifNow || (job.endTime ?? '') >= settled)
    && isOwnWork(job))
}

/** When a school ends. Whoever names no month leaves in June, as nearly all do. */
export const leaving = (endTime = '') => /^\d{4}$/.test(endTime) ? `${endTime}-06` : endTime

export const goesOn = ({ endTime, ifNow }: SectionItem, today: string) =>
  !!ifNow || !endTime || leaving(endTime).slice(0, 7) >= today.slice(0, 7)

/** Whether somebody is a student: as they say themselves, unless they have left school, or else by their resume. */
export function isStudent(
  said: UserJobInfo['identityType'] | undefined,
  { education = [], practice = [] }: Partial<Resume['info'][0]>,
  today: string,
) {
  const schools = education.filter(school => goesOn(school, today))
  if (said)
    return Number(said) === 1 && (schools.length > 0 || !education.length)
  // Whoever works may have left out when they left school.
  return schools.some(school =>
    !isBesideWork(school, practice) && (!!school.ifNow || !!school.endTime || !practice.some(isOwnWork)))
}

/** Whether somebody's latest school was beside a job, or goes on and makes them no student. */
export const isLatestBesideWork = (latest: SectionItem, practice: SectionItem[], said: UserJobInfo['identityType'] | undefined, today: string) =>
  goesOn(latest, today) ? !isStudent(said, { education: [latest], practice }, today) : isBesideWork(latest, practice)

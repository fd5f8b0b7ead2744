import type { Resume, SectionItem } from '@domain/records'
import { isBreak } from '@domain/resumes/breaks'
import { studiedFor, workedAs } from '../career/library'
import { isKindOf, jobMeant, jobsMeant } from '../professions/professions'
import { isWithin, monthOf } from './periods'
import { categoryOf, majorsOf, studiesOf } from './studies'

/** What the questions are for. */
export interface Target {
  /** The job, or nothing for a school. */
  jobName: string
  companyName: string
  schoolName: string
  description: string
  /** How long somebody has worked, or the level of the school. */
  workYear: string
  inEnglish: boolean
}

/** Of the jobs that a name can mean, 研发工程师 or 老师, the one that somebody has had, or else has studied for. */
export function wantedJob(name: string, { practice = [], education }: Partial<Resume['info'][0]>) {
  const majors = majorsOf(education)
  const had = practice.flatMap(item => workedAs(item, majors))
  return jobsMeant(name).find(job => had.some(own => isKindOf(own, job)))
    ?? studiedFor(name, majors)
    ?? jobMeant(name)
}

/** Somebody with their resume, as those who ask for this target see them on that day. */
export function applicantOf(resume: Pick<Resume, 'info'> | undefined, target: Target, today: string) {
  const now = monthOf(today)
  const info: Partial<Resume['info'][0]> = resume?.info[0] ?? {}
  const items = (section: keyof Resume['info'][0]) =>
    (info[section] ?? []).filter(item => section !== 'practice' || !isBreak(item))
  const studies = studiesOf(info, target, now)
  return {
    target,
    now,
    info,
    items,
    studies,
    /** The kind of the wanted job. */
    category: categoryOf(target.jobName),
    /** Nannies and freelancers name no company. */
    works: items('practice').filter(({ companyName, jobName }) => companyName || jobName),
    /** All that has a place in time. */
    dated: (['education', 'practice', 'project', 'research', 'pioneer', 'schoolyard', 'custom'] as const)
      .flatMap(items)
      .filter(({ startTime }) => startTime),
    isAtSchool: (item: SectionItem) => studies.schools.some(school => isWithin(item, school, now)),
  }
}
export type Applicant = ReturnType<typeof applicantOf>

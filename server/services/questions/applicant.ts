import type { Resume, SectionItem } from '@domain/records'
import { isEmpty } from '@domain/resumes/breaks'
import { ownAim, workedAs } from '../career/library'
import { jobMeant } from '../professions/professions'
import { isWithin, monthOf } from '../resumes/periods'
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

/** What somebody means by the name of a job. */
export function wantedJob(name: string, { practice = [], education }: Partial<Resume['info'][0]>) {
  const majors = majorsOf(education)
  return ownAim(name, practice.flatMap(item => workedAs(item, majors)), majors) ?? jobMeant(name)
}

/** Somebody with their resume, as those who ask for this target see them on that day. */
export function applicantOf(resume: Pick<Resume, 'info'> | undefined, target: Target, today: string) {
  const now = monthOf(today)
  const info: Partial<Resume['info'][0]> = resume?.info[0] ?? {}
  const items = (section: keyof Resume['info'][0]) => (info[section] ?? []).filter(item => !isEmpty(item))
  const studies = studiesOf(info, target, today)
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

import type { Resume, SectionEntry } from '@domain/records'
import type { SectionKey } from '@domain/resumes/sections'
import { hasNoExperience } from '@domain/resumes/careerBreaks'
import { jobsWorkedAs, resolveJob } from '../career/library'
import { jobMeant } from '../professions/jobsMeant'
import { isWithin, monthOf } from '../resumes/periods'
import { categoryOf, majorsOf, studiesOf } from './studies'

/** The interview for which questions are wanted. */
export interface Target {
  /** '' if the interview is at a school. */
  jobName: string
  companyName: string
  schoolName: string
  description: string
  /** The applicant's years of work or, for an interview at a school, the level of the school. */
  workYear: string
  inEnglish: boolean
}

/** The job that an applicant with this resume probably means. */
export function wantedJob(name: string, { practice = [], education }: Partial<Resume['info'][0]>) {
  const majors = majorsOf(education)
  return resolveJob(name, practice.flatMap(item => jobsWorkedAs(item, majors)), majors) ?? jobMeant(name)
}

/** What an interviewer can see in a resume. */
export function applicantOf(resume: Pick<Resume, 'info'> | undefined, target: Target, today: string) {
  const now = monthOf(today)
  const info: Partial<Resume['info'][0]> = resume?.info[0] ?? {}
  const items = (section: SectionKey): SectionEntry[] => (info[section] ?? []).filter(item => !hasNoExperience(item))
  const studies = studiesOf(info, target, today)
  return {
    target,
    now,
    info,
    items,
    studies,
    /** The main category of the wanted job. */
    category: categoryOf(target.jobName),
    /** Some entries have no company, for example those of nannies and freelancers. */
    works: items('practice').filter(({ companyName, jobName }) => companyName || jobName),
    /** All entries that have dates. */
    dated: (['education', 'practice', 'project', 'research', 'pioneer', 'schoolyard', 'custom'] as const)
      .flatMap(items)
      .filter(({ startTime }) => startTime),
    isAtSchool: (item: SectionEntry) => studies.schools.some(school => isWithin(item, school, now)),
  }
}
export type Applicant = ReturnType<typeof applicantOf>

import type { PartnerSchool, SchoolHomework, SchoolStudent } from '@domain/records'
import type { Provides } from '..'
import type { Records, Store } from '../../store'
import { Refusal } from '../../refusals'

declare module '../../store' {
  interface Kinds {
    partnerSchool: PartnerSchool
    schoolStudent: SchoolStudent
    personalityHomework: SchoolHomework
  }
}
declare module '..' {
  interface Services { schoolHomework: Homework }
}

export const provides: Provides = { schoolHomework: ({ store }) => new Homework(store) }

/** Whom something is for: the students of a school, and of these classes where some are named. */
type Addressed = Pick<SchoolHomework, 'schoolId' | 'classNames'>

/** What partner schools set their students: tests, plans, and resumes to hand in. */
export class Homework {
  private records: Records<SchoolHomework>

  constructor(private store: Store) {
    this.records = store.records('personalityHomework')
  }

  get(linkShareId: number) {
    const homework = this.records.get(linkShareId)
    if (!homework)
      throw new Refusal('作业链接不存在或已失效', 404)
    return homework
  }

  /** The student that the user is, if it is for them. Whoever studies on has more than one number, the latest last. */
  student({ schoolId, classNames }: Addressed, { id: userId }: { id: number }): SchoolStudent | undefined {
    const meant = { schoolId, userId, ...classNames.length && { className: classNames } }
    return this.store.records('schoolStudent').first(meant, { latestFirst: true })
  }

  /** Whether it is for the user, and how far they have come with it: null before they begin. */
  standing(homework: Addressed, user: { id: number }, begun?: { key: string, status: number }) {
    return {
      ifInRange: !!this.student(homework, user),
      ifSubmit: begun ? (begun.status ? 1 as const : 0 as const) : null,
      linkId: begun?.key ?? '',
    }
  }

  check(homework: Addressed, user: { id: number }) {
    if (!this.student(homework, user))
      throw new Refusal('你不在这次作业的范围里，请问问老师', 403)
  }
}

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

/** The target group: students of a school, and only of these classes if any are named. */
type TargetGroup = Pick<SchoolHomework, 'schoolId' | 'classNames'>

/** Homework that partner schools assign: tests, career plans, and resumes to submit. */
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

  /** The user's student record, if the homework is meant for them. If they have several, the latest one. */
  student({ schoolId, classNames }: TargetGroup, { id: userId }: { id: number }): SchoolStudent | undefined {
    const where = { schoolId, userId, ...classNames.length && { className: classNames } }
    return this.store.records('schoolStudent').first(where, { latestFirst: true })
  }

  /**
   * Whether the homework is meant for the user, and whether they have submitted it. `ifSubmit` is null before they
   * begin.
   */
  progress(homework: TargetGroup, user: { id: number }, started?: { key: string, status: number }) {
    return {
      ifInRange: !!this.student(homework, user),
      ifSubmit: started ? (started.status ? 1 as const : 0 as const) : null,
      linkId: started?.key ?? '',
    }
  }

  /** Throws if the homework isn't meant for the user. */
  check(homework: TargetGroup, user: { id: number }) {
    if (!this.student(homework, user))
      throw new Refusal('你不在这次作业的范围里，请问问老师', 403)
  }
}

import type { PartnerSchool, SchoolHomework, SchoolStudent, User } from '@domain/records'
import type { Records, Store } from '../../store'
import type { Attempts } from '../people/attempts'
import { callerName } from '../../caller'
import { Refusal } from '../../refusals'

declare module '../../store' {
  interface Kinds {
    partnerSchool: PartnerSchool
    schoolStudent: SchoolStudent
    personalityHomework: SchoolHomework
  }
}

/** Tests that partner schools set their students. */
export class SchoolTests {
  readonly schools: Records<PartnerSchool>
  readonly students: Records<SchoolStudent>
  readonly homework: Records<SchoolHomework>

  constructor(store: Store, private attempts: Attempts) {
    this.schools = store.records('partnerSchool')
    this.students = store.records('schoolStudent')
    this.homework = store.records('personalityHomework')
  }

  get(linkShareId: number) {
    const homework = this.homework.get(linkShareId)
    if (!homework)
      throw new Refusal('作业链接不存在或已失效', 404)
    return homework
  }

  /** Whether the user is one of those that the homework is for. */
  includes({ schoolId, classNames }: SchoolHomework, user: User) {
    const student = this.students.first({ schoolId, userId: user.id })
    return !!student && (!classNames.length || classNames.includes(student.className))
  }

  /**
   * Somebody shows with name and number which student they are. Each student has one account, and nobody learns which
   * numbers there are.
   */
  bind(user: User, { schoolId, studentId, userName }: Pick<SchoolStudent, 'schoolId' | 'studentId' | 'userName'>) {
    const guess = { caller: callerName(user), at: `student ${schoolId} ${studentId}`, isStranger: false }
    const takeBack = this.attempts.begin(guess, wait => `姓名与学号多次不一致，请${wait}后再试`)
    const student = this.students.first({ schoolId, studentId })
    if (!student || student.userName !== userName)
      throw new Refusal('姓名与学号不一致，请核对后重试')
    takeBack()
    if (student.userId && student.userId !== user.id)
      throw new Refusal('该学号已绑定其他账号，请联系老师')
    this.students.update(student.id, { userId: user.id })
  }
}

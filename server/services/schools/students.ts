import type { SchoolStudent, Stored, User } from '@domain/records'
import type { Provides } from '..'
import type { Records, Store } from '../../store'
import type { Memberships } from '../money/memberships'
import type { Attempts } from '../people/attempts'
import type { Codes } from '../people/codes'
import type { Sessions } from '../people/sessions'
import type { Users } from '../people/users'
import { callerName } from '../../caller'
import { own, Refusal } from '../../refusals'
import { mobile } from '../people/codes'
import { matches, newPassword } from '../people/passwords'

/** One of the memberships that a school has bought for a year, and the student who has it. */
interface SchoolMembership extends Stored { schoolId: number, studentId: number, year: number }

declare module '../../store' {
  interface Kinds {
    schoolMembership: SchoolMembership
  }
}
declare module '..' {
  interface Services { schoolStudents: SchoolStudents }
}

export const provides: Provides = {
  schoolStudents: ({ store, users, attempts, codes, sessions, memberships }) =>
    new SchoolStudents(store, users, attempts, codes, sessions, memberships),
}

type Named = Pick<SchoolStudent, 'schoolId' | 'studentId'>

/** Students of partner schools, who sign in with what their school has given them. */
export class SchoolStudents {
  readonly records: Records<SchoolStudent>
  private given: Records<SchoolMembership>

  constructor(
    private store: Store,
    private users: Users,
    private attempts: Attempts,
    private codes: Codes,
    private sessions: Sessions,
    private memberships: Memberships,
  ) {
    this.records = store.records('schoolStudent')
    this.given = store.records('schoolMembership')
  }

  async signIn(sent: Named & { pwd: string }, caller: string) {
    const student = await this.proven(sent, caller)
    if (student.pwd)
      return this.store.transaction(() => this.enter(student))
    this.checkFree(student)
    return { next: 'password' as const, ifReceiveOver: false }
  }

  /** The first password is known to the whole class: it is good for choosing another one, and nothing else. */
  async choosePassword(
    { pwd, newPwd, reNewPwd, ...sent }: Named & { pwd: string, newPwd: string, reNewPwd: string },
    caller: string,
  ) {
    if (newPwd !== reNewPwd)
      throw new Refusal('两次输入的密码不一致')
    const hash = await newPassword(newPwd, caller)
    // Whoever never heard that it was taken chooses the same one again.
    const known = await this.proven({ ...sent, pwd: this.records.first(sent)?.pwd ? newPwd : pwd }, caller)
    return this.store.transaction(() => {
      const student = this.records.get(known.id)!
      if (student.pwd !== known.pwd)
        throw new Refusal('学号或密码不正确')
      if (student.pwd)
        return this.enter(student)
      this.checkFree(student)
      return this.enter(this.records.update(student.id, { pwd: hash }))
    })
  }

  /**
   * Somebody shows with name and number which student they are. Each student has one account, and nobody learns which
   * numbers there are.
   */
  bind(user: User, { userName, ...sent }: Named & Pick<SchoolStudent, 'userName'>) {
    const guess = { caller: callerName(user), at: `student ${sent.schoolId} ${sent.studentId}`, isStranger: false }
    const takeBack = this.attempts.begin(guess, wait => `姓名与学号多次不一致，请${wait}后再试`)
    const student = this.records.first(sent)
    if (!student || student.userName !== userName)
      throw new Refusal('姓名与学号不一致，请核对后重试')
    takeBack()
    if (student.userId && student.userId !== user.id)
      throw new Refusal('该学号已绑定其他账号，请联系老师')
    this.records.update(student.id, { userId: user.id })
    this.users.records.update(user.id, { ifSchool: 2 })
  }

  /** The account gets the student's phone. Where that has an account already, the student goes on with that one. */
  bindPhone(
    user: User,
    { phone, smsCode, ...sent }: Named & { phone: string, smsCode: string },
    token: string,
    caller: string,
  ) {
    const student = own(this.records.first(sent), user)
    // The answer to the first time was lost.
    if (user.tel === phone)
      return this.welcome(student, user)
    if (user.tel)
      throw new Refusal('账号已绑定手机号，请在设置中修改')
    this.codes.use(mobile(phone), 'login', smsCode, caller)
    const before = this.users.by({ tel: phone })
    if (!before)
      return this.welcome(student, this.users.records.update(user.id, { tel: phone }))
    if (this.records.count({ userId: before.id }))
      throw new Refusal('该手机号已绑定其他学号，请换一个手机号')
    if (this.store.records('resume').count({ userId: user.id }))
      throw new Refusal('这个手机号已有账号，两边的简历合不到一起，请换一个手机号')
    this.sessions.handOver(token, before)
    this.users.erase(user)
    this.users.records.update(before.id, { ifSchool: 2 })
    return this.welcome(this.records.update(student.id, { userId: before.id }), before)
  }

  /** Until students have chosen a password, it is the end of their number. */
  private async proven({ pwd, ...sent }: Named & { pwd: string }, caller: string) {
    const student = this.records.first(sent)
    const isStranger = !student?.userId || caller !== callerName({ id: student.userId })
    const isRight = await this.attempts.isRight(
      { caller, at: `student ${sent.schoolId} ${sent.studentId}`, isStranger },
      async () =>
        (await matches(pwd, student?.pwd, caller))
        || (!!student && !student.pwd && pwd === student.studentId.slice(-6)),
    )
    if (!isRight)
      throw new Refusal('学号或密码不正确')
    return student!
  }

  /** Whoever has an account that isn't the school's doing needs more than a password that the class knows. */
  private checkFree({ userId }: SchoolStudent) {
    if (this.users.get(userId))
      throw new Refusal('该学号已绑定账号，请用手机号或微信登录')
  }

  private enter(student: SchoolStudent) {
    const user = this.users.get(student.userId) ?? this.newAccount(student)
    const token = this.sessions.start(user)
    return user.tel
      ? { token, ...this.welcome(student, user) }
      : { token, next: 'phone' as const, ifReceiveOver: false }
  }

  private newAccount(student: SchoolStudent) {
    const { schoolName } = this.store.records('partnerSchool').get(student.schoolId)!
    const user = this.users.create({ userName: student.userName, schoolName, ifSchool: 2 })
    this.records.update(student.id, { userId: user.id })
    return user
  }

  /** Each year a student gets one of the memberships that the school has bought, as long as there are any. */
  private welcome({ id: studentId, schoolId }: SchoolStudent, user: { id: number }) {
    const { memberNum = 0 } = this.store.records('partnerSchool').get(schoolId)!
    const year = this.store.now().getFullYear()
    const isOver = this.given.count({ schoolId, year }) >= memberNum
    if (this.users.get(user.id)!.ifLifeMember || this.given.count({ studentId, year }))
      return { next: '' as const, ifReceiveOver: false }
    if (!isOver) {
      this.given.insert({ schoolId, studentId, year })
      this.memberships.giveResume(user, { months: 12 })
    }
    return { next: '' as const, ifReceive: !isOver, ifReceiveOver: isOver && memberNum > 0 }
  }
}

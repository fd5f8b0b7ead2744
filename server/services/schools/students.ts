import type { Draft, PartnerSchool, SchoolStudent, Stored, User } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import { randomBytes } from 'node:crypto'
import { schools as table } from '@domain/tables/schools'
import { userKey } from '../../caller'
import { randomCode } from '../../randomCode'
import { Refusal } from '../../refusals'
import { mobile } from '../people/codes'
import { isSameName } from '../people/names'
import { newPassword } from '../people/passwords'

/**
 * One of the memberships that a school has bought for a year, and the student who has it: or the account alone that had
 * the number, once the staff have given that back.
 */
interface SchoolMembership extends Stored { schoolId: number, studentId: number, year: number, receiverId?: number }

declare module '../../store' {
  interface Kinds {
    schoolMembership: SchoolMembership
  }
}
declare module '..' {
  interface Services { schoolStudents: SchoolStudents }
}

export const provides: Provides = {
  schoolStudents: services => new SchoolStudents(services),
}

type Named = Pick<SchoolStudent, 'schoolId' | 'studentId'>
type Known = Named & Pick<SchoolStudent, 'userName'>
type Person = Pick<User, 'id' | 'tel'>

/** Ids of partners that the table of schools doesn't know. */
const aboveTable = 1_000_000

/** As long as a first password that was right is good for choosing another one. */
const choosing = 10 * 60_000

const yearly = '学校送的一年简历会员已到账'

/** What it builds on. */
type Needed = Pick<
  Services,
  | 'accounts' | 'attempts' | 'belongings' | 'codes' | 'memberships' | 'messages' | 'sessions' | 'store'
  | 'users'
>

/** Students of partner schools, who sign in with what their school has given them. */
export class SchoolStudents {
  readonly records: Records<SchoolStudent>
  private partners: Records<PartnerSchool>
  private given: Records<SchoolMembership>
  /** On which device whose first password was right. */
  private proofs = new Map<string, { id: number, until: number }>()

  constructor(private services: Needed) {
    const { store, sessions } = services
    this.records = store.records('schoolStudent')
    this.partners = store.records('partnerSchool')
    this.given = store.records('schoolMembership')
    sessions.started.push(user => this.greet(user))
  }

  /** Partners by a word of their name, as look-ups of schools tell them: those beside the table come above it. */
  schools(word: string) {
    return this.partners.find().filter(({ schoolName }) => schoolName.includes(word)).map(({ id, schoolName: value }) =>
      ({ id: table.find(({ name }) => name === value)?.id ?? aboveTable + id, value }))
  }

  school(id: number) {
    return id > aboveTable ? this.partners.get(id - aboveTable) : this.partners.first({ schoolName: table[id - 1]?.name ?? '' })
  }

  /** Each student has a first password of their own: no class knows it. */
  enrol({ studentId, ...student }: Omit<Draft<SchoolStudent>, 'userId' | 'firstPwd'>) {
    return this.records.insert({ ...student, studentId: studentId.toUpperCase(), userId: 0, firstPwd: randomCode(8) })
  }

  /** U2023001 is often typed as u2023001, and earlier lists were kept as they came. */
  private called({ schoolId, studentId }: Named) {
    return this.records.first({ schoolId, studentId: [studentId, studentId.toUpperCase(), studentId.toLowerCase()] })
  }

  /** Neighbours in a list differ by one digit: whoever names a number also says whose it is. */
  private known({ userName, ...sent }: Known) {
    const student = this.called(sent)
    if (!student || !isSameName(student.userName, userName))
      throw new Refusal('姓名与学号不一致，请核对后重试')
    return student
  }

  /** The first password is good for choosing another one, and nothing else. */
  async signIn({ pwd, ...sent }: Named & { pwd: string }, caller: string, user?: Person) {
    const student = this.called(sent)
    const isStranger = !student?.userId || caller !== userKey({ id: student.userId })
    const guess = { caller, at: `student ${sent.schoolId} ${sent.studentId.toUpperCase()}`, isStranger }
    if (!await this.services.attempts.isPassword(guess, pwd, student?.pwd, student?.firstPwd))
      throw new Refusal('学号或密码不正确')
    if (student!.firstPwd)
      return { code: -1 as const, msg: '请设置自己的密码', provenStudent: this.proofOf(student!) }
    // Whoever sits down at the same computer afterwards chooses no other.
    this.endProofs(student!)
    return this.services.store.transaction(() => this.enter(student!, user))
  }

  private proofOf({ id }: SchoolStudent) {
    const now = this.services.store.now().getTime()
    this.proofs.forEach(({ until }, key) => until < now && this.proofs.delete(key))
    const key = randomBytes(18).toString('base64url')
    this.proofs.set(key, { id, until: now + choosing })
    return key
  }

  private endProofs(student: SchoolStudent) {
    this.proofs.forEach(({ id }, key) => id === student.id && this.proofs.delete(key))
  }

  /** Whoever never heard that it was taken may send it again, until they have signed in with it. */
  async choosePassword(
    { studentId, newPwd, reNewPwd }: { studentId: string, newPwd: string, reNewPwd: string },
    proof: string,
    caller: string,
  ) {
    const { id = 0, until = 0 } = this.proofs.get(proof) ?? {}
    const isTheirs = this.records.get(id)?.studentId.toUpperCase() === studentId.toUpperCase()
    if (!isTheirs || until < this.services.store.now().getTime())
      throw new Refusal('请先用学校发的初始密码登录', 403)
    if (newPwd !== reNewPwd)
      throw new Refusal('两次输入的密码不一致')
    this.records.update(id, { pwd: await newPassword(newPwd, caller), firstPwd: '' })
  }

  /** The staff give a number back to its owner, who begins anew with another first password. */
  giveBack(sent: Known) {
    const student = this.known(sent)
    this.release(student, '已还给本人，学校会发新的初始密码')
    this.endProofs(student)
    const had = { studentId: 0, receiverId: student.userId || undefined }
    this.given.find({ studentId: student.id }).forEach(({ id }) => this.given.update(id, had))
    this.records.update(student.id, { pwd: '', firstPwd: randomCode(8), userId: 0, byName: false, claimedBy: 0 })
  }

  /** Whoever has forgotten their password, and has no other way in, keeps the account by another first one. */
  renewPassword(sent: Known) {
    const student = this.known(sent)
    const user = this.services.users.get(student.claimedBy || student.userId)
    if (!user || user.tel || user.bindingWechat)
      throw new Refusal('这个学号还没有账号，或者能用手机号、微信登录')
    this.services.sessions.endAll(user)
    this.endProofs(student)
    this.records.update(student.id, { pwd: '', firstPwd: randomCode(8) })
  }

  private release({ userId, userName, studentId }: SchoolStudent, why: string) {
    if (this.services.users.get(userId))
      this.services.messages.notify(userId, '学号已解除绑定', `${userName}（${studentId}）${why}。`, '/pages/my/my')
  }

  /**
   * Somebody shows with name and number which student they are. Each student has one account, and nobody learns which
   * numbers there are.
   */
  bind(user: User, sent: Known) {
    const guess = { caller: userKey(user), at: `student ${sent.schoolId} ${sent.studentId.toUpperCase()}`, isStranger: false }
    const takeBack = this.services.attempts.begin(guess, wait => `姓名与学号多次不一致，请${wait}后再试`)
    const student = this.known(sent)
    takeBack()
    if (student.userId && student.userId !== user.id)
      throw new Refusal('该学号已绑定其他账号，请联系老师')
    if (!student.userId)
      this.records.update(student.id, { userId: user.id, byName: true })
  }

  /**
   * The account gets the student's phone. Where that has an account already, the student goes on with that one.
   * Classmates know the name beside a number, too: whoever has told no more than that binds nothing.
   */
  bindPhone(
    user: User,
    { phone, smsCode, ...sent }: Named & { phone: string, smsCode: string },
    token: string,
    caller: string,
  ) {
    const student = this.called(sent)
    const knowsPassword = student?.claimedBy === user.id || (student?.userId === user.id && !student.byName)
    if (!student || !knowsPassword)
      throw new Refusal('请先用学号和密码登录', 404)
    // The answer to the first time was lost.
    if (user.tel === phone)
      return { ...this.settle(student, user), token }
    if (user.tel)
      throw new Refusal('账号已绑定手机号，请在设置中修改')
    this.services.codes.use(mobile(phone), 'login', smsCode, caller)
    const before = this.services.users.by({ tel: phone })
    if (!before)
      return { ...this.settle(student, this.services.users.records.update(user.id, { tel: phone })), token }
    // Whoever studies on has a new number and the same name. A phone may also have been passed on.
    if (this.records.find({ userId: before.id }).some(({ userName }) => !isSameName(userName, student.userName)))
      throw new Refusal('该手机号已绑定其他同学的学号，请换一个；若是你本人，请联系客服')
    const left = this.services.belongings.named(user)
    if (left)
      throw new Refusal(`这个手机号已有账号，而你在这里已经有${left}，两边合不到一起。请换一个手机号`)
    this.services.sessions.handOver(token, before)
    const settled = this.settle(student, before)
    this.services.accounts.join(user, before)
    return { ...settled, token }
  }

  /**
   * Whoever has only told the name beside a number keeps it once they have shown that its password is theirs, too.
   * Until then the student goes by an account of their own.
   */
  private enter(student: SchoolStudent, signedIn?: Person) {
    const known = this.services.users.get(student.userId)
    const isTheirs = known && (!student.byName || known.id === signedIn?.id)
    const user = isTheirs ? known : this.services.users.get(student.claimedBy) ?? this.newAccount(student)
    if (!user.tel) {
      if (isTheirs)
        this.records.update(student.id, { byName: false })
      const token = this.services.sessions.start(user)
      return { code: 20 as const, msg: '请绑定手机号', token, ifReceiveOver: this.isOver(student) }
    }
    const settled = this.settle(student, user)
    return { ...settled, token: this.services.sessions.start(user), ifReceiveOver: this.isOver(student) }
  }

  private newAccount(student: SchoolStudent) {
    const { schoolName } = this.partners.get(student.schoolId)!
    const user = this.services.users.create({ userName: student.userName, schoolName })
    const isOthers = !!this.services.users.get(student.userId)
    this.records.update(student.id, isOthers ? { claimedBy: user.id } : { userId: user.id, byName: false })
    return user
  }

  /** From now on the number is this account's beyond doubt. */
  private settle(student: SchoolStudent, user: Person) {
    if (student.userId !== user.id)
      this.release(student, '已由本人用学校发的密码取回')
    const settled = this.records.update(student.id, { userId: user.id, byName: false, claimedBy: 0 })
    return { code: 0 as const, ifReceive: this.welcome(settled) }
  }

  /** However they have signed in: the number is theirs since they have known its password. */
  greet({ id: userId }: { id: number }) {
    const student = this.records.find({ userId }, { latestFirst: true }).find(({ pwd, byName }) => pwd && !byName)
    if (student && this.services.users.get(userId)?.tel && this.welcome(student))
      this.services.messages.notify(userId, yearly, '一年一份，翻译、模板和下载都能用。', '/pages/user/member/member')
  }

  /** Nobody buys what their school has paid for: it waits for their phone. */
  checkGift({ id: userId, tel }: Person) {
    const student = tel ? undefined : this.records.first({ userId })
    if (student?.pwd && !student.byName && !this.has(student) && this.left(student.schoolId) > 0)
      throw new Refusal('学校送您一年简历会员，绑定手机号就到账，不用买')
  }

  /** Each year a student gets one of the memberships that the school has bought, as long as there are any. */
  private welcome(student: SchoolStudent) {
    const { id: studentId, schoolId, userId } = student
    if (this.has(student) || this.left(schoolId) <= 0)
      return false
    this.given.insert({ schoolId, studentId, year: this.year() })
    this.services.memberships.giveResume({ id: userId }, { months: 12 })
    return true
  }

  /** Whoever has a lifetime membership needs none of the school's, and a second number brings no second one. */
  private has({ id, schoolId, userId }: SchoolStudent) {
    const others = userId ? this.records.find({ schoolId, userId }).map(({ id }) => id) : []
    const year = this.year()
    return !!this.services.users.get(userId)?.ifLifeMember
      || this.given.count({ studentId: [id, ...others], year }) > 0
      || this.given.count({ schoolId, receiverId: userId, year }) > 0
  }

  /** The school has bought some for this year, and none is left for this student. */
  private isOver(student: SchoolStudent) {
    const { memberNum = 0 } = this.partners.get(student.schoolId)!
    return memberNum > 0 && !this.has(student) && this.left(student.schoolId) <= 0
  }

  private left(schoolId: number) {
    const { memberNum = 0 } = this.partners.get(schoolId)!
    return memberNum - this.given.count({ schoolId, year: this.year() })
  }

  private year() {
    return this.services.store.now().getFullYear()
  }
}

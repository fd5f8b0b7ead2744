import type { Draft, PartnerSchool, SchoolStudent, Stored, User } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import { randomBytes } from 'node:crypto'
import { signInCodes } from '@domain/schools/signInCodes'
import { schools as schoolTable } from '@domain/tables/schools'
import { userKey } from '../../http/caller'
import { Refusal } from '../../refusals'
import { randomCode } from '../../utils/randomCode'
import { validMobile } from '../people/codes'
import { isSameName } from '../people/names'
import { newPassword } from '../people/passwords'

/**
 * One of the yearly memberships that a school has bought, and the student who got it. If the staff have given the
 * student number back to its owner, only the former account (`receiverId`) is kept.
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

type StudentNumber = Pick<SchoolStudent, 'schoolId' | 'studentId'>
type NamedStudent = StudentNumber & Pick<SchoolStudent, 'userName'>
type Person = Pick<User, 'id' | 'tel'>

/** Added to the ids of partner schools that aren't in the table of schools. */
const partnerIdOffset = 1_000_000

/** How long a student can set a new password after signing in with the first one, in milliseconds. */
const passwordSetupTime = 10 * 60_000

const giftTitle = '学校送的一年简历会员已到账'

type Dependencies = Pick<
  Services,
  | 'accounts' | 'attempts' | 'accountRecords' | 'codes' | 'memberships' | 'messages' | 'sessions' | 'store'
  | 'users'
>

/** Students of partner schools, who sign in with a student number and a password from the school. */
export class SchoolStudents {
  readonly records: Records<SchoolStudent>
  private partners: Records<PartnerSchool>
  private memberships: Records<SchoolMembership>
  /** Devices on which a first password was entered correctly, by a secret key that each of them keeps. */
  private proofs = new Map<string, { id: number, until: number }>()

  constructor(private services: Dependencies) {
    const { store, sessions } = services
    this.records = store.records('schoolStudent')
    this.partners = store.records('partnerSchool')
    this.memberships = store.records('schoolMembership')
    sessions.started.push(user => this.onSignIn(user))
  }

  /**
   * Partner schools whose name contains a word. Schools that aren't in the table of schools get higher ids than those
   * in the table.
   */
  schools(word: string) {
    return this.partners.find().filter(({ schoolName }) => schoolName.includes(word)).map(({ id, schoolName: value }) =>
      ({ id: schoolTable.find(({ name }) => name === value)?.id ?? partnerIdOffset + id, value }))
  }

  school(id: number) {
    return id > partnerIdOffset ? this.partners.get(id - partnerIdOffset) : this.partners.first({ schoolName: schoolTable[id - 1]?.name ?? '' })
  }

  /** The school and the major of a partner school's student. Some schools don't provide the major. */
  studiesOf({ id: userId }: { id: number }) {
    const student = this.records.first({ userId }, { latestFirst: true })
    return student && { schoolName: this.partners.get(student.schoolId)!.schoolName, major: student.profession ?? '' }
  }

  /** Adds a student, with a random first password. */
  enrol({ studentId, ...student }: Omit<Draft<SchoolStudent>, 'userId' | 'firstPwd'>) {
    return this.records.insert({ ...student, studentId: studentId.toUpperCase(), userId: 0, firstPwd: randomCode(8) })
  }

  /** Finds a student regardless of upper and lower case. Older lists contain student numbers in either. */
  private findByNumber({ schoolId, studentId }: StudentNumber) {
    return this.records.first({ schoolId, studentId: [studentId, studentId.toUpperCase(), studentId.toLowerCase()] })
  }

  /**
   * Finds a student by number and name. The name is required, as a typing error may lead to another student's number.
   */
  private findByName({ userName, ...identity }: NamedStudent) {
    const student = this.findByNumber(identity)
    if (!student || !isSameName(student.userName, userName))
      throw new Refusal('姓名与学号不一致，请核对后重试')
    return student
  }

  /** Signs a student in. With the first password, the student can only set a new one. */
  async signIn({ pwd, ...identity }: StudentNumber & { pwd: string }, caller: string, user?: Person) {
    const student = this.findByNumber(identity)
    const isStranger = !student?.userId || caller !== userKey({ id: student.userId })
    const guess = { caller, target: `student ${identity.schoolId} ${identity.studentId.toUpperCase()}`, isStranger }
    if (!await this.services.attempts.isRightPassword(guess, pwd, student?.pwd, student?.firstPwd))
      throw new Refusal('学号或密码不正确')
    if (student!.firstPwd)
      return { code: signInCodes.needsPassword, msg: '请设置自己的密码', provenStudent: this.newProof(student!) }
    // Withdraws the permission to set a new password, which the next user of this computer could use.
    this.endProofs(student!)
    return this.services.store.transaction(() => this.openAccount(student!, user))
  }

  private newProof({ id }: SchoolStudent) {
    const now = this.services.store.now().getTime()
    this.proofs.forEach(({ until }, key) => until < now && this.proofs.delete(key))
    const key = randomBytes(18).toString('base64url')
    this.proofs.set(key, { id, until: now + passwordSetupTime })
    return key
  }

  private endProofs(student: SchoolStudent) {
    this.proofs.forEach(({ id }, key) => id === student.id && this.proofs.delete(key))
  }

  /** Sets a new password. The client can repeat this until the student has signed in with it. */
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

  /** Used by the staff to give a student number back to its owner, who gets a new first password. */
  giveBack(identity: NamedStudent) {
    const student = this.findByName(identity)
    this.notifyFormerOwner(student, '已还给本人，学校会发新的初始密码')
    this.endProofs(student)
    const formerOwner = { studentId: 0, receiverId: student.userId || undefined }
    this.memberships.find({ studentId: student.id }).forEach(({ id }) => this.memberships.update(id, formerOwner))
    this.records.update(student.id, { pwd: '', firstPwd: randomCode(8), userId: 0, byName: false, claimedBy: 0 })
  }

  /** Gives a student a new first password for the same account, if they have no other way to sign in. */
  renewPassword(identity: NamedStudent) {
    const student = this.findByName(identity)
    const user = this.services.users.get(student.claimedBy || student.userId)
    if (!user || user.tel || user.bindingWechat)
      throw new Refusal('这个学号还没有账号，或者能用手机号、微信登录')
    this.services.sessions.endAll(user)
    this.endProofs(student)
    this.records.update(student.id, { pwd: '', firstPwd: randomCode(8) })
  }

  private notifyFormerOwner({ userId, userName, studentId }: SchoolStudent, why: string) {
    if (this.services.users.get(userId))
      this.services.messages.notify(userId, '学号已解除绑定', `${userName}（${studentId}）${why}。`, '/pages/my/my')
  }

  /**
   * Links a student number to an account by the student's name. Each number belongs to one account. The error message
   * doesn't tell whether a number exists.
   */
  bind(user: User, identity: NamedStudent) {
    const guess = { caller: userKey(user), target: `student ${identity.schoolId} ${identity.studentId.toUpperCase()}`, isStranger: false }
    const undoAttempt = this.services.attempts.begin(guess, wait => `姓名与学号多次不一致，请${wait}后再试`)
    const student = this.findByName(identity)
    undoAttempt()
    if (student.userId && student.userId !== user.id)
      throw new Refusal('该学号已绑定其他账号，请联系老师')
    if (!student.userId)
      this.records.update(student.id, { userId: user.id, byName: true })
  }

  /**
   * Adds the student's phone number to the account. If that number has an account already, both are merged. This
   * requires the student's password, as classmates may also know the name and number.
   */
  bindPhone(
    user: User,
    { phone, smsCode, ...identity }: StudentNumber & { phone: string, smsCode: string },
    token: string,
    caller: string,
  ) {
    const student = this.findByNumber(identity)
    const knowsPassword = student?.claimedBy === user.id || (student?.userId === user.id && !student.byName)
    if (!student || !knowsPassword)
      throw new Refusal('请先用学号和密码登录', 404)
    // The client repeats the request because it didn't receive the response.
    if (user.tel === phone)
      return { ...this.confirmOwner(student, user), token }
    if (user.tel)
      throw new Refusal('账号已绑定手机号，请在设置中修改')
    this.services.codes.use(validMobile(phone), 'login', smsCode, caller)
    const phoneOwner = this.services.users.by({ tel: phone })
    if (!phoneOwner)
      return { ...this.confirmOwner(student, this.services.users.records.update(user.id, { tel: phone })), token }
    // A student with several student numbers has the same name in all of them. If the names differ, the phone number
    // has a new owner.
    if (this.records.find({ userId: phoneOwner.id }).some(({ userName }) => !isSameName(userName, student.userName)))
      throw new Refusal('该手机号已绑定其他同学的学号，请换一个；若是你本人，请联系客服')
    const contents = this.services.accountRecords.describe(user)
    if (contents)
      throw new Refusal(`这个手机号已有账号，而你在这里已经有${contents}，两边合不到一起。请换一个手机号`)
    this.services.sessions.handOver(token, phoneOwner)
    const confirmed = this.confirmOwner(student, phoneOwner)
    this.services.accounts.merge(user, phoneOwner)
    return { ...confirmed, token }
  }

  /**
   * Signs a student in to their account. If the student number was linked to an account by name only, that account may
   * be a classmate's. It counts as the student's own if it is signed in on this device. Otherwise the student gets a
   * separate account.
   */
  private openAccount(student: SchoolStudent, signedIn?: Person) {
    const owner = this.services.users.get(student.userId)
    const isOwner = owner && (!student.byName || owner.id === signedIn?.id)
    const user = isOwner ? owner : this.services.users.get(student.claimedBy) ?? this.newAccount(student)
    if (!user.tel) {
      if (isOwner)
        this.records.update(student.id, { byName: false })
      const token = this.services.sessions.start(user)
      return { code: signInCodes.needsPhone, msg: '请绑定手机号', token, ifReceiveOver: this.isSoldOut(student) }
    }
    const confirmed = this.confirmOwner(student, user)
    return { ...confirmed, token: this.services.sessions.start(user), ifReceiveOver: this.isSoldOut(student) }
  }

  private newAccount(student: SchoolStudent) {
    const { schoolName } = this.partners.get(student.schoolId)!
    const user = this.services.users.create({ userName: student.userName, schoolName })
    const isOthers = !!this.services.users.get(student.userId)
    this.records.update(student.id, isOthers ? { claimedBy: user.id } : { userId: user.id, byName: false })
    return user
  }

  /** Links the student number to this account for good, as its user knows the number's password. */
  private confirmOwner(student: SchoolStudent, user: Person) {
    if (student.userId !== user.id)
      this.notifyFormerOwner(student, '已由本人用学校发的密码取回')
    const confirmed = this.records.update(student.id, { userId: user.id, byName: false, claimedBy: 0 })
    return { code: signInCodes.signedIn, ifReceive: this.giveMembership(confirmed) }
  }

  /** Called at every sign-in. Gives this year's membership if the student number was confirmed by its password. */
  onSignIn({ id: userId }: { id: number }) {
    const student = this.records.find({ userId }, { latestFirst: true }).find(({ pwd, byName }) => pwd && !byName)
    if (student && this.services.users.get(userId)?.tel && this.giveMembership(student))
      this.services.messages.notify(userId, giftTitle, '一年一份，翻译、模板和下载都能用。', '/pages/user/member/member')
  }

  /** Throws if the user would buy a membership that the school gives them once they add a phone number. */
  checkGift({ id: userId, tel }: Person) {
    const student = tel ? undefined : this.records.first({ userId })
    if (student?.pwd && !student.byName && !this.hasMembership(student) && this.membershipsLeft(student.schoolId) > 0)
      throw new Refusal('学校送您一年简历会员，绑定手机号就到账，不用买')
  }

  /** Gives the student this year's membership, if the school has any left. */
  private giveMembership(student: SchoolStudent) {
    const { id: studentId, schoolId, userId } = student
    if (this.hasMembership(student) || this.membershipsLeft(schoolId) <= 0)
      return false
    this.memberships.insert({ schoolId, studentId, year: this.year() })
    this.services.memberships.giveResume({ id: userId }, { months: 12 })
    return true
  }

  /** Whether the student has this year's membership, possibly by another student number, or a lifetime membership. */
  private hasMembership({ id, schoolId, userId }: SchoolStudent) {
    const others = userId ? this.records.find({ schoolId, userId }).map(({ id }) => id) : []
    const year = this.year()
    return !!this.services.users.get(userId)?.ifLifeMember
      || this.memberships.count({ studentId: [id, ...others], year }) > 0
      || this.memberships.count({ schoolId, receiverId: userId, year }) > 0
  }

  /** Whether the school has bought memberships, but none is left for this student. */
  private isSoldOut(student: SchoolStudent) {
    const { memberNum = 0 } = this.partners.get(student.schoolId)!
    return memberNum > 0 && !this.hasMembership(student) && this.membershipsLeft(student.schoolId) <= 0
  }

  private membershipsLeft(schoolId: number) {
    const { memberNum = 0 } = this.partners.get(schoolId)!
    return memberNum - this.memberships.count({ schoolId, year: this.year() })
  }

  private year() {
    return this.services.store.now().getFullYear()
  }
}

// @vitest-environment node
import { orderTypes } from '@domain/money/orders'
import { expect, it } from 'vitest'
import { callsFrom } from '../../../tests/calls'
import { codeTo } from '../../../tests/codes'
import { createServer } from '../../app'
import { couponOffers } from '../money/coupons'

const phone = '13800000000'
const pwd = 'maple7leaf'

/**
 * Starts a server with one partner school and one enrolled student who has no account yet. The
 * helpers go through the same steps as the client. The tests change the state through the
 * services, so each test opens a server of its own.
 */
function open() {
  let time = new Date('2026-03-01T08:00:00')
  // The server reads `time` through this closure at each call, so `clock` can move a running
  // server into another year.
  const { fetch, services } = createServer({ now: () => time })
  const { codes, schoolStudents, sessions, store, users } = services
  // Nine memberships per year are more than any test here hands out, so a refused gift is never
  // due to an empty stock.
  const { id: schoolId } = store.records('partnerSchool').insert({ schoolName: '栖川大学', schoolAbbr: 'qichuan', memberNum: 9 })
  const named = { schoolId, studentId: '2023001', userName: '王小明' }
  const enrolled = schoolStudents.enrol({ ...named, className: '' })
  // `user` is the account already signed in on the device. It matters if the number was linked by
  // name only: without it, `openAccount` can't tell the owner from a classmate.
  const signIn = async (pwd: string, user?: { id: number, tel: string }) =>
    await schoolStudents.signIn({ ...named, pwd }, 'campus', user) as { code: number, token?: string, provenStudent?: string }
  return {
    ...services,
    /** The call by which the app starts. */
    load: (token: string) => callsFrom(token, fetch)('app/user/getUserAndJobInfo'),
    named,
    signIn,
    // Looks the record up at each call, so that expectations see the state after the latest step.
    student: () => schoolStudents.records.get(enrolled.id)!,
    member: (id: number) => users.get(id)!.gmtEnd.slice(0, 4),
    clock: (to: string) => time = new Date(to),
    // Takes the first password from the record at the time of the call, so this also works again
    // after `giveBack` or `renewPassword`. It fails once a password was chosen, as `firstPwd` is
    // empty then.
    async choosePassword() {
      const { provenStudent = '' } = await signIn(schoolStudents.records.get(enrolled.id)!.firstPwd)
      await schoolStudents.choosePassword({ studentId: named.studentId, newPwd: pwd, reNewPwd: pwd }, provenStudent, 'campus')
    },
    bindPhone(token: string, tel = phone) {
      // The purpose and the phone number must be those with which `bindPhone` redeems the code.
      // Each call sends a new code, so a test can try again after a refusal.
      codes.send(tel, 'login', 'campus')
      const fields = { ...named, phone: tel, smsCode: codeTo(tel, services) }
      return schoolStudents.bindPhone(sessions.user(token)!, fields, token, 'campus')
    },
  }
}

it('guessing the name for a student number is limited', () => {
  const { schoolStudents, named, student, users } = open()
  const bind = (user: ReturnType<typeof users.create>, userName: string) =>
    schoolStudents.bind(user, { ...named, userName })
  const [guesser, owner] = [users.create({}), users.create({})]
  for (let tries = 0; tries < 10; tries++)
    expect(() => bind(guesser, `王小${tries}`)).toThrow('姓名与学号不一致')
  // Even the right name is refused now. `bind` registers the attempt before it compares names, and
  // takes it back only after a match, so ten wrong names remain counted.
  expect(() => bind(guesser, '王小明')).toThrow('请10分钟后再试')
  // Attempts count per account, so one user's guesses don't lock out the owner of the number.
  bind(owner, '王小明')
  expect(student().userId).toBe(owner.id)
})

it('different spellings of a name or student number are recognized', async () => {
  const { schoolStudents, named, users } = open()
  // `enrol` stores the number as 2023CS07. The lookup tries the typed form, upper case and lower
  // case, so 2023cs07 finds it.
  const { firstPwd } = schoolStudents.enrol({ ...named, studentId: '2023Cs07', userName: '阿依古丽·买买提', className: '' })
  const typed = { ...named, studentId: '2023cs07' }
  const { provenStudent = '' } = await schoolStudents.signIn({ ...typed, pwd: firstPwd }, 'campus') as { provenStudent?: string }
  await schoolStudents.choosePassword({ studentId: typed.studentId, newPwd: pwd, reNewPwd: pwd }, provenStudent, 'campus')
  // The two names differ only in the character used as the dot.
  schoolStudents.bind(users.create({}), { ...typed, userName: '阿依古丽•买买提' })
  schoolStudents.enrol({ ...named, studentId: 'L2023001', userName: 'NGUYEN THI MINH NGOC', className: '' })
  schoolStudents.bind(users.create({}), { ...named, studentId: 'L2023001', userName: 'Nguyễn Thị Minh Ngọc' })
  schoolStudents.enrol({ ...named, studentId: 'L2023002', userName: 'AL-HASSAN, OMAR', className: '' })
  // Words may change places and the comma may be missing, unlike the Chinese characters below,
  // whose order matters.
  schoolStudents.bind(users.create({}), { ...named, studentId: 'L2023002', userName: 'Omar Al-Hassan' })
  // The same characters in another order are another name.
  expect(() => schoolStudents.renewPassword({ ...named, userName: '王明小' })).toThrow('姓名与学号不一致')
  // Very long names are rejected quickly.
  expect(() => schoolStudents.renewPassword({ ...named, userName: 'a '.repeat(20_000) })).toThrow('姓名与学号不一致')
})

it('a first password only allows to set a new one, and only on the same device', async () => {
  const { schoolStudents, named, signIn, student, choosePassword } = open()
  const { firstPwd } = student()
  expect(schoolStudents.enrol({ ...named, studentId: '2023002', userName: '', className: '' }).firstPwd).not.toBe(firstPwd)
  // The end of the student number, here 023001, must not work as a password, since classmates can
  // know it.
  await expect(signIn(named.studentId.slice(-6))).rejects.toThrow('学号或密码不正确')
  // There is no token in this answer: the first password opens no session, but yields the key that
  // `choosePassword` asks for.
  expect(await signIn(firstPwd)).toEqual({ code: -1, msg: expect.anything(), provenStudent: expect.anything() })
  const chosen = { studentId: named.studentId, newPwd: pwd, reNewPwd: pwd }
  await expect(schoolStudents.choosePassword(chosen, 'another device', 'campus')).rejects.toThrow('初始密码')
  // This second proof stays unused, because the helper signs in once more and works with its own.
  // It serves below to show that proofs end early.
  const { provenStudent: proof = '' } = await signIn(firstPwd)
  await choosePassword()
  expect(student().firstPwd).toBe('')
  await expect(signIn(firstPwd)).rejects.toThrow('学号或密码不正确')

  // Code 20 asks for a phone number. The account has just been created and has none, but the
  // session exists already. This sign-in also ends all proofs of the student, although their ten
  // minutes aren't over.
  const { code, token } = await signIn(pwd)
  expect([code, !!token]).toEqual([20, true])
  // The next user of the same computer can't change the password.
  await expect(schoolStudents.choosePassword(chosen, proof, 'campus')).rejects.toThrow('初始密码')
  schoolStudents.giveBack(named)
  await expect(signIn(pwd)).rejects.toThrow('学号或密码不正确')
  expect(() => schoolStudents.giveBack({ ...named, studentId: '2023002' })).toThrow('姓名与学号不一致')
  expect(student().firstPwd).toMatch(/^\w{8}$/)
  // After the number was given back, the former user can't set a password any more.
  const { provenStudent = '' } = await signIn(student().firstPwd)
  // The proof was issued for the same record, whose id doesn't change. It would still be valid if
  // `giveBack` didn't end it.
  schoolStudents.giveBack(named)
  await expect(schoolStudents.choosePassword(chosen, provenStudent, 'campus')).rejects.toThrow('初始密码')
})

it('after a new first password, students keep their account, unless they could sign in another way', async () => {
  const { schoolStudents, sessions, named, signIn, choosePassword, bindPhone } = open()
  await choosePassword()
  const { token: before = '' } = await signIn(pwd)
  const { id } = sessions.user(before)!
  schoolStudents.renewPassword(named)
  expect(sessions.user(before)).toBeUndefined()
  await expect(signIn(pwd)).rejects.toThrow('学号或密码不正确')
  // `renewPassword` cleared the password but kept `userId`, so the next sign-in opens the same
  // account instead of creating one.
  await choosePassword()
  const { token = '' } = await signIn(pwd)
  expect(sessions.user(token)!.id).toBe(id)
  bindPhone(token)
  // A phone number is another way to sign in, so a new first password is refused from here on.
  expect(() => schoolStudents.renewPassword(named)).toThrow('能用手机号')
})

it('a student number that was linked by name brings the yearly membership after a sign-in with its password', async () => {
  const services = open()
  const { schoolStudents, sessions, named, signIn, student, member, clock, choosePassword, bindPhone, users } = services
  const user = users.create({ tel: phone })
  schoolStudents.bind(user, { ...named, userName: '王小明' })
  await choosePassword()
  // On another device, the account is only found by the phone number.
  const { code, token = '' } = await signIn(pwd)
  // The link is by name only and nobody is signed in on this device, so the student gets a
  // separate account, noted in `claimedBy`.
  expect([code, sessions.user(token)!.id === user.id]).toEqual([20, false])
  // The phone number belongs to the first account, so the two are merged. The token stays the same
  // but is handed over to that account.
  expect(bindPhone(token)).toMatchObject({ code: 0, ifReceive: true, token })
  expect([sessions.user(token)!.id, student().userId, member(user.id)]).toEqual([user.id, user.id, '2027'])
  expect(await signIn(pwd)).toMatchObject({ code: 0 })
  // Memberships count per calendar year. The one for 2027 is due in February, less than twelve
  // months after the first.
  clock('2027-02-01T08:00:00')
  sessions.start(user)
  expect(member(user.id)).toBe('2028')
  // Users who stay signed in get the membership when they open the app.
  clock('2029-02-01T08:00:00')
  expect((await services.load(token)).user).toMatchObject({ ifMember: 1, gmtEnd: expect.stringMatching(/^2030/) })
})

it('a classmate who knows the name and number gets neither the account nor the membership', async () => {
  const { schoolStudents, sessions, named, signIn, student, member, choosePassword, bindPhone, users } = open()
  const classmate = users.create({})
  const theirs = sessions.start(classmate)
  schoolStudents.bind(classmate, { ...named, userName: '王小明' })
  // Being linked by name isn't enough: `bindPhone` wants the account in `claimedBy`, or a link
  // that isn't `byName`.
  expect(() => bindPhone(theirs, '13900000000')).toThrow('请先用学号和密码登录')
  users.records.update(classmate.id, { tel: '13900000001' })
  // The password check comes before the shortcut for repeated requests, so a matching phone number
  // doesn't get around it.
  expect(() => bindPhone(theirs, '13900000001')).toThrow('请先用学号和密码登录')
  await choosePassword()
  const { token = '' } = await signIn(pwd)
  const own = sessions.user(token)!
  expect(own.id).not.toBe(classmate.id)
  expect(bindPhone(token)).toMatchObject({ code: 0, ifReceive: true })
  // Confirming the phone number moved the link from the classmate to the student's own account,
  // and only then was the membership given.
  expect([student().userId, member(own.id), users.get(classmate.id)!.ifMember]).toEqual([own.id, '2027', 0])
})

it('after linking a number by name, the user can add a phone number once they know the password', async () => {
  const { schoolStudents, sessions, named, signIn, student, choosePassword, bindPhone, users } = open()
  const user = users.create({})
  schoolStudents.bind(user, { ...named, userName: '王小明' })
  await choosePassword()
  // As the linked account is signed in on this device, the right password confirms it, and no
  // separate account is created.
  const { token = '' } = await signIn(pwd, user)
  expect(sessions.user(token)!.id).toBe(user.id)
  expect(bindPhone(token)).toMatchObject({ code: 0, ifReceive: true })
  expect(student()).toMatchObject({ userId: user.id, byName: false })
})

it('a student who gets their number back also gets this year\'s membership, but its former user no second one', async () => {
  const { schoolStudents, sessions, named, signIn, member, choosePassword, bindPhone, users } = open()
  const enter = async (tel: string) => {
    await choosePassword()
    const { token = '' } = await signIn(pwd)
    return bindPhone(token, tel)
  }
  expect(await enter(phone)).toMatchObject({ ifReceive: true })
  schoolStudents.giveBack(named)
  // `giveBack` detached the first membership from the student number, so the new account gets one
  // too. The school has then spent two of its nine for this year.
  expect(await enter('13900000000')).toMatchObject({ ifReceive: true })
  const namesake = users.by({ tel: phone })!
  const own = schoolStudents.enrol({ ...named, studentId: '2023002', userName: '王小明', className: '' })
  // This second number meets all conditions for a gift at the sign-in. What prevents it is the
  // `receiverId` kept on the first membership; otherwise the year would be 2028.
  schoolStudents.records.update(own.id, { userId: namesake.id, pwd })
  sessions.start(namesake)
  expect(member(namesake.id)).toBe('2027')
})

it('students can\'t buy a membership that their school gives them', async () => {
  const { orders, sessions, signIn, choosePassword, bindPhone, users } = open()
  await choosePassword()
  const { token = '' } = await signIn(pwd)
  const { id } = sessions.user(token)!
  const buy = (goodsId = 1) => orders.create(users.get(id)!, { orderType: orderTypes.resumeMember, goodsId })
  // The account has no phone number yet, the password is set and the school has memberships left,
  // so `checkGift` refuses the yearly one. Goods 4, a lifetime membership, can be bought all the
  // same.
  expect(buy).toThrow('绑定手机号就到账')
  expect(buy(4).goodsName).toBe('简历终身会员')
  expect(bindPhone(token)).toMatchObject({ ifReceive: true })
  expect(buy().status).toBe(0)
})

it('accounts aren\'t merged if that would lose a resume', async () => {
  const { signIn, choosePassword, bindPhone, sessions, resumes, users } = open()
  users.create({ tel: phone })
  await choosePassword()
  const { token = '' } = await signIn(pwd)
  const here = sessions.user(token)!
  // Even a resume with `delFlag` 1 counts as content that a merge would lose.
  const resume = resumes.records.insert({ userId: here.id, delFlag: 1 } as any)
  expect(() => bindPhone(token)).toThrow('你在这里已经有简历')
  // The refusal comes before the session is handed over and the accounts are merged, so nothing
  // has moved.
  expect(resumes.records.get(resume.id)?.userId).toBe(here.id)
  resumes.records.remove({ id: resume.id })
})

it('a second student number belongs to the same account, unless the phone has a new owner', async () => {
  const services = open()
  const { schoolHomework, schoolStudents, sessions, named, signIn, student, choosePassword, bindPhone } = services
  const before = services.users.create({ tel: phone })
  const former = schoolStudents.enrol({ ...named, studentId: '2019001', userName: '王小丽', className: '会计1班' })
  // Linked directly, with a password and without `byName`, as if the student had confirmed this
  // number earlier.
  schoolStudents.records.update(former.id, { userId: before.id, pwd })
  // At the sign-in, the student gets this year's membership.
  sessions.start(before)
  schoolStudents.records.update(student().id, { className: '会计硕士1班' })
  await choosePassword()
  const { token = '' } = await signIn(pwd)
  // The phone's account holds a number under the name 王小丽, not 王小明, so it is taken for another
  // person's.
  expect(() => bindPhone(token)).toThrow('其他同学的学号')
  expect(sessions.user(token)!.id).not.toBe(before.id)

  schoolStudents.records.update(former.id, { userName: '王小明' })
  // With equal names the accounts are merged. There is no second gift, because `hasMembership`
  // also looks at the account's other numbers at this school, and 2019001 had this year's.
  expect(bindPhone(token)).toMatchObject({ code: 0, ifReceive: false })
  expect(sessions.user(token)!.id).toBe(before.id)
  const classes = ['会计1班', '会计硕士1班', '法学1班']
  // Both numbers now belong to one account, so the class decides which of them is used. A class of
  // neither gives no student.
  expect(classes.map(name => schoolHomework.student({ ...named, classNames: [name] }, before)?.studentId))
    .toEqual(['2019001', '2023001', undefined])

  // The student also gets the membership if one of the student numbers was linked to the account only by name.
  schoolStudents.records.update(student().id, { byName: true })
  // In the new year `onSignIn` skips the newer number, which is linked by name, and gives the
  // membership for 2019001.
  services.clock('2027-03-02T08:00:00')
  await services.load(token)
  expect(services.member(before.id)).toBe('2028')
})

it('coupons move to another account of the same student', async () => {
  const { signIn, choosePassword, bindPhone, coupons, profiles, sessions, users } = open()
  const before = users.create({ tel: phone })
  await choosePassword()
  const { token = '' } = await signIn(pwd)
  const here = sessions.user(token)!
  const own = coupons.give(here, { ...couponOffers[2] })
  profiles.of(here)
  bindPhone(token)
  // Coupons don't block a merge as a resume does; they go along to the account that has the phone
  // number.
  expect(coupons.records.get(own.id)!.userId).toBe(before.id)
  expect(profiles.shown(here.id)?.ifLogOff).toBe(-2)
})

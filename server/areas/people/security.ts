import type { Area, Call } from '../../api'
import { normalizePhoneNumber } from '@domain/validators'
import { Refusal } from '../../refusals'
import { validMailbox, validMobile } from '../../services/people/codes'
import { fingerprint, newPassword } from '../../services/people/passwords'

type Person = Pick<Call<'user/login/userBindingPhone'>, 'user' | 'caller'>

/** Changing phone number, mail address and password. Each change requires a code or the old password. */
export const security: Area = (
  { get, post, waiting },
  { attempts, codes, invitations, resumeLinks, resumes, sessions, store, users },
) => {
  /** Replaces an old phone number or mail address in the user's resumes. */
  function updateResumes(user: Person['user'], former: string, now: string) {
    for (const { id: resumeId } of resumes.of(user)) {
      const { id, phone, email } = resumes.basic(resumeId)
      // Keeps a country code such as +86 before the number.
      const renewed = normalizePhoneNumber(phone) === former
        ? { phone: phone.slice(0, phone.indexOf('1')) + now }
        : email.toLowerCase() === former && { email: now }
      if (!renewed)
        continue
      resumes.basics.update(id, renewed)
      resumes.touch(resumeId)
    }
  }

  /** Binds a number or address. Only callers with a valid code learn whether another account has it. */
  function bind(
    { user, caller, body: { ifResumes } }: Call<'user/login/userBindingPhone' | 'user/login/userBindingEmail'>,
    contact: { tel: string } | { email: string },
    code: string,
  ) {
    const [to] = Object.values(contact)
    // Accepts codes for signing in, too: their text also mentions binding a phone.
    codes.use(to, ['bind', 'login'], code, caller)
    const owner = users.by(contact)
    if (owner && owner.id !== user.id)
      throw new Refusal('tel' in contact ? '该手机号已绑定其他账号' : '邮箱已存在', 409)
    users.records.update(user.id, contact)
    const former = 'tel' in contact ? user.tel : user.email
    if (!former)
      return
    // Resumes of students are forwarded to the teacher's mail address, which must follow the change.
    resumeLinks.records
      .find({ userId: user.id })
      .filter(link => link.mailbox.toLowerCase() === former)
      .forEach(({ id }) => resumeLinks.records.update(id, { mailbox: to }))
    if (ifResumes)
      updateResumes(user, former, to)
  }
  waiting.post('user/login/userBindingPhone', async (call) => {
    const tel = validMobile(call.body.tel)
    // Users who signed in by WeChat may add their first phone number here. Only then does the invitation count.
    const inviter = call.user.tel ? 0 : call.user.shareLinkId || call.body.friendId || 0
    const person = inviter ? await fingerprint(tel, call.caller) : ''
    store.transaction(() => {
      bind(call, { tel }, call.body.smsCode)
      invitations.credit(inviter, call.user, person)
    })
  })
  post('user/login/userBindingEmail', call => bind(call, { email: validMailbox(call.body.email) }, call.body.verificationCode))

  post('user/login/validationPhone', ({ user, body, caller }) => {
    codes.check(users.contact(user), 'password', body.smsCode, caller)
    return { data: true }
  })

  /** Checks a code for the account without using it up. Throws if it is wrong. */
  function checkOwn({ user, caller }: Person, code: string) {
    codes.check(users.contact(user), ['password', 'cancel'], code, caller)
    return true
  }
  get('app/user/verifyCaptcha', call => ({ ifVerify: checkOwn(call, call.query.emailCode) }))
  get('app/user/getVerificationCodeFlag', call => ({ codeFlag: checkOwn(call, call.query.code) }))

  /** Sets a new password and ends all sessions. */
  async function changePassword(
    {
      user,
      caller,
      body: { newPwd, reNewPwd },
    }: Call<'user/login/setUserPwdApp' | 'user/login/resetUserPwdByOldPwdApp'>,
    prove: () => void,
  ) {
    if (newPwd !== reNewPwd)
      throw new Refusal('两次输入的密码不一致')
    const pwd = await newPassword(newPwd, caller)
    store.transaction(() => {
      prove()
      users.records.update(user.id, { pwd })
      sessions.endAll(user)
    })
  }
  waiting.post('user/login/setUserPwdApp', call => changePassword(call, () => {
    if (call.user.pwd)
      codes.use(users.contact(call.user), 'password', call.body.smsCode, call.caller)
  }))
  waiting.post('user/login/resetUserPwdByOldPwdApp', async (call) => {
    const guess = { caller: call.caller, target: `account ${call.user.id}`, isStranger: false }
    if (!await attempts.isRightPassword(guess, call.body.pwd, call.user.pwd))
      throw new Refusal('旧密码不正确')
    await changePassword(call, () => {})
  })
}

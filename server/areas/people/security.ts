import type { User } from '@domain/records'
import type { Area, Call } from '../../api'
import { isEmail } from '@domain/validators'
import { Refusal } from '../../api'
import { mobile } from '../../services/people/codes'
import { matches, newPassword } from '../../services/people/passwords'

/** Phone, mail and password: changed by whoever proves with a code or the old password that the account is theirs. */
export const security: Area = ({ post }, { attempts, codes, sessions, store, users }) => {
  function mailbox(email: unknown) {
    if (!isEmail(String(email)))
      throw new Refusal('请填写正确的邮箱地址')
    return String(email).toLowerCase()
  }
  post('user/login/getRestartSMSCodeAndIfExit', ({ body }) => codes.send(mobile(body.tel), 'bind'))
  post('user/login/getUserBindingEmailVerificationCodeByEmail', ({ body }) => codes.send(mailbox(body.email), 'bind'))

  /** Only whoever has proven that a number or mailbox is theirs learns that it belongs to another account. */
  function bind(user: User, contact: { tel: string } | { email: string }, code: unknown) {
    codes.use(Object.values(contact)[0], 'bind', code)
    const owner = users.by(contact)
    if (owner && owner.id !== user.id)
      throw new Refusal('tel' in contact ? '该手机号已绑定其他账号' : '邮箱已存在', 409)
    users.records.update(user.id, contact)
  }
  post('user/login/userBindingPhone', ({ user, body }) => bind(user, { tel: mobile(body.tel) }, body.smsCode))
  post('user/login/userBindingEmail', ({ user, body }) => bind(user, { email: mailbox(body.email) }, body.verificationCode))

  // A forgotten password: the code goes to the account's own phone or mail, whatever address is sent.
  post('user/login/getLoginSMSVerificationCode', ({ user }) => codes.send(users.contact(user), 'password'))
  post('user/login/validationPhone', ({ user, body }) => {
    codes.check(users.contact(user), 'password', body.smsCode)
  })

  /** Everyone who is signed in to the account has to sign in anew. */
  async function changePassword({ user, body: { newPwd, reNewPwd } }: Call, prove: () => void) {
    if (newPwd !== reNewPwd)
      throw new Refusal('两次输入的密码不一致')
    const pwd = await newPassword(newPwd)
    store.transaction(() => {
      prove()
      users.records.update(user.id, { pwd })
      sessions.end(user)
    })
  }
  post('user/login/setUserPwdApp', call => changePassword(call, () => {
    if (call.user.pwd)
      codes.use(users.contact(call.user), 'password', call.body.smsCode)
  }))
  post('user/login/resetUserPwdByOldPwdApp', async (call) => {
    if (!await attempts.isRight(`account ${call.user.id}`, () => matches(call.body.pwd, call.user.pwd)))
      throw new Refusal('旧密码不正确')
    await changePassword(call, () => {})
  })
}

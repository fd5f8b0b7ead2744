import type { User } from '@domain/records'
import type { Area } from '../api'
import { randomBytes, randomInt } from 'node:crypto'
import { isMobile } from '@domain/validators'
import { Refusal } from '../api'

export const account: Area = ({ get, guest }, { store, sessions, outbox }) => {
  const users = store.records<User>('user')
  const codes = new Map<string, string>()

  guest.post('app/user/getLoginSMSVerificationCodeV2', ({ body: { tel } }) => {
    if (!isMobile(tel))
      throw new Refusal('请输入正确手机号')
    const code = String(randomInt(1e5, 1e6))
    codes.set(tel, code)
    outbox.sms(tel, `验证码 ${code}，5分钟内有效。`)
  })

  guest.post('app/user/userLoginByPhone', ({ body: { tel, smsCode } }) => {
    if (!smsCode || codes.get(tel) !== smsCode)
      throw new Refusal('验证码不正确')
    codes.delete(tel)
    const user = users.first({ tel }) ?? users.insert({ userDesId: randomBytes(9).toString('base64url'), tel, email: '', userName: '', nickName: '', headImg: '', ifMember: 0 })
    return { token: sessions.start(user) }
  })

  get('app/user/getUserInfo', ({ user }) => ({ user, userDesId: user.userDesId }))
}

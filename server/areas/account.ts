/*
 * Signs users in by phone: one call texts a code and keeps it in `codes`, the next compares and
 * deletes it, then starts a session for the found or new user.
 */
import type { User } from '@domain/records'
import type { Area } from '../api'
import { randomInt } from 'node:crypto'
import { isMobile } from '@domain/validators'
import { Refusal } from '../api'
import { shownUser } from '../services/users'

export const account: Area = ({ get, guest }, { users, resumes, sessions, outbox }) => {
  const codes = new Map<string, string>()

  guest.post('app/user/getLoginSMSVerificationCodeV2', ({ body: { tel } }) => {
    if (!isMobile(tel))
      throw new Refusal('请输入正确手机号')
    // The upper bound is exclusive, so codes have six digits, 100000 to 999999.
    const code = String(randomInt(1e5, 1e6))
    codes.set(tel, code)
    outbox.sms(tel, `验证码 ${code}，5分钟内有效。`)
  })

  guest.post('app/user/userLoginByPhone', ({ body: { tel, smsCode } }) => {
    // An empty code is refused first, as two missing values would compare equal.
    if (!smsCode || codes.get(tel) !== smsCode)
      throw new Refusal('验证码不正确')
    codes.delete(tel)
    const user = users.records.first({ tel, deleteFlag: 0 }) ?? users.create({ tel })
    return { token: sessions.start(user) }
  })

  const whole = (user: User) => ({
    user: shownUser(user),
    userDesId: user.userDesId,
    userJobInfo: users.jobInfo(user) ?? null,
    langChn: resumes.count(user, 0),
    langEng: resumes.count(user, 1),
  })
  get('app/user/getUserInfo', ({ user }) => whole(user))
  get('app/user/getUserAndJobInfo', ({ user }) => whole(user))
}

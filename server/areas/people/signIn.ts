import type { Stored } from '@domain/records'
import type { Area } from '../../api'
import { Refusal, textOf } from '../../api'
import { mobile } from '../../services/people/codes'
import { matches, newPassword } from '../../services/people/passwords'

/** The ways in by code and by password. Each ends with a token. */
export const signIn: Area = ({ post, guest }, { attempts, captcha, codes, invitations, sessions, store, users }) => {
  // Which version a store is reviewing just now.
  const settings = store.records<Stored & { appVersionCode: number }>('veltoConfig')
  guest.get('app/common/getVeltoConfigInfo', () => ({ veltoConfig: settings.first() ?? { appVersionCode: 0 } }))

  guest.get('app/common/captcha', () => captcha.create())
  guest.post('app/common/captcha', ({ body: { id, left } }) => ({ captchaVerification: captcha.solve(String(id), left) }))

  /** One code serves the sign-in and the registration: whoever finds the number registered just signs in. */
  for (const path of ['app/user/getLoginSMSVerificationCodeV2', 'app/user/getRegisterSMSVerificationCodeV2']) {
    guest.post(path, ({ body }) => {
      const tel = mobile(body.tel)
      captcha.use(body.captchaVerification)
      codes.send(tel, 'login')
    })
  }
  guest.post('user/login/getH5RegisterSMSVerificationCode', ({ body }) => codes.send(mobile(body.tel), 'login'))

  /** Which link and which channel brought a new user. */
  const origin = ({ shareLinkId, channelId }: Record<string, any>) =>
    ({ shareLinkId: Number(shareLinkId) || 0, channelId: textOf(channelId, 50) })

  // A number without an account gets one on the way.
  for (const path of ['app/user/userLoginByPhone', 'app/user/userLoginAndRegisterByPhone']) {
    guest.post(path, ({ body }) => {
      const tel = mobile(body.tel)
      codes.use(tel, 'login', body.smsCode)
      return { token: sessions.start(users.by({ tel }) ?? users.create({ tel, ...origin(body) })) }
    })
  }

  guest.post('app/login', async ({ body }) => {
    const name = textOf(body.tel ?? body.email, 254).toLowerCase()
    const user = users.by({ tel: name }) ?? users.by({ email: name })
    if (!await attempts.isRight(name, () => matches(body.pwd, user?.pwd)))
      throw new Refusal('账号或密码不正确')
    return { token: sessions.start(user!) }
  })

  guest.post('app/user/userRegisterByPhone', async ({ body }) => {
    const tel = mobile(body.tel)
    const pwd = await newPassword(body.pwd)
    return store.transaction(() => {
      codes.use(tel, 'login', body.smsCode)
      if (users.by({ tel }))
        throw new Refusal('该手机号已注册，请直接登录')
      return { token: sessions.start(users.create({ tel, pwd, ...origin(body) })) }
    })
  })

  guest.post('wx/common/inviteRegisterByTelAndCode', ({ body }) => {
    const tel = mobile(body.tel)
    codes.use(tel, 'login', body.smsCode)
    const known = users.by({ tel })
    const user = known ?? users.create({ tel })
    if (!known)
      invitations.credit(body.friendId, user)
    return { token: sessions.start(user) }
  })

  post('wx/common/appCheckMemberActive/:tel/:activity/:friend?', () => {
    throw new Refusal('您已经是Velto简历用户，邀请礼包仅限新用户领取')
  })
}

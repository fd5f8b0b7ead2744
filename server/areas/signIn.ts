/*
 * Registers the calls that exchange a proof of identity for a session token. The proof is a code
 * sent to a phone, a password or a WeChat identity; then the account is found or created in users,
 * and sessions.start gives the token. A phone code is sent for a purpose, and has to be used for
 * the same one. Hashing and asking WeChat are awaited before store.transaction, whose callbacks
 * here are synchronous. New WeChat users take two steps: the first gives them a code, and the
 * second finds their identity by it.
 */
import type { Stored } from '@domain/records'
import type { Area } from '../api'
import type { WechatUser } from '../services/wechat'
import { password } from '@domain/validators'
import { Refusal, textOf } from '../api'
import { mobile } from '../services/codes'
import { hashed, matches } from '../services/passwords'
import { shownUser } from '../services/users'
import { identities } from '../services/wechat'

/**
 * Returns the checked text as a string, so callers can hash the result directly.
 */
function goodPassword(text: unknown) {
  if (!password(String(text)))
    throw new Refusal('密码格式不正确，6-20位数字字母组合')
  return String(text)
}

/** The ways in: by code, by password, by WeChat. Each ends with a token. */
export const signIn: Area = ({ post, guest }, { attempts, captcha, codes, invitations, sessions, store, users, wechat }) => {
  // Which version a store is reviewing just now.
  const settings = store.records<Stored & { appVersionCode: number }>('veltoConfig')
  // Without a stored setting the version is 0.
  guest.get('app/common/getVeltoConfigInfo', () => ({ veltoConfig: settings.first() ?? { appVersionCode: 0 } }))

  guest.get('app/common/captcha', () => captcha.create())
  guest.post('app/common/captcha', ({ body: { id, left } }) => ({ captchaVerification: captcha.solve(String(id), left) }))

  for (const [path, purpose] of [
    ['app/user/getLoginSMSVerificationCodeV2', 'login'],
    ['app/user/getRegisterSMSVerificationCodeV2', 'register'],
  ] as const) {
    guest.post(path, ({ body }) => {
      // The number is read before the captcha is used, so a number refused here doesn't cost the
      // user a solved captcha.
      const tel = mobile(body.tel)
      captcha.use(body.captchaVerification)
      codes.send(tel, purpose)
    })
  }
  guest.post('user/login/getH5RegisterSMSVerificationCode', ({ body }) => codes.send(mobile(body.tel), 'invite'))

  /** Which link and which channel brought a new user. */
  const origin = ({ shareLinkId, channelId }: Record<string, any>) =>
    ({ shareLinkId: Number(shareLinkId) || 0, channelId: textOf(channelId, 50) })

  // A number without an account gets one on the way.
  for (const path of ['app/user/userLoginByPhone', 'app/user/userLoginAndRegisterByPhone']) {
    // Both paths do the same. An account that already exists keeps its origin, since the link and
    // channel are read only when one is created.
    guest.post(path, ({ body }) => {
      const tel = mobile(body.tel)
      codes.use(tel, 'login', body.smsCode)
      return { token: sessions.start(users.by({ tel }) ?? users.create({ tel, ...origin(body) })) }
    })
  }

  guest.post('app/login', async ({ body }) => {
    // One field serves phone numbers and emails, so the name is tried as a number first and then
    // as an email. Lower case makes ' Ann@' and 'ann@' style spellings count as the same name for
    // the attempts too.
    const name = textOf(body.tel ?? body.email, 254).toLowerCase()
    const user = users.by({ tel: name }) ?? users.by({ email: name })
    // An unknown name is compared as well, with an undefined hash, and gets the same refusal as a
    // wrong password. The user! below relies on matches never accepting a missing hash.
    if (!await attempts.isRight(name, () => matches(body.pwd, user?.pwd)))
      throw new Refusal('账号或密码不正确')
    return { token: sessions.start(user!) }
  })

  guest.post('app/user/userRegisterByPhone', async ({ body }) => {
    const tel = mobile(body.tel)
    // Hashing is asynchronous, so it's finished before the transaction begins.
    const pwd = await hashed(goodPassword(body.pwd))
    return store.transaction(() => {
      // The code comes first, so whoever lacks it isn't told whether the number is registered.
      codes.use(tel, 'register', body.smsCode)
      if (users.by({ tel }))
        throw new Refusal('该手机号已注册，请直接登录')
      return { token: sessions.start(users.create({ tel, pwd, ...origin(body) })) }
    })
  })

  guest.post('wx/common/inviteRegisterByTelAndCode', ({ body }) => {
    const tel = mobile(body.tel)
    codes.use(tel, 'invite', body.smsCode)
    const known = users.by({ tel })
    const user = known ?? users.create({ tel })
    // Only a new account earns the friend a credit. Someone already registered is simply signed
    // in.
    if (!known)
      invitations.credit(body.friendId, user)
    return { token: sessions.start(user) }
  })

  // Whoever gets here is signed in and therefore has an account, so the gift for new users is
  // refused without looking at the parameters.
  post('wx/common/appCheckMemberActive/:tel/:activity/:friend?', () => {
    throw new Refusal('您已经是Velto简历用户，邀请礼包仅限新用户领取')
  })

  // The page that stands in for the provider: whoever is chosen there gets a code, as at the real one.
  guest.get('wx/common/localIdentities', () => ({ list: identities }))
  guest.post('wx/common/localAuthorize', ({ body }) => ({ wxCode: wechat.authorize(body.openid) }))

  // The account has to exist before the identity can be bound to it. The fields are spread last,
  // so a nickName among them would replace the one from WeChat.
  const newWechatUser = (identity: WechatUser, fields: object = {}) => wechat.bind(users.create({ nickName: identity.nickname, ...fields }), identity)

  guest.post('app/user/checkAppUserByUnionid', async ({ body }) => {
    const identity = await wechat.identify(body.code)
    return store.transaction(() => {
      const user = wechat.account(identity) ?? newWechatUser(identity)
      return { token: sessions.start(user), user: shownUser(user) }
    })
  })

  guest.post('wx/common/checkWechatUserIsRegister', async ({ body }) => {
    const wxMpUser = await wechat.identify(body.code)
    // Unlike the call above, this one creates no account for someone new.
    const user = wechat.account(wxMpUser)
    // Whoever is new shows this second code when they register.
    return user ? { ifRegister: true, wxMpUser, token: sessions.start(user) } : { ifRegister: false, wxMpUser, wxCode: wechat.codeFor(wxMpUser) }
  })

  /** The number and the password that a WeChat user signs in with from now on. */
  async function phoneSignIn(body: Record<string, any>) {
    // Works in two parts: the slow hashing happens now, and the returned function uses the code
    // and checks that the number is free. Callers run that function inside their transaction, so
    // no other request comes between the check and the write.
    const tel = mobile(body.tel)
    const pwd = await hashed(goodPassword(body.password))
    return () => {
      codes.use(tel, 'login', body.smsCode)
      if (users.by({ tel }))
        throw new Refusal('该手机号已注册，请用手机号登录后在设置中绑定微信', 409)
      return { tel, pwd }
    }
  }

  post('app/user/bindPhoneByWeixinInfo', async ({ user, body }) => {
    if (user.tel)
      throw new Refusal('账号已绑定手机号，请在设置中修改')
    const proven = await phoneSignIn(body)
    // The user keeps their account and only gains the number and the password.
    store.transaction(() => users.records.update(user.id, proven()))
  })

  guest.post('wx/common/bindPhoneRegisterByWeixinInfo', async ({ body }) => {
    const proven = await phoneSignIn(body)
    return store.transaction(() => {
      // The remark carries the id of the link that brought the user: '12' becomes 12, and a
      // missing or non-numeric one becomes 0. The phone is proven on this line, before the WeChat
      // code is looked up.
      const fields = { ...proven(), shareLinkId: Number(body.remark) || 0 }
      return { token: sessions.start(newWechatUser(wechat.known(body.code), fields)) }
    })
  })

  // An account made this way has no number, so its owner can still add one through
  // bindPhoneByWeixinInfo.
  guest.post('wx/common/skipBindPhoneRegisterByWeixinInfo', ({ body }) => (
    { token: sessions.start(newWechatUser(wechat.known(body.code), { shareLinkId: Number(body.remark) || 0 })) }
  ))
}

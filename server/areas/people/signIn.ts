import type { Stored, User } from '@domain/records'
import type { Area, Call, GuestCall } from '../../api'
import { parseLongDate } from '@domain/dates'
import { normalizeContact } from '@domain/validators'
import { codeLimits as limits } from '../../limits'
import { Refusal } from '../../refusals'
import { validMobile } from '../../services/people/codes'
import { fingerprint, newPassword } from '../../services/people/passwords'

declare module '../../store' {
  interface Kinds {
    veltoConfig: Stored & { appVersionCode: number }
  }
}

/** Signing in and registering by code or password. Each call returns a token. */
export const signIn: Area = ({ guest, waiting }, services) => {
  const { attempts, captcha, codes, invitations, idempotency, sessions, store, users, wechat } = services

  // `appVersionCode` is the version that an app store is reviewing at the moment.
  const settings = store.records('veltoConfig')
  guest.get('app/common/checkIfShowWechatLogin', ({ userAgent }) => wechat.signInOptions(userAgent))
  guest.get('app/common/getVeltoConfigInfo', () => ({ veltoConfig: settings.first() ?? { appVersionCode: 0 } }))

  waiting.guest.get('app/common/captcha', ({ caller }) => captcha.create(caller))
  guest.get('app/common/captcha/words', ({ caller }) => captcha.createInWords(caller))
  guest.post('app/common/captcha/check', ({ body: { id, left, words }, caller }) => ({
    captchaVerification: captcha.solve(id, words ?? left ?? Number.NaN, caller),
  }))

  /** Identifies a user invited by a link. Also runs for registered numbers, so that timing doesn't reveal them. */
  const invitedPerson = async (tel: string, { shareLinkId }: { shareLinkId?: number }, caller: string) =>
    shareLinkId ? fingerprint(tel, caller) : ''

  function register(fields: Partial<User>, person: string) {
    const user = users.create(fields)
    if (person)
      invitations.credit(user.shareLinkId, user, person)
    return user
  }

  // Signs in by SMS code. If the phone number has no account, the same code registers one.
  async function byCode({ body: { tel, smsCode, ...origin }, caller }: GuestCall<'app/user/userLoginByPhone'>) {
    // Checked before the slow hash, so that callers without a code can't keep the server busy.
    codes.check(validMobile(tel), 'login', smsCode, caller)
    const person = await invitedPerson(tel, origin, caller)
    return store.transaction(() => {
      codes.use(tel, 'login', smsCode, caller)
      return { token: sessions.start(users.by({ tel }) ?? register({ tel, ...origin }, person)) }
    })
  }
  for (const path of ['app/user/userLoginByPhone', 'app/user/userLoginAndRegisterByPhone'] as const)
    waiting.guest.get(path, byCode)
  for (const path of ['app/user/userLoginByPhone', 'app/user/userLoginAndRegisterByPhone', 'user/login/userH5RegisterByPhone'] as const)
    waiting.guest.post(path, byCode)

  waiting.guest.post('app/login', async ({ body, caller }) => {
    const name = normalizeContact(body.tel ?? body.email ?? '').toLowerCase()
    const user = users.ownerOf(name)
    const guess = { caller, target: name, isStranger: users.isStranger(name, caller) }
    // The password may have been changed during the check.
    if (!await attempts.isRightPassword(guess, body.pwd, user?.pwd) || users.get(user!.id)?.pwd !== user!.pwd)
      throw new Refusal('账号或密码不正确')
    return { token: sessions.start(user!) }
  })

  waiting.guest.post('app/user/userRegisterByPhone', async ({ body: { smsCode, ...sent }, caller }) => {
    const tel = validMobile(sent.tel)
    codes.check(tel, 'login', smsCode, caller)
    const pwd = await newPassword(sent.pwd, caller)
    const person = await invitedPerson(tel, sent, caller)
    return store.transaction(() => {
      codes.use(tel, 'login', smsCode, caller)
      if (users.by({ tel }))
        throw new Refusal('该手机号已注册，请直接登录')
      return { token: sessions.start(register({ ...sent, pwd }, person)) }
    })
  })

  // Some browsers clear an app's storage. The token is also kept in a cookie, which restores the session.
  guest.post('app/user/loginOnDevice', ({ cookieToken }) => ({ token: sessions.user(cookieToken) ? cookieToken : '' }))

  // Open to guests, as the session may have expired.
  guest.post('app/user/signOut', ({ token }) => sessions.end(token))
  // Repeated requests run again instead of returning the first reply, as each may end another session.
  idempotency.validityChecks.set('app/user/signOut', () => false)
}

/** Registering by a friend's invitation, with or without WeChat. */
export const invitedSignIn: Area = ({ waiting }, { codes, invitations, sessions, store, users, wechat }) => {
  /** Connects the user's WeChat, unless the account already has another one. */
  function addWechat(user: User, code: string) {
    const identity = wechat.redeem(code)
    if (user.bindingWechat && wechat.account(identity)?.id !== user.id)
      throw new Refusal('该手机号已绑定其他微信，请用手机号登录后在设置中更换')
    wechat.bind(user, identity)
  }

  async function inviteRegister({ body, caller }: GuestCall<'wx/common/inviteRegisterByTelAndCode'>, wxCode?: string) {
    const tel = validMobile(body.tel)
    codes.check(tel, 'login', body.smsCode, caller)
    const person = await fingerprint(tel, caller)
    return store.transaction(() => {
      codes.use(tel, 'login', body.smsCode, caller)
      const existing = users.by({ tel })
      const user = existing ?? users.create({ tel })
      if (wxCode !== undefined)
        addWechat(user, wxCode)
      if (!existing)
        invitations.credit(body.friendId, user, person)
      return { token: sessions.start(user), userDesId: user.userDesId }
    })
  }
  /** Clients of the next two calls expect the code 500 for every refusal. */
  const refused = (fault: unknown) => {
    throw fault instanceof Refusal ? new Refusal(fault.message, 500) : fault
  }
  waiting.guest.post('wx/common/inviteRegisterByTelAndCode', call => inviteRegister(call).catch(refused))
  waiting.guest.post('wx/common/inviteRegisterByWeixinInfoAndTel', call => inviteRegister(call, call.body.code).catch(refused))

  // Some clients first register the phone number by another call, and then name the inviter by this one.
  type Registered = Call<'wx/common/inviteRegisterByTel/:tel/:friend?'>
  async function creditFriend({ user, params, caller, token }: Registered, wxCode?: string) {
    if (!user.tel || user.tel !== params.tel)
      throw new Refusal('请先用该手机号登录')
    const person = await fingerprint(user.tel, caller)
    store.transaction(() => {
      if (wxCode !== undefined)
        addWechat(user, wxCode)
      if (params.friend && parseLongDate(user.gmtCreate) > store.now().getTime() - limits.valid)
        invitations.credit(params.friend, user, person)
    })
    return { token, userDesId: user.userDesId }
  }
  waiting.post('wx/common/inviteRegisterByTel/:tel/:friend?', call => creditFriend(call))
  waiting.post('wx/common/inviteRegisterByWeixinInfo/:tel/:friend?', call => creditFriend(call, call.body.code))
}

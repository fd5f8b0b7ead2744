import type { WechatUser } from '@domain/records'
import type { Area, GuestCall } from '../../api'
import { Refusal } from '../../refusals'
import { validMobile } from '../../services/people/codes'
import { fingerprint, newPassword } from '../../services/people/passwords'
import { shownUser } from '../../services/people/users'
import { wechatUsers } from '../../services/people/wechat'

/** Signing in by WeChat, and adding a phone number to such an account. */
export const wechatSignIn: Area = ({ guest, waiting }, services) => {
  const { codes, giftActivities, invitations, officialAccount, schoolGifts } = services
  const { sessions, store, users, wechat } = services

  // The simulated sign-in page. Choosing a user there returns a code, as WeChat does.
  guest.get('wx/common/localIdentities', () => ({ list: officialAccount ? [] : wechatUsers }))
  guest.post('wx/common/localAuthorize', ({ body }) => ({ wxCode: wechat.authorize(body.openid) }))

  if (officialAccount) {
    waiting.guest.post('wx/common/keepOpenid', async ({ body }) => ({
      openid: await officialAccount.openidOf(body.code),
    }))

    for (const ask of [waiting.guest.get, waiting.guest.post]) {
      ask('wx/common/createJsapiSignature/:appId', async ({ params, body: { url }, site }) => {
        const isOurs = URL.canParse(url) && new URL(url).origin === new URL(site).origin
        if (params.appId !== officialAccount.appId || !isOurs)
          throw new Refusal('没有这个公众号的页面')
        return officialAccount.signatureFor(url)
      })
    }
  }

  const newWechatUser = (identity: WechatUser, fields: object = {}) =>
    wechat.bind(users.create({ nickName: identity.nickname, ...fields }), identity)

  for (const ask of [waiting.guest.get, waiting.guest.post]) {
    ask('app/user/checkAppUserByUnionid', async ({ body: { code, ...origin } }) => {
      const identity = await wechat.identify(code)
      return store.transaction(() => {
        const user = wechat.account(identity) ?? newWechatUser(identity, origin)
        return { token: sessions.start(user), user: shownUser(user) }
      })
    })
  }

  async function visitor(code: string) {
    const wxMpUser = await wechat.identify(code)
    const user = wechat.account(wxMpUser)
    // Codes from WeChat work only once. New users register with `wxCode`, a code that this server creates.
    return user
      ? { ifRegister: true, wxMpUser, token: sessions.start(user), userDesId: user.userDesId }
      : { ifRegister: false, wxMpUser, wxCode: wechat.codeFor(wxMpUser) }
  }
  waiting.guest.post('wx/common/checkWechatUserIsRegister', ({ body }) => visitor(body.code))
  waiting.guest.post('wx/common/authWechatInfoIfRegisterByCode/:code', ({ params }) => visitor(params.code))
  waiting.guest.post('wx/common/authMemberWechatInfo/:userId/:code', ({ params }) => visitor(params.code))

  // The pages behind gift links sign in by these calls, which also return the gift.
  waiting.guest.post('wx/common/authMember/:id/:code', async ({ params }) =>
    ({ activityMemberEntity: giftActivities.shown(giftActivities.open(params.id)), ...await visitor(params.code) }))
  waiting.guest.post('wx/common/authCoupons/:id/:code', async ({ params }) =>
    ({ activityCouponsEntity: giftActivities.shown(giftActivities.open(params.id)), ...await visitor(params.code) }))
  waiting.guest.post('wx/common/authSchoolMember/:userId/:memberId/:code', async ({ params }) =>
    ({ ...schoolGifts.offered(params), ...await visitor(params.code) }))

  type PhoneCall = Pick<GuestCall<'app/user/bindPhoneByWeixinInfo'>, 'body' | 'caller'>
  /** Checks the code and returns the fields for signing in by phone. `person` identifies the user for invitations. */
  async function phoneSignIn({ body, caller }: PhoneCall) {
    const tel = validMobile(body.tel)
    codes.check(tel, 'login', body.smsCode, caller)
    return { tel, pwd: await newPassword(body.password, caller), person: await fingerprint(tel, caller) }
  }
  function checkNew(tel: string, { body, caller }: PhoneCall) {
    codes.use(tel, 'login', body.smsCode, caller)
    if (users.by({ tel }))
      throw new Refusal('该手机号已注册，请用手机号登录后在设置中绑定微信', 409)
  }

  waiting.post('app/user/bindPhoneByWeixinInfo', async (call) => {
    if (call.user.tel)
      throw new Refusal('账号已绑定手机号，请在设置中修改')
    const { person, ...signIn } = await phoneSignIn(call)
    store.transaction(() => {
      checkNew(signIn.tel, call)
      const user = users.records.update(call.user.id, signIn)
      invitations.credit(user.shareLinkId, user, person)
    })
  })

  waiting.guest.post('wx/common/bindPhoneRegisterByWeixinInfo', async (call) => {
    const { person, ...signIn } = await phoneSignIn(call)
    const { code, remark: shareLinkId } = call.body
    return store.transaction(() => {
      checkNew(signIn.tel, call)
      const user = newWechatUser(wechat.redeem(code), { ...signIn, shareLinkId })
      invitations.credit(shareLinkId, user, person)
      return { token: sessions.start(user) }
    })
  })

  guest.post('wx/common/skipBindPhoneRegisterByWeixinInfo', ({ body }) => (
    { token: sessions.start(newWechatUser(wechat.redeem(body.code), { shareLinkId: body.remark })) }
  ))

  waiting.post('app/user/bindAppUnionidUserByApply', async ({ user, body }) => {
    wechat.bind(user, await wechat.identify(body.code))
  })
}

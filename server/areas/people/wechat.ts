import type { User, WechatUser } from '@domain/records'
import type { Area, GuestCall } from '../../api'
import { Refusal } from '../../refusals'
import { mobile } from '../../services/people/codes'
import { fingerprint, newPassword } from '../../services/people/passwords'
import { shownUser } from '../../services/people/users'
import { identities } from '../../services/people/wechat'

/** The way in by WeChat, and the phone number that such an account may get. */
export const wechatSignIn: Area = ({ guest, waiting }, services) => {
  const { codes, giftActivities, invitations, schoolGifts, sessions, store, users, wechat } = services

  // The page that stands in for the provider: whoever is chosen there gets a code, as at the real one.
  guest.get('wx/common/localIdentities', () => ({ list: identities }))
  guest.post('wx/common/localAuthorize', ({ body }) => ({ wxCode: wechat.authorize(body.openid) }))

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
    // Whoever is new shows this second code when they register.
    return user ? { ifRegister: true, wxMpUser, token: sessions.start(user) } : { ifRegister: false, wxMpUser, token: '', wxCode: wechat.codeFor(wxMpUser) }
  }
  waiting.guest.post('wx/common/checkWechatUserIsRegister', ({ body }) => visitor(body.code))
  waiting.guest.post('wx/common/authWechatInfoIfRegisterByCode/:code', ({ params }) => visitor(params.code))
  waiting.guest.post('wx/common/authMemberWechatInfo/:userId/:code', ({ params }) => visitor(params.code))

  // Behind a gift's link the same is asked together with the gift.
  waiting.guest.post('wx/common/authMember/:id/:code', async ({ params }) =>
    ({ activityMemberEntity: giftActivities.open(params.id), ...await visitor(params.code) }))
  waiting.guest.post('wx/common/authCoupons/:id/:code', async ({ params }) =>
    ({ activityCouponsEntity: giftActivities.open(params.id), ...await visitor(params.code) }))
  waiting.guest.post('wx/common/authSchoolMember/:userId/:memberId/:code', async ({ params }) =>
    ({ ...schoolGifts.offered(params), ...await visitor(params.code) }))

  /**
   * The number and the password that a WeChat user signs in with from now on. By the number it is known whether they
   * are new here, and count for whoever has brought them.
   */
  async function phoneSignIn({ body, caller }: Pick<GuestCall<'app/user/bindPhoneByWeixinInfo'>, 'body' | 'caller'>) {
    const tel = mobile(body.tel)
    const pwd = await newPassword(body.password, caller)
    const person = await fingerprint(tel, caller)
    return (give: (fields: Partial<User>) => User) => {
      codes.use(tel, 'login', body.smsCode, caller)
      if (users.by({ tel }))
        throw new Refusal('该手机号已注册，请用手机号登录后在设置中绑定微信', 409)
      const user = give({ tel, pwd })
      invitations.credit(user.shareLinkId, user, person)
      return user
    }
  }

  waiting.post('app/user/bindPhoneByWeixinInfo', async (call) => {
    if (call.user.tel)
      throw new Refusal('账号已绑定手机号，请在设置中修改')
    const proven = await phoneSignIn(call)
    store.transaction(() => void proven(fields => users.records.update(call.user.id, fields)))
  })

  waiting.guest.post('wx/common/bindPhoneRegisterByWeixinInfo', async (call) => {
    const { body } = call
    const proven = await phoneSignIn(call)
    const create = (fields: Partial<User>) =>
      newWechatUser(wechat.known(body.code), { ...fields, shareLinkId: body.remark })
    return store.transaction(() => ({ token: sessions.start(proven(create)) }))
  })

  guest.post('wx/common/skipBindPhoneRegisterByWeixinInfo', ({ body }) => (
    { token: sessions.start(newWechatUser(wechat.known(body.code), { shareLinkId: body.remark })) }
  ))

  waiting.post('app/user/bindAppUnionidUserByApply', async ({ user, body }) => {
    wechat.bind(user, await wechat.identify(body.code))
  })
}

// @vitest-environment node
import { expect, it } from 'vitest'
import { codeTo } from '../../../tests/codes'
import { createServer } from '../../app'
import { wechatUsers } from '../../services/people/wechat'

/**
 * The clock moves on by 100 ms each time the server reads it, so that successive readings never
 * get the same time.
 */
let time = Date.now()
const { fetch, services } = createServer({ now: () => new Date(time += 100) })
const { codes, promoters, schoolGifts, sessions, store, users, wechat } = services

/**
 * Sends one request the way an outside program would: the token goes into a header, and the
 * remaining fields into the query for GET or into a JSON body otherwise. Without a token the
 * header is empty, which stands for a guest.
 */
async function ask(method: string, path: string, { token = '', ...body }: Record<string, any> = {}) {
  const query = method === 'GET' ? `?${new URLSearchParams(body)}` : ''
  const request = { method, headers: { token }, ...method !== 'GET' && { body: JSON.stringify(body) } }
  return (await fetch(new Request(`http://localhost/halvorin/${path}${query}`, request))).json()
}
/**
 * Moves the clock on by a minute before sending, so that repeated codes for one number are at
 * least a minute apart. The cases request three for 13900000002. The code is then read back from
 * the services instead of a phone.
 */
function codeFor(tel: string) {
  time += 60_000
  codes.send(tel, 'login', tel)
  return { tel, smsCode: codeTo(tel, services) }
}
/** A WeChat login code of one of the sample accounts. */
const byWechat = (index: number) => wechat.codeFor(wechatUsers[index])

/**
 * The id ends in a hyphen, while the `getUserInfoById` case asks for `teacher` without it and
 * still expects this user.
 */
const giver = users.create({ tel: '13900000000', userName: '陈老师', userDesId: 'teacher-' })
const pupil = users.create({ tel: '13900000001' })
const token = sessions.start(pupil)
// Makes the giver a promoter, on which the claims ending in `/kol` rely.
promoters.records.insert({ userId: giver.id, applyState: 3, chareModel: 1 } as any)
/**
 * An offer of 15 days with a single place. The cases expect these 15 days both from the link and
 * from its id.
 */
const { id: linkId, activityId } = schoolGifts.offer(giver, '南方大学', { days: 15, places: 1, title: '送你', text: '' })
const link = `${giver.userDesId}/${activityId}`
/**
 * The two paths hold the same four values, but in a different order: claiming starts with the
 * phone number, checking for a repeat starts with the activity.
 */
const claim = `${pupil.tel}/${activityId}/${giver.userDesId}/${linkId}`
const claimed = `${activityId}/${pupil.tel}/${giver.userDesId}/${linkId}`
const pack = store.records('giftPack').first({ type: -1 })!
// An order of the pupil for the `mywelfareorder` case. That case sends the giver's id in the body
// but the pupil's token, and must get the pupil's order.
store.records('giftExchange').insert({ userId: pupil.id, mallId: pack.id, spend: 1, code: '', orderId: '2026-1', address: '', gmtSend: '' })

/**
 * The order of the cases matters, as they share one server. The repeat check gives 0 before the
 * pupil's claim and 1 after it, and 13900000002 must be registered before its WeChat account can
 * be looked up. `sent` is a function so that a text message code is created just before its
 * request. Answers are partial: only the listed fields are compared.
 */
const cases: [method: string, path: string, sent: () => object, answer: object][] = [
  ['POST', `wx/common/authSchoolMember/${link}/${byWechat(0)}`, () => ({}), { shareMemberType: { days: 15, school: '南方大学' }, wxMpUser: wechatUsers[0] }],
  ['POST', `wx/common/authMemberWechatInfo/${giver.userDesId}/${byWechat(0)}`, () => ({}), { ifRegister: false, wxMpUser: wechatUsers[0] }],
  ['POST', `wx/common/queryMemberDayByLinkId/${linkId}`, () => ({}), { memberDay: 15 }],
  ['POST', 'wx/common/queryMemberDayByLinkId/999', () => ({}), { code: '1' }],
  ['POST', `wx/common/checkIfRepeatReceiveSchoolMember/${claimed}`, () => ({ token }), { ifReceive: 0 }],
  ['POST', `wx/common/authMemberByWeixinInfoFromSchool/${claim}`, () => ({}), { code: '1' }],
  ['POST', `wx/common/authMemberByWeixinInfoFromSchool/${claim}`, () => ({ token }), { ifReceive: 0, token }],
  ['POST', `wx/common/checkIfRepeatReceiveSchoolMember/${claimed}`, () => ({ token }), { ifReceive: 1 }],
  // Guests can't find out whether a phone number has received the gift.
  ['POST', `wx/common/checkIfRepeatReceiveSchoolMember/${claimed}`, () => ({}), { ifReceive: 0 }],
  ['POST', `wx/common/authMemberByWeixinInfoFromActivity/${pupil.tel}/7/${giver.userDesId}/kol`, () => ({ token }), { ifReceive: 0, token }],
  ['POST', `wx/common/authMemberByWeixinInfoFromActivity/${giver.tel}/7/${giver.userDesId}/kol`, () => ({ token }), { code: '1' }],
  ['POST', 'app/mywelfareorder/info', () => ({ token, resumeId: pack.id, userId: giver.id }), { info: { resumeName: pack.giftName, orderId: '2026-1' } }],
  ['GET', 'app/user/createDistributionCode', () => ({ token }), { userDesId: pupil.userDesId }],
  ['GET', 'app/activity/promoteinfo/createSharePoster', () => ({ token }), { code: 403 }],
  ['GET', 'app/user/userLoginByPhone', () => codeFor(pupil.tel), { token: expect.stringMatching(/./) }],
  ['GET', 'app/user/userLoginByPhone', () => ({ tel: pupil.tel, smsCode: '000000' }), { code: 1 }],
  ['GET', 'wx/login/getUserInfoById', () => ({ shareUserId: 'teacher' }), { user: { id: giver.id } }],
  // Users are identified by a login code, not by an id that the client names.
  ['GET', 'app/user/checkAppUserByUnionid', () => wechatUsers[0], { code: 2 }],
  ['POST', 'wx/common/inviteRegisterByWeixinInfoAndTel', () => ({ ...codeFor('13900000002'), ...wechatUsers[0] }), { code: 500 }],
  ['POST', 'wx/common/inviteRegisterByWeixinInfoAndTel', () => ({ ...codeFor('13900000002'), code: byWechat(0), friendId: giver.userDesId }), { code: 0 }],
  ['GET', 'app/user/checkAppUserByUnionid', () => ({ code: byWechat(0) }), { user: { tel: '13900000002' } }],
  ['POST', 'wx/common/inviteRegisterByWeixinInfoAndTel', () => ({ ...codeFor('13900000002'), code: byWechat(1) }), { msg: expect.stringContaining('已绑定其他微信') }],
  ['POST', `wx/common/inviteRegisterByWeixinInfo/${pupil.tel}/${giver.userDesId}`, () => ({ token, code: byWechat(0) }), { msg: '该微信已绑定其他账号' }],
  ['POST', `wx/common/inviteRegisterByWeixinInfo/${pupil.tel}/${giver.userDesId}`, () => ({ token, code: byWechat(2) }), { token }],
  ['GET', 'app/user/checkAppUserByUnionid', () => ({ code: byWechat(2) }), { user: { tel: pupil.tel } }],
]

it('calls by external programs work, and can\'t impersonate other users', async () => {
  // Runs the cases one after another, because later ones build on what earlier ones stored. The
  // path is the message of a failed expectation, which shows the case at fault.
  for (const [method, path, sent, answer] of cases)
    expect(await ask(method, path, sent()), path).toMatchObject(answer)
})

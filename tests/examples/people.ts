/*
 * Creates what the account, sharing and gift pages need: an invited user, an address, two
 * programmes and claimed gifts. Gifts are claimed while the returned object is being built, so
 * each gift page gets its own copy.
 */
import type { SubjectExamples } from '.'
import { wechatUsers } from '@server/services/people/wechat'

export default (({ invitations, store, users, wechat }, user) => {
  invitations.credit(user.userDesId, users.create({ userName: '小林' }))
  store.records('address').insert({ userId: user.id, name: '小红', tel: '13800000000', address: '湖北省 武汉市 洪山区', addressDetail: '珞喻路152号', ifSelect: 1 })
  const programme = { productName: '求职陪跑', productType: 1, userId: 0 }
  // Both programmes have the same details and differ only in `projectId`, which is also the value
  // kept for the queries.
  const [open, joined] = ['open-programme', 'joined-programme'].map(projectId => store.records('salesProduct').insert({ ...programme, projectId }).projectId)

  // Copies a gift and claims it, because the pages about claimed gifts are different from the offers.
  const gifts = store.records('giftActivity')
  // Takes the first gift that matches the filter, which must exist, and returns the query for its
  // claimed copy.
  const claimed = (filter: object) => {
    // Leaves out the id, so that the copy gets a new one and the original offer stays unclaimed.
    const { id: _, ...gift } = gifts.first(filter)!
    const { id } = gifts.insert(gift)
    // The receipt names the person by phone number, and the query carries the same number. Keep
    // both equal.
    store.records('giftReceipt').insert({ activityId: id, userId: user.id, person: user.tel, friendId: 0, friendPoints: 0, couponIds: [] })
    return { id, tel: user.tel }
  }

  return {
    pages: {
      'pages/user/login/bindPhone': { code: wechat.codeFor(wechatUsers[0]) },
      'pages/user/projectBinding': { projectId: open },
      'pages/user/bindingInfo': { projectId: joined },
      'pages/user/set/identityChange': { identityType: 1 },
      'pages/share/shareFaceToFace': { userId: user.userDesId },
      'pages/share/shareTutorHomepage': { tutorId: store.records('tutorInfo').first({})!.id },
      'pages/member-benefits/myMember': claimed({ id: 1 }),
      'pages/member-benefits/myCoupons': claimed({ id: 2 }),
      'pages/activity/myMember': claimed({ by: 'promotion' }),
      'pages/school-tutor/myMember': claimed({ by: 'school' }),
    },
    // No tutor has written an evaluation, the web view gets no address, and the WeChat code is for another account.
    empty: ['pages/share/shareEvaluation', 'pages/index/webview', 'pages/user/login/bindPhone'],
    storage: {
      'pages/user/login/': { smsSignIn: { tel: '13900000000', captchaVerification: '' } },
    },
  }
}) satisfies SubjectExamples

/*
 * Shows and hands out memberships that a school offers by link. The routes resolve their path
 * parameters through the same gift lookup, and the activity found there supplies the length and
 * the id for claims. Receiving and listing receivers is left to the gift activities, which work by
 * that activity id.
 */
import type { Area, Call } from '../../api'
import { own } from '../../refusals'
import { shownName } from '../../services/people/names'
import { badgesFor } from '../../services/schools/badges'

/** Memberships that schools give by a link, as many as there are. */
export const schoolGiftsArea: Area = ({ get, guest, waiting }, { giftActivities, schoolGifts }) => {
  get('app/share/shareservicememberreceiveinfo/getShareMemberInfoById/:userId/:memberId', ({ user, params }) => {
    // The gift has to pass the ownership check for the caller before its receivers are read.
    const { id: linkId, activity } = own(schoolGifts.get(params), user)
    const { shareTitle, shareContent, memberLength: days, places = 0 } = activity
    return {
      shareMemberType: { shareTitle, shareContent, linkId, days, places },
      shareServiceMemberReceiveInfo: giftActivities.receivers(activity.id)
        .map(({ user, gmtCreate }) => ({ friendHead: user.headImg, friendName: shownName(user), gmtCreate })),
    }
  })

  guest.post('wx/common/authSchoolMemberNoCode/:userId/:memberId', ({ params }) => schoolGifts.offered(params))
  guest.post('wx/common/queryMemberDayByLinkId/:linkId', ({ params }) => ({ memberDay: schoolGifts.get(params).activity.memberLength }))
  guest.post('share/shareuserinfo/getschoolLogoImg/:userId', ({ params }) =>
    ({ schoolLogoImg: badgesFor(schoolGifts.get(params).school)[0]?.schoolBadgeUrl ?? '' }))

  // Who has had which gift concerns nobody else.
  guest.post('wx/common/checkIfRepeatReceiveSchoolMember/:memberId/:phone/:userId/:linkId?', ({ user, params }) => {
    const { activityId } = schoolGifts.get(params)
    // The answer is 1 only for a signed-in user who asks about their own phone number. Asking
    // about another number gives 0, even if it has had the gift.
    return { ifReceive: user && user.tel === params.phone && giftActivities.receipt(user, activityId) ? 1 : 0 }
  })

  type Claim = Call<'wx/common/authMemberByTelFromSchool/:phone/:memberId/:userId/:linkId?'>
  const claim = async (call: Claim) =>
    giftActivities.receive(call, call.params.phone, schoolGifts.get(call.params).activityId)
  // Both paths have the same parameters and run the same claim, so one path's type serves for the
  // two.
  for (const by of ['Tel', 'WeixinInfo'] as const)
    waiting.post(`wx/common/authMemberBy${by}FromSchool/:phone/:memberId/:userId/:linkId?`, claim)
}

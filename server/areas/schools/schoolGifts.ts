/*
 * Registers the calls around a school's gift link: its owner's view of it, what a visitor is
 * shown, and the claim itself. The path parameters identify the link, and schoolGifts turns them
 * into a record that leads to a gift activity. From there giftActivities does the work, such as
 * listing the receivers or handing out a membership. The owner's view goes through requireOwn,
 * while the pages for visitors are registered for guests.
 */
import type { Area, Call } from '../../api'
import { requireOwn } from '../../refusals'
import { shownName } from '../../services/people/names'

/** Links by which schools give a limited number of memberships. */
export const schoolGiftsArea: Area = (
  { get, guest, waiting },
  { giftActivities, promotedGifts, schoolGifts, store },
) => {
  get('app/share/shareservicememberreceiveinfo/getShareMemberInfoById/:userId/:memberId', ({ user, params, site }) => {
    const { id: linkId, activity, school } = requireOwn(schoolGifts.get(params), user)
    // The path parameters become the query again, so userId 7 and memberId 3 give
    // receiveMember?userId=7&memberId=3.
    const forwardUrl = `${site}/pages/school-tutor/receiveMember?${new URLSearchParams(params)}`
    const { places = 0 } = activity
    return {
      shareMemberType: { ...giftActivities.shared(activity), school, linkId, places, forwardUrl },
      shareServiceMemberReceiveInfo: giftActivities.receivers(activity.id)
        .map(({ user, gmtCreate }) => ({ friendHead: user.headImg, friendName: shownName(user), gmtCreate })),
    }
  })

  // Gifts of promoters and ambassadors use the same call, and some clients don't tell which one they mean.
  guest.post('wx/common/authSchoolMemberNoCode/:userId/:memberId', ({ params, body: { from, linkId } }) => {
    // A from value settles it for promotedGifts, even beside a linkId. Without one, a linkId means
    // a school's gift, and with neither the parameters are looked up among the schools' gifts.
    const isSchools = from === undefined && (linkId !== undefined || schoolGifts.find(params))
    return isSchools ? schoolGifts.offered({ ...params, linkId }) : promotedGifts.offered({ ...params, from })
  })
  guest.post('wx/common/queryMemberDayByLinkId/:linkId', ({ params }) => {
    const { activity: { id, memberLength } } = schoolGifts.get(params)
    return { id, memberDay: memberLength }
  })
  guest.post('share/shareuserinfo/getschoolLogoImg/:userId', ({ params }) => {
    // A missing gift, partner school or logo ends in an empty schoolLogoImg, not in an error.
    const { school: schoolName = '' } = schoolGifts.find(params) ?? {}
    return { schoolLogoImg: store.records('partnerSchool').first({ schoolName })?.logo ?? '' }
  })

  // Whether the signed-in user has received the gift. For other users' phone numbers, the result is always 0.
  guest.post('wx/common/checkIfRepeatReceiveSchoolMember/:memberId/:phone/:userId/:linkId?', ({ user, params }) => {
    const { activityId } = schoolGifts.get(params)
    // A guest has no user, so the chain stops at once and gives 0.
    return { ifReceive: user && user.tel === params.phone && giftActivities.claimedBy(user, activityId) ? 1 : 0 }
  })

  type Claim = Call<'wx/common/authMemberByTelFromSchool/:phone/:memberId/:userId/:linkId?'>
  const claim = async (call: Claim) =>
    giftActivities.receive(call, call.params.phone, schoolGifts.get(call.params).activityId)
  // Both paths take the same parameters, so the type of the Tel path fits the shared handler too.
  for (const by of ['Tel', 'WeixinInfo'] as const)
    waiting.post(`wx/common/authMemberBy${by}FromSchool/:phone/:memberId/:userId/:linkId?`, claim)
}

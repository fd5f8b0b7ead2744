import type { Area } from '../../api'
import { own, Refusal } from '../../refusals'
import { shownName } from '../../services/people/names'
import { fingerprint } from '../../services/people/passwords'

/** Memberships that schools give by a link, as many as there are. */
export const schoolGiftsArea: Area = ({ get, guest, waiting }, { giftActivities, schoolGifts }) => {
  get('app/share/shareservicememberreceiveinfo/getShareMemberInfoById/:userId/:memberId', ({ user, params }) => {
    const { id: linkId, activity } = own(schoolGifts.get(params), user)
    const { shareTitle, shareContent, memberLength: days, places = 0 } = activity
    return {
      shareMemberType: { shareTitle, shareContent, linkId, days, places },
      shareServiceMemberReceiveInfo: giftActivities.receivers(activity.id)
        .map(({ user, gmtCreate }) => ({ friendHead: user.headImg, friendName: shownName(user), gmtCreate })),
    }
  })

  guest.post('wx/common/authSchoolMemberNoCode/:userId/:memberId', ({ params }) => {
    const { school, activity: { shareTitle, shareContent, memberLength: days } } = schoolGifts.get(params)
    return { shareMemberType: { shareTitle, shareContent, days, school } }
  })

  waiting.post('wx/common/authMemberByTelFromSchool/:phone/:memberId/:userId/:linkId', async ({ user, params, caller }) => {
    const { activityId } = schoolGifts.get(params)
    if (!user.tel || user.tel !== params.phone)
      throw new Refusal('请用当前账号的手机号领取')
    const person = await fingerprint(user.tel, caller)
    return { ifReceive: giftActivities.claim(user, activityId, person) ? 0 as const : 1 as const }
  })
}

/*
 * Serves the links by which promoters and ambassadors give away membership: a guest can see who
 * the inviter is, and a signed-in user can claim the days.
 */
import type { Area, Call } from '../../api'
import { Refusal } from '../../refusals'
import { shownName } from '../../services/people/names'

/** The pages that links of promoters and ambassadors open. */
export const promotedGiftsArea: Area = ({ guest, waiting }, { giftActivities, promotedGifts, users }) => {
  guest.get('wx/login/getUserInfoById', ({ query }) => {
    // An unknown inviter isn't an error: the answer then has id 0 and an empty name.
    const inviter = users.by({ userDesId: query.shareUserId })
    const userName = inviter?.userName || inviter?.nickName ? shownName(inviter) : ''
    return { user: { id: inviter?.id ?? 0, userName, nickName: '' } }
  })

  type Claim = Call<'wx/common/authMemberByTelFromActivity/:tel/:memberId/:userId/:from?'>
  async function claim(call: Claim) {
    const { user, params } = call
    const activity = promotedGifts.get(params)
    // Compares public ids, since `params.userId` holds a `userDesId` and not the numeric id.
    if (params.userId === user.userDesId)
      throw new Refusal('这是你送给朋友的，自己不能领')
    return { id: activity.id, ...await giftActivities.receive(call, params.tel, activity.id) }
  }
  for (const by of ['Tel', 'WeixinInfo'] as const)
    waiting.post(`wx/common/authMemberBy${by}FromActivity/:tel/:memberId/:userId/:from?`, claim)
}

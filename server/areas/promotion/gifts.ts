/*
 * Lets promoters and ambassadors give membership days through links. A link names the giver, the
 * number of days and the giver's role, and each request checks all three again before it shows or
 * grants anything. Claiming also needs a signed-in user other than the giver.
 */
import type { Area, Call } from '../../api'
import { Refusal } from '../../refusals'
import { shownName } from '../../services/people/names'

/** Days of membership that promoters and ambassadors hand out by their links. */
export const promotedGifts: Area = ({ guest, waiting }, { ambassadors, giftActivities, promoters, users }) => {
  guest.get('wx/login/getUserInfoById', ({ query }) => {
    const inviter = users.by({ userDesId: query.shareUserId })
    return { user: { userName: inviter?.userName || inviter?.nickName ? shownName(inviter) : '', nickName: '' } }
  })

  // `memberId` is a number of days, not the id of a record: 7 finds the promotion activity whose
  // `memberLength` is 7. `from` must be `kol` for a promoter with a model or `xyds` for a current
  // ambassador. Any other value, or none, is refused.
  function gift({ userId: userDesId, memberId, from }: { userId: string, memberId: string, from?: string }) {
    const giver = users.by({ userDesId })
    const mayGive = giver && (from === 'kol' ? promoters.model(giver) : from === 'xyds' && ambassadors.of(giver))
    const activity = giftActivities.records.first({ memberLength: Number(memberId), by: 'promotion' })
    if (!mayGive || !activity)
      throw new Refusal('无效链接!', 404)
    return activity
  }

  for (const ask of [guest.get, guest.post])
    ask('wx/common/authSchoolMemberNoCode/:userId/:memberId/:from', ({ params }) => ({ days: gift(params).memberLength }))

  type Claim = Call<'wx/common/authMemberByTelFromActivity/:tel/:memberId/:userId/:from?'>
  async function claim(call: Claim) {
    const { user, params } = call
    const { id } = gift(params)
    if (params.userId === user.userDesId)
      throw new Refusal('这是你送给朋友的，自己不能领')
    return { id, ...await giftActivities.receive(call, params.tel, id) }
  }
  for (const by of ['Tel', 'WeixinInfo'] as const)
    waiting.post(`wx/common/authMemberBy${by}FromActivity/:tel/:memberId/:userId/:from?`, claim)
}

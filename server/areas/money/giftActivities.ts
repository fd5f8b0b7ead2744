import type { User } from '@domain/records'
import type { Area, Call, GuestCall } from '../../api'
import { maskedPhone } from '@domain/people/maskedPhone'
import { Refusal } from '../../refusals'
import { friendDays } from '../../services/money/giftActivities'
import { fingerprint } from '../../services/people/passwords'

const friend = ({ headImg, nickName, userName, tel }: User) => ({
  headImg,
  userName: userName || nickName,
  tel: maskedPhone(tel),
  memberLength: friendDays,
})

/** The pages behind gift links. A gift goes to the number that somebody has proven to be theirs: that of the login. */
export const giftPages: Area = ({ get, post, guest, waiting }, { giftActivities, store }) => {
  // Links from outside send what is only a question.
  for (const ask of [guest.get, guest.post]) {
    ask('app/activity/activitymember/authMemberNoCode/:id', ({ params }) => ({ activityMemberEntity: giftActivities.open(params.id) }))
    ask('app/activity/activitycoupons/authCouponsNoCode/:id', ({ params }) => ({ activityCouponsEntity: giftActivities.open(params.id) }))
  }

  // Who has had which gift concerns nobody else.
  const received = ({ user, params }: GuestCall<'app/activity/activitymember/checkIfReceiveActivity/:id/:tel/:type'>) => ({ ifReceiveActivity: user?.tel === params.tel && giftActivities.receipt(user, params.id) ? 1 : 0 })
  guest.post('app/activity/activitymember/checkIfReceiveActivity/:id/:tel/:type', received)
  guest.post('app/activity/activitycoupons/checkIfReceiveActivity/:id/:tel/:type', received)

  function checkOwn({ user, params }: { user: User, params: { tel: string } }) {
    if (!user.tel || user.tel !== params.tel)
      throw new Refusal('请用当前账号的手机号领取')
  }

  const claim = async (call: Call<'wx/common/appCheckMemberActive/:tel/:activity/:friend?'>): Promise<{ token: string, ifReceive: 0 | 1 }> => {
    checkOwn(call)
    const { user, params, caller, token } = call
    giftActivities.open(params.activity)
    const person = await fingerprint(user.tel, caller)
    return { token, ifReceive: giftActivities.claim(user, params.activity, person, params.friend) ? 0 : 1 }
  }
  for (const path of ['appCheckMemberActive/:tel/:activity/:friend?', 'appAuthMemberByWeixinInfo/:tel/:activity/:friend?', 'appCheckCouponActive/:tel/:activity', 'appAuthCouponsByWeixinInfo/:tel/:activity'] as const)
    waiting.post(`wx/common/${path}`, claim)

  for (const ask of [get, post]) {
    ask('wx/common/getMemberInfo/:id/:tel', (call) => {
      checkOwn(call)
      const { user, params } = call
      const activityMemberEntity = giftActivities.get(params.id)
      return {
        activityMemberEntity,
        userId: user.userDesId,
        memberLength: activityMemberEntity.memberLength,
        activityMemberHelpEntityList: giftActivities.friends(user, params.id).map(friend),
      }
    })

    ask('wx/common/getCouponsFromActivity/:tel/:id', (call) => {
      checkOwn(call)
      return {
        activityCouponsEntity: giftActivities.get(call.params.id),
        couponsInfoEntityList: giftActivities.couponsOf(call.user, call.params.id),
      }
    })

    ask('wx/common/getSlideshowByActiveId/:id', () => ({ activitySlideshowRandomList: store.records('banner').find({ location: 101 }) }))
  }
}

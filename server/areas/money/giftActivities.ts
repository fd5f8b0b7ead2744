/*
 * Serves the pages behind gift links: guests can look at a gift, and signed-in users can claim it
 * and see what they and their friends got. Memberships and coupons have separate paths but share
 * the `giftActivities` service, which finds the activity by its id. Guest pages and claims look it
 * up with `open`, the signed-in pages with `get`.
 */
import type { Area, Call, GuestCall } from '../../api'
import { adLocations } from '@domain/advertisements'
import { checkNumber } from '../../services/money/giftActivities'

/** The pages that gift links open. */
export const giftPages: Area = ({ get, post, guest, waiting }, { giftActivities, store }) => {
  // External links use POST for calls that only read.
  for (const ask of [guest.get, guest.post]) {
    ask('app/activity/activitymember/authMemberNoCode/:id', ({ params }) => ({ activityMemberEntity: giftActivities.shown(giftActivities.open(params.id)) }))
    ask('app/activity/activitycoupons/authCouponsNoCode/:id', ({ params }) => ({ activityCouponsEntity: giftActivities.shown(giftActivities.open(params.id)) }))
  }

  // Whether the signed-in user has received the gift. For other users' phone numbers, the result is always 0.
  const received = ({
    user,
    params,
  }: GuestCall<'app/activity/activitymember/checkIfReceiveActivity/:id/:tel/:type'>) => ({
    ifReceiveActivity: user?.tel === params.tel && giftActivities.claimedBy(user, params.id) ? 1 : 0,
  })
  // Guests have no `tel`, so the comparison fails and `claimedBy` isn't called without a user.
  guest.post('app/activity/activitymember/checkIfReceiveActivity/:id/:tel/:type', received)
  guest.post('app/activity/activitycoupons/checkIfReceiveActivity/:id/:tel/:type', received)

  // One handler serves the four paths below, as the activity's id tells what is given. `open` runs
  // before `receive`, so an activity that it refuses is never claimed. `friend` is undefined on
  // the coupon paths, which have no such segment.
  const claim = async (call: Call<'wx/common/appCheckMemberActive/:tel/:activity/:friend?'>) => {
    const { tel, activity, friend } = call.params
    return giftActivities.receive(call, tel, giftActivities.open(activity).id, friend)
  }
  for (const path of [
    'appCheckMemberActive/:tel/:activity/:friend?',
    'appAuthMemberByWeixinInfo/:tel/:activity/:friend?',
    'appCheckCouponActive/:tel/:activity',
    'appAuthCouponsByWeixinInfo/:tel/:activity',
  ] as const)
    waiting.post(`wx/common/${path}`, claim)

  for (const ask of [get, post]) {
    ask('wx/common/getMemberInfo/:id/:tel', ({ user, params }) => {
      // The result isn't used, so this check can stop the request only by throwing. It has to stay
      // ahead of the reads.
      checkNumber(user, params.tel)
      const activity = giftActivities.get(params.id)
      const activityMemberEntity = giftActivities.shown(activity)
      return {
        ifReceive: giftActivities.claimedBy(user, params.id) ? 1 : 0,
        activityMemberEntity,
        userId: user.userDesId,
        memberLength: activityMemberEntity.memberLength,
        activityMemberHelpEntityList: giftActivities.friends(user, activity),
      }
    })

    ask('wx/common/getCouponsFromActivity/:tel/:id', ({ user, params }) => {
      // The number comes first in this path and last in the one above, but is checked in the same
      // way.
      checkNumber(user, params.tel)
      return {
        ifReceive: giftActivities.claimedBy(user, params.id) ? 1 : 0,
        activityCouponsEntity: giftActivities.shown(giftActivities.get(params.id)),
        couponsInfoEntityList: giftActivities.couponsOf(user, params.id),
      }
    })

    // The id is ignored: whatever the activity, the page gets the banners of the home page.
    ask('wx/common/getSlideshowByActiveId/:id', () => ({ activitySlideshowRandomList: store.records('banner').find({ location: adLocations.home }) }))
  }
}

/*
 * Serves advertisements, banners and the popups of the home tab. The popup routes share `mayShow`,
 * which not only answers but also records the showing, so a call that returns true uses up that
 * popup for the day. Callers therefore test their other conditions first and ask `mayShow` last.
 */
import type { AdRule, Banner, Stored, User } from '@domain/records'
import type { Area, GuestCall } from '../../api'
import { addDays, formatDate, formatLongDate } from '@domain/dates'

/**
 * `what` names the popup, such as "communityTip" or "ad 7", so each advertisement rule has a daily
 * showing of its own.
 */
interface ShownPopup extends Stored { userId: number, what: string, day: string }

declare module '../../store' {
  interface Kinds {
    banner: Banner
    bannerClick: Stored & { bannerId: number }
    adRule: AdRule
    shownPopup: ShownPopup
  }
}

/** Advertisements, invitations and reminders of the home tab. */
export const home: Area = ({ get, guest }, { store, now, users, communityMembers, coupons, promoters }) => {
  const banners = store.records('banner')
  const clicks = store.records('bannerClick')
  const rules = store.records('adRule')
  const shown = store.records('shownPopup')

  /** Each popup is shown once a day at most, and never in the first 24 hours after registration. */
  function mayShow(user: User, what: string) {
    const today = { userId: user.id, what, day: formatDate(now()) }
    // Dates are compared as text, which works because they run from the year down to the second in
    // fixed width.
    if (user.gmtCreate > formatLongDate(addDays(now(), -1)) || shown.count(today))
      return false
    // Only the latest day on which the user saw the popup is stored.
    shown.remove({ userId: user.id, what })
    shown.insert(today)
    return true
  }

  get('app/activity/adrule/getMyAdRuleListV2', ({ user, query: { location } }) => {
    const time = formatLongDate(now())
    // The bounds of a rule may be written with or without the year. At "2027-03-01 10:00:00" the
    // shortened "03-01 10:00:00" is tried too, so a rule without a year applies every year. The
    // start is included, the end is not.
    const rule = rules.find({ location })
      .find(({ gmtStart, gmtEnd }) => [time, time.slice(5)].some(day => gmtStart <= day && day < gmtEnd))
    return { adRuleVOApp: rule && mayShow(user, `ad ${rule.id}`) ? rule : null }
  })

  const carousel = ({ query: { location } }: GuestCall<'common/getCarouselList'>) => ({ adInfoList: banners.find({ location }) })
  guest.get('common/getCarouselList', carousel)
  get('app/activity/adrule/getMyAdAndCarouselList', carousel)
  const first = ({ query: { location } }: GuestCall<'common/getCarouselOne'>) => ({ adInfo: banners.first({ location }) ?? null })
  guest.get('common/getCarouselOne', first)
  get('app/activity/adrule/getMyAdAndCarouselListOne', first)
  guest.get('common/addAdClicksNum/:id', ({ params }) => {
    // Clicks on unknown banners are ignored without an error.
    if (banners.get(params.id))
      clicks.insert({ bannerId: Number(params.id) })
  })

  get('app/article/articleinfo/getCommunityPopup', ({ user }) => {
    const ifShowCommunityPopup = mayShow(user, 'communityTip')
    // The type runs from 1 to 3 with the day of the month, so the 10th gives 2; 0 goes with a
    // hidden popup.
    return { ifShowCommunityPopup, communityTipType: ifShowCommunityPopup ? now().getDate() % 3 + 1 : 0 }
  })

  // The application is tested first, so a user who has one doesn't use up the showing.
  get('app/kol/kolapply/infoByUserIdAndShowDialog', ({ user }) => ({ showDialog: !promoters.application(user)?.applyState && mayShow(user, 'promoter') }))

  get('app/article/articleinfo/getFollowUserListIndex', ({ user }) => {
    const userHomepageVoList = mayShow(user, 'follow') ? communityMembers.recommended(user, 5).map(member => ({ ...member, ifFollow: true })) : []
    return { ifShowFollowDialog: userHomepageVoList.length > 0, userHomepageVoList }
  })

  get('app/order/couponsinfo/getMyNoviceSpreeOverdueCoupon', ({ user }) => ({
    ifReceiveGift: users.jobInfo(user)?.ifReceiveGift ?? 0,
    overdueCoupons: coupons.welcomeGift(user) ?? null,
  }))
}

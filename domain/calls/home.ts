/*
 * Declares the calls for the home page and the user's own overview: shortcuts, recommended posts,
 * banners and ads, popups, coupons and counters. Replies with a single item, such as `offerInfo`,
 * `adRuleVOApp` or `adInfo`, are typed as nullable, so pages must be ready to show nothing in
 * their place.
 */
import type { All, ListPage } from '.'
import type { Shortcut } from '../homeShortcuts'

import type { AdRule, Banner, Coupon, FeedItem, Flag, OfferInfo, User, UserHomepage } from '../records'

import { aliases, get, id, list, number, paging, post } from '.'

/** The number of items that a user has saved. */
export type CollectNums = Record<'template' | 'post' | 'course' | 'position' | 'project', number>

/**
 * When shortcuts are sorted, `list` drops entries that aren't objects, but an object without a
 * valid `sortNumber` makes `number` throw, which refuses the whole request. An invalid `id`
 * becomes 0 instead. The ad and banner calls that take a `location` also refuse a request without
 * it.
 */
const homeCalls = {
  'app/functionentranceinfo/homeDefaultFEList': get().gives<{ userAddFEList: Shortcut[], ifSetCustomFE: boolean }>(),
  'app/functionentranceinfo/homeDefaultFEListLogin': get().gives<{ userAddFEList: Shortcut[], ifSetCustomFE: boolean }>(),
  'app/functionentranceinfo/setDefaultFEFirst': get(),
  'app/functionentranceinfo/getFEListFromCustom': get().gives<{
    /**
     * The shortcuts come in two separate lists, and only entries of the second have `isShow`. Code
     * that moves a shortcut between the lists has to allow for that difference.
     */
    userAddFEList: Shortcut[]
    userNotAddFEList: (Shortcut & { isShow: number })[]
  }>(),
  'app/functionentranceinfo/updateMoveEFSort': post({ functionEntranceInfoList: list({ id, sortNumber: number }) }),
  'app/article/articleinfo/queryRecommendListFromAppV3': get(paging).gives<{ list: ListPage<FeedItem> }>(),
  'community/queryRecommendListFromApp': get(paging).gives<{ list: ListPage<FeedItem> }>(),
  'community/queryLastListFromApp': get(paging).gives<{ list: ListPage<FeedItem> }>(),
  'recruitment/offermanage/getOfferInfoRandom': get().gives<{ offerInfo: OfferInfo | null }>(),
  'app/activity/adrule/getMyAdRuleListV2': get({ location: number }).gives<{ adRuleVOApp: AdRule | null }>(),
  'common/getCarouselList': get({ location: number }).gives<{ adInfoList: Banner[] }>(),
  'app/activity/adrule/getMyAdAndCarouselList': get({ location: number }).gives<{ adInfoList: Banner[] }>(),
  ...aliases(['common/getCarouselOne', 'app/activity/adrule/getMyAdAndCarouselListOne'] as const, get({ location: number }).gives<{ adInfo: Banner | null }>()),
  'common/addAdClicksNum/:id': get(),
  'app/article/articleinfo/getCommunityPopup': get().gives<{ ifShowCommunityPopup: boolean, communityTipType: number }>(),
  'app/kol/kolapply/infoByUserIdAndShowDialog': get().gives<{ showDialog: boolean }>(),
  /** `overdueCoupons` is the unused coupon of the welcome gift that expires next. */
  'app/order/couponsinfo/getMyNoviceSpreeOverdueCoupon': get().gives<{ ifReceiveGift: Flag, overdueCoupons: Coupon | null }>(),
  'app/user/getUserHomepageAndAiPointInfo': get().gives<{ user: User, userDesId: string, userHomepageVo: UserHomepage }>(),
  'app/user/userhomepage/getMyCenterInfo': get().gives<{
    articleNum: number
    interviewNum: number
    answerNum: number
    questionNum: number
    draftNum: number
    sumPlayTime: number
    deliveryNum: number
    collectNum: number
    /**
     * The only boolean among these counters, so don't add it up or print it like the others.
     */
    newInterview: boolean
    scheduleNum: number
    couponNum: number
  }>(),
  'app/user/userhomepage/getMyCollectNums': get().gives<{ nums: CollectNums }>(),
}
export default homeCalls

/**
 * Makes these paths and their types part of `Calls`. It has no effect at runtime, where only the
 * default export counts.
 */
declare module '.' {
  interface Calls extends All<typeof homeCalls> {}
}

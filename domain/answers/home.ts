/*
 * Gives the reply shape of the calls that fill the home tab and the user's own centre: entrances,
 * feeds, recommended tutors and offers, banners, popups and counts. Feeds arrive as a `ListPage`,
 * and single suggestions can be null when there is nothing to suggest. The records are defined
 * elsewhere; the entries here say under which name a reply carries them.
 */
import type { ListPage } from '.'
import type { FunctionEntranceInfo } from '../entrances'
import type { AdRule, Banner, Coupon, FeedItem, Flag, OfferInfo, TutorInfo, User, UserHomepage } from '../records'

/**
 * The same name can hold different things. `tutorInfo` is one tutor or null in
 * `getRecommendTutor`, but an array in `getRandomTutorEditorCvRelatePosition`, where having none
 * is an empty array. In `infoByUserId` both `entity` and its `chareModel` can be null, so there
 * are two checks to make. Entrances that were not added carry `isShow`; the added ones aren't
 * promised to have it.
 */
export interface HomeAnswers {
  'app/functionentranceinfo/homeDefaultFEList': { userAddFEList: FunctionEntranceInfo[], ifSetCustomFE: boolean }
  'app/functionentranceinfo/homeDefaultFEListLogin': { userAddFEList: FunctionEntranceInfo[], ifSetCustomFE: boolean }
  'app/functionentranceinfo/setDefaultFEFirst': void
  'app/functionentranceinfo/getFEListFromCustom': { userAddFEList: FunctionEntranceInfo[], userNotAddFEList: (FunctionEntranceInfo & { isShow: number })[] }
  'app/functionentranceinfo/updateMoveEFSort': void
  'app/article/articleinfo/queryRecommendListFromAppV3': { list: ListPage<FeedItem> }
  'community/queryRecommendListFromApp': { list: ListPage<FeedItem> }
  'community/queryLastListFromApp': { list: ListPage<FeedItem> }
  'app/tutor/tutorinfo/getRecommendTutor': { tutorInfo: TutorInfo | null }
  'app/tutor/tutorinfo/getRandomTutorEditorCvRelatePosition': { tutorInfo: TutorInfo[] }
  'recruitment/offermanage/getOfferInfoRandom': { offerInfo: OfferInfo | null }
  'app/activity/adrule/getMyAdRuleListV2': { adRuleVOApp: AdRule | null }
  'common/getCarouselList': { adInfoList: Banner[] }
  'app/activity/adrule/getMyAdAndCarouselList': { adInfoList: Banner[] }
  'common/addAdClicksNum/:id': void
  'app/article/articleinfo/getCommunityPopup': { ifShowCommunityPopup: boolean, communityTipType: number }
  'app/kol/kolapply/infoByUserIdAndShowDialog': { showDialog: boolean }
  'app/kol/kolapply/infoByUserId': { entity: { chareModel: number | null } | null }
  'app/order/couponsinfo/getMyNoviceSpreeOverdueCoupon': { ifReceiveGift: Flag, overdueCoupons: Coupon | null }
  'app/user/getUserHomepageAndAiPointInfo': { user: User, userDesId: string, userHomepageVo: UserHomepage }
  'app/user/userhomepage/getMyCenterInfo': { articleNum: number, interviewNum: number, answerNum: number, questionNum: number, draftNum: number, deliveryNum: number, collectNum: number, newInterview: boolean, scheduleNum: number, couponNum: number }
  'app/tutor/tutorinfo/getTutorRateInfo': { tutorInfo: TutorInfo | null, tutorRateInfo: { noEvaluationServiceNum: number, viewNum: number, likeCollectNum: number, answerNum: number, createArticleNum: number, ifKol: Flag, accumulatedIncome: number, inviteUserNum: number, ifChatService: boolean, onlineCourseNum: number, overCourseNum: number, ifPerfectHomepage: boolean } | null }
}

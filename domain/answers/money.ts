/*
 * Gives the reply shape of the calls that deal with money and its substitutes: orders, payments,
 * coupons, codes, points, tasks, gifts, coins and tutors' withdrawals. Families of paths that
 * share one reply are built from template types, and the main interface extends them and lists the
 * others one by one. An order is a `ShownOrder` from its creation through payment to the lists of
 * orders, so a change to that record reaches every one of these steps. Being types alone, the
 * entries can't stop a server from sending something else.
 */
import type { ListPage } from '.'
import type { Ware } from '../money/orders'
import type { Task } from '../money/tasks'
import type { AiPointRecord, Banner, CoinEntry, Coupon, FinishedTask, GiftActivity, GiftExchange, GiftFriend, PointsEntry, ReviewInfo, ShownExchange, ShownIncome, ShownOrder, ShownPack, TutorWithdrawInfo, UserAccountInfo, Withdrawal } from '../records'

/**
 * The part of a payment path that names what is bought. The empty member stands for the path
 * without a suffix: `alipay/appPay${''}` is `alipay/appPay`, while `Career` gives
 * `alipay/appPayCareer`. Adding a member here adds a path for Alipay and one for WeChat at once,
 * and both then owe an `orderInfo`. Payments for services stay outside, because their suffixes
 * differ between the two: `Service` for Alipay, `TutorService` for WeChat.
 */
type Channel = 'CourseMember' | 'AIRefuel' | 'AIRefuelV2' | 'PersonalityMbti' | 'Career' | 'Course' | 'JobTrainingCamp' | ''
/** One handler serves each family of paths. */
type Payments = Record<`alipay/appPay${Channel | 'Service' | 'ServiceV2'}` | `weixinMobile/v2/apppay${Channel | 'TutorService' | 'TutorServiceV2'}`, { orderInfo: ShownOrder }>
/**
 * The paths that list the coupons a user can spend on one kind of ware, each giving a plain array
 * under `list`. The template puts the kind in the middle: `Career` becomes
 * `app/order/couponsinfo/getMyAvailableCareerCoupon`. Paths that don't fit this pattern, such as
 * the one ending in H5, are written out. A new kind belongs in the inner union, unless its path is
 * built differently.
 */
type CouponLists = Record<
  | 'app/member/getMyAvailableCoupon'
  | 'app/member/getMyAvailableCourseMemberCoupon'
  | `app/order/couponsinfo/getMyAvailable${'Personality' | 'Career' | 'Course' | 'Service' | 'ChatService'}Coupon`
  | 'app/order/couponsinfo/getMyAvailableServiceCouponH5',
  { list: Coupon[] }
>

/**
 * A path that comes from `Payments` or `CouponLists` needs no entry here, and one with a
 * conflicting type wouldn't compile. `getMyCouponList` is itself a `ListPage`, with no name around
 * it, unlike the lists of orders. The calls that redeem a code name `msg`, and some also `code`,
 * as part of their data, so callers may read the outcome there. Where null is allowed, as for a
 * coupon fetched by its id, the caller has to handle finding nothing.
 */
export interface MoneyAnswers extends Payments, CouponLists {
  'app/member/getCheckout': { ware: Ware, couponList: Coupon[] }
  'app/member/createMemberOrder': { orderInfo: ShownOrder }
  'app/member/createMemberOrderZero': { orderInfo: ShownOrder }
  'app/member/saveZeroFromMBTI': { orderInfo: ShownOrder }
  'app/member/getOrderInfoByOutTradeNo': { orderInfo: ShownOrder }
  'app/member/checkOrderIfPayByOutTradeNo': { ifPay: boolean }

  'app/applepay/localPurchase': { payload: string, transactionId: string }
  'app/applepay/iospay': void

  'app/member/getMyMemberOrderPage': { list: ListPage<ShownOrder> }
  'app/tutor/userserviceorder/v2/list': { page: ListPage<ShownOrder> }
  'app/course/onlinecourseorder/list': { list: ListPage<ShownOrder> }
  'app/project/jobtrainingcamp/orderList': { list: ListPage<ShownOrder> }
  'app/member/cancleMyMemberOrder': void
  'app/tutor/userserviceorder/update': void
  'app/course/onlinecourseorder/update': void
  'app/tutor/userserviceorder/delete/:id': void
  'app/course/onlinecourseorder/delete/:id': void

  'app/order/couponsinfo/getMyCouponList': ListPage<Coupon>
  'app/order/couponsinfo/getCouponsById/:id': { couponsInfoEntity: Coupon | null }
  'app/order/couponsinfo/updateCoupond': void
  'app/order/couponsinfo/update': void
  'app/order/couponsinfo/delete/:id': void
  'app/order/couponsinfo/sendFiveServiceCoupons': void
  'app/member/updateCoupon': void
  'app/order/couponsinfo/exchangeRedeemCode/:code': { code: number, msg: string }
  'app/member/exchangeRedeemCode/:code': { code: number, msg: string }
  'app/memberRedeemCode/checkRedeemCodeAndExchange': { msg: string }
  'app/memberRedeemCode/checkAiPointCodeAndExchange': { msg: string }

  'app/user/updateMyInfoByUserId': void
  'app/order/userzhibiinfo/getUserAiPointRecordList': { list: ListPage<AiPointRecord> }
  'app/user/getReceivePack': { wechatKeywords: { ruleName: string, keyword: string } }

  'app/activity/giftpacks/getGiftIndex': { list: ShownPack[] }
  'app/activity/giftpacks/getGiftByIntegral': { list: ShownPack[] }
  'app/activity/giftpacks/info/:id': { packsEntity: ShownPack }
  'app/user/integralExchange': { flag: boolean }
  'app/user/aiPointExchange': { flag: boolean }
  'app/activity/giftpacks/integralExchange': { flag: boolean }
  'app/user/interalincomespend/exchangeSave': { id: number }
  'app/user/interalincomespend/exchangeRecords': { list: ListPage<ShownExchange> }
  'app/user/interalincomespend/mallDetailById/:id': { spendEntity: ShownExchange }
  'app/user/interalincomespend/qrCode/:id': { url: string }
  'app/mywelfareorder/getMyWelfareOrder/:id': { mywelfareOrder: GiftExchange }
  'app/mywelfareorder/save': void
  'app/taskuserfinish/integralPage': { page: ListPage<PointsEntry> }
  'app/taskuserfinish/getIntegralDetail': { taskScore: number }
  'app/taskinfo/selectByParams': { list: (Task & { ifComplete: boolean })[], filterList: (Task & { ifComplete: boolean })[], completeNum: number, dayTaskNum: number }
  'app/taskinfo/selectTaskEveryDay': { list: (Task & { ifComplete: boolean })[] }
  'app/taskuserfinish/selTaskAndOperation/:id': { finishEntity: FinishedTask | null, taskFlag: boolean }
  'app/taskuserfinish/getTaskStatuToday/:id': { flag: boolean }
  'app/taskuserfinish/overTask': void
  'app/taskuserfinish/taskShare/:id': { insert: boolean }
  'app/taskuserfinish/templateShareIntegral': { insert: boolean }

  'app/activity/activitymember/authMemberNoCode/:id': { activityMemberEntity: GiftActivity }
  'app/activity/activitycoupons/authCouponsNoCode/:id': { activityCouponsEntity: GiftActivity }
  'app/activity/activitymember/checkIfReceiveActivity/:id/:tel/:type': { ifReceiveActivity: number }
  'app/activity/activitycoupons/checkIfReceiveActivity/:id/:tel/:type': { ifReceiveActivity: number }
  'wx/common/appCheckMemberActive/:tel/:activity/:friend?': { token: string, ifReceive: 0 | 1 }
  'wx/common/appAuthMemberByWeixinInfo/:tel/:activity/:friend?': { token: string, ifReceive: 0 | 1 }
  'wx/common/appCheckCouponActive/:tel/:activity': { token: string, ifReceive: 0 | 1 }
  'wx/common/appAuthCouponsByWeixinInfo/:tel/:activity': { token: string, ifReceive: 0 | 1 }
  'wx/common/getMemberInfo/:id/:tel': { activityMemberEntity: GiftActivity, userId: string, memberLength: number, activityMemberHelpEntityList: GiftFriend[] }
  'wx/common/getSlideshowByActiveId/:id': { activitySlideshowRandomList: Banner[] }
  'wx/common/getCouponsFromActivity/:tel/:id': { activityCouponsEntity: GiftActivity, couponsInfoEntityList: Coupon[] }

  'app/order/userzhibiinfo/getZhibiInfoByUserId': { zhibiSum: number, zhibiUsedSum: number }
  'app/order/userzhibiinfo/getZhibiDetailByUserId': { zhibiRechargeList: CoinEntry[], onlineCourseOrderList: CoinEntry[] }

  'app/user/reviewinfo/getSubmitLast': { infoEntity: ReviewInfo | null, count: number, sum: number }
  'app/taskuserfinish/getShowNum/:id': { successNum: number, integralSum: number }
  'app/user/reviewinfo/update': void
  'app/user/reviewinfo/submitReview': void

  'app/tutor/tutorwithdrawinfo/getWithdrawInfo': { tutorWithdrawInfoEntity: TutorWithdrawInfo }
  'app/tutor/tutorwithdrawinfo/getNoWithdrawInfo': { tutorWithdrawInfoEntity: TutorWithdrawInfo }
  'app/tutor/tutorwithdrawinfo/getExpenditureList': { userServiceOrderPage: ListPage<ShownIncome> }
  'app/tutor/tutorwithdrawinfo/getIncomeList': { tutorWithdrawList: ListPage<Withdrawal> }
  'app/tutor/tutorwithdrawinfo/save': void
  'app/tutor/useraccountinfo/getUserAccountInfoByUserId': { userAccountInfoEntity: UserAccountInfo | null, tutorInfo: { grade: number } | null }
  'app/tutor/useraccountinfo/save': void

  'project/salesproductinfo/getSalesProductInfoById/:projectId': { salesProductInfo: { productName: string, productType: number } | null, ifBinding: boolean }
  'app/veltoproject/bindingSalesProduct/:projectId': { ifSuccess: boolean }
}

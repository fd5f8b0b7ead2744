/*
 * Describes the calls that deal with money and rewards: orders, payments, coupons, points, gifts
 * and tutors' withdrawals. A purchase is tied together by `outTradeNo`: the order is created with
 * it, a payment path of the chosen channel receives it, and the client then asks by the same
 * number whether the order is paid. Groups of paths that behave alike are built from arrays and
 * share one description through `aliases`. Units differ between the groups, as member orders count
 * in fen and camp orders in yuan, so amounts must not be copied from one to the other unconverted.
 */
import type { All, Field, ListPage } from '.'
import type { Task } from '../money/tasks'

import type {
  AiPointRecord,
  Banner,
  CampOrder,
  CoinEntry,
  Coupon,
  CourseOrder,
  EvaluatedOrder,
  FinishedTask,
  GiftExchange,
  GiftFriend,
  HeldCoupon,
  PointsEntry,
  ReviewInfo,
  ServiceOrder,
  ShownActivity,
  ShownExchange,
  ShownIncome,
  ShownOrder,
  ShownPack,
  TutorWithdrawInfo,
  UserAccountInfo,
  Withdrawal,
} from '../records'

import { aliases, changesOf, flag, get, id, list, number, optional, paging, post, severalMethods, text, textUpTo } from '.'
import { accountFields } from '../money/earnings'

/** Fields that all order requests share. The server looks up names and prices itself. */
const orderFields = {
  outTradeNo: text,
  subject: optional(text),
  goodsName: optional(text),
  couponsId: optional(id),
  shareUserId: optional(id),
}
/** Amounts are in fen. `linkId` is the test or career plan whose report is bought. */
const memberOrder = {
  ...orderFields,
  orderType: number,
  goodsId: id,
  linkId: optional(text),
  orderFee: optional(number),
  reducedFee: optional(number),
  totalFee: optional(number),
  status: optional(number),
  payFrom: optional(number),
}
/** Amounts are in yuan. */
const campOrder = {
  ...orderFields,
  projectId: optional(id),
  projectPackageId: id,
  orderFee: optional(number),
  reducedFee: optional(number),
  totalFee: number,
  orderStatus: optional(number),
}
/** These calls create an order that costs nothing, and mark it as paid at once. */
export const freePaths = ['app/member/createMemberOrderZero', 'app/member/saveZeroFromMBTI', 'app/career/saveZeroFromCareer'] as const

/**
 * The endings that both channels have in common. The empty one stands for the bare path, so it
 * yields `alipay/appPay` and `weixinMobile/v2/apppay`, while `Career` yields `alipay/appPayCareer`
 * and `weixinMobile/v2/apppayCareer`. An ending added here creates a path in both channels at
 * once. Endings that only one channel uses belong in its own list below, as with the services,
 * which the two channels name differently. `as const` keeps the exact strings in the type; without
 * it, the paths built from them would be typed only as some text after a fixed prefix.
 */
const pathSuffixes = [
  '',
  'CourseMember',
  'AIRefuel',
  'AIRefuelV2',
  'PersonalityMbti',
  'Career',
  'Course',
  'JobTrainingCamp',
] as const
/** Each channel has one path per kind of product. The server treats them all alike: the order says what is paid. */
export const alipayPaths = ([...pathSuffixes, 'Service', 'ServiceV2'] as const).map(kind => `alipay/appPay${kind}` as const)
/**
 * The prefix ends in a lower-case `apppay`, unlike `appPay` of Alipay, and the case matters
 * because the result is used as a key. The eight shared endings and the two for tutor services
 * make ten paths. The `as const` inside the callback is needed as well: a template string is
 * otherwise typed as `string`, and the table would lose the names of these paths.
 */
export const wechatPaths = ([...pathSuffixes, 'TutorService', 'TutorServiceV2'] as const).map(kind => `weixinMobile/v2/apppay${kind}` as const)
const payment = {
  outTradeNo: text,
  subject: optional(text),
  productId: optional(text),
  body: optional(text),
  totalFee: optional(number),
}
/**
 * How the client opens WeChat Pay: a payment page (phone browsers), a QR code (computers), or the parameters of
 * `getBrandWCPayRequest` (inside WeChat). The last variant belongs to the simulated cashier.
 */
export type WechatPayment
  = { url: string }
    | { qr: string }
    | Record<'appId' | 'timeStamp' | 'nonceStr' | 'package' | 'signType' | 'paySign', string>
    | Record<'outTradeNo' | 'totalFee' | 'prepayId', string>

/** `courseId` is the id of any product, not only of a course. `fullAmount` is its price in yuan. */
const couponQuery = {
  status: optional(number),
  orderType: optional(number),
  courseId: optional(id),
  fullAmount: optional(number),
  goodsId: optional(id),
  linkId: optional(text),
}
/**
 * Eight paths with one description: they accept the same query and answer with the same two lists.
 * As every field of the query is optional, a request may leave out any of them. `list` and
 * `heldList` have different element types, so they can't be merged without telling `Coupon` and
 * `HeldCoupon` apart. The group is a constant of its own, instead of being written directly into
 * the table, so that the type below can be taken from its keys.
 */
const couponLists = aliases([
  'app/member/getMyAvailableCoupon',
  'app/member/getMyAvailableCourseMemberCoupon',
  'app/order/couponsinfo/getMyAvailablePersonalityCoupon',
  'app/order/couponsinfo/getMyAvailableCareerCoupon',
  'app/order/couponsinfo/getMyAvailableCourseCoupon',
  'app/order/couponsinfo/getMyAvailableServiceCoupon',
  'app/order/couponsinfo/getMyAvailableChatServiceCoupon',
  'app/order/couponsinfo/getMyAvailableServiceCouponH5',
] as const, post(couponQuery).gives<{ list: Coupon[], heldList: HeldCoupon[] }>())

/**
 * Derived from the keys, so a path added to or removed from the group changes this union too, and
 * code that names a removed path stops compiling.
 */
export type CouponPath = keyof typeof couponLists

/**
 * Builds one text field with a limit of 100 for each entry of `accountFields`, so a field added
 * there is accepted here without further changes. `Object.fromEntries` returns a type with
 * arbitrary string keys, and the cast restores the real names. The compiler doesn't check that
 * claim; it holds because keys and type both come from the `field` of the same entries. If two
 * entries had the same `field`, the later would replace the earlier. `bankProvince` isn't taken
 * from this list: the call that saves the account adds it.
 */
const account = Object.fromEntries(accountFields.map(({ field }) => [field, textUpTo(100)])) as Record<typeof accountFields[number]['field'], Field<string>>

/**
 * Keys must stay unique across the spread groups and the single entries, since a later key
 * silently replaces an earlier one from a spread. Parts of a path that start with a colon are
 * parameters, and a question mark makes one optional, as in `:friend?`. Entries without `gives`
 * declare no response fields here. As in the other tables, the type is inferred, so that `typeof`
 * below sees the exact paths.
 */
const moneyCalls = {
  ...couponLists,
  // The payment channels that this browser can use, and whether they are simulated.
  'payment/channels': get().gives<{ alipay: boolean, wxpay: boolean, isSimulated: boolean }>(),
  // `orderString` is the URL of Alipay's payment page.
  ...aliases(alipayPaths, post(payment).gives<{ orderString: string }>()),
  // Inside WeChat, code 2 means that the payer's openid is missing: call `wx/common/keepOpenid` and try again.
  ...aliases(wechatPaths, post(payment).gives<{ parameterMap: WechatPayment }>()),
  // Only for the simulated cashier.
  'payment/confirm': post({ provider: optional(text), orderInfo: text }),

  'app/member/createMemberOrder': post(memberOrder).gives<{ orderInfo: ShownOrder }>(),
  ...aliases(freePaths, post(memberOrder).gives<{ orderInfo: ShownOrder }>()),
  'app/member/getOrderInfoByOutTradeNo': get({ outTradeNo: text }).gives<{ orderInfo: ShownOrder }>(),
  // `ifUnknown`: the payment channel hasn't responded in time.
  'app/member/checkOrderIfPayByOutTradeNo': get({ outTradeNo: text }).gives<{ ifPay: boolean, ifUnknown?: boolean }>(),
  'app/tutor/userserviceorder/v2/checkServiceOrderIsPayByOutTradeNo/:outTradeNo': get().gives<{ ifPay: boolean }>(),
  'app/course/onlinecourseorder/getCourseOrderInfoByOutTradeNo/:outTradeNo': get().gives<{ onlineCourseOrderEntity: CourseOrder }>(),
  'app/project/jobtrainingcamp/getJobTrainingCampOrderByOutTradeNo/:outTradeNo': get().gives<{ jobTrainingCampOrder: CampOrder }>(),
  ...aliases(['app/project/jobtrainingcamp/saveOrder', 'app/project/jobtrainingcamp/saveByPayOrderZero'] as const, post(campOrder)
    .gives<{ jobTrainingCampOrder: CampOrder }>()),

  'app/applepay/localPurchase': post({ outTradeNo: text }).gives<{ payload: string, transactionId: string }>(),
  'app/applepay/iospay': post({ payload: text, transactionId: text }),
  'app/applepay/payMember': post({ outTradeNo: text }),

  'app/member/getMyMemberOrderPage': get(paging).gives<{ list: ListPage<ShownOrder> }>(),
  'app/member/getMyMemberOrder': severalMethods().gives<{ list: ShownOrder[] }>(),
  'app/course/onlinecourseorder/list': get(paging).gives<{ list: ListPage<CourseOrder> }>(),
  'app/project/jobtrainingcamp/orderList': get(paging).gives<{ list: ListPage<CampOrder> }>(),
  'app/member/cancleMyMemberOrder': post({ id, status: optional(number) }),
  'app/course/onlinecourseorder/update': post({ id, orderStatus: optional(number), payType: optional(number), evaluateStatus: optional(number) }),
  'app/course/onlinecourseorder/delete/:id': post(),
  'app/tutor/userserviceorder/v2/list': get(paging).gives<{ page: ListPage<ServiceOrder> & { page: number } }>(),
  'app/tutor/userserviceorder/update': post({ id, orderStatus: optional(number) }),
  'app/tutor/userserviceorder/delete/:id': get(),

  'app/order/couponsinfo/getMyCouponList': post({ ...paging, status: optional(number) }).gives<ListPage<Coupon>>(),
  'app/order/couponsinfo/update': post(),
  'app/order/couponsinfo/delete/:id': get(),
  'app/memberRedeemCode/checkRedeemCodeAndExchange': post({ redeemCode: text }).gives<{ msg: string }>(),
  'app/order/userzhibiinfo/getUserAiPointRecordList': get({
    ...paging,
    chooseDate: optional(text),
    operationType: optional(number),
  }).gives<{ list: ListPage<AiPointRecord> }>(),
  'app/user/getReceivePack': get().gives<{ wechatKeywords: { ruleName: string, keyword: string } }>(),

  'app/activity/giftpacks/getGiftIndex': get().gives<{ list: ShownPack[] }>(),
  'app/activity/giftpacks/getGiftByIntegral': get({ checkId: optional(number) }).gives<{ list: ShownPack[] }>(),
  'app/activity/giftpacks/info/:id': get().gives<{ packsEntity: ShownPack }>(),
  'app/user/interalincomespend/exchangeSave': post({ mallId: id, spend: optional(number) }).gives<{ id: number }>(),
  'app/user/interalincomespend/exchangeRecords': get(paging).gives<{ list: ListPage<ShownExchange> }>(),
  'app/user/interalincomespend/mallDetailById/:id': get({ interalIncomeSpendId: optional(id) }).gives<{ spendEntity: ShownExchange }>(),
  'app/user/interalincomespend/qrCode/:id': get().gives<{ url: string }>(),
  'app/mywelfareorder/save': post({ interalIncomeSpendId: id, resumeId: id, addressId: id }),
  'app/mywelfareorder/info': post({ resumeId: id }).gives<{ info: { resumeName: string, orderId: string } | null }>(),
  'app/taskuserfinish/integralPage': get(paging).gives<{ page: ListPage<PointsEntry> }>(),
  'app/taskuserfinish/getIntegralDetail': get().gives<{ taskScore: number }>(),
  'app/taskinfo/selectByParams': get({ type: optional(number), showType: optional(number) }).gives<{
    /**
     * Both lists hold the same shape: the shared `Task` joined with `ifComplete`, which isn't part
     * of the task's own type here. One component can therefore show the entries of either list.
     */
    list: (Task & { ifComplete: boolean })[]
    filterList: (Task & { ifComplete: boolean })[]
    /**
     * A count sent beside the lists, as is `dayTaskNum`. The response type doesn't tie either
     * number to the length of a list, so don't replace them with `list.length`.
     */
    completeNum: number
    dayTaskNum: number
  }>(),
  'app/taskuserfinish/selTaskAndOperation/:id': get().gives<{ finishEntity: FinishedTask | null, taskFlag: boolean }>(),
  'app/taskuserfinish/taskShare/:id': get().gives<{ insert: boolean }>(),
  'app/taskuserfinish/templateShareIntegral': get().gives<{ insert: boolean }>(),

  'app/activity/activitymember/authMemberNoCode/:id': severalMethods().gives<{ activityMemberEntity: ShownActivity }>().inText(),
  'app/activity/activitycoupons/authCouponsNoCode/:id': severalMethods().gives<{ activityCouponsEntity: ShownActivity }>().inText(),
  'app/activity/activitymember/checkIfReceiveActivity/:id/:tel/:type': post().gives<{ ifReceiveActivity: number }>().inText(),
  'app/activity/activitycoupons/checkIfReceiveActivity/:id/:tel/:type': post().gives<{ ifReceiveActivity: number }>().inText(),
  'wx/common/appCheckMemberActive/:tel/:activity/:friend?': post().gives<{ token: string, ifReceive: 0 | 1 }>().inText(),
  'wx/common/appCheckCouponActive/:tel/:activity': post().gives<{ token: string, ifReceive: 0 | 1 }>().inText(),
  // `ifReceive`: whether the user has claimed this gift.
  'wx/common/getMemberInfo/:id/:tel': severalMethods().gives<{
    /**
     * The number 0 or 1, as in the calls that claim a gift, whereas `ifReceiveActivity` of the
     * checking calls is typed as any number.
     */
    ifReceive: 0 | 1
    activityMemberEntity: ShownActivity
    /**
     * A string, unlike the numeric `id` that `exchangeSave` returns, so a strict comparison with a
     * numeric id would always fail.
     */
    userId: string
    memberLength: number
    activityMemberHelpEntityList: GiftFriend[]
  }>().inText(),
  'wx/common/getSlideshowByActiveId/:id': severalMethods().gives<{ activitySlideshowRandomList: Banner[] }>(),
  'wx/common/getCouponsFromActivity/:tel/:id': severalMethods().gives<{
    /**
     * Mind the order in the path: `:tel` comes before `:id` here, but after it in `getMemberInfo`.
     * Building one path after the pattern of the other would put the phone number where the
     * activity's id belongs.
     */
    ifReceive: 0 | 1
    /**
     * The same type as `activityMemberEntity` of the membership gifts, but under another key. Code
     * that serves both kinds of gift has to pick the key by kind and can then treat the value
     * alike.
     */
    activityCouponsEntity: ShownActivity
    /**
     * These have the same type as the entries of `list` in the coupon queries above, not that of
     * `heldList`.
     */
    couponsInfoEntityList: Coupon[]
  }>(),

  'app/order/userzhibiinfo/getZhibiInfoByUserId': get().gives<{ zhibiSum: number, zhibiUsedSum: number }>(),
  'app/order/userzhibiinfo/getZhibiDetailByUserId': get().gives<{ zhibiRechargeList: CoinEntry[], onlineCourseOrderList: EvaluatedOrder[] }>(),

  'app/user/reviewinfo/getSubmitLast': get({ type: number }).gives<{ infoEntity: ReviewInfo | null, count: number, sum: number }>(),
  'app/user/reviewinfo/update': post({ id, promptFlag: optional(number) }),
  'app/user/reviewinfo/submitReview': post({ type: number, content: textUpTo(5000), images: list(text) }),

  'app/tutor/tutorwithdrawinfo/getWithdrawInfo': get().gives<{ tutorWithdrawInfoEntity: TutorWithdrawInfo }>(),
  'app/tutor/tutorwithdrawinfo/getExpenditureList': get({
    orderPage: optional(number),
    orderLimit: optional(number),
  }).gives<{ userServiceOrderPage: ListPage<ShownIncome> }>(),
  'app/tutor/tutorwithdrawinfo/getIncomeList': get(paging).gives<{ tutorWithdrawList: ListPage<Withdrawal> }>(),
  'app/tutor/tutorwithdrawinfo/save': post({
    withdrawNum: optional(text),
    withdrawMoney: number,
    cumulativeWithdraw: optional(number),
    lastWithdraw: optional(number),
    ifLeaving: optional(flag),
  }),
  'app/tutor/useraccountinfo/getUserAccountInfoByUserId': get().gives<{
    /**
     * Can be `null`, so a form for the account must be able to start empty. It is independent of
     * `tutorInfo`, which can be `null` too: check each on its own. `limit` is present in either
     * case.
     */
    userAccountInfoEntity: UserAccountInfo | null
    tutorInfo: { grade: number } | null
    /** The minimum balance for a withdrawal, in yuan. */
    limit: number
  }>(),
  'app/tutor/useraccountinfo/save': post(changesOf({ ...account, bankProvince: textUpTo(100) })),

  'project/salesproductinfo/getSalesProductInfoById/:projectId': get().gives<{
    /**
     * Can be `null`, so check it before reading the name or type of the product.
     */
    salesProductInfo: { productName: string, productType: number } | null
    /**
     * Stands outside the object that can be `null`, so it can be read even when there is no
     * product. The call that binds the product takes the same `projectId` and reports its result
     * separately, as `ifSuccess`.
     */
    ifBinding: boolean
  }>(),
  'app/veltoproject/bindingSalesProduct/:projectId': get().gives<{ ifSuccess: boolean }>(),

  // These calls are only used by clients outside this app.
  'app/applepay/restoreComplateRequest': post({ tradeNo: text }),
  'app/order/couponsinfo/getCouponsById/:id': get().gives<{ couponsInfoEntity: Coupon | null }>(),
  'app/order/couponsinfo/updateCoupond': post(),
  'app/order/couponsinfo/sendFiveServiceCoupons': get(),
  'app/member/updateCoupon': post(),
  'app/order/couponsinfo/exchangeRedeemCode/:code': get().gives<{ code: number, msg: string }>(),
  'app/member/exchangeRedeemCode/:code': get().gives<{ code: number, msg: string }>(),
  'app/memberRedeemCode/checkAiPointCodeAndExchange': post({ redeemCode: text }).gives<{ msg: string }>(),
  'app/user/updateMyInfoByUserId': post({ customerServiceWechat: number }),
  'app/user/integralExchange': post({ id }).gives<{ flag: boolean }>(),
  'app/user/aiPointExchange': post({ id }).gives<{ flag: boolean }>(),
  'app/activity/giftpacks/integralExchange': post({ id }).gives<{ flag: boolean }>(),
  'app/mywelfareorder/getMyWelfareOrder/:id': get().gives<{ mywelfareOrder: GiftExchange }>(),
  'app/taskinfo/selectTaskEveryDay': get().gives<{ list: (Task & { ifComplete: boolean })[] }>(),
  'app/taskuserfinish/getTaskStatuToday/:id': get().gives<{ flag: boolean }>(),
  'app/taskuserfinish/overTask': post({ taskId: id }),
  'wx/common/appAuthMemberByWeixinInfo/:tel/:activity/:friend?': post().gives<{ token: string, ifReceive: 0 | 1 }>().inText(),
  'wx/common/appAuthCouponsByWeixinInfo/:tel/:activity': post().gives<{ token: string, ifReceive: 0 | 1 }>().inText(),
  'app/taskuserfinish/getShowNum/:id': get().gives<{ successNum: number, integralSum: number }>(),
  'app/tutor/tutorwithdrawinfo/getNoWithdrawInfo': get().gives<{ tutorWithdrawInfoEntity: TutorWithdrawInfo }>(),
}
/**
 * The table itself, as a value. The declaration below contributes only its type, so whatever
 * handles requests at run time needs this export.
 */
export default moneyCalls

declare module '.' {
  // Merges the paths into the shared `Calls` interface. As the members are computed from the
  // table, a new entry above needs no second declaration here. The paths made by `aliases` arrive
  // the same way, which is why their literal types have to survive up to this point.
  interface Calls extends All<typeof moneyCalls> {}
}

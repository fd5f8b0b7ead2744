/*
 * Maps each order type to its icon, the page that sells it, the page that follows payment and its
 * coupon call. `orderViews` takes icons from here, and for member orders the shop address too,
 * while `onPaid` in the payment code looks up the page to show after the cashier. The table is
 * constant and holds no state.
 */
import type { CouponPath } from '@domain/calls/money'
import type { OrderType } from '@domain/money/orders'
import type { ShownOrder } from '@domain/records'
import { orderTypes } from '@domain/money/orders'

/**
 * `coupons` has three cases: a path names a special call, a missing value means the default call,
 * and `false` rules coupons out. A plain truthiness test would confuse the last two.
 */
interface ProductType {
  icon: string
  /** The page that sells the product. */
  shop: (order: Pick<ShownOrder, 'goodsId' | 'linkId'>) => string
  /** The page that follows a payment. */
  paid: string
  /** The call that lists coupons for the product, if it isn't the default one; `false` if coupons can't be used. */
  coupons?: CouponPath | false
}

/** What the app needs to know about each type of product. */
const productTypes: Record<OrderType, ProductType> = {
  [orderTypes.resumeMember]: {
    icon: 'i-tabler-crown',
    shop: ({ goodsId }) => `/pages/user/member/member?goodsId=${goodsId}`,
    paid: '/pages/user/member/paySuccess',
  },
  [orderTypes.jobMember]: {
    icon: 'i-tabler-briefcase',
    shop: ({ goodsId }) => `/pages/user/member/course?goodsId=${goodsId}`,
    paid: '/pages/user/member/paySuccessCourse',
    coupons: 'app/member/getMyAvailableCourseMemberCoupon',
  },
  [orderTypes.aiPoint]: {
    icon: 'i-tabler-bolt',
    shop: ({ goodsId }) => `/pages/user/member/aiPoint?goodsId=${goodsId}`,
    paid: '/pages/user/member/paySuccessAi',
  },
  [orderTypes.personalityReport]: {
    icon: 'i-tabler-report-analytics',
    // Reports are reached by `linkId`, not `goodsId`: a `linkId` of 7 gives
    // `/pages/personality/pay?testId=7`.
    shop: ({ linkId }) => `/pages/personality/pay?testId=${linkId}`,
    paid: '/pages/personality/reportList',
    coupons: 'app/order/couponsinfo/getMyAvailablePersonalityCoupon',
  },
  [orderTypes.careerReport]: {
    icon: 'i-tabler-report-analytics',
    shop: ({ linkId }) => `/pages/career/reportLock?careerId=${linkId}`,
    paid: '/pages/career/myCareer',
    coupons: 'app/order/couponsinfo/getMyAvailableCareerCoupon',
  },
  [orderTypes.aiWriting]: {
    icon: 'i-tabler-pencil-bolt',
    // `orderViews.member` chooses this type by the start of the product's name, because the server
    // reports such orders as AI points.
    shop: ({ goodsId }) => `/pages/packageA/basic/aiOptimize?goodsId=${goodsId}`,
    paid: '/pages/user/member/paySuccessAi',
  },
  [orderTypes.tutorService]: {
    icon: 'i-tabler-message-2-star',
    shop: () => '/pages/tutor/index',
    paid: '/pages/tutor/paySuccess',
    coupons: 'app/order/couponsinfo/getMyAvailableServiceCoupon',
  },
  [orderTypes.course]: {
    icon: 'i-tabler-player-play',
    shop: ({ goodsId }) => `/pages/course/webview?courseId=${goodsId}`,
    paid: '/pages/course/paySuccess',
    coupons: 'app/order/couponsinfo/getMyAvailableCourseCoupon',
  },
  [orderTypes.camp]: {
    icon: 'i-tabler-flag',
    // The address names no camp. `orderViews.camp` builds its own from `projectId` and takes only
    // the icon from this entry.
    shop: () => '/pages/project/home',
    paid: '/pages/project/paySuccess',
    coupons: 'app/order/couponsinfo/getMyAvailableCourseCoupon',
  },
  [orderTypes.project]: {
    icon: 'i-tabler-flag',
    shop: () => '/pages/project/home',
    paid: '/pages/user/member/paySuccess',
    coupons: false,
  },
  [orderTypes.coin]: {
    icon: 'i-tabler-coins',
    shop: () => '/pages/course/zhibi',
    paid: '/pages/user/member/paySuccess',
    coupons: false,
  },
}

/**
 * The cast checks nothing at run time. A number without an entry yields undefined, so callers that
 * read a field directly must pass a known type.
 */
export const productTypeOf = ({ orderType }: { orderType: number }) => productTypes[orderType as OrderType]

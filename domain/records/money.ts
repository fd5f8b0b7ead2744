import type { OrderState } from '../money/orderStates'
import type { CourseTutor, ShownCourse } from './courses'
import type { Flag } from './people'
import type { CampPackage } from './projects'
import type { Draft, Stored } from './stored'
import type { ShownTutorOrder } from './tutorWork'

/** An entry in the list of reward points. */
export interface PointsEntry {
  id: number
  taskName: string
  /** The task that earned the points; 0 if they were spent. Points from other sources have `taskIds.buyMembership`. */
  taskId: number
  /** The number of points, never negative. */
  taskScore: number
  /** A copy of `taskScore`. */
  integral: number
  gmtCreate: string
}

/** A task whose points were credited. */
export interface FinishedTask extends Stored { userId: number, taskId: number, integral: number, day: string }

/** The duration of a membership: empty for a lifetime. */
export interface Term { months?: number, days?: number }

/** A coupon that no user owns yet. */
export type CouponOffer = Omit<Draft<Coupon>, 'userId' | 'orderId' | 'gmtOverdue' | 'status'>

/** What a gift adds to the user's account. */
export interface Grants {
  resumeMember?: Term
  jobMember?: Term
  aiPoints?: number
  /** A coupon that is valid for 30 days. */
  coupon?: CouponOffer
}

/** What an order added to the buyer's account, so that a refund can take it back. */
export interface GrantedItems {
  /** The id of the `givenTerm` record that extended the resume membership. */
  resumeTerm?: number
  /** The id of the `givenTerm` record that extended the job membership. */
  jobTerm?: number
  /** Whether the order was for a lifetime membership, which includes free reports. */
  ifLifetime?: boolean
  /** The id of the ledger entry that credited AI points. */
  aiPoints?: number
  /** The id of the ledger entry that credited reward points. */
  points?: number
  /** The record with additional uses of the writing assistant. */
  rightId?: number
}

/** A reward that users buy with points. */
export interface GiftPack extends Stored {
  /** One of `packTypes`. */
  type: number
  giftName: string
  /**
   * The file name of the gift's own picture, without folder and ending. By default, the gift has the picture of its
   * `type`.
   */
  picture?: string
  /** The price in points. */
  integral: number
  /** How many of this gift there are in total. Without a number, there is no limit. */
  stock?: number
  /** How many of this gift users have bought. */
  exchangeNum: number
  /** The partner company that provides the gift, if any. */
  companyName?: string
  companySlogan?: string
  /** The description of the gift. */
  mallDesc: string
  /** How buyers use the gift. */
  response: string
  grants?: Grants
  /** A text that only buyers of the gift can read. */
  content?: string[]
}

/** A gift pack as the mall shows it. */
export interface ShownPack extends Omit<GiftPack, 'grants' | 'content'> {
  /** Who provides the gift. 1: the operator of this app, 2: a partner company. */
  allowIntegral: 1 | 2
  /** The path of the gift's picture, relative to `FILE_URL`. */
  companyLogo: string
  /** For a gift of type `list`: the page that shows the gift's text to buyers. */
  url?: string
  /** The code with which the buyer gets the gift; '' before the purchase. */
  redeemEntity?: { content: string }
}

/** A gift pack that a user has bought. */
export interface GiftExchange extends Stored {
  userId: number
  /** The id of the gift pack. */
  mallId: number
  /** The price in points. */
  spend: number
  /** The code for the gift. For a certificate: what the staff print on the certificate. */
  code: string
  /** Only for goods: the order number. */
  orderId: string
  /** Only for goods: the address that they are sent to. */
  address: string
  /** Only for goods: when they were sent. */
  gmtSend: string
  /**
   * True if a call created the record without returning its id, until the client asks for the id with a second call.
   */
  ifAwaited?: boolean
}

export interface ShownExchange extends GiftExchange {
  giftPacksEntity: ShownPack | null
  content: string[]
}

export interface Coupon extends Stored {
  userId: number
  name: string
  /** One of `couponTypes`. */
  couponsType: 0 | 1 | 2
  /**
   * The reduction in yuan. For a percentage discount: the tenths of the price that remain to be paid, so 8.5 is 15%
   * off.
   */
  coupons: number
  /** For a full reduction (满减): the minimum price in yuan. */
  fullAmount: number
  /** The largest amount that a percentage discount can save, in yuan; 0 for no limit. */
  maxAmount: number
  /** What the coupon can pay for: one of `couponScopes`. */
  applianceType: number
  /** The only course for which the coupon is valid. */
  courseId?: number
  /** The order with which the user got the coupon as a gift. */
  orderId?: number
  gmtOverdue: string
  /** One of `couponStates`. */
  status: 0 | 1 | 2
}

/** A coupon that buyers get with a purchase. */
export interface Voucher extends Pick<Coupon, 'name' | 'applianceType'> { yuan: number }

/** A purchase of any kind. Amounts are in fen, and calculated by the server. */
export interface Order extends Stored {
  userId: number
  /** The order number, created by the server. */
  outTradeNo: string
  /** The order number that the buyer's device created. Orders from other devices may have the same number. */
  deviceNo?: string
  /** One of `orderTypes`. */
  orderType: number
  /** The id of the product or, for some types, of a record with more details of this purchase. */
  goodsId: number
  goodsName: string
  /** The price before any reduction. */
  orderFee: number
  /** The part of the price that the platform pays. */
  subsidyFee?: number
  /** The amount that the buyer saves with a coupon. */
  reducedFee: number
  /** The amount that the buyer has to pay. */
  totalFee: number
  /** The coupon that was used; 0 for none. */
  couponsId: number
  status: OrderState
  /** The time of payment; '' while the order is unpaid. */
  gmtPay: string
  ifCoins?: boolean
  /** The charge with which the buyer paid real money for the order. */
  chargeId?: number
  granted?: GrantedItems
  /** 1 if the buyer has evaluated the purchase. */
  evaluateStatus?: 1
  /** The amount that was refunded, all or part of it. */
  refundedFee?: number
  refundReason?: string
  /** The user whose shared link led to this purchase; 0 for none. */
  shareUserId?: number
}

/** Texts and links for an order, besides its name, price and state. */
export interface OrderDetails {
  /** Lines below the product's name, such as the teacher's name. */
  notes?: string[]
  /** The state to show in place of 已付款. */
  state?: string
  /** Buttons for this order, such as continuing a course or evaluating it. The last one is the primary button. */
  links?: { name: string, url: string }[]
}

/** An order as its buyer sees it. */
export interface ShownOrder extends Omit<Order, 'deviceNo' | 'chargeId' | 'granted'>, OrderDetails {
  /** The test or career plan whose report was bought. */
  linkId?: string
  /** Why the order can't be paid any more, such as a changed price, or a course that the user already has. */
  obstacle?: string
  /** The progress of a refund: 正在原路退回, 已原路退回, or 已退回 if the staff paid it back by hand. */
  refundState?: string
  /** Coupons that the buyer got with the order. */
  vouchers: Voucher[]
}

/** An order of a course or camp, with amounts in yuan. */
export interface OrderInYuan extends Pick<Order, 'id' | 'outTradeNo' | 'couponsId' | 'gmtCreate' | 'orderFee' | 'reducedFee' | 'totalFee'> {
  /** 0 unpaid, 1 paid, -1 cancelled or refunded. Only a refunded order has a `refundReason`. */
  orderStatus: 0 | 1 | -1
  refundReason?: string
  /** The refunded amount. */
  refundedFee?: number
  /** The progress of the refund. */
  refundState?: string
  evaluateStatus: Flag
  /** Why the buyer can't evaluate the paid purchase yet. */
  reviewObstacle?: string
  /** `paidWithCoins` if the buyer paid with coins, otherwise missing. */
  payType?: number
  obstacle?: string
  vouchers: Voucher[]
}

/** A coupon that is reserved for another unpaid order, `heldBy`. */
export interface HeldCoupon extends Coupon { heldBy: { tab: string, id: number, goodsName: string } }

export interface CourseOrder extends OrderInYuan {
  courseId: number
  onlineCourseInfo: ShownCourse & { finishPercentage: number } | null
}

export interface CampOrder extends OrderInYuan {
  projectId: number
  projectPackageId: number
  /** `gmtStart`, the first day of the camp, is '' until the day is known. */
  jobTrainingCamp: {
    id: number
    projectName: string
    projectCoverImg: string
    tutorInfoList: Pick<CourseTutor, 'tutorNameEn'>[]
    gmtStart: string
    jobTrainingCampPackage: CampPackage
  }
}

/** An order of tutor services. */
export interface ServiceOrder extends
  ShownTutorOrder,
  Pick<OrderDetails, 'state'>,
  Pick<OrderInYuan, 'refundReason' | 'refundedFee' | 'refundState' | 'obstacle' | 'vouchers'> {}

/** An order with its buyer's evaluation. */
export interface EvaluatedOrder extends OrderInYuan {
  courseId: number
  onlineCourseInfo:
    | (Pick<ShownCourse, 'id' | 'courseName' | 'courseCoverImg' | 'courseCoverImgSmall'> & {
      onlineCourseTutorList: Pick<CourseTutor, 'tutorNameEn'>[]
    })
    | null
  onlineCourseOrderEvaluation: {
    userScore: number
    userEvaluation: string
    gmtEvaluation: string
    reply: string
  } | null
}

/** An entry in the list of AI points. */
export interface AiPointRecord {
  id: number
  operation: string
  /** 0 received, 1 spent. */
  operationType: 0 | 1
  aiPointNum: number
  gmtModify: string
}

/** A ledger entry of a user in one currency. `amount` is negative for spending. */
export interface LedgerEntry extends Stored {
  userId: number
  amount: number
  /** The balance after this entry. */
  balance: number
  reason: string
  /** The credit that this entry takes back. Without `takenFrom`, spending uses the oldest credits first. */
  takenFrom?: number
}

/** Earnings of a tutor or promoter, in yuan. A negative amount is a deduction, for example after a refund. */
export interface Income extends Stored {
  userId: number
  /** One of `incomeTypes`. */
  serviceType: number
  /** What was sold, or the reason for this entry. */
  serviceName: string
  /** The number of the order, or of the withdrawal that failed. */
  outTradeNo: string
  /** In yuan; negative for deductions. */
  orderDeserveFee: number
  /** When the user can withdraw the amount; '' for at once. */
  gmtRelease: string
}

export interface ShownIncome extends Omit<Income, 'serviceName'> {
  /** The services for which the tutor earned the amount. */
  userOrderRelateServiceEntityList: { serviceName: string }[]
  /** Why a payout failed: 0 wrong account data, 1 any other reason. */
  orderVersion?: 0 | 1
  /** 0 frozen, 1 available for withdrawal. */
  status: 0 | 1
}

/** A payout of earnings to a bank account, in yuan. */
export interface Withdrawal extends Stored {
  userId: number
  /** The reference number of the withdrawal, not its amount. */
  withdrawNum: string
  /** The number that the user's device created, by which a repeated request is recognized. */
  deviceNo?: string
  withdrawMoney: number
  /** One of `withdrawalStates`. */
  status: 0 | 1 | 2 | -1
}

/** The bank account for payouts. */
export interface UserAccountInfo extends Stored {
  userId: number
  accountName: string
  accountIdCard: string
  accountBank: string
  bankProvince?: string
  bankCity: string
  bankCardNumber: string
}

/** Total earnings, total withdrawals, and the earnings that are still frozen, in yuan. */
export interface TutorWithdrawInfo {
  orderDeserveFee: number
  withdrawMoney: number
  freezeAllFee: number
  /** When the last frozen earnings become available; '' if none are frozen. */
  gmtRelease: string
  /** The part of `withdrawMoney` that the staff haven't paid out yet. */
  requestedFee: number
}

/** What a user submits for a task that the staff review. */
export interface ReviewInfo extends Stored {
  userId: number
  /** One of `submissionTypes`. */
  type: 1 | 2
  content: string
  images: string[]
  /** One of `submissionStates`. */
  state: 0 | 1 | 2
  auditReason: string
  /** 1 if the user has seen the result. */
  promptFlag: 0 | 1
}

/** A purchase of coins. `zhibi` is the number of coins. */
export interface CoinEntry { id: number, zhibi: number, outTradeNo: string, gmtCreate: string }

/** A gift that users claim by a link. */
export interface GiftActivity extends Stored {
  title: string
  shareTitle: string
  shareContent: string
  /** Days of resume membership. */
  memberLength: number
  coupons: CouponOffer[]
  /** How many users can claim the gift. Without a number, there is no limit. */
  places?: number
  /** If set, users can only claim the gift by links of promoters and ambassadors, or of schools. */
  by?: 'promotion' | 'school'
}

/** A gift activity with the paths of its pictures, relative to `FILE_URL`. */
export interface ShownActivity extends GiftActivity { coverImg: string, shareImg: string }

/** A friend who has claimed a gift by the user's link. */
export interface GiftFriend {
  headImg: string
  userName: string
  /** The phone number, partly masked. */
  tel: string
  /** The user's reward for this friend: days of membership, or AI points if the user has a lifetime membership. */
  memberLength: number
  aiPoints?: number
}

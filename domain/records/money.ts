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
  /** 0 if the points were spent. */
  taskId: number
  /** The number of points, never negative. */
  taskScore: number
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
  /** Valid for 30 days. */
  coupon?: CouponOffer
}

/** What an order added to the buyer's account, so that a refund can take it back. */
export interface GrantedItems {
  /** The `givenTerm` records that extended each membership. */
  resumeTerm?: number
  jobTerm?: number
  /** It was a lifetime membership, which includes free reports. */
  ifLifetime?: boolean
  /** The ledger entries that credited points of both kinds. */
  aiPoints?: number
  points?: number
  /** The record with additional uses of the writing assistant. */
  rightId?: number
}

/** A reward that users buy with points. */
export interface GiftPack extends Stored {
  /** One of `packTypes`. */
  type: number
  giftName: string
  /** The file name of its own picture, without folder and ending. By default it has the picture of its type. */
  picture?: string
  /** The price in points. */
  integral: number
  /** How many there are in total. Without a number there is no limit. */
  stock?: number
  /** How many were bought. */
  exchangeNum: number
  /** The partner company that provides it, if any. */
  companyName?: string
  companySlogan?: string
  mallDesc: string
  /** How to use it. */
  response: string
  grants?: Grants
  /** A text for buyers only. */
  content?: string[]
}

/** A gift pack as the mall shows it. */
export interface ShownPack extends Omit<GiftPack, 'grants' | 'content'> {
  /** 1 provided by us, 2 by a partner company. */
  allowIntegral: 1 | 2
  /** The path of its picture, relative to `FILE_URL`. */
  companyLogo: string
  /** For a pack of type `list`: the page that shows its text to buyers. */
  url?: string
  /** The code that its buyer shows or tells; '' before the purchase. */
  redeemEntity?: { content: string }
}

/** A gift pack that a user has bought. */
export interface GiftExchange extends Stored {
  userId: number
  mallId: number
  /** The price in points. */
  spend: number
  /** The code for the gift. For a certificate: what the staff print on it. */
  code: string
  /** Only for goods: the order number, the address, and when they were sent. */
  orderId: string
  address: string
  gmtSend: string
  /** Created by a call that doesn't return its id. The client asks for the id with a second call. */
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
  /** The reduction in yuan. For a discount: the tenths that remain to be paid, so 8.5 is 15% off. */
  coupons: number
  /** The minimum price for a full reduction, in yuan. */
  fullAmount: number
  /** The largest saving by a discount, in yuan; 0 for no limit. */
  maxAmount: number
  /** One of `couponScopes`. */
  applianceType: number
  /** The only course that it can pay for. */
  courseId?: number
  /** The order that it came with as a gift. */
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
  /** The order number that the buyer's device created. Another device may use the same one. */
  deviceNo?: string
  /**
   * One of `orderTypes`, and the id of the product. For some types that is a record with more details of this purchase.
   */
  orderType: number
  goodsId: number
  goodsName: string
  /** The price, the part that the platform pays, the saving by a coupon, and the amount to pay. */
  orderFee: number
  subsidyFee?: number
  reducedFee: number
  totalFee: number
  /** 0 for none. */
  couponsId: number
  status: OrderState
  /** The time of payment; '' before it. */
  gmtPay: string
  ifCoins?: boolean
  /** The charge by which it was paid with real money. */
  chargeId?: number
  granted?: GrantedItems
  /** 1 if the buyer has evaluated it. */
  evaluateStatus?: 1
  /** The amount that was refunded, all or part of it. */
  refundedFee?: number
  refundReason?: string
  /** The user whose shared link led to this purchase; 0 for none. */
  shareUserId?: number
}

/** Texts and links for an order, besides its name, price and state. */
export interface OrderDetails {
  /** Lines below the name, such as the teacher's name. */
  notes?: string[]
  /** Replaces 已付款 as the state. */
  state?: string
  /** Buttons for this order, such as continuing or evaluating. The last one is the primary button. */
  links?: { name: string, url: string }[]
}

/** An order as its buyer sees it. */
export interface ShownOrder extends Omit<Order, 'deviceNo' | 'chargeId' | 'granted'>, OrderDetails {
  /** The test or career plan whose report was bought. */
  linkId?: string
  /** Why it can't be paid any more, such as a changed price, or a course that the user has already. */
  obstacle?: string
  /** The progress of a refund: 正在原路退回, 已原路退回, or 已退回 if the staff paid it back by hand. */
  refundState?: string
  /** Coupons that came with it. */
  vouchers: Voucher[]
}

/** An order of a course or camp, with amounts in yuan. */
export interface OrderInYuan extends Pick<Order, 'id' | 'outTradeNo' | 'couponsId' | 'gmtCreate' | 'orderFee' | 'reducedFee' | 'totalFee'> {
  /** 0 unpaid, 1 paid, -1 cancelled or refunded. Only a refunded one has a `refundReason`. */
  orderStatus: 0 | 1 | -1
  refundReason?: string
  /** The refunded amount, and the progress of the refund. */
  refundedFee?: number
  refundState?: string
  evaluateStatus: Flag
  /** Why it can't be evaluated yet after the payment. */
  reviewObstacle?: string
  /** `paidWithCoins`, or nothing. */
  payType?: number
  obstacle?: string
  vouchers: Voucher[]
}

/** A coupon that is reserved for an unpaid order of something else. */
export interface HeldCoupon extends Coupon { heldBy: { tab: string, id: number, goodsName: string } }

export interface CourseOrder extends OrderInYuan {
  courseId: number
  onlineCourseInfo: ShownCourse & { finishPercentage: number } | null
}

export interface CampOrder extends OrderInYuan {
  projectId: number
  projectPackageId: number
  /** `gmtStart` is '' until it is known. */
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
  /** The credit that this entry takes back. Without it, the oldest credits are spent first. */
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
  /** When it becomes available for withdrawal; '' for at once. */
  gmtRelease: string
}

export interface ShownIncome extends Omit<Income, 'serviceName'> {
  /** The tutor's services that it was paid for. */
  userOrderRelateServiceEntityList: { serviceName: string }[]
  /** Why a payout failed: 0 wrong account data, 1 any other reason. */
  orderVersion?: 0 | 1
  /** 0 frozen, 1 available. */
  status: 0 | 1
}

/** A payout of earnings to a bank account, in yuan. */
export interface Withdrawal extends Stored {
  userId: number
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

/** A purchase of coins. */
export interface CoinEntry { id: number, zhibi: number, outTradeNo: string, gmtCreate: string }

/** A gift that users claim by a link. */
export interface GiftActivity extends Stored {
  title: string
  shareTitle: string
  shareContent: string
  /** Days of resume membership. */
  memberLength: number
  coupons: CouponOffer[]
  /** How many users can claim it. Without a number there is no limit. */
  places?: number
  /** If set, only links of promoters and ambassadors, or of schools, can give it. */
  by?: 'promotion' | 'school'
}

/** With the paths of its pictures, relative to `FILE_URL`. */
export interface ShownActivity extends GiftActivity { coverImg: string, shareImg: string }

/** A friend who has claimed a gift by the user's link. */
export interface GiftFriend {
  headImg: string
  userName: string
  /** Masked. */
  tel: string
  /** The user's reward for this friend: days of membership, or AI points if the user has a lifetime membership. */
  memberLength: number
  aiPoints?: number
}

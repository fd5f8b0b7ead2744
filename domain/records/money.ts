import type { CourseTutor, ShownCourse } from './courses'
import type { Flag } from './people'
import type { CampPackage } from './projects'
import type { Draft, Stored } from './stored'
import type { ShownTutorOrder } from './tutorWork'

/** Points that came, or went where they are below zero. */
export interface PointsEntry {
  id: number
  taskName: string
  /** 0 where they were spent. */
  taskId: number
  /** How many, in either case. */
  taskScore: number
  integral: number
  gmtCreate: string
}

/** A task that has earned its points. */
export interface FinishedTask extends Stored { userId: number, taskId: number, integral: number, day: string }

/** How long a membership is given for; without end where nothing is said. */
export interface Term { months?: number, days?: number }

/** What a coupon is worth, whoever gets it. */
export type CouponOffer = Omit<Draft<Coupon>, 'userId' | 'orderId' | 'gmtOverdue' | 'status'>

/** What a gift brings to the account. */
export interface Grants {
  resumeMember?: Term
  jobMember?: Term
  aiPoints?: number
  /** For thirty days. */
  coupon?: CouponOffer
}

/** What an order has given: a refund takes back exactly that. */
export interface Granted {
  /** The terms by which it has prolonged each membership. */
  resumeTerm?: number
  jobTerm?: number
  /** The resume membership that never ends, with its free reports. */
  ifLifetime?: boolean
  /** The movements by which points of both kinds came. */
  aiPoints?: number
  points?: number
  /** The right to have a work made so many times. */
  rightId?: number
}

/** Something that is bought with points. */
export interface GiftPack extends Stored {
  /** A key of `giftTypes`. */
  type: number
  giftName: string
  /** A key of the pictures in the mall; its kind has one, too. */
  picture?: string
  /** Its price. */
  integral: number
  /** How many there are in all, where there is an end to them. */
  stock?: number
  /** How many have gone. */
  exchangeNum: number
  /** Whose gift it is, if not the house's own. */
  companyName?: string
  companySlogan?: string
  mallDesc: string
  /** How it is used. */
  response: string
  grants?: Grants
  /** What its buyer gets to read. */
  content?: string[]
}

/** As it stands in the mall. */
export interface ShownPack extends Omit<GiftPack, 'grants' | 'content'> {
  /** 2 marks a partner's. */
  allowIntegral: 1 | 2
  /** Its picture, below `FILE_URL`. */
  companyLogo: string
  /** Where a list that was bought is read. */
  url?: string
  /** What its buyer shows or says; '' until they have it. */
  redeemEntity?: { content: string }
}

/** A gift pack that a user has taken. */
export interface GiftExchange extends Stored {
  userId: number
  mallId: number
  /** The points that it cost. */
  spend: number
  /** What is shown or told to get it, or what the staff write on it. */
  code: string
  /** For goods: their number, where they go, and when they went. */
  orderId: string
  address: string
  gmtSend: string
  /** The call that took it is followed by one that only asks for its number. */
  ifAwaited?: boolean
}

export interface ShownExchange extends GiftExchange {
  giftPacksEntity: ShownPack | null
  content: string[]
}

/** A coupon of a user. */
export interface Coupon extends Stored {
  userId: number
  name: string
  /** 0 full reduction, 1 discount, 2 voucher. */
  couponsType: 0 | 1 | 2
  /** Yuan off, or for a discount the tenths that are paid. */
  coupons: number
  /** The amount from which a full reduction applies. */
  fullAmount: number
  /** The most that a discount saves; 0 for no limit. */
  maxAmount: number
  /**
   * What it is good for: 0 everything, 1 resume membership, 2 tutors, 3 courses, 4 job-seeking membership, 5 tests, 6
   * career plans, 7 the fee of a project.
   */
  applianceType: number
  /** The only course that it is good for. */
  courseId?: number
  /** The order that it came with. */
  orderId?: number
  gmtOverdue: string
  /** 0 usable, 1 used, 2 run out; the last one is told by the clock and never stored. */
  status: 0 | 1 | 2
}

/** A coupon that comes with a purchase. */
export interface Voucher extends Pick<Coupon, 'name' | 'applianceType'> { yuan: number }

/** A purchase of any kind. Amounts are in fen, and worked out by the server alone. */
export interface Order extends Stored {
  userId: number
  /** Its number in the books, made by the server. */
  outTradeNo: string
  /** The number that its buyer's device has given it. Another device may have made the same one. */
  deviceNo?: string
  /**
   * One of `orderTypes`, and what was bought of that kind. Where more belongs to it than a number, it is the seller's
   * own record.
   */
  orderType: number
  goodsId: number
  goodsName: string
  /** The price, what the house pays of it, what the coupon saves, and what is left. */
  orderFee: number
  subsidyFee?: number
  reducedFee: number
  totalFee: number
  /** 0 for none. */
  couponsId: number
  /** 0 unpaid, 1 paid, -1 cancelled, -2 paid and given back. */
  status: 0 | 1 | -1 | -2
  /** When it was paid. */
  gmtPay: string
  /** It was paid with coins. */
  ifCoins?: boolean
  /** By this real money has paid it. */
  chargeId?: number
  granted?: Granted
  /** 1 once its buyer has said what they think of it. */
  evaluateStatus?: 1
  /** What went back of the money, be it a part. */
  refundedFee?: number
  /** Why the money was given back. */
  refundReason?: string
  /** Whose link has led to it; 0 for nobody's. */
  shareUserId?: number
}

/** How an order reads beside its name, price and state. */
export interface OrderLook {
  /** Lines below the name, such as who teaches. */
  notes?: string[]
  /** The state in other words than 已付款. */
  state?: string
  /** Where it leads as it stands: going on, evaluating, seeing why it came to nothing. The last one is the main one. */
  links?: { name: string, url: string }[]
}

/** An order for the account itself: a membership, points, a report. */
export interface ShownOrder extends Omit<Order, 'deviceNo' | 'chargeId' | 'granted'>, OrderLook {
  /** The test or the plan whose report it unlocks. */
  linkId?: string
  /** Why it can't be paid any more, where that is so: another price, a course that is theirs already. */
  obstacle?: string
  /** How far real money is that goes back: 正在原路退回, 已原路退回, or 已退回 by another way. */
  refundState?: string
  /** What has come with it. */
  vouchers: Voucher[]
}

/** An order of a course or a camp, with its amounts in yuan. */
export interface OrderInYuan extends Pick<Order, 'id' | 'outTradeNo' | 'couponsId' | 'gmtCreate' | 'orderFee' | 'reducedFee' | 'totalFee'> {
  /** 0 unpaid, 1 paid, -1 cancelled or given back; of the latter `refundReason` tells why. */
  orderStatus: 0 | 1 | -1
  refundReason?: string
  /** What went back, and how far it is. */
  refundedFee?: number
  refundState?: string
  evaluateStatus: Flag
  /** 5 where it was paid with coins. */
  payType?: number
  obstacle?: string
  vouchers: Voucher[]
}

/** A coupon that waits with an unpaid order for something else. */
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

/** An order of what tutors do. */
export interface ServiceOrder extends
  ShownTutorOrder,
  Pick<OrderLook, 'state'>,
  Pick<OrderInYuan, 'refundReason' | 'refundedFee' | 'refundState' | 'obstacle' | 'vouchers'> {}

/** An order with what its buyer has said about it. */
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

/** A movement of AI points as the list of them shows it. */
export interface AiPointRecord {
  id: number
  operation: string
  /** 0 came, 1 spent. */
  operationType: 0 | 1
  aiPointNum: number
  gmtModify: string
}

/** What came to a user's account of one currency, or left it where `amount` is below zero. */
export interface Movement extends Stored {
  userId: number
  amount: number
  /** What was there afterwards. */
  balance: number
  reason: string
  /** The movement whose rest went by this one: otherwise what came first goes first. */
  takenFrom?: number
}

/** Money that a tutor or a promoter has earned, in yuan; below zero where a buyer was given theirs back. */
export interface Income extends Stored {
  userId: number
  /** A key of `incomeKinds`. */
  serviceType: number
  /** What was done for it. */
  serviceName: string
  /** The order that it comes from. */
  outTradeNo: string
  orderDeserveFee: number
  /** Until then it can't be taken out. */
  gmtRelease: string
}

export interface ShownIncome extends Omit<Income, 'serviceName'> {
  /** What was done for it. */
  userOrderRelateServiceEntityList: { serviceName: string }[]
  /** Why a payout came back: 0 the account was wrong, 1 the payout. */
  orderVersion?: 0 | 1
  /** 0 while it is frozen. */
  status: 0 | 1
}

/** Money on its way to a bank, in yuan. */
export interface Withdrawal extends Stored {
  userId: number
  withdrawNum: string
  /** The number that its owner's device has given it. */
  deviceNo?: string
  withdrawMoney: number
  /** A key of `withdrawalStates`. */
  status: 0 | 1 | 2 | -1
}

/** Where earnings are paid out to. */
export interface UserAccountInfo extends Stored {
  userId: number
  accountName: string
  accountIdCard: string
  accountBank: string
  bankProvince?: string
  bankCity: string
  bankCardNumber: string
}

/** All that was earned, all that was taken out, and what of it is still frozen, in yuan. */
export interface TutorWithdrawInfo { orderDeserveFee: number, withdrawMoney: number, freezeAllFee: number }

/** What a user sends in for a task that a person looks at. */
export interface ReviewInfo extends Stored {
  userId: number
  /** 1 a review in a store, 2 a report. */
  type: 1 | 2
  content: string
  images: string[]
  /** 0 under review, 1 not passed, 2 passed. */
  state: 0 | 1 | 2
  auditReason: string
  /** 1 once the user has been told. */
  promptFlag: 0 | 1
}

/** Coins that were bought. */
export interface CoinEntry { id: number, zhibi: number, outTradeNo: string, gmtCreate: string }

/** A gift that is claimed by a link. */
export interface GiftActivity extends Stored {
  title: string
  shareTitle: string
  shareContent: string
  /** Days of resume membership. */
  memberLength: number
  coupons: CouponOffer[]
  /** How many can have it; without a number everybody. */
  places?: number
  /** Handed out by links of promoters and ambassadors alone, or of schools. */
  by?: 'promotion' | 'school'
}

/** With its pictures, below `FILE_URL`. */
export interface ShownActivity extends GiftActivity { coverImg: string, shareImg: string }

/** Somebody who has claimed a gift by the user's link. */
export interface GiftFriend {
  headImg: string
  userName: string
  /** Masked. */
  tel: string
  /** The days that it has brought, or for whoever had a lifetime already as much in points. */
  memberLength: number
  aiPoints?: number
}

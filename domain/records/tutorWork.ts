import type { ShownEvaluation } from './evaluations'
import type { Flag } from './people'
import type { Stored } from './stored'
import type { CustomerInfo, ServiceItem, Side, TutorInfo, TutorOrder } from './tutors'

/** One message of a consultation. */
export interface ServiceMessage extends Stored {
  relateServiceId: number
  sendUserId: number
  receiveUserId: number
  /** A text, or the path of a picture. */
  sendContent: string
  /** 1 for a picture. */
  type: Flag
  ifRead: Flag
}

/** What a tutor remarks on a line of a text, what its writer answers, and the last word. */
export interface Remark { line?: string, text: string, objection?: string, answer?: string }

/**
 * What a tutor hands over: a revised resume, a letter, or what to take along from a talk. The latest is what counts.
 */
export interface ServiceResult extends Stored {
  serviceItemId: number
  /** 0 where it is a text. */
  resumeId: number
  text: string
  remarks: Remark[]
  /** What the buyer has made of it: a resume, or a letter, of their own. */
  keptId?: number
}

/** What the buyer has told, as whoever works for them reads it. */
export interface OrderInfo extends Omit<CustomerInfo, 'submitCvId' | 'workYear'> {
  id: number
  workYear: number | ''
  /** The resume as it was handed in, and the buyer's own that it was. */
  submitCvId: number | ''
  submitOriginalCvId: number | ''
}

/** Who does it: all 0 and empty as long as nobody is named. */
export interface OrderTutor extends Pick<TutorInfo, 'photo' | 'tutorNameEn' | 'job'> {
  tutorId: number
  /** Their account. */
  userId: number
}

/** A picture of a question, or of its answer. */
export interface OrderPicture { imgUrl: string, from: Flag }

/** A service that was ordered, as lists and calendars show it. */
export interface ListedServiceItem extends Omit<
  ServiceItem,
  'tutorId' | 'submitCvId' | 'ifTimeConfirmed' | 'gmtAnswerUntil' | 'questionImages' | 'answerImages' | 'extent' | 'steps'
>, Partial<Pick<ServiceItem, 'extent' | 'steps'>> {
  /** Whether both have agreed on the time of a talk; of a question, until when it must be answered. */
  serviceTimeConfirm: Flag | string
  /** Who writes next, once something was answered or handed over. */
  turn?: Side
  userOrderRelateTutorEntity: OrderTutor
  userOrderRelateInfoEntity: OrderInfo
  /** The buyer; `ifLogOff` is -2 once their account is closed. */
  relateUserInfo: { id: number, userName: string, headImg: string, ifLogOff: 0 | -2 }
  /** The same as `id`, as calendars call it. */
  relateServiceId: number
  workYearStep: number | ''
  ifForeignTutor: Flag
  ifCross: Flag
}

/** A lesson of a project beside them. */
export interface ListedLesson extends Pick<ServiceItem, 'id' | 'serviceName' | 'gmtReservation' | 'reservationStart'> {
  serviceType: 11
  /** 2 once it is over. */
  serviceStatus: 0 | 2
  reservationEnd: string
  /** What kind of lesson it is, as in its project. */
  taskId: number
  courseOutline: string
  /** 0 online, 1 in a room; and where. */
  orderServiceType: Flag
  livePlatform: string
  address: string
  /** An introduction, which has a page of its own. */
  ifLecture?: boolean
  /** Only what was ordered has them. */
  relateServiceId: 0
  userOrderRelateInfoEntity: { userName: '' }
}

/** With all that its own page shows. */
export interface ShownServiceItem extends ListedServiceItem {
  /** The number of the order by which it was paid. */
  outTradeNo: string
  /** A project or a coupon has paid for it. */
  ifFree: boolean
  /** How far real money is that goes back to the buyer. */
  refundState?: string
  tutorInfoEntity: Pick<OrderTutor, 'userId' | 'tutorNameEn' | 'photo'>
  /** Of a question: how many messages may follow its answer, and have. */
  tutorServiceProvidedEntity: { consultNum: number, consultNumUsed: number } | null
  userOrderRelateImgEntityList: OrderPicture[]
  serviceMessageEntityList: ServiceMessage[]
  tutorEvaluation?: TutorEvaluation | null
}

/** What a buyer says of a tutor's service, as everybody may read it. */
export interface TutorEvaluation extends Omit<ShownEvaluation, 'goodsName' | 'reply'> {
  serviceName: string
  tutorReply: string
}

/** An order as its buyer and whoever works for it see it. Amounts are in yuan. */
export interface ShownTutorOrder extends Omit<TutorOrder, 'deviceNo' | 'services' | 'customer' | 'images'> {
  outTradeNo: string
  /** -2 until it is checked out, then as the order of the house stands. */
  orderStatus: -2 | 0 | 1 | -1
  subsidyFee: number
  reducedFee: number
  totalFee: number
  couponsId: number
  /** What whoever does it gets. */
  orderDeserveFee: number
  userOrderRelateInfoEntity: OrderInfo
  userOrderRelateTutorEntity: OrderTutor
  /** Without an `id` until they are paid. */
  userOrderRelateServiceEntityList: ListedServiceItem[]
  /** The first of them. */
  userOrderRelateServiceEntity: ListedServiceItem | null
  userOrderRelateImgEntityList: OrderPicture[]
}

/** A version of what a tutor hands over. */
export interface ShownResult extends Pick<ServiceResult, 'gmtCreate'>, Partial<Pick<ServiceResult, 'text' | 'remarks'>> {
  /** That of the resume, or else its own. */
  id: number
}

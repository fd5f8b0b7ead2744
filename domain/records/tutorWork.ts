import type { ShownEvaluation } from './evaluations'
import type { Flag } from './people'
import type { Stored } from './stored'
import type { CustomerInfo, ServiceItem, Side, TutorInfo, TutorOrder } from './tutors'

/** One message of a consultation. */
export interface ServiceMessage extends Stored {
  /** The id of the `ServiceItem` that the message is about. */
  relateServiceId: number
  sendUserId: number
  receiveUserId: number
  /** A text, or the path of a picture. */
  sendContent: string
  /** 1 for a picture. */
  type: Flag
  ifRead: Flag
}

/** A tutor's remark on a line of a text, the buyer's objection to it, and the tutor's answer. */
export interface Remark { line?: string, text: string, objection?: string, answer?: string }

/**
 * A version that the tutor delivered: a revised resume, a letter, or the summary of a meeting. The latest version
 * counts.
 */
export interface ServiceResult extends Stored {
  serviceItemId: number
  /** The id of the revised resume; 0 if the tutor delivered a text. */
  resumeId: number
  text: string
  remarks: Remark[]
  /** The id of the resume or letter as which the buyer saved the version. */
  keptId?: number
}

/** The buyer's details as the tutor sees them. */
export interface OrderInfo extends Omit<CustomerInfo, 'submitCvId' | 'workYear'> {
  id: number
  workYear: number | ''
  /** The copy of the resume that the buyer handed in. */
  submitCvId: number | ''
  /** The buyer's original of the resume that was handed in. */
  submitOriginalCvId: number | ''
}

/** The tutor of an order. All fields are 0 or '' until a tutor is assigned. */
export interface OrderTutor extends Pick<TutorInfo, 'photo' | 'tutorNameEn' | 'job'> {
  tutorId: number
  /** The tutor's account. */
  userId: number
}

/** An image of a question, or of its answer. */
export interface OrderPicture { imgUrl: string, from: Flag }

/** An ordered service in lists and calendars. */
export interface ListedServiceItem extends Omit<
  ServiceItem,
  'tutorId' | 'submitCvId' | 'ifTimeConfirmed' | 'gmtAnswerUntil' | 'questionImages' | 'answerImages' | 'extent' | 'steps'
>, Partial<Pick<ServiceItem, 'extent' | 'steps'>> {
  /** For a meeting: 1 once both sides have agreed on the time. For a written question: the deadline for the answer. */
  serviceTimeConfirm: Flag | string
  /** Who has to act next, once the tutor has answered or delivered something. */
  turn?: Side
  userOrderRelateTutorEntity: OrderTutor
  userOrderRelateInfoEntity: OrderInfo
  /** The buyer; `ifLogOff` is `closedFlag` once their account is closed. */
  relateUserInfo: { id: number, userName: string, headImg: string, ifLogOff: 0 | -2 }
  /** A copy of `id`, under the name that calendars read. */
  relateServiceId: number
  /** A copy of the buyer's `workYear`. */
  workYearStep: number | ''
  /** A copy of the buyer's `ifForeignTutor`. */
  ifForeignTutor: Flag
  /** A copy of the buyer's `ifInterdisciplinary`. */
  ifCross: Flag
}

/** A lesson of a project, listed in the same calendar as tutor services. */
export interface ListedLesson extends Pick<ServiceItem, 'id' | 'serviceName' | 'gmtReservation' | 'reservationStart'> {
  serviceType: 11
  /** 2 once the lesson is over. */
  serviceStatus: 0 | 2
  reservationEnd: string
  /** The kind of lesson, as in `ProjectLesson`. */
  taskId: number
  courseOutline: string
  /** 0: online, 1: in a room. The next two fields say where. */
  orderServiceType: Flag
  livePlatform: string
  address: string
  /** An introductory lecture, which has its own page. */
  ifLecture?: boolean
  /** Placeholders for fields that only ordered services have. */
  relateServiceId: 0
  userOrderRelateInfoEntity: { userName: '' }
}

/** An ordered service with everything that its own page shows. */
export interface ShownServiceItem extends ListedServiceItem {
  /** The number of the order that paid for it. */
  outTradeNo: string
  /** Whether the service was paid for by a project or a coupon. */
  ifFree: boolean
  /** The progress of the refund, if real money is refunded. */
  refundState?: string
  tutorInfoEntity: Pick<OrderTutor, 'userId' | 'tutorNameEn' | 'photo'>
  /** For a written question: how many messages can follow the answer, and how many were sent. Otherwise null. */
  tutorServiceProvidedEntity: { consultNum: number, consultNumUsed: number } | null
  userOrderRelateImgEntityList: OrderPicture[]
  serviceMessageEntityList: ServiceMessage[]
  tutorEvaluation?: TutorEvaluation | null
}

/** A buyer's evaluation of a tutor's service, as everybody can read it. */
export interface TutorEvaluation extends Omit<ShownEvaluation, 'goodsName' | 'reply'> {
  serviceName: string
  tutorReply: string
}

/** An order as its buyer and its tutor see it. Amounts are in yuan. */
export interface ShownTutorOrder extends Omit<TutorOrder, 'deviceNo' | 'services' | 'customer' | 'images'> {
  outTradeNo: string
  /** -2 before the checkout, then the status of the `Order` that pays for the services; -1 also after a refund. */
  orderStatus: -2 | 0 | 1 | -1
  subsidyFee: number
  reducedFee: number
  totalFee: number
  couponsId: number
  /** The tutor's earnings. */
  orderDeserveFee: number
  userOrderRelateInfoEntity: OrderInfo
  userOrderRelateTutorEntity: OrderTutor
  /** The ordered services. A service has no `id` until the order is paid. */
  userOrderRelateServiceEntityList: ListedServiceItem[]
  /** The first service of the order. */
  userOrderRelateServiceEntity: ListedServiceItem | null
  userOrderRelateImgEntityList: OrderPicture[]
}

/** A delivered version in a list. */
export interface ShownResult extends Pick<ServiceResult, 'gmtCreate'>, Partial<Pick<ServiceResult, 'text' | 'remarks'>> {
  /** The id of the revised resume, or of the `ServiceResult` if the tutor delivered a text. */
  id: number
}

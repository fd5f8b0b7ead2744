import type { ItemState } from '../tutors/itemStates'
import type { TutorState } from '../tutors/tutorStates'
import type { Flag } from './people'
import type { Stored } from './stored'

/** A tutor's public data. Prices, orders and evaluations are counted from their own records. */
export interface TutorInfo extends Stored {
  /** The tutor's account. Sample tutors may have none. */
  userId?: number
  status: TutorState
  /** The display name. */
  tutorNameEn: string
  photo: string
  /** A short description, such as 快消品牌经理. */
  job: string
  /** Strengths as short tags, such as 群面. */
  fileName: string[]
  slogan: string
  introduction: string
  company: string
  position: string
  /** Years of work experience. */
  workYear: number
  industry: string
  education: string
  cities: string[]
  languages: string[]
  /** The tutor's jobs, latest first. */
  experiences: { years: number, company: string, position: string, done: string }[]
  /** 1: the tutor has the badge 金选. */
  ifCertification: Flag
  /** 1: the tutor gives new customers a discount on their first order. */
  ifFirstOrderDiscount: Flag
  /** 1: the tutor lives abroad. The staff set this. */
  ifAbroad?: Flag
}

/** A tutor with the private data that only the staff see. */
export interface StoredTutor extends TutorInfo {
  tutorName: string
  phoneNumber: string
}

/** A service that a tutor sells. Prices are in yuan. */
export interface ServiceOffer extends Stored {
  tutorId: number
  /** A key of `serviceCategories`. */
  categoryId: number
  /** A key of `serviceKinds`; 0 for a custom service. */
  serviceFixedId: number
  serviceName: string
  /**
   * 0: the tutor revises a resume or letter. 1: a meeting with the tutor. 2: the tutor answers a question in writing.
   */
  serviceType: 0 | 1 | 2
  /** 0: a standard service, 1: a custom service. */
  serviceFrom: Flag
  /** 1: the price depends on the buyer's work experience. */
  priceRule: Flag
  tutorServicePrice: number
  tutorServicePriceStep1: number
  tutorServicePriceStep2: number
  tutorServicePriceStep3: number
  tutorServicePriceStep4: number
  /** The amount of service, such as 两轮, 60分钟 or 8周. */
  extent: string
  /** How many messages can follow the tutor's answer to a written question. */
  consultNum: number
  /** 1: the buyer can pay a surcharge for faster delivery. */
  ifExpedited: Flag
  /** 1: the offer shows a certificate of the tutor, either `engCert` or `certNameShow`. */
  ifShowCert: Flag
  certNameShow: string
  /** The English certificate: 六级, 雅思 or 托福. */
  engCert: string
  serviceDescribe: string
  /** What the buyer should prepare. */
  preparation: string
}

/** A service in an order, with its price in yuan. */
export interface ChosenService extends Pick<ServiceOffer, 'serviceFixedId' | 'serviceName' | 'serviceType' | 'serviceFrom' | 'extent' | 'consultNum'> {
  /** The id of the `ServiceOffer`; 0 for a standard service without a chosen tutor. */
  serviceId: number
  ifExpedited: Flag
  servicePrice: number
  /** The tutor's earnings. */
  tutorDeserveFee: number
  /** The buyer's resume for this service; 0 if the service uses the resume of the whole order, or none. */
  userSubmitCvId: number
  /** The letter that the tutor revises. The earliest orders have none. */
  originalLetter?: string
  /** The day on which the buyer would like to meet the tutor, such as "2026-03-01". */
  gmtReservation: string
  /** The time at which the buyer would like to meet the tutor, such as "19:30". */
  reservationStart: string
}

/** What the buyer enters in the order form. */
export interface CustomerInfo {
  userName: string
  userPhone: string
  userWechat: string
  /** A key of `workYearNames`; 0 if the form doesn't ask for it. */
  workYear: number
  targetIndustry: string
  targetPosition: string
  targetPositionJd: string
  /** 1: the buyer wants to work outside their field of study. */
  ifInterdisciplinary?: Flag
  /** 1: the buyer wants a tutor who lives abroad. Only for orders without a chosen tutor. */
  ifForeignTutor?: Flag
  /** The buyer's resume for the whole order; 0 for none. */
  submitCvId: number
  /** The buyer's wishes or questions. */
  remark: string
}

/**
 * An order for tutors' services. The `Order` that pays for it has the id of this record as `goodsId`, and the payment
 * status, discounts and refunds.
 */
export interface TutorOrder extends Stored {
  userId: number
  /** The order number that the buyer's device created. Orders from other devices may have the same number. */
  deviceNo?: string
  /** 0 for standard services: a tutor is assigned after the payment. */
  tutorId: number
  /** 0: standard services. 1: services of a chosen tutor. 2: a question that the tutor answers in writing. */
  serviceType: 0 | 1 | 2
  services: ChosenService[]
  customer: CustomerInfo
  /** Images that the buyer added to a question. */
  images: string[]
  /** The price in yuan, before subsidy and coupon. */
  orderFee: number
  /** The user whose shared link led the buyer here; 0 for none. */
  shareUserId: number
  /** 1: the order has the tutor's discount for a first order. */
  ifFirstOrderDiscount: Flag
  /** 1: the order is included in an earlier purchase, such as a project, so the platform pays for all of it. */
  ifIncluded?: Flag
}

/** The two parties of a paid service. Other users can't see the service. */
export type Side = 'buyer' | 'tutor'

/** An event in the history of a paid service. */
export interface ServiceStep {
  gmt: string
  /** A key of `stepNames`. */
  what: 'paid' | 'opened' | 'answered' | 'booked' | 'agreed' | 'delivered' | 'returned' | 'done' | 'objected' | 'closed' | 'refunded'
  /** Who caused the event. Missing if it happened automatically. */
  by?: Side | 'staff'
  /** The wished or booked time, the number of the delivered version, or the refunded amount. */
  value?: string
  /** A comment by the person who caused the event. */
  note?: string
}

/** A paid service. An order has a record of this kind for each of its services. */
export interface ServiceItem extends Stored, Omit<ChosenService, 'serviceFrom'> {
  /** The id of the `TutorOrder` with this service. */
  orderId: number
  /** The buyer. */
  userId: number
  tutorId: number
  /** One of `itemStates`. */
  serviceStatus: ItemState
  /** A copy of the buyer's resume, on which the tutor works; 0 for none. */
  submitCvId: number
  /** The tutor's latest version of the resume. */
  tutorSubmitCvId: number
  /** The tutor's latest version of the letter. */
  tutorSendEmail: string
  /** When a revision is due, or when a meeting ends. */
  gmtEndService: string
  /** 1: both sides have agreed on the time of the meeting. */
  ifTimeConfirmed: Flag
  /** The deadline for the tutor's answer to a question. */
  gmtAnswerUntil: string
  /** When the service is confirmed without the buyer, or when the time for further messages ends. */
  gmtAutoConfirmService: string
  question: string
  questionImages: string[]
  answerQuestion: string
  answerImages: string[]
  refuseReason: string
  /** The buyer's complaint, until the staff have decided on it. */
  objection?: string
  /** The refund in yuan. */
  refundFee?: number
  /** The refund as a share of the price, from 0 to 1. */
  refundShare?: number
  /** The reason for the refund. */
  refundReason?: string
  /** The history of the service, oldest event first. */
  steps: ServiceStep[]
}

/** A tutor's statistics. */
export interface TutorFigures {
  /** The number of orders. */
  orderNum: number
  /** The number of delivered services. */
  serviceNum: number
  evaluationNum: number
  /** The average number of stars; 0 without evaluations. */
  evaluateAvg: number
  /** The share of evaluations with four or five stars, in percent. */
  praise: number
  /** How many more of the tutor's orders get the subsidy for new tutors. */
  remainNumber: number
}

/** A summary of what a tutor sells. */
export interface TutorRange {
  tutorServiceProvidedEntityList: Pick<ServiceOffer, 'serviceFrom' | 'serviceType' | 'serviceName'>[]
  /** Whether the tutor also sells custom services. */
  ifProvidedCustom: boolean
  /** Whether the platform subsidises the tutor's prices. */
  ifDiscount: boolean
}

/** A tutor as lists show them. */
export interface ListedTutor extends TutorFigures, TutorRange, Pick<
  TutorInfo,
  'id' | 'tutorNameEn' | 'photo' | 'job' | 'fileName' | 'industry' | 'ifCertification' | 'ifFirstOrderDiscount'
> {
  /** The tutor's standard services, without custom ones. */
  tutorServiceProvidedList: TutorRange['tutorServiceProvidedEntityList']
  /** The price of the cheapest service that matches the search, in yuan and before discounts. */
  minServicePrice: number
}

/** A service that a tutor sells, as its own page shows it. */
export interface ShownOffer extends ServiceOffer {
  /** The default description of the service, for tutors who haven't written their own. */
  serviceDescribeDefault: string
}

/** The grade of a tutor, from 4 for new tutors to 1 for the best. It decides the tutor's share of a fee. */
export type TutorGrade = 1 | 2 | 3 | 4

/** A tutor with everything that the tutor's page shows. */
export interface TutorDetails extends TutorInfo, TutorFigures, TutorRange {
  tutorServiceProvidedList: TutorRange['tutorServiceProvidedEntityList']
  tutorServiceProvidedEntityList: ShownOffer[]
  /** Written answers by the tutor: the price, and how many messages can follow an answer. */
  tutorConsultService: { serviceId: number, consultNum: number, tutorServicePrice: number } | null
  ifProvidedConsult: boolean
  grade: TutorGrade
  /** How many revisions the tutor has delivered. */
  serviceType0Num: number
  /** How many meetings the tutor has held. */
  serviceType1Num: number
  /** How many questions the tutor has answered. */
  serviceType2Num: number
  /** How many questions expired before the tutor answered them. */
  reassignmentNum: number
  /** How many services the tutor has refused. */
  refuseNum: number
  shareCoverImg: string
}

/** Additional figures for older pages: the average score, and how often each standard service was delivered. */
export interface OlderFigures extends Record<'eidtChCvNum' | 'eidtEnCvNum' | 'careerPlanNum' | 'interviewNum', number> {
  avgScore: number
}

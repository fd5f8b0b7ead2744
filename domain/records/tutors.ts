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
  /** The newest first. */
  experiences: { years: number, company: string, position: string, done: string }[]
  /** 1: has the badge 金选. */
  ifCertification: Flag
  /** 1: gives new customers a discount on their first order. */
  ifFirstOrderDiscount: Flag
  /** 1: lives abroad. Set by the staff. */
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
  /** 0: a revision. 1: a meeting with the tutor. 2: a text question. */
  serviceType: 0 | 1 | 2
  /** 1: a custom service. */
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
  /** How many messages can follow the answer to a text question. */
  consultNum: number
  /** 1: express delivery is available, for a surcharge. */
  ifExpedited: Flag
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
  /** The buyer's resume for this service, if it needs one of its own; 0 for none. */
  userSubmitCvId: number
  /** The letter to revise. The earliest orders have none. */
  originalLetter?: string
  /** When the buyer would like to talk, such as "2026-03-01" and "19:30". */
  gmtReservation: string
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
  /** 1: wants to work outside their field of study. */
  ifInterdisciplinary?: Flag
  /** 1: wants a tutor who lives abroad. Only for orders without a chosen tutor. */
  ifForeignTutor?: Flag
  /** The buyer's resume for the whole order; 0 for none. */
  submitCvId: number
  /** The buyer's wishes or questions. */
  remark: string
}

/**
 * An order for tutors' services. The `Order` that pays for it names it as its `goodsId`, and has the payment status,
 * discounts and refunds.
 */
export interface TutorOrder extends Stored {
  userId: number
  /** The number that the buyer's device has generated. It may not be unique among all devices. */
  deviceNo?: string
  /** 0 for standard services: a tutor is assigned after the payment. */
  tutorId: number
  /** 0: standard services. 1: services of a tutor. 2: a text question. */
  serviceType: 0 | 1 | 2
  services: ChosenService[]
  customer: CustomerInfo
  /** Images that belong to a question. */
  images: string[]
  /** In yuan, before subsidy and coupon. */
  orderFee: number
  /** The user whose shared link led the buyer here; 0 for none. */
  shareUserId: number
  /** 1: has the discount for a first order. */
  ifFirstOrderDiscount: Flag
  /** 1: included in an earlier purchase, such as a project, so the platform pays for all of it. */
  ifIncluded?: Flag
}

/** The two parties of a paid service. Other users can't see it. */
export type Side = 'buyer' | 'tutor'

/** An event in the history of a paid service. */
export interface ServiceStep {
  gmt: string
  /** A key of `stepNames`. */
  what: 'paid' | 'opened' | 'answered' | 'booked' | 'agreed' | 'delivered' | 'returned' | 'done' | 'objected' | 'closed' | 'refunded'
  /** Missing if it happened automatically. */
  by?: Side | 'staff'
  /** The wished or booked time, the number of the delivered version, or the refunded amount. */
  value?: string
  /** A comment by the person who did it. */
  note?: string
}

/** A paid service. An order has one of these for each of its services. */
export interface ServiceItem extends Stored, Omit<ChosenService, 'serviceFrom'> {
  /** The `TutorOrder` that it belongs to. */
  orderId: number
  /** The buyer. */
  userId: number
  tutorId: number
  /** One of `itemStates`. */
  serviceStatus: ItemState
  /** A snapshot of the buyer's resume, which the tutor works on; 0 for none. */
  submitCvId: number
  /** The tutor's latest version of the resume, and of a letter. */
  tutorSubmitCvId: number
  tutorSendEmail: string
  /** When a revision is due, or when a meeting ends. */
  gmtEndService: string
  /** 1: both sides have agreed on the time of the meeting. */
  ifTimeConfirmed: Flag
  /** The deadline for answering a question. */
  gmtAnswerUntil: string
  /** When the service is confirmed automatically, or the consultation ends. */
  gmtAutoConfirmService: string
  question: string
  questionImages: string[]
  answerQuestion: string
  answerImages: string[]
  refuseReason: string
  /** The buyer's complaint, until the staff have decided on it. */
  objection?: string
  /** The refund: in yuan, as a share of the price from 0 to 1, and its reason. */
  refundFee?: number
  refundShare?: number
  refundReason?: string
  /** The oldest first. */
  steps: ServiceStep[]
}

/** A tutor's statistics. */
export interface TutorFigures {
  /** Numbers of orders and of delivered services. */
  orderNum: number
  serviceNum: number
  evaluationNum: number
  /** Average stars; 0 without evaluations. */
  evaluateAvg: number
  /** The share of evaluations with four or five stars, in percent. */
  praise: number
  /** How many more orders get the subsidy for new tutors. */
  remainNumber: number
}

/** A summary of what a tutor sells. */
export interface TutorRange {
  tutorServiceProvidedEntityList: Pick<ServiceOffer, 'serviceFrom' | 'serviceType' | 'serviceName'>[]
  /** Also sells custom services. */
  ifProvidedCustom: boolean
  /** The platform subsidises the prices. */
  ifDiscount: boolean
}

/** A tutor as lists show them. */
export interface ListedTutor extends TutorFigures, TutorRange, Pick<
  TutorInfo,
  'id' | 'tutorNameEn' | 'photo' | 'job' | 'fileName' | 'industry' | 'ifCertification' | 'ifFirstOrderDiscount'
> {
  /** Only the standard services. */
  tutorServiceProvidedList: TutorRange['tutorServiceProvidedEntityList']
  /** The price of the cheapest service that matches the search, in yuan and before discounts. */
  minServicePrice: number
}

/** An offer on its own page. */
export interface ShownOffer extends ServiceOffer {
  /** The default description of such a service, for tutors who haven't written one. */
  serviceDescribeDefault: string
}

/** 4 for new tutors to 1 for the best. It decides their share of a fee. */
export type TutorGrade = 1 | 2 | 3 | 4

/** A tutor with everything that their page shows. */
export interface TutorDetails extends TutorInfo, TutorFigures, TutorRange {
  tutorServiceProvidedList: TutorRange['tutorServiceProvidedEntityList']
  tutorServiceProvidedEntityList: ShownOffer[]
  /** The tutor's text consultation: its price, and how many messages can follow the answer. */
  tutorConsultService: { serviceId: number, consultNum: number, tutorServicePrice: number } | null
  ifProvidedConsult: boolean
  grade: TutorGrade
  /** How many revisions, meetings and answers were delivered, how many questions expired, and how many were refused. */
  serviceType0Num: number
  serviceType1Num: number
  serviceType2Num: number
  reassignmentNum: number
  refuseNum: number
  shareCoverImg: string
}

/** Additional figures for older pages: the average score, and how often each standard service was delivered. */
export interface OlderFigures extends Record<'eidtChCvNum' | 'eidtEnCvNum' | 'careerPlanNum' | 'interviewNum', number> {
  avgScore: number
}

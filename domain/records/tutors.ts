import type { ItemState } from '../tutors/itemStates'
import type { Flag } from './people'
import type { Stored } from './stored'

/** A tutor as everybody may see them. Prices, orders and evaluations are counted where they are kept. */
export interface TutorInfo extends Stored {
  /** Their account; a sample may have none. */
  userId?: number
  /**
   * 0 has applied, 1 teaches and sells, 4 doesn't any more. Whoever only gives lessons has registered (3) until the
   * staff have said yes (2).
   */
  status: 0 | 1 | 2 | 3 | 4
  /** The name that is shown. */
  tutorNameEn: string
  photo: string
  /** Who they are, in a line. */
  job: string
  /** What they are good at, in a few words each. */
  fileName: string[]
  slogan: string
  introduction: string
  company: string
  position: string
  /** How many years they have worked. */
  workYear: number
  industry: string
  education: string
  cities: string[]
  languages: string[]
  /** The newest first. */
  experiences: { years: number, company: string, position: string, done: string }[]
  /** 金选. */
  ifCertification: Flag
  /** They sell at the price of a first order. */
  ifFirstOrderDiscount: Flag
  /** They live abroad: the staff know. */
  ifAbroad?: Flag
}

/** With what only the house knows of them. */
export interface StoredTutor extends TutorInfo {
  tutorName: string
  phoneNumber: string
}

/** Something that a tutor sells. Prices are in yuan. */
export interface ServiceOffer extends Stored {
  tutorId: number
  /** A key of `serviceCategories`. */
  categoryId: number
  /** A key of `serviceKinds`; 0 for a topic of the tutor's own. */
  serviceFixedId: number
  serviceName: string
  /** 0 a revision, 1 a talk, 2 a text question. */
  serviceType: 0 | 1 | 2
  /** 1 for a topic of the tutor's own. */
  serviceFrom: Flag
  /** 1: the price follows from the buyer's years of work. */
  priceRule: Flag
  tutorServicePrice: number
  tutorServicePriceStep1: number
  tutorServicePriceStep2: number
  tutorServicePriceStep3: number
  tutorServicePriceStep4: number
  /** How much there is of it: 两轮, 60分钟, 8周. */
  extent: string
  /** How many messages may follow the answer to a text question. */
  consultNum: number
  /** It can be had faster, for more. */
  ifExpedited: Flag
  ifShowCert: Flag
  certNameShow: string
  /** 六级, 雅思 or 托福. */
  engCert: string
  serviceDescribe: string
  /** What the buyer brings along. */
  preparation: string
}

/** A service as it was chosen and priced, in yuan. */
export interface ChosenService extends Pick<ServiceOffer, 'serviceFixedId' | 'serviceName' | 'serviceType' | 'serviceFrom' | 'extent' | 'consultNum'> {
  /** The offer; 0 for a standard service that names no tutor. */
  serviceId: number
  ifExpedited: Flag
  servicePrice: number
  /** What its tutor gets of it. */
  tutorDeserveFee: number
  /** The buyer's resume that it is about, where it needs one of its own; 0 for none. */
  userSubmitCvId: number
  /** The letter that is to be revised. Nobody was asked for it at first. */
  originalLetter?: string
  /** When the buyer would like to talk: "2026-03-01" and "19:30". */
  gmtReservation: string
  reservationStart: string
}

/** Who buys from a tutor, and what for. */
export interface CustomerInfo {
  userName: string
  userPhone: string
  userWechat: string
  /** A key of `workYears`; 0 where nothing asks for it. */
  workYear: number
  targetIndustry: string
  targetPosition: string
  targetPositionJd: string
  /** They want to work in another field than they have studied. */
  ifInterdisciplinary?: Flag
  /** Whoever names no tutor wants one who lives abroad. */
  ifForeignTutor?: Flag
  /** The buyer's resume for all that is done; 0 for none. */
  submitCvId: number
  /** What the buyer wishes, or asks. */
  remark: string
}

/**
 * What somebody wants of a tutor. It is bought as an order of the house, whose `goodsId` this is: whether it is paid,
 * what was taken off and what went back stands there.
 */
export interface TutorOrder extends Stored {
  userId: number
  /** The number that the buyer's device has given it. Another device may have made the same one. */
  deviceNo?: string
  /** 0 for standard services: whoever does them is found when they are paid. */
  tutorId: number
  /** 0 standard services, 1 those of a tutor, 2 a text question. */
  serviceType: 0 | 1 | 2
  services: ChosenService[]
  customer: CustomerInfo
  /** Pictures of a question. */
  images: string[]
  /** Before subsidy and coupon, in yuan. */
  orderFee: number
  /** Whose link led the buyer here; 0 for nobody's. */
  shareUserId: number
  /** It is sold at the price of a first order. */
  ifFirstOrderDiscount: Flag
  /** It comes with something that was paid before, such as a project: the house pays all of it. */
  ifIncluded?: Flag
}

/** The two who see a paid service: nobody else does. */
export type Side = 'buyer' | 'tutor'

/** Something that has happened on the way of a service. */
export interface ServiceStep {
  gmt: string
  /** A key of `stepNames`. */
  what: 'paid' | 'opened' | 'answered' | 'booked' | 'agreed' | 'delivered' | 'returned' | 'done' | 'objected' | 'closed' | 'refunded'
  /** Whoever did it: nobody where it happened by itself. */
  by?: Side | 'staff'
  /** The time that was booked, or the number of the version. */
  value?: string
  /** What they said with it. */
  note?: string
}

/** One paid service, on which its buyer and its tutor work together. */
export interface ServiceItem extends Stored, Omit<ChosenService, 'serviceFrom'> {
  /** The `TutorOrder` that it belongs to. */
  orderId: number
  /** The buyer. */
  userId: number
  tutorId: number
  /** One of `itemStates`. */
  serviceStatus: ItemState
  /** The copy of the resume that the tutor works on, kept as it was when it was paid; 0 for none. */
  submitCvId: number
  /** The tutor's latest version of it, and of a letter. */
  tutorSubmitCvId: number
  tutorSendEmail: string
  /** When a revision is due, or a talk is over. */
  gmtEndService: string
  /** Both have agreed on the time of a talk. */
  ifTimeConfirmed: Flag
  /** Until when a question must be answered, and when its consultation closes by itself. */
  gmtAnswerUntil: string
  gmtAutoConfirmService: string
  question: string
  questionImages: string[]
  answerQuestion: string
  answerImages: string[]
  refuseReason: string
  /** What the buyer says against it, as long as the staff haven't decided. */
  objection?: string
  /** What went back to the buyer: in yuan, and as a part of what they had paid; and why. */
  refundFee?: number
  refundShare?: number
  refundReason?: string
  /** The oldest first. */
  steps: ServiceStep[]
}

/** What a tutor's work has come to so far. */
export interface TutorFigures {
  /** Orders, and services that were delivered. */
  orderNum: number
  serviceNum: number
  evaluationNum: number
  /** Stars on average; 0 without any. */
  evaluateAvg: number
  /** How many of a hundred are good ones: with four or five stars. */
  praise: number
  /** The house pays a tenth of what they do until they have had a few orders: of so many more. */
  remainNumber: number
}

/** What a tutor sells, and how, as lists and pages show it. */
export interface TutorRange {
  tutorServiceProvidedEntityList: Pick<ServiceOffer, 'serviceFrom' | 'serviceType' | 'serviceName'>[]
  /** They sell topics of their own beside the standard range. */
  ifProvidedCustom: boolean
  /** The house pays a part of what is shown. */
  ifDiscount: boolean
}

/** A tutor as lists show them. */
export interface ListedTutor extends TutorFigures, TutorRange, Pick<
  TutorInfo,
  'id' | 'tutorNameEn' | 'photo' | 'job' | 'fileName' | 'industry' | 'ifCertification' | 'ifFirstOrderDiscount'
> {
  /** Those of the standard range. */
  tutorServiceProvidedList: TutorRange['tutorServiceProvidedEntityList']
  /** What the cheapest of them costs, in yuan and before anything is taken off. */
  minServicePrice: number
}

/** An offer as its page shows it. */
export interface ShownOffer extends ServiceOffer {
  /** What the house says of such a service, where its tutor says nothing. */
  serviceDescribeDefault: string
}

/** From 4, where everybody begins, to 1: their share of a fee. */
export type TutorGrade = 1 | 2 | 3 | 4

/** A tutor with all that their page shows. */
export interface WholeTutor extends TutorInfo, TutorFigures, TutorRange {
  tutorServiceProvidedList: TutorRange['tutorServiceProvidedEntityList']
  tutorServiceProvidedEntityList: ShownOffer[]
  /** Those who ask in writing get so many messages after the answer, for this price. */
  tutorConsultService: { serviceId: number, consultNum: number, tutorServicePrice: number } | null
  ifProvidedConsult: boolean
  grade: TutorGrade
  /** Delivered revisions, talks and answers; what came to nothing, and what was refused. */
  serviceType0Num: number
  serviceType1Num: number
  serviceType2Num: number
  reassignmentNum: number
  refuseNum: number
  shareCoverImg: string
}

/** What older pages show beside it: how well they are rated, and how often they have done each standard service. */
export interface OlderFigures extends Record<'eidtChCvNum' | 'eidtEnCvNum' | 'careerPlanNum' | 'interviewNum', number> {
  avgScore: number
}

import type { All, Field, ListPage } from '.'
import type { CustomerInfo, ListedTutor, OlderFigures, ServiceOrder, TutorDetails, TutorEvaluation, TutorInfo, User } from '../records'
import type { OfferForm } from '../tutors/offers'
import type { TutorRateInfo } from '../tutors/rating'
import type { TutorProfileForm } from '../tutors/tutorForms'
import { aliases, bool, changesOf, flag, get, id, list, number, object, optional, paging, post, text, textUpTo } from '.'
import { tutorProfile } from '../tutors/tutorForms'

/** Filters of the tutor search. */
const search = {
  ...paging,
  ifJinXuanCheck: bool,
  ifBuTieCheck: bool,
  ifFirstOrderCheck: bool,
  ifCreateCheck: bool,
  minPrice: optional(number),
  maxPrice: optional(number),
  sort: optional(number),
  keyword: textUpTo(50),
}

const shortText = textUpTo(100)

/** The form to apply as a tutor. */
const application = {
  tutorName: shortText,
  tutorNameEn: shortText,
  phoneNumber: shortText,
  company: shortText,
  position: shortText,
  job: shortText,
}
export type TutorApplication = Record<keyof typeof application, string>

const customer = {
  userName: shortText,
  userPhone: shortText,
  userWechat: shortText,
  workYear: id,
  targetIndustry: shortText,
  targetPosition: shortText,
  targetPositionJd: textUpTo(3000),
  ifInterdisciplinary: flag,
  ifForeignTutor: flag,
  submitCvId: id,
  remark: textUpTo(5000),
} satisfies Record<keyof CustomerInfo, unknown>

/** The buyer's choices for one service. Some clients send all services and mark the chosen ones. */
const service = {
  id,
  ifChoose: optional(bool),
  userSubmitCvId: id,
  gmtReservation: textUpTo(10),
  reservationStart: textUpTo(5),
  originalLetter: optional(textUpTo(5000)),
}
const orderBase = {
  /** The order number that the buyer's device has generated. */
  outTradeNo: shortText,
  /** The price in yuan that the buyer saw, so that they aren't charged more. */
  orderFee: optional(number),
  shareUserId: id,
  userOrderRelateTutorEntity: object({ tutorId: id }),
}

/** An order of services, with or without a chosen tutor. */
export const order = {
  ...orderBase,
  tutorServiceProvidedList: list({ ...service, ifNeedExpedited: flag }),
  userOrderRelateInfoEntity: object(customer),
}
/** An order of standard services, whose `id` is their `serviceFixedId`. */
const standardOrder = {
  ...orderBase,
  couponsId: id,
  totalFee: optional(number),
  userOrderRelateServiceEntityList: list({ ...service, flag: bool, ifExpedited: flag }),
  userOrderRelateInfoEntity: object(customer),
}
const question = {
  ...orderBase,
  userOrderRelateServiceEntity: object({ question: textUpTo(2000) }),
  userOrderRelateImgEntityList: list({ imgUrl: text }),
}

/** The form for a tutor's service. */
const offer = {
  category: shortText,
  serviceName: shortText,
  extent: shortText,
  priceRule: shortText,
  price1: shortText,
  price2: shortText,
  price3: shortText,
  price4: shortText,
  expedited: shortText,
  serviceDescribe: textUpTo(500),
  preparation: textUpTo(500),
} satisfies Record<keyof OfferForm, unknown>

const profile = {
  ...(Object.fromEntries(tutorProfile.map(({ field }) => [field, shortText])) as Record<
    keyof TutorProfileForm,
    Field<string>
  >),
  introduction: text,
}

interface Industry { industryid: number, name: string }
interface SavedOrder { orderId: number }

/** The price of a standard service, with or without a chosen tutor. */
export interface StandardPrice { id: number, serviceId: number, serviceName: string, servicePrice: number }

/** Paging by rows: `pageSize` rows, beginning with `startRow`. */
const rows = { tutorId: id, pageSize: optional(number), startRow: optional(number) }

const tutorCalls = {
  'tutor/tmplmalindustrytutor/list': get().gives<Industry[]>(),
  'app/tutor/tmplmalindustrytutor/select': get().gives<{ list: Industry[] }>(),
  'app/tutor/tutorinfo/getTutorListHome': post({
    ...search,
    serviceId: id,
    serviceSonId: id,
    industry: id,
    // `serviceIds` and `industries` filter by several services or industries at once.
    serviceIds: list(id),
    industries: list(id),
  }).gives<{
    /** Whether no tutor matches the search, so that the list has similar tutors. */
    ifNear: boolean
    tutorInfo: ListPage<ListedTutor>
  }>(),
  'app/tutor/tutorinfo/getRecommendTutor': get().gives<{ tutorInfo: ListedTutor | null }>(),
  'app/tutor/tutorinfo/getRandomTutorEditorCvRelatePosition': get({ lang: flag }).gives<{ tutorInfo: ListedTutor[] }>(),
  'app/tutor/tutorinfo/getRandomTutorAiInterviewResult': get({ jobId: id }).gives<{ list: ListedTutor[] }>(),
  'app/tutor/tutorinfo/getRecommendTutorThree': get({ tutorId: id }).gives<{ list: ListedTutor[] }>(),
  'app/tutor/tutorinfo/getRecommendTutorList': get({ tutorId: id, categoryId: id, jobId: id }).gives<{
    tutorInfoList: (ListedTutor & OlderFigures)[]
  }>(),

  ...aliases(
    ['tutor/tutorinfo/v2/info', 'tutor/tutorinfo/v2/getTutorInfoAndProvidedServiceByTutorId'] as const,
    get({ tutorId: id }).gives<{ tutorInfo: TutorDetails }>(),
  ),
  'app/tutor/tutorinfo/info': get({ tutorId: id }).gives<{
    tutorInfo: TutorDetails & OlderFigures & { otherIndustry: string, serviceNames: string[] }
  }>(),
  ...aliases(
    ['tutor/tutorinfo/getTutorOrderNum', 'app/tutor/tutorinfo/getTutorOrderNum'] as const,
    get({ tutorId: id }).gives<{ count: number }>(),
  ),
  'app/tutor/tutorinfo/getTutorServiceNumAndCourseNum': get({ tutorId: id }).gives<{
    serviceNum: number
    courseNum: number
  }>(),
  'tutor/tutorevaluation/v2/list': get(rows).gives<{ evaluationNum: number, page: TutorEvaluation[] }>(),
  'app/tutor/tutorevaluation/list': get(rows).gives<{
    evaluationNum: number
    page: (TutorEvaluation & { orderServices: string[] })[]
  }>(),

  /**
   * `isFirstOrder`: whether the buyer gets this tutor's discount for a first order. `customer`: the buyer's details, to
   * fill the form with.
   */
  'app/tutor/userserviceorder/terms': get({ tutorId: id }).gives<{
    isFirstOrder: boolean
    customer: CustomerInfo
    /** The ids of the standard services that tutors abroad offer. */
    abroad: number[]
  }>(),
  'app/tutor/userserviceorder/v2/save': post(order).gives<SavedOrder>(),
  'app/tutor/userserviceorder/save': post(standardOrder).gives<SavedOrder>(),
  'app/tutor/userserviceorder/v2/saveCharServiceOrder': post(question).gives<SavedOrder>(),
  /** `totalFee` is the price in yuan that the buyer saw. */
  'app/tutor/userserviceorder/v2/updateUserServiceOrder': post({ id, totalFee: number, couponsId: id }),
  ...aliases(
    [
      'app/tutor/userserviceorder/v2/updateUserServiceOrderStatusZero',
      'tutor/userserviceorder/v2/updateUserServiceOrderStatusZero',
    ] as const,
    post({ id }),
  ),
  'tutor/userserviceorder/getTutorServiceByOrderId/:id': get().gives<{ userServiceOrder: ServiceOrder }>(),
  'app/tutor/userserviceorder/v2/getTutorServiceByOutTradeNo/:outTradeNo': get().gives<{ userServiceOrder: ServiceOrder }>(),

  'app/tutor/tutorinfo/update': post(changesOf({ photo: text, ...profile })),
  'app/tutor/tutorserviceprovided/save': post({ id, ...changesOf(offer) }),
  'app/tutor/tutorserviceprovided/delete/:id': post(),
  'app/tutor/tutorinfo/getTutorRateInfo': get().gives<{
    ifRate: boolean
    tutorInfo: TutorInfo | null
    tutorRateInfo: TutorRateInfo | null
    tutorRateInfoLast: TutorRateInfo | null
  }>(),

  // `formal`: whether the applicant also wants to sell services, and not only to teach lessons.
  'tutor/tutorinfoapply/checkIfSubmit/:userId?': get({ formal: bool }).gives<{
    ifSubmit: boolean
    user: User
    /** The application as the user filled it in before. */
    told?: TutorApplication
  }>(),
  'tutor/tutorinfoapply/tutorApplySubmit': post({ formal: bool, ...application }),

  // These calls are only used by clients outside this app.
  'tutor/tutorservicecategory/getServiceCategoryList': get().gives<{ list: { id: number, name: string }[] }>(),
  'tutor/tutorservicecategory/getServiceCategoryListByParentId/:id': get().gives<{
    list: { id: number, name: string }[]
  }>(),
  'app/tutor/tutorinfo/tutorListByScreen': post({
    ...search,
    serviceSelected: list(id),
    industrySelected: list(id),
  }).gives<{ page: ListPage<ListedTutor> }>(),
  'tutor/tutorinfo/createThumbnail': post({ id }).gives<{ shareCoverImg: string }>(),
  'app/tutor/tutorserviceitem/getDefaultServiceList': get().gives<{ tutorServiceItemEntityList: StandardPrice[] }>(),
  'app/tutor/tutorserviceitem/getTutorServiceListByTutorId': get({ tutorId: id }).gives<{
    tutorServiceItemEntityList: StandardPrice[]
  }>(),
}
export default tutorCalls

declare module '.' {
  interface Calls extends All<typeof tutorCalls> {}
}

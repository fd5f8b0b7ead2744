import type { All, Field, ListPage } from '.'
import type { CustomerInfo, ListedTutor, OlderFigures, ServiceOrder, TutorEvaluation, TutorInfo, User, WholeTutor } from '../records'
import type { TutorProfileForm } from '../tutors/application'
import type { OfferForm } from '../tutors/offers'
import type { TutorRateInfo } from '../tutors/rating'
import { changesOf, each, flag, get, id, list, number, object, optional, paging, post, text, textUpTo, yes } from '.'
import { tutorProfile } from '../tutors/application'

/** What tutors are looked for by. */
const search = {
  ...paging,
  ifJinXuanCheck: yes,
  ifBuTieCheck: yes,
  ifFirstOrderCheck: yes,
  ifCreateCheck: yes,
  minPrice: optional(number),
  maxPrice: optional(number),
  sort: optional(number),
  keyword: textUpTo(50),
}

const line = textUpTo(100)

/** Whoever wants to teach says who they are. */
const application = { tutorName: line, tutorNameEn: line, phoneNumber: line, company: line, position: line, job: line }
export type TutorApplication = Record<keyof typeof application, string>

const customer = {
  userName: line,
  userPhone: line,
  userWechat: line,
  workYear: id,
  targetIndustry: line,
  targetPosition: line,
  targetPositionJd: textUpTo(3000),
  ifInterdisciplinary: flag,
  ifForeignTutor: flag,
  submitCvId: id,
  remark: textUpTo(5000),
} satisfies Record<keyof CustomerInfo, unknown>

/** What is wanted of one service. Some pages send all there are, and say which are chosen. */
const service = {
  id,
  ifChoose: optional(yes),
  userSubmitCvId: id,
  gmtReservation: textUpTo(10),
  reservationStart: textUpTo(5),
  originalLetter: optional(textUpTo(5000)),
}
const wish = {
  /** The number that the buyer's device has given the order. */
  outTradeNo: line,
  /** What the buyer saw as the price, in yuan: nobody pays more. */
  orderFee: optional(number),
  shareUserId: id,
  userOrderRelateTutorEntity: object({ tutorId: id }),
}

/** An order of services, for a tutor or for any. */
export const order = {
  ...wish,
  tutorServiceProvidedList: list({ ...service, ifNeedExpedited: flag }),
  userOrderRelateInfoEntity: object(customer),
}
/** The same by the numbers of the standard range. */
const standardOrder = {
  ...wish,
  couponsId: id,
  totalFee: optional(number),
  userOrderRelateServiceEntityList: list({ ...service, flag: yes, ifExpedited: flag }),
  userOrderRelateInfoEntity: object(customer),
}
const question = {
  ...wish,
  userOrderRelateServiceEntity: object({ question: textUpTo(2000) }),
  userOrderRelateImgEntityList: list({ imgUrl: text }),
}

/** The form in which a tutor tells of a service. */
const offer = {
  category: line,
  serviceName: line,
  extent: line,
  priceRule: line,
  price1: line,
  price2: line,
  price3: line,
  price4: line,
  expedited: line,
  serviceDescribe: textUpTo(500),
  preparation: textUpTo(500),
} satisfies Record<keyof OfferForm, unknown>

const profile = {
  ...(Object.fromEntries(tutorProfile.map(({ field }) => [field, line])) as Record<
    keyof TutorProfileForm,
    Field<string>
  >),
  introduction: text,
}

interface Industry { industryid: number, name: string }
interface Saved { orderId: number }

/** What one service of the standard range costs, with a tutor or without. */
export interface StandardPrice { id: number, serviceId: number, serviceName: string, servicePrice: number }

/** So many from `startRow` on. */
const rows = { tutorId: id, pageSize: optional(number), startRow: optional(number) }

const tutorCalls = {
  'tutor/tmplmalindustrytutor/list': get().gives<Industry[]>(),
  'app/tutor/tmplmalindustrytutor/select': get().gives<{ list: Industry[] }>(),
  'app/tutor/tutorinfo/getTutorListHome': post({
    ...search,
    serviceId: id,
    serviceSonId: id,
    industry: id,
    // More than one of them.
    serviceIds: list(id),
    industries: list(id),
  }).gives<{
    /** Nobody answers the search, and these come close. */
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

  ...each(
    ['tutor/tutorinfo/v2/info', 'tutor/tutorinfo/v2/getTutorInfoAndProvidedServiceByTutorId'] as const,
    get({ tutorId: id }).gives<{ tutorInfo: WholeTutor }>(),
  ),
  'app/tutor/tutorinfo/info': get({ tutorId: id }).gives<{
    tutorInfo: WholeTutor & OlderFigures & { otherIndustry: string, serviceNames: string[] }
  }>(),
  ...each(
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

  /** Whether it is this buyer's first order, and what they have told before: nobody types it twice. */
  'app/tutor/userserviceorder/terms': get({ tutorId: id }).gives<{
    isFirstOrder: boolean
    customer: CustomerInfo
    /** Standard services that tutors abroad do. */
    abroad: number[]
  }>(),
  'app/tutor/userserviceorder/v2/save': post(order).gives<Saved>(),
  'app/tutor/userserviceorder/save': post(standardOrder).gives<Saved>(),
  'app/tutor/userserviceorder/v2/saveCharServiceOrder': post(question).gives<Saved>(),
  /** What the buyer saw is in yuan. */
  'app/tutor/userserviceorder/v2/updateUserServiceOrder': post({ id, totalFee: number, couponsId: id }),
  ...each(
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

  // Whoever wants to sell, too, says that it is `formal`.
  'tutor/tutorinfoapply/checkIfSubmit/:userId?': get({ formal: yes }).gives<{
    ifSubmit: boolean
    user: User
    /** What they have told before. */
    told?: TutorApplication
  }>(),
  'tutor/tutorinfoapply/tutorApplySubmit': post({ formal: yes, ...application }),

  // Only callers outside this app send these.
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

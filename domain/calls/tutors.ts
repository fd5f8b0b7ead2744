import type { All, Field, ListPage } from '.'
import type { CustomerInfo, ListedTutor, ServiceOffer, ShownEvaluation, ShownOrder, ShownTutorOrder, TutorInfo, User, WholeTutor } from '../records'
import type { TutorProfileForm } from '../tutors/application'
import type { OfferForm } from '../tutors/offers'
import type { TutorRateInfo } from '../tutors/rating'
import { each, flag, get, id, list, number, object, optional, paging, post, text, textUpTo, yes } from '.'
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
const customer = {
  userName: line,
  userPhone: line,
  userWechat: line,
  workYear: id,
  targetIndustry: line,
  targetPosition: line,
  targetPositionJd: textUpTo(3000),
  submitCvId: id,
  remark: textUpTo(1000),
} satisfies Record<keyof CustomerInfo, unknown>

/** What is wanted, and what the buyer saw as the price in yuan: nobody pays another one. */
export const order = {
  /** 0 for standard services. */
  tutorId: id,
  services: list({
    serviceId: id,
    ifExpedited: flag,
    userSubmitCvId: id,
    gmtReservation: textUpTo(10),
    reservationStart: textUpTo(5),
  }),
  customer: object(customer),
  orderFee: number,
  shareUserId: id,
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

interface Saved { orderId: number }

interface Said { evaluationNum: number, page: ListPage<ShownEvaluation> }

const tutorCalls = {
  'tutor/tutorservicecategory/getServiceCategoryList': get().gives<{ list: { id: number, name: string }[] }>(),
  'tutor/tutorservicecategory/getServiceCategoryListByParentId/:id': get().gives<{
    list: { id: number, name: string }[]
  }>(),
  ...each(
    ['tutor/tmplmalindustrytutor/list', 'app/tutor/tmplmalindustrytutor/select'] as const,
    get().gives<{ list: { industryid: number, name: string }[] }>(),
  ),
  'app/tutor/tutorinfo/getTutorListHome': post({ ...search, serviceId: id, serviceSonId: id, industry: id }).gives<{
    tutorInfo: ListPage<ListedTutor>
  }>(),
  'app/tutor/tutorinfo/tutorListByScreen': post({
    ...search,
    serviceSelected: list(id),
    industrySelected: list(id),
  }).gives<{ page: ListPage<ListedTutor> }>(),
  'app/tutor/tutorinfo/getRecommendTutor': get().gives<{ tutorInfo: ListedTutor | null }>(),
  'app/tutor/tutorinfo/getRandomTutorEditorCvRelatePosition': get({ jobName: textUpTo(50) }).gives<{ tutorInfo: ListedTutor[] }>(),
  'app/tutor/tutorinfo/getRandomTutorAiInterviewResult': get({ jobId: id }).gives<{ list: ListedTutor[] }>(),
  'app/tutor/tutorinfo/getRecommendTutorThree': get({ tutorId: id }).gives<{ list: ListedTutor[] }>(),
  'app/tutor/tutorinfo/getRecommendTutorList': get({ tutorId: id, categoryId: id }).gives<{ list: ListedTutor[] }>(),

  ...each(
    [
      'tutor/tutorinfo/v2/info',
      'app/tutor/tutorinfo/info',
      'tutor/tutorinfo/v2/getTutorInfoAndProvidedServiceByTutorId',
    ] as const,
    get({ tutorId: id }).gives<{ tutorInfo: WholeTutor }>(),
  ),
  ...each(
    ['tutor/tutorinfo/getTutorOrderNum', 'app/tutor/tutorinfo/getTutorOrderNum'] as const,
    get({ tutorId: id }).gives<{ count: number }>(),
  ),
  'app/tutor/tutorinfo/getTutorServiceNumAndCourseNum': get({ tutorId: id }).gives<{
    serviceNum: number
    courseNum: number
  }>(),
  'tutor/tutorinfo/createThumbnail': post({ id }).gives<{ shareCoverImg: string }>(),
  ...each(
    ['tutor/tutorevaluation/v2/list', 'app/tutor/tutorevaluation/list'] as const,
    get({ ...paging, tutorId: id }).gives<Said>(),
  ),
  'app/tutor/tutorserviceitem/getDefaultServiceList': get().gives<{ tutorServiceItemEntityList: ServiceOffer[] }>(),
  'app/tutor/tutorserviceitem/getTutorServiceListByTutorId': get({ tutorId: id }).gives<{
    tutorServiceItemEntityList: ServiceOffer[]
  }>(),

  /** Whether it is this buyer's first order, and what they have told before: nobody types it twice. */
  'app/tutor/userserviceorder/terms': get({ tutorId: id }).gives<{
    isFirstOrder: boolean
    customer: CustomerInfo
  }>(),
  ...each(
    ['app/tutor/userserviceorder/v2/save', 'app/tutor/userserviceorder/save'] as const,
    post(order).gives<Saved>(),
  ),
  'app/tutor/userserviceorder/v2/saveCharServiceOrder': post({
    tutorId: id,
    question: textUpTo(2000),
    images: list(text),
    orderFee: number,
    shareUserId: id,
  }).gives<Saved>(),
  /** What the buyer saw is in yuan. */
  'app/tutor/userserviceorder/v2/updateUserServiceOrder': post({ id, totalFee: number, couponsId: id }).gives<{
    orderInfo: ShownOrder
  }>(),
  ...each(
    [
      'app/tutor/userserviceorder/v2/updateUserServiceOrderStatusZero',
      'tutor/userserviceorder/v2/updateUserServiceOrderStatusZero',
    ] as const,
    post({ id }),
  ),
  'tutor/userserviceorder/getTutorServiceByOrderId/:id': get().gives<{ userServiceOrder: ShownTutorOrder }>(),
  'app/tutor/userserviceorder/v2/getTutorServiceByOutTradeNo/:id': get().gives<{ userServiceOrder: ShownTutorOrder }>(),

  'app/tutor/tutorinfo/update': post({ photo: text, ...profile }),
  'app/tutor/tutorserviceprovided/save': post({ id, ...offer }),
  'app/tutor/tutorserviceprovided/delete/:id': post(),
  'app/tutor/tutorinfo/getTutorRateInfo': get().gives<{
    tutorInfo: TutorInfo | null
    tutorRateInfo: TutorRateInfo | null
    tutorRateInfoLast: TutorRateInfo | null
  }>(),

  'tutor/tutorinfoapply/checkIfSubmit': get().gives<{ ifSubmit: boolean, user: User }>(),
  'tutor/tutorinfoapply/tutorApplySubmit': post({
    tutorName: line,
    tutorNameEn: line,
    phoneNumber: line,
    company: line,
    position: line,
    job: line,
  }),
}
export default tutorCalls

declare module '.' {
  interface Calls extends All<typeof tutorCalls> {}
}

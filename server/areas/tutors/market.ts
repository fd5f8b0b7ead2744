/*
 * Answers the requests that list, search, recommend and show tutors, along with their evaluations
 * and prices. The list calls turn the body into a wish and leave the choice to `found`, which
 * ranks by the user's aim or runs a plain search, before the result is cut into pages.
 * Recommendations run from `aimOf` or `aimLike` through `helping`, which joins a ranking with a
 * set of ids. The detail pages go through `whole`, so they share one refusal for a tutor who can't
 * be shown.
 */
import type { ServiceOffer, User } from '@domain/records'
import type { Area } from '../../api'
import type { Aim, TutorWish } from '../../services/tutors/market'
import { jobs } from '@domain/tables/jobs'
import { basePrice } from '@domain/tutors/fees'
import { serviceCategories, serviceKinds, standardOffers, tutorIndustries } from '@domain/tutors/services'
import { paginate } from '../../pagination'
import { Refusal } from '../../refusals'
import { wantedIndustry } from '../../services/jobs/match'

/**
 * Object keys are text, so each id is turned back into a number. The lookup by parent category
 * needs that, because a `Set` of numbers doesn't contain '3' when it contains 3.
 */
const named = (table: Record<number, string>) => Object.entries(table).map(([id, name]) => ({ id: Number(id), name }))
/**
 * Drops zeros: `some(0, 4, 7)` gives [4, 7], and `some(0)` gives an empty list. An undefined id
 * goes too, since `undefined > 0` is false.
 */
const some = (...ids: number[]) => ids.filter(id => id > 0)

/** Finding a tutor, and all that everybody may know of one. */
export const tutorMarket: Area = ({ get, guest }, services) => {
  const { courses, tutorMarket, shownTutors, tutors, tutorSales, users } = services
  guest.get('tutor/tutorservicecategory/getServiceCategoryList', () => ({ list: named(serviceCategories) }))
  guest.get('tutor/tutorservicecategory/getServiceCategoryListByParentId/:id', ({ params }) => {
    // The id in the path is text, so it is converted before it is matched with the numeric
    // `categoryId`.
    const offers = tutorMarket.offers.find({ categoryId: Number(params.id), serviceFrom: 0 })
    const kinds = new Set(offers.map(({ serviceFixedId }) => serviceFixedId))
    return { list: named(serviceKinds).filter(({ id }) => kinds.has(id)) }
  })
  guest.get('tutor/tmplmalindustrytutor/list', () => tutorIndustries)
  guest.get('app/tutor/tmplmalindustrytutor/select', () => ({ list: tutorIndustries }))

  /** Whoever looks for nothing special sees first who knows the work that they want. */
  const found = (user: User | undefined, wish: TutorWish) =>
    !wish.keyword && (wish.sort ?? 1) === 1
      ? { tutors: tutorMarket.advising(aimOf(user), wish), ifNear: false }
      : tutorMarket.search(wish)
  guest.post('app/tutor/tutorinfo/getTutorListHome', ({ user, body }) => {
    // The single and the plural fields are merged into one list. These lists stand after `...body`
    // so that they win over fields of the same name in it.
    const { tutors, ifNear } = found(user, {
      ...body,
      categories: some(body.serviceId, ...body.serviceIds),
      industries: some(body.industry, ...body.industries),
      serviceFixedIds: some(body.serviceSonId),
    })
    return { ifNear, tutorInfo: paginate(tutors, body) }
  })
  // Here services go by their number in the standard range.
  guest.post('app/tutor/tutorinfo/tutorListByScreen', ({ user, body }) => ({
    page: paginate(found(user, {
      ...body,
      serviceFixedIds: some(...body.serviceSelected),
      industries: some(...body.industrySelected),
    }).tutors, body),
  }))

  // An unknown id gives undefined, which makes `aimOf` use its default '' and so fall back to the
  // user's own wishes.
  const jobName = (jobId: number) => jobs.find(({ id }) => id === jobId)?.nameThree
  /** Whoever knows the wanted work from their own can say most about it. */
  function aimOf(user?: User, job = ''): Aim {
    const wishes = user && users.jobInfo(user)
    // A given job stands alone, without an industry. Otherwise the stated preference goes before
    // the target job, and 'a,b' becomes two jobs. With neither, `split` returns a list with one
    // empty text, not an empty list.
    return job ? { jobs: [job] } : { jobs: (wishes?.preferenceJob || user?.targetJob || '').split(','), industry: wantedIndustry(wishes) }
  }
  /**
   * Who offers a kind of service, or any, to somebody else. Nobody has looked for that kind: the price is the lowest of
   * all that they offer.
   */
  function helping(user: User | undefined, aim: Aim, categoryId = 0, ...serviceFixedIds: number[]) {
    // Undefined for a guest or for somebody who is no tutor; the comparison below then removes
    // nobody.
    const own = user && tutors.of(user)?.id
    const found = tutorMarket.search({ categories: some(categoryId), serviceFixedIds }).tutors
    const offering = new Set(found.map(({ id }) => id))
    // The search decides who may appear, and `advising` in which order. The order of `found` is
    // lost in the set.
    return tutorMarket.advising(aim).filter(({ id }) => id !== own && offering.has(id))
  }
  // Nobody may be left, and null keeps the field in the JSON, where undefined would be dropped.
  get('app/tutor/tutorinfo/getRecommendTutor', ({ user }) => ({ tutorInfo: helping(user, aimOf(user))[0] ?? null }))
  // Not everybody who revises English resumes takes Chinese ones.
  get('app/tutor/tutorinfo/getRandomTutorEditorCvRelatePosition', ({ user, query: { lang } }) =>
    ({ tutorInfo: helping(user, aimOf(user), 111, lang ? 2 : 1).slice(0, 3) }))
  get('app/tutor/tutorinfo/getRandomTutorAiInterviewResult', ({ user, query: { jobId } }) => {
    return { list: helping(user, aimOf(user, jobName(jobId)), 444).slice(0, 3) }
  })

  // The like of the one that is looked at comes first.
  function recommended(user: User | undefined, tutorId: number, categoryId = 0, jobId = 0) {
    const tutor = tutors.get(tutorId)
    // If the tutor isn't found, the job decides, and without a known job the user's own wishes.
    const aim = tutor ? tutorMarket.aimLike(tutor) : aimOf(user, jobName(jobId))
    // The tutor looked at is taken out before the cut to three, so that they don't use up a place.
    return helping(user, aim, categoryId).filter(({ id }) => id !== tutorId).slice(0, 3)
  }
  guest.get('app/tutor/tutorinfo/getRecommendTutorThree', ({ user, query }) => ({ list: recommended(user, query.tutorId) }))
  guest.get('app/tutor/tutorinfo/getRecommendTutorList', ({ user, query }) => {
    const found = recommended(user, query.tutorId, query.categoryId, query.jobId)
    return { tutorInfoList: found.map(tutor => ({ ...tutor, ...shownTutors.older(tutor) })) }
  })

  function whole({ tutorId }: { tutorId: number }) {
    const tutorInfo = shownTutors.whole(tutorId)
    // Refusing here lets the callers read fields of `tutorInfo` without a check of their own.
    if (!tutorInfo)
      throw new Refusal('导师不存在或暂不接单', 404)
    return { tutorInfo }
  }
  for (const path of ['tutor/tutorinfo/v2/info', 'tutor/tutorinfo/v2/getTutorInfoAndProvidedServiceByTutorId'] as const)
    guest.get(path, ({ query }) => whole(query))
  guest.get('app/tutor/tutorinfo/info', ({ query }) => {
    const { tutorInfo } = whole(query)
    const serviceNames = tutorInfo.tutorServiceProvidedList.map(({ serviceName }) => serviceName)
    // Later spreads win, so what `older` returns replaces fields of the same name in the profile.
    return { tutorInfo: { ...tutorInfo, ...shownTutors.older(tutorInfo), serviceNames, otherIndustry: '' } }
  })
  for (const path of ['tutor/tutorinfo/getTutorOrderNum', 'app/tutor/tutorinfo/getTutorOrderNum'] as const)
    guest.get(path, ({ query }) => ({ count: tutorMarket.figuresOf({ id: query.tutorId }).orderNum }))
  guest.get('app/tutor/tutorinfo/getTutorServiceNumAndCourseNum', ({ query }) => ({
    serviceNum: tutorMarket.offers.count({ tutorId: query.tutorId }),
    courseNum: courses.byTutor(query.tutorId).length,
  }))
  guest.post('tutor/tutorinfo/createThumbnail', ({ body }) => ({ shareCoverImg: whole({ tutorId: body.id }).tutorInfo.shareCoverImg }))
  guest.get('tutor/tutorevaluation/v2/list', ({ query }) => shownTutors.said(query))
  guest.get('app/tutor/tutorevaluation/list', ({ query }) => {
    const { evaluationNum, page } = shownTutors.said(query)
    return { evaluationNum, page: page.map(one => ({ ...one, orderServices: [one.serviceName] })) }
  })

  const priced = (offers: ServiceOffer[]) => ({
    tutorServiceItemEntityList: offers.map((offer) => {
      // Both `id` and `serviceId` carry the number in the standard range, not the id of the stored
      // offer.
      const { serviceFixedId: id, serviceName } = offer
      return { id, serviceId: id, serviceName, servicePrice: basePrice(offer) }
    }),
  })
  guest.get('app/tutor/tutorserviceitem/getDefaultServiceList', () => priced(standardOffers))
  guest.get('app/tutor/tutorserviceitem/getTutorServiceListByTutorId', ({ query }) => priced(tutorSales.standardOf(query.tutorId)))
}

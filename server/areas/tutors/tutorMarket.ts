/*
 * Serves the tutor search, the recommendations and the public pages of tutors. Search bodies
 * become a `TutorSearch`, and `findTutors` either ranks by the user's job goal or passes the
 * search on; paging comes last. Recommendations start with a goal, from a job, a similar tutor or
 * the user's preferences, and `offering` narrows the ranked tutors to those with a matching
 * service. Profile pages and the thumbnail share `tutorPage`, which refuses tutors who can't be
 * shown.
 */
import type { ServiceOffer, User } from '@domain/records'
import type { Area } from '../../api'
import type { JobGoal, TutorSearch } from '../../services/tutors/tutorMarket'
import { jobs } from '@domain/tables/jobs'
import { basePrice } from '@domain/tutors/fees'
import { categoryIds, standardIds } from '@domain/tutors/serviceIds'
import { serviceCategories, serviceKinds, standardOffers, tutorIndustries } from '@domain/tutors/services'
import { Refusal } from '../../refusals'
import { wantedIndustry } from '../../services/jobs/match'
import { paginate } from '../../utils/pagination'

/**
 * `Object.entries` returns the ids as text. They are converted because the category lookup tests
 * them against a `Set` of numbers, which would never match text.
 */
const idsAndNames = (table: Record<number, string>) =>
  Object.entries(table).map(([id, name]) => ({ id: Number(id), name }))
/** Leaves out 0, which means that nothing was chosen. */
const chosen = (...ids: number[]) => ids.filter(id => id > 0)

/** The tutor search, and the public data of tutors. */
export const tutorMarket: Area = ({ get, guest }, services) => {
  const { courses, tutorMarket, shownTutors, tutors, tutorSales, users } = services
  guest.get('tutor/tutorservicecategory/getServiceCategoryList', () => ({ list: idsAndNames(serviceCategories) }))
  guest.get('tutor/tutorservicecategory/getServiceCategoryListByParentId/:id', ({ params }) => {
    // `params.id` is text and `categoryId` a number, hence the conversion.
    const offers = tutorMarket.offers.find({ categoryId: Number(params.id), serviceFrom: 0 })
    // Several tutors can offer the same kind, and the `Set` reduces them to one entry. The names
    // then come in the order of `serviceKinds`, not of the offers.
    const kinds = new Set(offers.map(({ serviceFixedId }) => serviceFixedId))
    return { list: idsAndNames(serviceKinds).filter(({ id }) => kinds.has(id)) }
  })
  guest.get('tutor/tmplmalindustrytutor/list', () => tutorIndustries)
  guest.get('app/tutor/tmplmalindustrytutor/select', () => ({ list: tutorIndustries }))

  /** Without a keyword or a sort order, tutors with experience in the user's wanted job come first. */
  const findTutors = (user: User | undefined, search: TutorSearch) =>
    !search.keyword && (search.sort ?? 1) === 1
      ? { tutors: tutorMarket.experiencedFirst(goalOf(user), search), ifNear: false }
      : tutorMarket.search(search)
  guest.post('app/tutor/tutorinfo/getTutorListHome', ({ user, body }) => {
    // One chosen id and a list of ids end up in the same filter: `serviceId` 0 with `serviceIds`
    // [2, 5] gives [2, 5]. The filters follow `...body`, so they replace fields of the same name.
    const { tutors, ifNear } = findTutors(user, {
      ...body,
      categories: chosen(body.serviceId, ...body.serviceIds),
      industries: chosen(body.industry, ...body.industries),
      serviceFixedIds: chosen(body.serviceSonId),
    })
    // Pages are cut from the ranked list; cutting earlier would rank each page by itself.
    return { ifNear, tutorInfo: paginate(tutors, body) }
  })
  // This call selects services by their `serviceFixedId`.
  guest.post('app/tutor/tutorinfo/tutorListByScreen', ({ user, body }) => ({
    page: paginate(findTutors(user, {
      ...body,
      serviceFixedIds: chosen(...body.serviceSelected),
      industries: chosen(...body.industrySelected),
    }).tutors, body),
  }))

  // For an id that isn't in the table this is undefined, so the `job = ''` default of `goalOf`
  // applies and the user's preferences count.
  const jobName = (jobId: number) => jobs.find(({ id }) => id === jobId)?.nameThree
  /** The jobs that recommended tutors should know: the given one, or else those that the user wants. */
  function goalOf(user?: User, job = ''): JobGoal {
    const preferences = user && users.jobInfo(user)
    // `||` also skips an empty preference, so the target job is used then. 'a,b' becomes ['a',
    // 'b'], but a guest without a job gets [''], a list with one empty name. A given job comes
    // without an industry.
    return job ? { jobs: [job] } : { jobs: (preferences?.preferenceJob || user?.targetJob || '').split(','), industry: wantedIndustry(preferences) }
  }
  /**
   * Tutors who offer a certain kind of service, or any kind, without the user themselves. Each tutor is shown with the
   * lowest price of all their services.
   */
  function offering(user: User | undefined, goal: JobGoal, categoryId = 0, ...serviceFixedIds: number[]) {
    // Guests and users who aren't tutors have no id here, and `id !== undefined` then lets
    // everybody through.
    const ownTutorId = user && tutors.of(user)?.id
    // A `categoryId` of 0 turns into an empty list, which asks for any category.
    const found = tutorMarket.search({ categories: chosen(categoryId), serviceFixedIds }).tutors
    const ids = new Set(found.map(({ id }) => id))
    // The goal is ranked without the search, which is why prices cover all services. The ids from
    // the search then only filter, and the ranking keeps its order.
    return tutorMarket.experiencedFirst(goal).filter(({ id }) => id !== ownTutorId && ids.has(id))
  }
  // With no match, index 0 is undefined. Null is sent instead, since JSON leaves out undefined
  // fields.
  get('app/tutor/tutorinfo/getRecommendTutor', ({ user }) => ({ tutorInfo: offering(user, goalOf(user))[0] ?? null }))
  // Some tutors revise resumes in only one language.
  get('app/tutor/tutorinfo/getRandomTutorEditorCvRelatePosition', ({ user, query: { lang } }) => {
    const serviceFixedId = lang ? standardIds.englishResume : standardIds.chineseResume
    return { tutorInfo: offering(user, goalOf(user), categoryIds.resumes, serviceFixedId).slice(0, 3) }
  })
  get('app/tutor/tutorinfo/getRandomTutorAiInterviewResult', ({ user, query: { jobId } }) => {
    // An unknown `jobId` doesn't fail: the user's own goal takes its place.
    return { list: offering(user, goalOf(user, jobName(jobId)), categoryIds.interviews).slice(0, 3) }
  })

  /** Up to three tutors who are similar to the given one, or who fit the job. */
  function recommended(user: User | undefined, tutorId: number, categoryId = 0, jobId = 0) {
    const tutor = tutors.get(tutorId)
    // A tutor who is found outweighs `jobId`, which then has no effect.
    const goal = tutor ? tutorMarket.goalLike(tutor) : goalOf(user, jobName(jobId))
    // Filtering comes before `slice`: with four matches that include the given tutor, three others
    // are still shown.
    return offering(user, goal, categoryId).filter(({ id }) => id !== tutorId).slice(0, 3)
  }
  guest.get('app/tutor/tutorinfo/getRecommendTutorThree', ({ user, query }) => ({ list: recommended(user, query.tutorId) }))
  guest.get('app/tutor/tutorinfo/getRecommendTutorList', ({ user, query }) => {
    const found = recommended(user, query.tutorId, query.categoryId, query.jobId)
    return { tutorInfoList: found.map(tutor => ({ ...tutor, ...shownTutors.olderFigures(tutor) })) }
  })

  function tutorPage({ tutorId }: { tutorId: number }) {
    const tutorInfo = shownTutors.profile(tutorId)
    // Turns a missing profile into a 404, so the routes below can use `tutorInfo` directly.
    if (!tutorInfo)
      throw new Refusal('导师不存在或暂不接单', 404)
    return { tutorInfo }
  }
  for (const path of ['tutor/tutorinfo/v2/info', 'tutor/tutorinfo/v2/getTutorInfoAndProvidedServiceByTutorId'] as const)
    guest.get(path, ({ query }) => tutorPage(query))
  guest.get('app/tutor/tutorinfo/info', ({ query }) => {
    const { tutorInfo } = tutorPage(query)
    const serviceNames = tutorInfo.tutorServiceProvidedList.map(({ serviceName }) => serviceName)
    // `olderFigures` is spread after the profile, so its values win where both have a field.
    return { tutorInfo: { ...tutorInfo, ...shownTutors.olderFigures(tutorInfo), serviceNames, otherIndustry: '' } }
  })
  for (const path of ['tutor/tutorinfo/getTutorOrderNum', 'app/tutor/tutorinfo/getTutorOrderNum'] as const)
    guest.get(path, ({ query }) => ({ count: tutorMarket.figuresOf({ id: query.tutorId }).orderNum }))
  guest.get('app/tutor/tutorinfo/getTutorServiceNumAndCourseNum', ({ query }) => ({
    serviceNum: tutorMarket.offers.count({ tutorId: query.tutorId }),
    courseNum: courses.byTutor(query.tutorId).length,
  }))
  guest.post('tutor/tutorinfo/createThumbnail', ({ body }) => ({ shareCoverImg: tutorPage({ tutorId: body.id }).tutorInfo.shareCoverImg }))
  guest.get('tutor/tutorevaluation/v2/list', ({ query }) => shownTutors.evaluationsOf(query))
  guest.get('app/tutor/tutorevaluation/list', ({ query }) => {
    const { evaluationNum, page } = shownTutors.evaluationsOf(query)
    // This route returns the service name as a list with one entry, next to the fields of the
    // evaluation itself.
    return { evaluationNum, page: page.map(evaluation => ({ ...evaluation, orderServices: [evaluation.serviceName] })) }
  })

  const priceList = (offers: ServiceOffer[]) => ({
    tutorServiceItemEntityList: offers.map((offer) => {
      // The standard number is sent under two names. The order form that uses this list sends it
      // back as `id`, not the id of a stored offer.
      const { serviceFixedId: id, serviceName } = offer
      return { id, serviceId: id, serviceName, servicePrice: basePrice(offer) }
    }),
  })
  guest.get('app/tutor/tutorserviceitem/getDefaultServiceList', () => priceList(standardOffers))
  guest.get('app/tutor/tutorserviceitem/getTutorServiceListByTutorId', ({ query }) => priceList(tutorSales.standardOf(query.tutorId)))
}

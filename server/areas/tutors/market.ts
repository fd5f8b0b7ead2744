import type { User } from '@domain/records'
import type { Area } from '../../api'
import type { Aim } from '../../services/tutors/market'
import { jobs } from '@domain/tables/jobs'
import { serviceCategories, serviceKinds, standardOffers, tutorIndustries } from '@domain/tutors/services'
import { paged } from '../../listPage'
import { Refusal } from '../../refusals'
import { wantedIndustry } from '../../services/jobs/match'

const named = (table: Record<number, string>) => Object.entries(table).map(([id, name]) => ({ id: Number(id), name }))
const some = (...ids: number[]) => ids.filter(id => id > 0)

/** Finding a tutor, and all that everybody may know of one. */
export const tutorMarket: Area = ({ get, post, guest }, { courses, evaluations, market, tutors, users }) => {
  guest.get('tutor/tutorservicecategory/getServiceCategoryList', () => ({ list: named(serviceCategories) }))
  guest.get('tutor/tutorservicecategory/getServiceCategoryListByParentId/:id', ({ params }) => {
    const kinds = new Set(
      market.offers.find({ categoryId: Number(params.id), serviceFrom: 0 }).map(({ serviceFixedId }) => serviceFixedId),
    )
    return { list: named(serviceKinds).filter(({ id }) => kinds.has(id)) }
  })
  for (const path of ['tutor/tmplmalindustrytutor/list', 'app/tutor/tmplmalindustrytutor/select'] as const)
    guest.get(path, () => ({ list: tutorIndustries }))

  guest.post('app/tutor/tutorinfo/getTutorListHome', ({ body }) => {
    const found = market.search({
      ...body,
      categories: some(body.serviceId),
      industries: some(body.industry),
      serviceFixedId: some(body.serviceSonId)[0],
    })
    return { tutorInfo: paged(found, body) }
  })
  guest.post('app/tutor/tutorinfo/tutorListByScreen', ({ user, body }) => {
    const wish = { ...body, categories: some(...body.serviceSelected), industries: some(...body.industrySelected) }
    const isOpen = !body.keyword && (body.sort ?? 1) === 1
    return { page: paged(isOpen ? market.advising(aimOf(user), wish) : market.search(wish), body) }
  })

  /** Whoever knows the wanted work from their own can say most about it. */
  function aimOf(user?: User, job = ''): Aim {
    const wishes = user && users.jobInfo(user)
    return job ? { jobs: [job] } : { jobs: (wishes?.preferenceJob || user?.targetJob || '').split(','), industry: wantedIndustry(wishes) }
  }
  get('app/tutor/tutorinfo/getRecommendTutor', ({ user }) => {
    const own = tutors.of(user)?.id
    return { tutorInfo: market.advising(aimOf(user)).find(({ id }) => id !== own) ?? null }
  })
  get('app/tutor/tutorinfo/getRandomTutorEditorCvRelatePosition', ({ user, query: { jobName } }) =>
    ({ tutorInfo: market.advising(aimOf(user, jobName), { categories: [111] }).slice(0, 3) }))
  get('app/tutor/tutorinfo/getRandomTutorAiInterviewResult', ({ user, query: { jobId } }) => {
    const job = jobs.find(({ id }) => id === jobId)?.nameThree
    return { list: market.advising(aimOf(user, job), { categories: [444] }).slice(0, 3) }
  })

  // The like of the one that is looked at comes first.
  function recommended(user: User | undefined, tutorId: number, categoryId = 0) {
    const tutor = tutors.get(tutorId)
    const all = market.advising(tutor ? market.aimLike(tutor) : aimOf(user), { categories: some(categoryId) })
    return { list: all.filter(({ id }) => id !== tutorId).slice(0, 3) }
  }
  guest.get('app/tutor/tutorinfo/getRecommendTutorThree', ({ user, query }) => recommended(user, query.tutorId))
  guest.get('app/tutor/tutorinfo/getRecommendTutorList', ({ user, query }) => recommended(user, query.tutorId, query.categoryId))

  function whole({ tutorId }: { tutorId: number }) {
    const tutorInfo = market.whole(tutorId)
    if (!tutorInfo)
      throw new Refusal('导师不存在或暂不接单', 404)
    return { tutorInfo }
  }
  for (const path of ['tutor/tutorinfo/v2/info', 'app/tutor/tutorinfo/info', 'tutor/tutorinfo/v2/getTutorInfoAndProvidedServiceByTutorId'] as const)
    guest.get(path, ({ query }) => whole(query))
  for (const path of ['tutor/tutorinfo/getTutorOrderNum', 'app/tutor/tutorinfo/getTutorOrderNum'] as const)
    guest.get(path, ({ query }) => ({ count: market.figuresOf({ id: query.tutorId }).orderNum }))
  guest.get('app/tutor/tutorinfo/getTutorServiceNumAndCourseNum', ({ query }) => ({
    serviceNum: market.figuresOf({ id: query.tutorId }).serviceNum,
    courseNum: courses.byTutor(query.tutorId).length,
  }))
  post('tutor/tutorinfo/createThumbnail', ({ body }) => ({ shareCoverImg: whole({ tutorId: body.id }).tutorInfo.photo }))
  for (const path of ['tutor/tutorevaluation/v2/list', 'app/tutor/tutorevaluation/list'] as const) {
    guest.get(path, ({ query }) => {
      const page = evaluations.page(`tutor-${query.tutorId}`, query)
      return { evaluationNum: page.total, page }
    })
  }
  guest.get('app/tutor/tutorserviceitem/getDefaultServiceList', () => ({ tutorServiceItemEntityList: standardOffers }))
  guest.get('app/tutor/tutorserviceitem/getTutorServiceListByTutorId', ({ query }) => ({ tutorServiceItemEntityList: market.offersOf({ id: query.tutorId }) }))
}

import type { ListedTutor, User } from '@domain/records'
import type { Area } from '../../api'
import { jobs } from '@domain/tables/jobs'
import { serviceCategories, serviceKinds, standardOffers, tutorIndustries } from '@domain/tutors/services'
import { paged } from '../../listPage'
import { Refusal } from '../../refusals'
import { stepsFrom, wantedIndustry } from '../../services/jobs/match'

const named = (table: Record<number, string>) => Object.entries(table).map(([id, name]) => ({ id: Number(id), name }))
const some = (...ids: number[]) => ids.filter(id => id > 0)

/** Finding a tutor, and all that everybody may know of one. */
export const tutorMarket: Area = ({ get, post, guest }, { courses, evaluations, market, now, users }) => {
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
  guest.post('app/tutor/tutorinfo/tutorListByScreen', ({ body }) => ({
    page: paged(
      market.search({ ...body, categories: some(...body.serviceSelected), industries: some(...body.industrySelected) }),
      body,
    ),
  }))

  /** Another one each day. */
  get('app/tutor/tutorinfo/getRecommendTutor', () => {
    const all = market.search({})
    return { tutorInfo: all[now().getDate() % (all.length || 1)] ?? null }
  })
  const anyThree = (tutors: ListedTutor[]) => tutors.sort(() => Math.random() - 0.5).slice(0, 3)
  // Whoever knows the wanted work from their own can say most about a resume for it.
  get('app/tutor/tutorinfo/getRandomTutorEditorCvRelatePosition', ({ query: { jobName } }) => {
    const all = market.search({ categories: [111] })
    const steps = stepsFrom([jobName])
    const near = all.filter(({ job }) => steps(job) < Infinity)
    return { tutorInfo: anyThree(near.length ? near : all) }
  })
  // Whoever knows the job comes first.
  get('app/tutor/tutorinfo/getRandomTutorAiInterviewResult', ({ query }) => {
    const keyword = jobs.find(({ id }) => id === query.jobId)?.nameThree
    const fitting = keyword ? anyThree(market.search({ categories: [444], keyword })) : []
    const others = market.search({ categories: [444] }).filter(({ id }) => !fitting.some(tutor => tutor.id === id))
    return { list: [...fitting, ...anyThree(others)].slice(0, 3) }
  })

  // Whoever is near to the one that is looked at, or to what the caller looks for, comes first.
  function recommended(user: User | undefined, tutorId: number, categoryId = 0) {
    const all = market.search({ categories: some(categoryId) })
    const industry = all.find(({ id }) => id === tutorId)?.industry ?? (user && wantedIndustry(users.jobInfo(user)))
    const others = all.filter(({ id }) => id !== tutorId)
    return {
      list: [
        ...others.filter(tutor => tutor.industry === industry),
        ...others.filter(tutor => tutor.industry !== industry),
      ].slice(0, 3),
    }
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

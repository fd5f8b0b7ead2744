import type { Area, GuestCall } from '../../api'
import { serviceCategories, serviceKinds, standardOffers, tutorIndustries } from '@domain/tutors/services'
import { paged } from '../../listPage'
import { Refusal } from '../../refusals'

const named = (table: Record<number, string>) => Object.entries(table).map(([id, name]) => ({ id: Number(id), name }))
const some = (...ids: number[]) => ids.filter(id => id > 0)

/** Finding a tutor, and all that everybody may know of one. */
export const tutorMarket: Area = ({ get, guest }, { evaluations, market, now }) => {
  guest.get('tutor/tutorservicecategory/getServiceCategoryList', () => ({ list: named(serviceCategories) }))
  guest.get('tutor/tutorservicecategory/getServiceCategoryListByParentId/:id', ({ params }) => {
    const kinds = new Set(market.offers.find({ categoryId: Number(params.id), serviceFrom: 0 }).map(({ serviceFixedId }) => serviceFixedId))
    return { list: named(serviceKinds).filter(({ id }) => kinds.has(id)) }
  })
  for (const path of ['tutor/tmplmalindustrytutor/list', 'app/tutor/tmplmalindustrytutor/select'] as const)
    guest.get(path, () => ({ list: tutorIndustries }))

  guest.post('app/tutor/tutorinfo/getTutorListHome', ({ body }) => {
    const found = market.search({ ...body, categories: some(body.serviceId), industries: some(body.industry), serviceFixedId: some(body.serviceSonId)[0] })
    return { tutorInfo: paged(found, body) }
  })
  guest.post('app/tutor/tutorinfo/tutorListByScreen', ({ body }) =>
    ({ page: paged(market.search({ ...body, categories: some(...body.serviceSelected), industries: some(...body.industrySelected) }), body) }))

  /** Another one each day. */
  get('app/tutor/tutorinfo/getRecommendTutor', () => {
    const all = market.search({})
    return { tutorInfo: all[now().getDate() % (all.length || 1)] ?? null }
  })
  get('app/tutor/tutorinfo/getRandomTutorEditorCvRelatePosition', () =>
    ({ tutorInfo: market.search({ categories: [111] }).sort(() => Math.random() - 0.5).slice(0, 3) }))

  // Whoever is near to the one that is looked at comes first.
  for (const path of ['app/tutor/tutorinfo/getRecommendTutorThree', 'app/tutor/tutorinfo/getRecommendTutorList'] as const) {
    guest.get(path, ({ query: { tutorId } }) => {
      const all = market.search({})
      const industry = all.find(({ id }) => id === tutorId)?.industry
      const others = all.filter(({ id }) => id !== tutorId)
      return { list: [...others.filter(tutor => tutor.industry === industry), ...others.filter(tutor => tutor.industry !== industry)].slice(0, 3) }
    })
  }

  const whole = ({ query }: GuestCall<'tutor/tutorinfo/v2/info'>) => {
    const tutorInfo = market.whole(query.tutorId)
    if (!tutorInfo)
      throw new Refusal('导师不存在或暂不接单', 404)
    return { tutorInfo }
  }
  guest.get('tutor/tutorinfo/v2/info', whole)
  guest.get('app/tutor/tutorinfo/info', whole)
  guest.get('tutor/tutorinfo/v2/getTutorInfoAndProvidedServiceByTutorId', whole)
  for (const path of ['tutor/tutorinfo/getTutorOrderNum', 'app/tutor/tutorinfo/getTutorOrderNum'] as const)
    guest.get(path, ({ query }) => ({ count: market.figuresOf({ id: query.tutorId }).orderNum }))
  for (const path of ['tutor/tutorevaluation/v2/list', 'app/tutor/tutorevaluation/list'] as const) {
    guest.get(path, ({ query }) => {
      const page = evaluations.page(`tutor-${query.tutorId}`, query)
      return { evaluationNum: page.total, page }
    })
  }
  guest.get('app/tutor/tutorserviceitem/getDefaultServiceList', () => ({ tutorServiceItemEntityList: standardOffers }))
  guest.get('app/tutor/tutorserviceitem/getTutorServiceListByTutorId', ({ query }) => ({ tutorServiceItemEntityList: market.offersOf({ id: query.tutorId }) }))
}

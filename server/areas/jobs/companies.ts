import type { Area } from '../../api'
import { operator } from '@domain/operator'
import { paginate } from '../../pagination'
import { Refusal } from '../../refusals'

/** Companies, their campus recruitments, and offers that students have got. */
export const companies: Area = ({ get, guest }, { store, jobs, campus }) => {
  const offers = store.records('offerInfo')

  for (const path of ['getCompanyDetail', 'getCompanyDetailAd'] as const)
    guest.get(`app/recruitment/recruitmentcompany/${path}/:id`, ({ params }) => ({ companyEntity: jobs.company(params.id) }))

  guest.get('app/recruitment/recruitmentcompany/queryCampusRecruitmentByPage', ({ query }) => {
    const { ifDeadline = 0, companyId = 0, ...asked } = query
    return { page: paginate(campus.find({ ...asked, ifDeadline, companyId }), query, id => campus.listed(id)) }
  })
  guest.get('app/recruitment/recruitmentcompany/getCampusDetail', ({ query }) => ({ campusRecruitment: campus.get(query.id) }))
  guest.get('app/recruitment/recruitmentcompany/addCampusViewNum', ({ query }) => campus.read(query.id))
  guest.get('app/recruitment/recruitmentcompany/addCampusDeliverNum', ({ user, query }) => {
    if (user)
      campus.applied(user, campus.get(query.id).id)
  })
  get('app/recruitment/recruitmentcompany/checkCampusDeliverNum', ({ user, query }) => ({ isItOperable: campus.mayApply(user, query.id) }))

  /** A picture for links to a position whose company has none. */
  guest.get('app/common/createCompanyCoverimg', ({ query }) => ({ shareCoverImg: jobs.get(query.id).shareCoverImg }))

  guest.get('recruitment/offermanage/getOfferInfoByIdAndManage', ({ query }) => {
    // 0 asks for the latest ones, and for none of them in particular.
    const offer = query.offerId ? offers.get(query.offerId) : null
    if (offer === undefined)
      throw new Refusal('Offer不存在或已删除', 404)
    const others = offers.find({}, { limit: 21 }).filter(({ id }) => id !== offer?.id).slice(0, 20)
    return { offerInfo: offer, offerInfoList: others, wechatImg: operator.assistantCode, sumOffer: offers.count() }
  })
}

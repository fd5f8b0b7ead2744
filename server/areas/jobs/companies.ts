/*
 * Answers questions about companies, campus recruitments and offers, nearly all of them open to
 * guests. Companies and recruitments come from the `positions` and `campus` services, while offers
 * are read from the store right here.
 */
import type { Area } from '../../api'
import { operator } from '@domain/operator'
import { Refusal } from '../../refusals'
import { paginate } from '../../utils/pagination'

/** Companies, their campus recruitments, and offers that students have received. */
export const companies: Area = ({ get, guest }, { store, positions, campus }) => {
  const offers = store.records('offerInfo')

  for (const path of ['getCompanyDetail', 'getCompanyDetailAd'] as const)
    guest.get(`app/recruitment/recruitmentcompany/${path}/:id`, ({ params }) => ({ companyEntity: positions.company(params.id) }))

  guest.get('app/recruitment/recruitmentcompany/queryCampusRecruitmentByPage', ({ query }) => {
    // Both filters are always passed on, as 0 if the client left them out. The search yields ids,
    // and `listed` builds the entries from them.
    const { ifDeadline = 0, companyId = 0, ...asked } = query
    return { page: paginate(campus.find({ ...asked, ifDeadline, companyId }), query, id => campus.listed(id)) }
  })
  guest.get('app/recruitment/recruitmentcompany/getCampusDetail', ({ query }) => ({ campusRecruitment: campus.get(query.id) }))
  guest.get('app/recruitment/recruitmentcompany/addCampusViewNum', ({ query }) => campus.countView(query.id))
  // Guests get a normal answer too, but nothing is recorded for them.
  guest.get('app/recruitment/recruitmentcompany/addCampusDeliverNum', ({ user, query }) => {
    if (user)
      campus.recordApplication(user, campus.get(query.id).id)
  })
  get('app/recruitment/recruitmentcompany/checkCampusDeliverNum', ({ user, query }) => ({ isItOperable: campus.mayApply(user, query.id) }))

  /** The picture for shared links to a position whose company has no logo. */
  guest.get('app/common/createCompanyCoverimg', ({ query }) => ({ shareCoverImg: positions.get(query.id).shareCoverImg }))

  guest.get('recruitment/offermanage/getOfferInfoByIdAndManage', ({ query }) => {
    // Without an `offerId`, this call only returns the list of recent offers.
    const offer = query.offerId ? offers.get(query.offerId) : null
    // Null means that no offer was asked for, undefined that the id matched none. Only the second
    // is an error, so a looser comparison would refuse calls for the list alone.
    if (offer === undefined)
      throw new Refusal('Offer不存在或已删除', 404)
    // One more than needed is fetched, so that 20 can remain after the offer itself is taken out.
    const others = offers.find({}, { limit: 21 }).filter(({ id }) => id !== offer?.id).slice(0, 20)
    return { offerInfo: offer, offerInfoList: others, wechatImg: operator.assistantCode, sumOffer: offers.count() }
  })
}

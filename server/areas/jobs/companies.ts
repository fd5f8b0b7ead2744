import type { Area } from '../../api'
import { escapeHtml } from '@domain/richText'
import { paged } from '../../listPage'
import { Refusal } from '../../refusals'

/** Companies, their campus recruitments, and offers that students have got. */
export const companies: Area = ({ get, guest, waiting }, { store, jobs, campus, files, printer }) => {
  const offers = store.records('offerInfo')

  for (const path of ['getCompanyDetail', 'getCompanyDetailAd'] as const)
    guest.get(`app/recruitment/recruitmentcompany/${path}/:id`, ({ params }) => ({ companyEntity: jobs.company(params.id) }))

  guest.get('app/recruitment/recruitmentcompany/queryCampusRecruitmentByPage', ({ query }) => {
    const { ifDeadline = 0, companyId = 0, ...asked } = query
    return { page: paged(campus.find({ ...asked, ifDeadline, companyId }), query, id => campus.listed(id)) }
  })
  guest.get('app/recruitment/recruitmentcompany/getCampusDetail', ({ query }) => ({ campusRecruitment: campus.get(query.id) }))
  guest.get('app/recruitment/recruitmentcompany/addCampusViewNum', ({ query }) => campus.read(query.id))
  guest.get('app/recruitment/recruitmentcompany/addCampusDeliverNum', ({ user, query }) => {
    if (user)
      campus.applied(user, campus.get(query.id).id)
  })
  get('app/recruitment/recruitmentcompany/checkCampusDeliverNum', ({ user, query }) => ({ isItOperable: campus.mayApply(user, query.id) }))

  /** A picture for links to a position whose company has none. */
  waiting.guest.get('app/common/createCompanyCoverimg', async ({ query, caller }) => {
    const { jobName, companyName } = jobs.get(query.id)
    const line = (y: number, size: number, text: string) => `<text x="40" y="${y}" font-size="${size}" fill="#fff">${escapeHtml(text.slice(0, 14))}</text>`
    const picture = await printer.drawing(`<svg xmlns="http://www.w3.org/2000/svg" width="500" height="400"><rect width="500" height="400" fill="#C93A27"/>${line(180, 44, jobName)}${line(240, 26, companyName)}</svg>`, caller)
    return { shareCoverImg: files.lend(picture, 'position.png').url }
  })

  guest.get('recruitment/offermanage/getOfferInfoByIdAndManage', ({ query }) => {
    // 0 asks for the latest ones, and for none of them in particular.
    const offer = query.offerId ? offers.get(query.offerId) : null
    if (offer === undefined)
      throw new Refusal('Offer不存在或已删除', 404)
    const others = offers.find({}, { limit: 21 }).filter(({ id }) => id !== offer?.id).slice(0, 20)
    return { offerInfo: offer, offerInfoList: others, wechatImg: '', sumOffer: offers.count() }
  })
}

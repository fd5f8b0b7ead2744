/*
 * Serves the templates from which users start a resume, to guests and to users who are logged in.
 * Searches go through one function, which filters the catalogue, turns the hits into cards for the
 * current user and sorts them; the routes then cut out a page or the first few. Likes and
 * collections are stored per user in the catalogue, and the cards are made by the catalogue too.
 * Most handlers that exist for both kinds of visitors are shared.
 */
import type { MallTemplate } from '@domain/records'
import type { Area, GuestCall } from '../../api'
import { inBothLanguages, initialSettings } from '@domain/resumes/mall'
import { anyLanguage } from '@domain/resumes/mallFilters'
import { asResume, samples } from '@domain/resumes/samples'
import { industryTree } from '@domain/tables/industries'
import { jobCategories } from '@domain/tables/jobs'
import { paginate } from '../../utils/pagination'

// Only industries and jobs that have templates can be chosen.
const industryList = industryTree
  .map(({ id, label }) => ({ industryId: id, industryName: label }))
  .filter(({ industryName }) => samples.some(({ industry }) => industry === industryName))
const quarterList = jobCategories
  .map(({ id, nameOne }) => ({ jobId: id, jobName: nameOne }))
  .filter(({ jobName }) => samples.some(({ jobClass }) => jobClass === jobName))

/** Templates for new resumes: lists, search, the samples themselves, likes and collections. */
export const mall: Area = ({ get, post, guest }, { catalogue }) => {
  // An industry or job that isn't in the lists above counts as no filter, so an unknown id gives
  // all templates instead of none. The same goes for a missing language.
  function search({ user, body }: Pick<GuestCall<'app/common/notLoginTmplMallListByPage'>, 'user' | 'body'>) {
    // Requests may spell the field either way. If both are present, `industryid` wins.
    const industry = industryList.find(({ industryId }) => industryId === (body.industryid ?? body.industryId))
    const job = quarterList.find(({ jobId }) => jobId === body.quarterid)
    const { lang = anyLanguage } = body
    // Type 2 sorts by the highest id and type 3 by collections. Any other type finds no key and
    // falls back to the sum: 5 uses, 2 likes and 1 collection give 8. Because of `??`, a template
    // with 0 collections keeps its 0 under type 3.
    const sortValue = ({ tmplId, useNum, likeNum, collectNum }: MallTemplate) =>
      ({ 2: tmplId, 3: collectNum })[body.sortType ?? 1] ?? useNum + likeNum + collectNum
    return catalogue
      .search(body.keyWord)
      .filter(
        template =>
          (!industry || template.sample.industry === industry.industryName)
          && (!job || template.sample.jobClass === job.jobName)
          && (lang === anyLanguage || template.lang === lang),
      )
      .map(template => catalogue.card(template, user))
      .sort((a, b) => sortValue(b) - sortValue(a))
  }

  const list = (call: GuestCall<'app/common/notLoginTmplMallListByPage'>) => ({ tmplResumeList: paginate(search(call), call.body).records })
  post('app/common/tmplMallListByPage', list)
  post('app/common/getTmplMallListByKeyWordV2', list)
  guest.post('app/common/notLoginTmplMallListByPage', list)
  // The search gets an empty body, so filters in the request have no effect here. The real body is
  // used for the page alone.
  guest.post('app/common/getRecommendTmplMallListV2', ({ user, body }) => ({ tmplResumeList: paginate(search({ user, body: {} }), body).records }))
  guest.get('app/modulecases/tmplresume/getHotTmplResume', ({ user }) => ({ tmplResumeList: search({ user, body: {} }).slice(0, 8) }))
  // Each name is suggested once, even if several templates have it.
  guest.post('app/common/getRecommendTmplMallListByTitle', call => ({
    tmplResumeList: [...new Map(search(call).map(card => [card.name, card])).values()].slice(0, 30),
  }))

  guest.get('modulecases/tmplmalindustry/getIndustryInfo', () => ({ industryList }))
  guest.get('modulecases/tmplmalquarters/getQuarterInfo', () => ({ quarterList }))

  const styles = ({ user, query }: GuestCall<'app/tmplmall/getTmplMallListHomeNoLogin'>) => ({ page: paginate(catalogue.styles(user), query) })
  get('app/tmplmall/getTmplMallListHome', styles)
  guest.get('app/tmplmall/getTmplMallListHomeNoLogin', styles)

  // The order of the spreads matters: where names coincide, the card's values replace those of the
  // sample's resume, and the language pair replaces both.
  const sample = ({ user, query }: GuestCall<'app/common/getTmplResumeInfo'>) => {
    const template = catalogue.get(query.tmplId)
    const { resume, basic } = asResume(template.sample, initialSettings(template))
    return {
      resume: {
        ...resume,
        ...catalogue.card(template, user),
        ...inBothLanguages(template),
        ifCh: template.lang === 0,
        intro: template.sample.intro,
      },
      tmplResumeBasicEntity: basic,
    }
  }
  get('app/common/getTmplResumeInfoLogin', sample)
  guest.get('app/common/getTmplResumeInfo', sample)

  guest.get('app/modulecases/tmplresume/getTmplStyleCvChAndEn/:tmplId', ({ params }) => ({ tmplResume: inBothLanguages(catalogue.get(params.tmplId)) }))
  guest.get('app/common/createTmplcvCoverimg', ({ user, query }) => ({ shareCoverImg: catalogue.card(catalogue.get(query.id), user).shareCoverImg }))

  get('app/common/getMyTmplCollectByPage', ({ user, query }) =>
    ({ page: paginate(catalogue.collectedBy(user), query, template => catalogue.card(template, user)) }))

  // Adding looks the template up first and stores the id from the catalogue. Removing takes the id
  // as it was sent, without a lookup.
  post('app/common/giveLikeToTmpl', ({ user, body }) => catalogue.liked.add(user, catalogue.get(body.tmplResumeId).tmplId))
  get('app/common/cancleLikeToTmpl', ({ user, query }) => catalogue.liked.remove(user, query.id))
  post('app/common/cancleLikeToTmpl', ({ user, body }) => catalogue.liked.remove(user, body.tmplResumeId))
  post('app/common/collectToTmpl', ({ user, body }) => catalogue.collected.add(user, catalogue.get(body.tmplResumeId).tmplId))
  get('app/common/cancleCollectToTmpl', ({ user, query }) => catalogue.collected.remove(user, query.id))
  // These calls do nothing: the numbers are counted from the stored likes, collections and resumes.
  for (const counter of ['addLikeNub', 'cancelLikeNub', 'addCollectNub', 'cancelCollectNub', 'addUseNub'] as const)
    get(`app/common/${counter}`, () => {})
}

import type { Area } from '../../api'
import { Containing } from '../../store'

/** What is found in the community, and what many read. */
export const search: Area = ({ guest }, { posts, jobs }) => {
  guest.get('community/queryCommunityListBySearch', ({ query }) => posts.search(query.keywords, query))
  guest.get('community/getHotArticleFromApp', () => ({ articleInfoList: posts.best(10) }))

  guest.get('companyandposts/companyinfo/getCompanyListByLikeName', ({ query: { companyName } }) => ({
    companyInfoList: companyName
      ? jobs.companies
          .find({ companyNickName: new Containing(companyName) }, { limit: 20 })
          .map(({ id, companyNickName }) => ({ id, value: companyNickName }))
      : [],
  }))
}

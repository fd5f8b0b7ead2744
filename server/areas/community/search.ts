/*
 * Lets guests search posts and companies by text, and lists the ten most viewed posts.
 */
import type { Area } from '../../api'
import { Containing } from '../../store'

/** Search in the community, and popular posts. */
export const search: Area = ({ guest }, { posts, positions }) => {
  guest.get('community/queryCommunityListBySearch', ({ query }) => posts.search(query.keywords, query))
  guest.get('community/getHotArticleFromApp', () => ({ articleInfoList: posts.mostViewed(10) }))

  // Without a name the answer is an empty list and no lookup takes place. Otherwise it holds at
  // most 20 companies.
  guest.get('companyandposts/companyinfo/getCompanyListByLikeName', ({ query: { companyName } }) => ({
    companyInfoList: companyName
      ? positions.companies
          .find({ companyNickName: new Containing(companyName) }, { limit: 20 })
          .map(({ id, companyNickName }) => ({ id, value: companyNickName }))
      : [],
  }))
}

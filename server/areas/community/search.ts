import type { Area } from '../../api'

/** What is found in the community, and what many read. */
export const search: Area = ({ guest }, { posts }) => {
  guest.get('community/queryCommunityListBySearch', ({ query }) => ({ list: posts.search(query.keywords ?? '', query) }))
  guest.get('community/getHotArticleFromApp', () => ({ articleInfoList: posts.best(10) }))
}

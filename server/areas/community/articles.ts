import type { Area, GuestCall } from '../../api'
import { paged } from '../../api'

/** Articles to read, and those that a reader has collected. */
export const articles: Area = ({ get, guest }, { articles, reactions }) => {
  const detail = ({ user, query }: GuestCall) => ({ articleInfoEntity: articles.shown(articles.read(articles.published(query.id), user), user) })
  get('app/article/articleinfo/getArticleByIdV2', detail)
  guest.get('app/article/articleinfo/getArticleByIdNoLoginV2', detail)

  get('community/queryCommunityCollect', ({ user, query }) => {
    const collected = reactions.collected.article.of(user).map(id => articles.records.get(id)).filter(article => article?.status === 1)
    return { list: paged(collected, query, article => articles.shown(article!, user)) }
  })
}

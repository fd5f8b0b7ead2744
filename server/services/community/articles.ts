import type { Article, ArticleInfo, TutorInfo, User } from '@domain/records'
import type { Records, Store } from '../../store'
import type { Profiles } from '../people/profiles'
import type { Reactions } from './reactions'
import { Refusal } from '../../api'

declare module '../../store' {
  interface Kinds {
    articleInfo: ArticleInfo
    tutorInfo: TutorInfo
  }
}

/** What the community writes. */
export class Articles {
  readonly records: Records<ArticleInfo>
  private tutors: Records<TutorInfo & { userId?: number }>

  constructor(store: Store, private profiles: Profiles, private reactions: Reactions) {
    this.records = store.records('articleInfo')
    this.tutors = store.records('tutorInfo')
  }

  /** An article that everybody may read. */
  published(id: unknown) {
    const article = this.records.get(id)
    if (article?.status !== 1)
      throw new Refusal('文章不存在或已删除', 404)
    return article
  }

  /** An article with its author and with what readers made of it. */
  shown(article: ArticleInfo, user?: User): Article {
    const { userId } = article
    return { ...article, ...this.reactions.to('article', article.id, user), userHome: this.profiles.records.first({ userId }), tutorInfo: this.tutors.first({ userId }) }
  }

  /** Opening an article is a reading of it, unless it is one's own. */
  read(article: ArticleInfo, user?: User) {
    return article.userId === user?.id ? article : this.records.note(article, { views: article.views + 1 })
  }
}

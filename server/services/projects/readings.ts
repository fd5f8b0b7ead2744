import type { ArticleInfo, ListedArticle, ReadingCategory, Stored } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records, Where } from '../../store'
import type { PageQuery } from '../../utils/pagination'
import { articleStates } from '@domain/community/states'
import { plainText } from '@domain/richText'
import { paginate } from '../../utils/pagination'
import { resultPage, searchEntries } from '../searchRanking'

/** `parentId` is 0 at the top level. */
interface Category extends Stored { name: string, parentId: number }
/** An article in a category. */
interface Entry extends Stored { articleId: number, categoryId: number, ifHot: boolean, published: string }

declare module '../../store' {
  interface Kinds {
    readingCategory: Category
    readingEntry: Entry
  }
}

declare module '..' {
  interface Services { readings: Readings }
}

export const provides: Provides = { readings: services => new Readings(services) }

/** The category for reports by participants. */
export const testimonials = '项目感想'

/** Articles of tutors, participants and members, in categories. */
export class Readings {
  readonly categories: Records<Category>
  private entries: Records<Entry>

  constructor(private services: Pick<Services, 'articles' | 'store'>) {
    const { store } = services
    this.categories = store.records('readingCategory')
    this.entries = store.records('readingEntry')
  }

  /** The category with this name. It is created if it doesn't exist. */
  category(name: string, parentId = 0) {
    return this.categories.first({ name, parentId }) ?? this.categories.insert({ name, parentId })
  }

  add(articleId: number, categoryId: number, published: string, ifHot = false) {
    this.entries.insert({ articleId, categoryId, published, ifHot })
  }

  tree(): ReadingCategory[] {
    return this.categories.find({ parentId: 0 }).map(({ id, name }) => ({
      id,
      name,
      categoryEntityList: this.categories.find({ parentId: id }).map(({ id, name }) => ({ id, name })),
    }))
  }

  /** The category of an article, if it has one. */
  categoryOf({ id: articleId }: ArticleInfo) {
    return this.categories.get(this.entries.first({ articleId })?.categoryId)
  }

  /** Articles, the latest first: all, the hot ones, or those of a category and its subcategories. */
  page({ ifHot, categoryId }: { ifHot?: boolean, categoryId?: number }, paging: PageQuery) {
    const ids = categoryId && [categoryId, ...this.categories.find({ parentId: categoryId }).map(({ id }) => id)]
    return paginate(this.published({ ...ifHot && { ifHot }, ...ids && { categoryId: ids } }), paging, this.listed)
  }

  search(keyWord: string, paging: PageQuery) {
    const found = searchEntries(keyWord, this.published({}), ({ title, content }) => [title, plainText(content)])
    return resultPage(found, paging, this.listed)
  }

  private published(where: Where<Entry>) {
    const listed = this.entries.find(where, { by: 'published', latestFirst: true })
    // Leaves out articles that their authors have withdrawn since.
    const id = listed.map(({ articleId }) => articleId)
    const articles = this.services.articles.records.find({ id, status: articleStates.published })
    const byId = new Map(articles.map(article => [article.id, article]))
    return listed.flatMap(({ articleId }) => byId.get(articleId) ?? [])
  }

  private listed = (article: ArticleInfo): ListedArticle => {
    const { id, title, summary, coverPic, views, helpNum: likes } = this.services.articles.shown(article)
    return { id, title, summary, coverPic, views, likes }
  }
}

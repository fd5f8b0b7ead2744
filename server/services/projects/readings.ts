import type { ArticleInfo, ListedArticle, ReadingCategory, Stored } from '@domain/records'
import type { Provides, Services } from '..'
import type { PageQuery } from '../../pagination'
import type { Records, Where } from '../../store'
import { plainText } from '@domain/richText'
import { paginate } from '../../pagination'
import { answering, foundPage } from '../answers'

/** Below another one, or at the top. */
interface Category extends Stored { name: string, parentId: number }
/** Where an article is listed. */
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

/** What those write who have taken part. */
export const testimonials = '项目感想'

/** The reading corner: articles of tutors, participants and members, in categories. */
export class Readings {
  readonly categories: Records<Category>
  private entries: Records<Entry>

  constructor(private services: Pick<Services, 'articles' | 'store'>) {
    const { store } = services
    this.categories = store.records('readingCategory')
    this.entries = store.records('readingEntry')
  }

  /** The category of this name, which is made where there is none. */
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

  /** Where an article stands, if it does. */
  categoryOf({ id: articleId }: ArticleInfo) {
    return this.categories.get(this.entries.first({ articleId })?.categoryId)
  }

  /** The latest first: all, the hot ones, or those of a category with all below it. */
  page({ ifHot, categoryId }: { ifHot?: boolean, categoryId?: number }, asked: PageQuery) {
    const within = categoryId && [categoryId, ...this.categories.find({ parentId: categoryId }).map(({ id }) => id)]
    return paginate(this.open({ ...ifHot && { ifHot }, ...within && { categoryId: within } }), asked, this.listed)
  }

  search(keyWord: string, asked: PageQuery) {
    const answers = answering(keyWord, this.open({}), ({ title, content }) => [title, plainText(content)])
    return foundPage(answers, asked, this.listed)
  }

  private open(where: Where<Entry>) {
    const listed = this.entries.find(where, { by: 'published', latestFirst: true })
    // Its author may have taken one back.
    const articles = this.services.articles.records.find({ id: listed.map(({ articleId }) => articleId), status: 1 })
    const known = new Map(articles.map(article => [article.id, article]))
    return listed.flatMap(({ articleId }) => known.get(articleId) ?? [])
  }

  private listed = (article: ArticleInfo): ListedArticle => {
    const { id, title, summary, coverPic, views, helpNum: likes } = this.services.articles.shown(article)
    return { id, title, summary, coverPic, views, likes }
  }
}

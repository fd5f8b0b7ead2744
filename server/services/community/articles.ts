import type { Article, ArticleInfo, Draft, User } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import { postFault } from '@domain/community/writing'
import { formatDate, formatLongDate } from '@domain/dates'
import { shortened } from '@domain/excerpts'
import { plainText } from '@domain/richText'
import { thumbnailOf } from '@domain/thumbnail'
import { check, own, Refusal } from '../../refusals'
import { Since } from '../../store'

declare module '../../store' {
  interface Kinds {
    articleInfo: ArticleInfo
  }
}

declare module '..' {
  interface Services { articles: Articles }
}

export const provides: Provides = {
  articles: services => new Articles(services),
}

export const blankArticle: Omit<Draft<ArticleInfo>, 'userId'> = {
  linkId: 0,
  title: '',
  summary: '',
  content: '',
  wordsNum: 0,
  coverPic: '',
  topics: [],
  from: 1,
  status: 0,
  reason: '',
  gmtSubmit: '',
  gmtPublish: '',
  views: 0,
  interviewCompany: '',
  interviewPosition: '',
  offerCity: '',
  offerImg: '',
  salaryMoneyLowest: '',
  salaryMoneyLimit: '',
}

const contents = [
  'title',
  'content',
  'wordsNum',
  'coverPic',
  'topics',
  'from',
  'linkApplyId',
  'projectType',
  'interviewCompany',
  'interviewPosition',
  'offerCity',
  'offerImg',
  'salaryMoneyLowest',
  'salaryMoneyLimit',
] as const

/** What a draft of an article takes along from it, and brings back. */
const contentOf = (article?: ArticleInfo) =>
  article
  && (Object.fromEntries(contents.map(field => [field, article[field]])) as Pick<ArticleInfo, typeof contents[number]>)

/** What an article is called; an interview experience without a title by what it is about. */
export function titleOf({ title, from, interviewCompany, interviewPosition }: Draft<ArticleInfo>) {
  const facts = interviewCompany + interviewPosition
  return title || (from === 3 && facts ? `${facts}面经` : '')
}

const textOf = (article: ArticleInfo) => JSON.stringify({ ...contentOf(article), title: titleOf(article) })

/** Articles and interview experiences, from the first draft on. */
export class Articles {
  readonly records: Records<ArticleInfo>

  constructor(private services: Pick<Services, 'posts' | 'profiles' | 'reactions' | 'store' | 'topics' | 'tutors'>) {
    const { store } = services
    this.records = store.records('articleInfo')
  }

  /** An article that everybody may read. */
  published(id: unknown) {
    const article = this.records.get(id)
    if (article?.status !== 1)
      throw new Refusal('文章已删除，或者正在修改和审核', 404)
    return article
  }

  /** An article with its author and with what readers made of it. */
  shown(article: ArticleInfo, user?: User): Article {
    const { userId } = article
    const reactions = this.services.reactions.to('article', article.id, user)
    return {
      ipTerritory: '',
      ...article,
      coverPicSmall: article.coverPic && thumbnailOf(article.coverPic),
      ...reactions,
      likes: reactions.helpNum,
      ifLike: reactions.ifHelp,
      userHome: this.services.profiles.shown(userId, user),
      tutorInfo: this.services.tutors.of({ id: userId }),
    }
  }

  /** Opening an article is a reading of it, unless it is one's own. */
  read(article: ArticleInfo, user?: User) {
    if (article.userId === user?.id)
      return article
    const read = this.records.note(article, { views: article.views + 1 })
    this.services.posts.read('article', read)
    return read
  }

  /** The changes to a published article that wait for being submitted. */
  draftOf({ id }: ArticleInfo) {
    return this.records.first({ linkId: id })
  }

  /**
   * What is in review can be changed only by the page that has handed it in: its writer may not have heard of that.
   */
  private checkReview(article?: ArticleInfo, begun?: string) {
    if (article?.status === 3 && !(begun && article.begun === begun))
      throw new Refusal('审核中，请耐心等待')
  }

  /**
   * Keeps a draft. What is published is never touched by it; what was given back keeps its reason, and takes the
   * changes that were meant for it while it was published.
   */
  keep(user: User, { id, linkId, ...fields }: Partial<Draft<ArticleInfo>> & { id?: unknown }) {
    const changed = linkId && !this.records.get(id) ? own(this.records.get(linkId), user) : undefined
    const { begun } = fields
    const unheard = begun ? this.records.first({ userId: user.id, begun, status: 0 }) : undefined
    const draft = changed ?? (id ? own(this.records.get(id), user) : unheard)
    const before = changed?.status === 1 ? this.draftOf(changed) : draft
    this.checkReview(before, begun)
    if (before?.status === 3) {
      // Whoever goes on writing wouldn't want the staff to read half of it. What others know already stays in review.
      const after = { ...before, ...fields }
      return textOf(after) === textOf(before)
        ? before
        : this.records.update(before.id, { ...fields, status: before.gmtPublish ? 3 : 0 })
    }
    return before
      ? this.records.update(before.id, fields)
      : this.records.insert({
          ...blankArticle,
          ...contentOf(changed),
          ...fields,
          linkId: changed?.id ?? 0,
          userId: user.id,
        })
  }

  /** Hands an article to the staff. The changes to a published one are in it now, and their draft is gone. */
  submit(user: User, { id, linkId: _, ...fields }: Partial<Draft<ArticleInfo>> & { id?: unknown }) {
    const before = id ? own(this.records.get(id), user) : undefined
    this.checkReview(before, fields.begun)
    const changes = before?.status === 1 ? contentOf(this.draftOf(before)) : undefined
    const gmtModify = formatLongDate(this.services.store.now())
    const article = { ...blankArticle, ...before, ...changes, begun: '', ...fields, userId: user.id, gmtModify }
    check(postFault(article))
    article.title = titleOf(article)
    article.summary = shortened(plainText(article.content), 60)
    article.gmtSubmit ||= gmtModify
    const submitted = { ...article, status: 3 as const, reason: '' }
    if (!before)
      return this.records.insert(submitted)
    this.services.posts.remove('article', before.id)
    this.records.remove({ linkId: before.id })
    return this.records.update(before.id, submitted)
  }

  /** What the staff have decided. */
  publish(article: ArticleInfo) {
    const gmtPublish = article.gmtPublish || formatLongDate(this.services.store.now())
    this.show(this.records.update(article.id, { status: 1, gmtPublish }))
  }

  /** Puts an article among the community's posts. */
  show(article: ArticleInfo) {
    const { content: html, topics, interviewCompany, interviewPosition, gmtPublish, gmtModify } = article
    this.services.posts.put('article', {
      ...article,
      html,
      topics: [...topics, interviewCompany, interviewPosition],
      published: gmtPublish || gmtModify,
    })
  }

  /**
   * Gives an article back to its author. One that was published goes on with the changes that were under way, and its
   * text before them becomes a draft.
   */
  giveBack(article: ArticleInfo, reason: string) {
    const changes = article.status === 1 ? contentOf(this.draftOf(article)) : undefined
    // What somebody thinks of a project brings its certificate: that stays with the article.
    if (changes && changes.content !== article.content)
      this.records.insert({ ...blankArticle, ...contentOf(article), linkApplyId: undefined, userId: article.userId })
    this.services.posts.remove('article', article.id)
    this.records.remove({ linkId: article.id })
    this.records.update(article.id, { ...changes, status: 2, reason })
    this.services.topics.drop(article.topics)
  }

  remove({ id }: ArticleInfo) {
    this.services.posts.remove('article', id)
    this.services.reactions.forget('article', id)
    this.records.remove({ linkId: id })
    this.records.remove({ id })
  }

  /** Works of this month, each in the one in which it was first handed in. */
  ofThisMonth({ id: userId }: User) {
    const gmtSubmit = new Since(formatDate(this.services.store.now()).slice(0, 7))
    return this.records.count({ userId, status: [1, 3], gmtSubmit })
  }
}

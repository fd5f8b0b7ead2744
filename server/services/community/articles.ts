import type { Article, ArticleInfo, Draft, User } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import { articleKinds, articleStates } from '@domain/community/states'
import { postFault } from '@domain/community/writing'
import { formatDate, formatLongDate } from '@domain/dates'
import { truncateText } from '@domain/excerpts'
import { plainText } from '@domain/richText'
import { thumbnailOf } from '@domain/thumbnail'
import { Refusal, refuseIf, requireOwn } from '../../refusals'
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
  from: articleKinds.article,
  status: articleStates.draft,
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

/** The fields that are copied between an article and the draft of its changes. */
const contentOf = (article?: ArticleInfo) =>
  article
  && (Object.fromEntries(contents.map(field => [field, article[field]])) as Pick<ArticleInfo, typeof contents[number]>)

/** The title. An interview experience without one is named after company and position. */
export function articleTitle({ title, from, interviewCompany, interviewPosition }: Draft<ArticleInfo>) {
  const facts = interviewCompany + interviewPosition
  return title || (from === articleKinds.experience && facts ? `${facts}面经` : '')
}

const textOf = (article: ArticleInfo) => JSON.stringify({ ...contentOf(article), title: articleTitle(article) })

/** Articles, reflections on projects and interview experiences, including drafts. */
export class Articles {
  readonly records: Records<ArticleInfo>

  constructor(private services: Pick<Services, 'posts' | 'profiles' | 'reactions' | 'store' | 'topics' | 'tutors'>) {
    const { store } = services
    this.records = store.records('articleInfo')
  }

  /** Returns a published article, or throws. */
  published(id: unknown) {
    const article = this.records.get(id)
    if (article?.status !== articleStates.published)
      throw new Refusal('文章已删除，或者正在修改和审核', 404)
    return article
  }

  /** Adds the author and the reactions. */
  shown(article: ArticleInfo, user?: User): Article {
    const { userId } = article
    const reactions = this.services.reactions.of('article', article.id, user)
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

  /** Counts a view, except for the author's own. */
  countView(article: ArticleInfo, user?: User) {
    if (article.userId === user?.id)
      return article
    const read = this.records.updateQuietly(article, { views: article.views + 1 })
    this.services.posts.updateScoreByViews('article', read)
    return read
  }

  /** The draft with changes to a published article that weren't submitted yet. */
  draftOf({ id }: ArticleInfo) {
    return this.records.first({ linkId: id })
  }

  /**
   * Throws if the article is in review. Only the page that submitted it can still change it, as the response may have
   * got lost.
   */
  private checkReview(article?: ArticleInfo, begun?: string) {
    if (article?.status === articleStates.inReview && !(begun && article.begun === begun))
      throw new Refusal('审核中，请耐心等待')
  }

  /**
   * Saves a draft. Changes to a published article (`linkId`) go into a draft of their own. If that article was returned
   * to its author meanwhile, the changes go into the article itself.
   */
  saveDraft(user: User, { id, linkId, ...fields }: Partial<Draft<ArticleInfo>> & { id?: unknown }) {
    const original = linkId && !this.records.get(id) ? requireOwn(this.records.get(linkId), user) : undefined
    const { begun } = fields
    const alreadySaved = begun ? this.records.first({ userId: user.id, begun, status: articleStates.draft }) : undefined
    const draft = original ?? (id ? requireOwn(this.records.get(id), user) : alreadySaved)
    const before = original?.status === articleStates.published ? this.draftOf(original) : draft
    this.checkReview(before, begun)
    if (before?.status === articleStates.inReview) {
      // An article that was never public goes back to draft, so that the staff don't review half of an edit.
      const after = { ...before, ...fields }
      return textOf(after) === textOf(before)
        ? before
        : this.records.update(before.id, {
            ...fields,
            status: before.gmtPublish ? articleStates.inReview : articleStates.draft,
          })
    }
    return before
      ? this.records.update(before.id, fields)
      : this.records.insert({
          ...blankArticle,
          ...contentOf(original),
          ...fields,
          linkId: original?.id ?? 0,
          userId: user.id,
        })
  }

  /** Submits an article for review. Changes to a published one are merged into it, and their draft is deleted. */
  submit(user: User, { id, linkId: _, ...fields }: Partial<Draft<ArticleInfo>> & { id?: unknown }) {
    const before = id ? requireOwn(this.records.get(id), user) : undefined
    this.checkReview(before, fields.begun)
    const changes = before?.status === articleStates.published ? contentOf(this.draftOf(before)) : undefined
    const gmtModify = formatLongDate(this.services.store.now())
    const article = { ...blankArticle, ...before, ...changes, begun: '', ...fields, userId: user.id, gmtModify }
    refuseIf(postFault(article))
    article.title = articleTitle(article)
    article.summary = truncateText(plainText(article.content), 60)
    article.gmtSubmit ||= gmtModify
    const submitted = { ...article, status: articleStates.inReview, reason: '' }
    if (!before)
      return this.records.insert(submitted)
    this.services.posts.remove('article', before.id)
    this.records.remove({ linkId: before.id })
    return this.records.update(before.id, submitted)
  }

  /** Publishes an article that the staff have approved. */
  publish(article: ArticleInfo) {
    const gmtPublish = article.gmtPublish || formatLongDate(this.services.store.now())
    this.show(this.records.update(article.id, { status: articleStates.published, gmtPublish }))
  }

  /** Adds an article to the lists of the community. */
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
   * Rejects an article, which is then no longer public. If the author had edited the published article, it gets the
   * edited text, and the text that was public is saved as a new draft.
   */
  returnToAuthor(article: ArticleInfo, reason: string) {
    const changes = article.status === articleStates.published ? contentOf(this.draftOf(article)) : undefined
    // The copy isn't linked to a project: only the article itself counts towards the project's certificate.
    if (changes && changes.content !== article.content)
      this.records.insert({ ...blankArticle, ...contentOf(article), linkApplyId: undefined, userId: article.userId })
    this.services.posts.remove('article', article.id)
    this.records.remove({ linkId: article.id })
    this.records.update(article.id, { ...changes, status: articleStates.returned, reason })
    this.services.topics.drop(article.topics)
  }

  remove({ id }: ArticleInfo) {
    this.services.posts.remove('article', id)
    this.services.reactions.forget('article', id)
    this.records.remove({ linkId: id })
    this.records.remove({ id })
  }

  /** The number of articles that a user first submitted this month. */
  submittedThisMonth({ id: userId }: User) {
    const gmtSubmit = new Since(formatDate(this.services.store.now()).slice(0, 7))
    return this.records.count({ userId, status: [articleStates.published, articleStates.inReview], gmtSubmit })
  }
}

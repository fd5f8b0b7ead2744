import type { Collectable } from '@domain/community/reactions'
import type { FeedItem, Flag, QuestionInfo, Stored, User, UserHomepageVo } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import { answerStates } from '@domain/community/states'
import { boostedViews } from '@domain/community/writing'
import { oneDay, parseLongDate } from '@domain/dates'
import { firstPicture, truncateText } from '@domain/excerpts'
import { cleanHtml, escapeHtml, oneLine, plainText } from '@domain/richText'
import { Refusal } from '../../refusals'
import { Since } from '../../store'
import { pageRange, toPage } from '../../utils/pagination'
import { jobMeant } from '../professions/jobsMeant'
import { questionSubject, resultPage, searchEntries } from '../searchRanking'
import { TextIndex } from '../textIndex'

/** An entry in the community's lists. There is one for each published article, answer and question. */
interface Post extends Stored {
  /** Kind and id of the content, such as "answer-7". */
  about: string
  kind: Collectable
  linkId: number
  /** The author's user id. 0 for anonymous questions, and for the answers that their authors wrote to them. */
  userId: number
  /** The question of an answer, otherwise 0. */
  questionId: number
  title: string
  /** The beginning of the text and its first picture, as HTML. */
  brief: string
  coverPic: string
  /** The text for the search index. */
  words: string
  /** 0 for questions: they can be found and followed, but the feeds show only their answers. */
  inFeed: Flag
  /** 1 for articles and for the best answer to each question: only these are recommended. */
  isBest: Flag
  published: string
  /**
   * The score for recommendations: the logarithm of the reactions plus the date. Ten times the reactions make up for
   * four days of age. See `scoreOf`.
   */
  worth: number
}

declare module '../../store' {
  interface Kinds {
    post: Post
  }
}

declare module '..' {
  interface Services { posts: Posts }
}

export const provides: Provides = {
  posts: services => new Posts(services),
}

interface Publication {
  id: number
  userId: number
  questionId?: number
  title: string
  html: string
  coverPic?: string
  topics?: string[]
  published: string
}

/** Sanitizes HTML from an editor with pictures. Long texts are rejected, as sanitizing them takes too long. */
export function textWithPictures(html: string) {
  if (html.length > 200_000)
    throw new Refusal('正文过长，请精简后再保存')
  return cleanHtml(html, { pictures: true })
}

/** The beginning of a text and its first picture, as HTML for a card. */
export function briefOf(html: string, text = plainText(html)) {
  const picture = firstPicture(html)
  return escapeHtml(truncateText(oneLine(text), 100)) + (picture && `<img src="${picture}">`)
}

/** The fields of a post. `text` is the text of `html` without markup. */
export function postFields(
  kind: Collectable,
  { id, userId, questionId = 0, title, html, text, coverPic = '', topics = [], published }: Publication & { text: string },
) {
  return {
    about: `${kind}-${id}`,
    kind,
    linkId: id,
    userId,
    questionId,
    title,
    brief: briefOf(html, text),
    coverPic,
    // The question's title isn't indexed for its answers: a search should find answers by their own words.
    words: [questionId ? '' : title, ...topics, text].join(' '),
    published,
  }
}

/** The score for recommendations. An article starts as if it had three reactions more than an answer. */
export const scoreOf = (kind: Collectable, reactions: number, published: string) =>
  Math.log10((kind === 'article' ? 4 : 1) + reactions) + parseLongDate(published) / (4 * oneDay)

/** Texts with pictures and over 800 characters count as if they had twice the reactions. The tab 我的 promises this. */
const richTextBonus = ({ words, brief }: Pick<Post, 'words' | 'brief'>) =>
  words.length > 800 && brief.includes('<img') ? Math.log10(2) : 0

const sources = { article: 'articleInfo', answer: 'questionReply', question: 'questionInfo' } as const

/** The author shown for anonymous questions and answers. */
export const anonymousAuthor: UserHomepageVo = { id: 0, userId: 0, name: 'Velto用户', headImg: '', introduction: '', ifLogOff: 0, gmtCreate: '', gmtModify: '' }

/** The feeds and the search of the community. */
export class Posts {
  readonly records: Records<Post>
  private words: TextIndex

  constructor(private services: Pick<Services, 'profiles' | 'reactions' | 'store' | 'tutors'>) {
    const { store } = services
    this.records = store.records('post')
    this.words = new TextIndex(store, 'postText')
  }

  /** Adds a post to the lists, or updates it. */
  put(kind: Collectable, shown: Publication) {
    const { id, questionId } = shown
    const before = this.of(kind, id)
    const inFeed = kind === 'question' ? 0 : 1
    const written = postFields(kind, { ...shown, text: plainText(shown.html) })
    const post = {
      ...written,
      inFeed,
      isBest: questionId ? 0 : inFeed,
      worth: this.score(kind, id, shown.published) + richTextBonus(written),
    } as const
    if (!before)
      this.records.insert(post)
    else
      this.reindex(this.records.update(before.id, post))
    if (questionId)
      this.markBestAnswer(questionId)
  }

  remove(kind: Collectable, id: number) {
    const post = this.of(kind, id)
    if (!post)
      return
    this.records.remove({ id: post.id })
    this.words.remove(post.id)
    if (post.questionId)
      this.markBestAnswer(post.questionId)
  }

  /** Updates the score of a post after a reaction. */
  updateScore(kind: Collectable, id: number) {
    const post = this.of(kind, id)
    if (!post)
      return
    this.records.updateQuietly(post, { worth: this.score(kind, id, post.published) + richTextBonus(post) })
    if (post.questionId)
      this.markBestAnswer(post.questionId)
  }

  /** Updates the score after every hundredth view, as the bonus for new posts ends at a certain number of views. */
  updateScoreByViews(kind: Collectable, { id, views }: { id: number, views: number }) {
    if (views % 100 === 0)
      this.updateScore(kind, id)
  }

  recommended(query: Record<string, any>, user?: User) {
    return this.records.page({ isBest: 1 }, query, { by: 'worth', show: post => this.shown(post, user) })
  }

  latest(query: Record<string, any>, user?: User) {
    return this.records.page({ inFeed: 1 }, query, { by: 'published', show: post => this.shown(post, user) })
  }

  /**
   * Finds posts that contain all words of a search. If there are none, returns those with the most of these words, and
   * `ifNear` is true.
   */
  search(keywords: string, query: Record<string, any>) {
    this.indexNewPosts()
    const { ids, total } = this.words.best(keywords, pageRange(query))
    if (total)
      return { ifNear: false, list: toPage(ids.map(id => this.shown(this.records.get(id)!)), total, query) }
    const posts = this.words.similar(questionSubject(keywords), 50).flatMap(id => this.records.get(id) ?? [])
    const results = searchEntries(keywords, posts, ({ title, words }) => [title, words])
    return resultPage(results, query, post => this.shown(post))
  }

  /** The most viewed of the recommended posts. */
  mostViewed(count: number) {
    return this.recommended({ limit: 5 * count }).records.sort((a, b) => b.views - a.views).slice(0, count)
  }

  /** The ids of the answers with the highest scores. */
  bestAnswers(count: number) {
    return this.records.page({ kind: 'answer' }, { limit: count }, { by: 'worth', show: ({ linkId }) => linkId }).records
  }

  /** The authors of the posts with the highest scores. */
  bestAuthors() {
    return this.records.page({ inFeed: 1 }, { limit: 100 }, { by: 'worth', show: ({ userId }) => userId }).records
  }

  /** Authors of recent posts about a topic, those with the highest scores first. */
  authorsOn(topic: string, count: number) {
    this.indexNewPosts()
    const latest = this.words.latest(topic, 30).flatMap(id => this.records.get(id) ?? [])
    const authors = latest
      .filter(({ inFeed }) => inFeed)
      .sort((a, b) => b.worth - a.worth)
      .map(({ userId }) => userId)
    return [...new Set(authors)].slice(0, count)
  }

  /** Recent posts about the job and the topics of a question. Those about rare topics come first. */
  similar({ question, topics }: Pick<QuestionInfo, 'question' | 'topics'>) {
    this.indexNewPosts()
    return [jobMeant(question)?.nameThree ?? '', ...topics]
      .map(subject => this.words.latest(subject, 30))
      .sort((a, b) => a.length - b.length)
      .flat()
      .flatMap(id => this.records.get(id) ?? [])
  }

  /** The posts that a user has collected, latest first. Articles in review are left out until they are published. */
  collectedBy(user: User) {
    return this.services.reactions.collectedBy(user).flatMap(({ kind, id }) => this.of(kind, id) ?? [])
  }

  shown({ kind, linkId, userId, questionId, title, brief, coverPic, published }: Post, user?: User): FeedItem {
    const source = this.services.store.records(sources[kind]).get(linkId)
    return {
      id: questionId || linkId,
      type: kind === 'article' ? 0 : 1,
      ...questionId && { replyId: linkId },
      title,
      content: brief,
      coverPic,
      gmtModify: published,
      views: source?.views ?? 0,
      ...this.services.reactions.of(kind, linkId, user),
      ...kind === 'question' && { commentNum: this.records.count({ questionId: linkId }) },
      ...userId
        ? { userHome: this.services.profiles.shown(userId, user), tutorInfo: this.services.tutors.of({ id: userId }) }
        : { userHome: anonymousAuthor },
    }
  }

  private of(kind: Collectable, id: number) {
    return this.records.first({ about: `${kind}-${id}` })
  }

  /** Adds new posts to the search index. This is done before searching, which is rarer than writing. */
  private indexNewPosts() {
    let batch: Post[]
    do {
      batch = this.records.find({ id: new Since(String(this.words.lastId() + 1)) }, { limit: 500 })
      batch.forEach(post => this.index(post))
    } while (batch.length)
  }

  private reindex(post: Post) {
    if (post.id <= this.words.lastId())
      this.index(post)
  }

  private index({ id, questionId, title, words }: Post) {
    this.words.put(id, words, questionId ? '' : title)
  }

  /** Marks the best answer to a question, which is the only one that is recommended. */
  private markBestAnswer(questionId: number) {
    const best = this.records.first({ questionId }, { by: 'worth', latestFirst: true })
    const outdated = this.records.find({ questionId, isBest: 1 }).filter(({ id }) => id !== best?.id)
    outdated.forEach(post => this.records.updateQuietly(post, { isBest: 0 }))
    if (best && !best.isBest)
      this.records.updateQuietly(best, { isBest: 1 })
  }

  private score(kind: Collectable, id: number, published: string) {
    const { helpNum, collectNum, commentNum } = this.services.reactions.of(kind, id)
    const { views = 0 } = this.services.store.records(sources[kind]).get(id) ?? {}
    const bonus = views < this.boostedViewsOf(kind, id) ? 1 : 0
    return scoreOf(kind, helpNum + collectNum + 2 * commentNum, published) + bonus
  }

  /** The number of views up to which a post gets a bonus. */
  private boostedViewsOf(kind: Collectable, id: number) {
    if (kind === 'article')
      return boostedViews.article
    const answers = this.services.store.records('questionReply')
    const { questionId = 0, userId = 0, wordsNum = 0 } = (kind === 'answer' && answers.get(id)) || {}
    if (wordsNum <= boostedViews.minimumLength || !this.services.tutors.of({ id: userId }))
      return 0
    return answers.first({ questionId, ifReply: answerStates.published }, { by: 'gmtReply' })?.id === id ? boostedViews.firstAnswer : boostedViews.answer
  }
}

import type { Collectable } from '@domain/community/reactions'
import type { FeedItem, Flag, QuestionInfo, Stored, User, UserHomepageVo } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import { traffic } from '@domain/community/writing'
import { oneDay, parseLongDate } from '@domain/dates'
import { firstPicture, shortened } from '@domain/excerpts'
import { cleanHtml, escapeHtml, oneLine, plainText } from '@domain/richText'
import { pageRange, toPage } from '../../pagination'
import { Refusal } from '../../refusals'
import { Since } from '../../store'
import { answering, foundPage, subjectOf } from '../answers'
import { jobMeant } from '../professions/professions'
import { TextIndex } from '../textIndex'

/** What the community shows in its lists: an entry for each article, answer and question that everybody may read. */
interface Post extends Stored {
  /** "answer-7". */
  about: string
  kind: Collectable
  linkId: number
  /** Who has written it, 0 for whoever asks without a name: also what they answer themselves names them to nobody. */
  userId: number
  /** The question that an answer belongs to, otherwise 0. */
  questionId: number
  title: string
  /** The beginning of the text, and its first picture. */
  brief: string
  coverPic: string
  /** What a search looks through. */
  words: string
  /** Questions are found and followed, and stand in the feeds with their answers. */
  inFeed: Flag
  /** Of several answers to a question, the best is recommended. */
  isBest: Flag
  published: string
  /**
   * What readers made of it, against its age: ten times as much is worth as much as four days. So is a promise to its
   * writer, until the readers have come.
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

interface Shown {
  id: number
  userId: number
  questionId?: number
  title: string
  html: string
  coverPic?: string
  topics?: string[]
  published: string
}

/** What was written in an editor with pictures, clean. Cleaning takes the longer the more there is. */
export function textWithPictures(html: string) {
  if (html.length > 200_000)
    throw new Refusal('正文过长，请精简后再保存')
  return cleanHtml(html, { pictures: true })
}

/** The beginning of a text and its first picture, for a card. */
export function briefOf(html: string, text = plainText(html)) {
  const picture = firstPicture(html)
  return escapeHtml(shortened(oneLine(text), 100)) + (picture && `<img src="${picture}">`)
}

/** A post as it is kept. `text` is what stands in its HTML. */
export function entry(kind: Collectable, { id, userId, questionId = 0, title, html, text, coverPic = '', topics = [], published }: Shown & { text: string }) {
  return {
    about: `${kind}-${id}`,
    kind,
    linkId: id,
    userId,
    questionId,
    title,
    brief: briefOf(html, text),
    coverPic,
    // An answer is found by what it says itself: its question stands beside it.
    words: [questionId ? '' : title, ...topics, text].join(' '),
    published,
  }
}

/**
 * `reactions` are worth more the younger a post is. Who writes an article has given something before anybody reacts.
 */
export const worthOf = (kind: Collectable, reactions: number, published: string) =>
  Math.log10((kind === 'article' ? 4 : 1) + reactions) + parseLongDate(published) / (4 * oneDay)

/** Tutors read in 我的 that more than 800 characters with pictures are seen more: that counts as twice the reactions. */
const richness = ({ words, brief }: Pick<Post, 'words' | 'brief'>) =>
  words.length > 800 && brief.includes('<img') ? Math.log10(2) : 0

const sources = { article: 'articleInfo', answer: 'questionReply', question: 'questionInfo' } as const

/** Whoever asks without a name. */
export const stranger: UserHomepageVo = { id: 0, userId: 0, name: 'Velto用户', headImg: '', introduction: '', ifLogOff: 0, gmtCreate: '', gmtModify: '' }

/** The feeds and the search of the community. */
export class Posts {
  readonly records: Records<Post>
  private words: TextIndex

  constructor(private services: Pick<Services, 'profiles' | 'reactions' | 'store' | 'tutors'>) {
    const { store } = services
    this.records = store.records('post')
    this.words = new TextIndex(store, 'postText')
  }

  /** Shows something to everybody, or shows its new text. */
  put(kind: Collectable, shown: Shown) {
    const { id, questionId } = shown
    const before = this.of(kind, id)
    const inFeed = kind === 'question' ? 0 : 1
    const written = entry(kind, { ...shown, text: plainText(shown.html) })
    const post = {
      ...written,
      inFeed,
      isBest: questionId ? 0 : inFeed,
      worth: this.worth(kind, id, shown.published) + richness(written),
    } as const
    if (!before)
      this.records.insert(post)
    else
      this.learnAgain(this.records.update(before.id, post))
    if (questionId)
      this.sortAnswers(questionId)
  }

  remove(kind: Collectable, id: number) {
    const post = this.of(kind, id)
    if (!post)
      return
    this.records.remove({ id: post.id })
    this.words.remove(post.id)
    if (post.questionId)
      this.sortAnswers(post.questionId)
  }

  /** Finds the place of a post anew, after readers have reacted. */
  rank(kind: Collectable, id: number) {
    const post = this.of(kind, id)
    if (!post)
      return
    this.records.note(post, { worth: this.worth(kind, id, post.published) + richness(post) })
    if (post.questionId)
      this.sortAnswers(post.questionId)
  }

  /** After each hundred readers those may have come that were promised. */
  read(kind: Collectable, { id, views }: { id: number, views: number }) {
    if (views % 100 === 0)
      this.rank(kind, id)
  }

  recommended(asked: Record<string, any>, user?: User) {
    return this.records.page({ isBest: 1 }, asked, { by: 'worth', show: post => this.shown(post, user) })
  }

  latest(asked: Record<string, any>, user?: User) {
    return this.records.page({ inFeed: 1 }, asked, { by: 'published', show: post => this.shown(post, user) })
  }

  /** What holds all words of a search or, where nothing does, most of them. */
  search(keywords: string, asked: Record<string, any>) {
    this.learn()
    const { ids, total } = this.words.best(keywords, pageRange(asked))
    if (total)
      return { ifNear: false, list: toPage(ids.map(id => this.shown(this.records.get(id)!)), total, asked) }
    const posts = this.words.similar(subjectOf(keywords), 50).flatMap(id => this.records.get(id) ?? [])
    return foundPage(answering(keywords, posts, ({ title, words }) => [title, words]), asked, post => this.shown(post))
  }

  /** What is read most of all that is recommended now. */
  best(count: number) {
    return this.recommended({ limit: 5 * count }).records.sort((a, b) => b.views - a.views).slice(0, count)
  }

  /** The ids of the best answers. */
  bestAnswers(count: number) {
    return this.records.page({ kind: 'answer' }, { limit: count }, { by: 'worth', show: ({ linkId }) => linkId }).records
  }

  /** Who has written what is worth most now. */
  bestAuthors() {
    return this.records.page({ inFeed: 1 }, { limit: 100 }, { by: 'worth', show: ({ userId }) => userId }).records
  }

  /** Who has written on a topic lately, whose words are worth most first. */
  authorsOn(topic: string, count: number) {
    this.learn()
    const latest = this.words.latest(topic, 30).flatMap(id => this.records.get(id) ?? [])
    const authors = latest
      .filter(({ inFeed }) => inFeed)
      .sort((a, b) => b.worth - a.worth)
      .map(({ userId }) => userId)
    return [...new Set(authors)].slice(0, count)
  }

  /** What was written lately on the job that a question names and on its topics, the rarest of them first. */
  near({ question, topics }: Pick<QuestionInfo, 'question' | 'topics'>) {
    this.learn()
    return [jobMeant(question)?.nameThree ?? '', ...topics]
      .map(subject => this.words.latest(subject, 30))
      .sort((a, b) => a.length - b.length)
      .flat()
      .flatMap(id => this.records.get(id) ?? [])
  }

  /** What a user has collected, the latest first. What is changed or in review comes back to its place. */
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
      ...this.services.reactions.to(kind, linkId, user),
      ...kind === 'question' && { commentNum: this.records.count({ questionId: linkId }) },
      ...userId
        ? { userHome: this.services.profiles.shown(userId, user), tutorInfo: this.services.tutors.of({ id: userId }) }
        : { userHome: stranger },
    }
  }

  private of(kind: Collectable, id: number) {
    return this.records.first({ about: `${kind}-${id}` })
  }

  /** New posts become words when somebody searches: most are written while nobody does. */
  private learn() {
    let some: Post[]
    do {
      some = this.records.find({ id: new Since(String(this.words.last() + 1)) }, { limit: 500 })
      some.forEach(post => this.toWords(post))
    } while (some.length)
  }

  private learnAgain(post: Post) {
    if (post.id <= this.words.last())
      this.toWords(post)
  }

  private toWords({ id, questionId, title, words }: Post) {
    this.words.put(id, words, questionId ? '' : title)
  }

  /** Of the answers to a question the best is recommended. */
  private sortAnswers(questionId: number) {
    const best = this.records.first({ questionId }, { by: 'worth', latestFirst: true })
    const wrong = this.records.find({ questionId, isBest: 1 }).filter(({ id }) => id !== best?.id)
    wrong.forEach(post => this.records.note(post, { isBest: 0 }))
    if (best && !best.isBest)
      this.records.note(best, { isBest: 1 })
  }

  private worth(kind: Collectable, id: number, published: string) {
    const { helpNum, collectNum, commentNum } = this.services.reactions.to(kind, id)
    const { views = 0 } = this.services.store.records(sources[kind]).get(id) ?? {}
    return worthOf(kind, helpNum + collectNum + 2 * commentNum, published) + Number(views < this.promised(kind, id))
  }

  /** How many readers its writer was promised. */
  private promised(kind: Collectable, id: number) {
    if (kind === 'article')
      return traffic.work
    const answers = this.services.store.records('questionReply')
    const { questionId = 0, userId = 0, wordsNum = 0 } = (kind === 'answer' && answers.get(id)) || {}
    if (wordsNum <= traffic.length || !this.services.tutors.of({ id: userId }))
      return 0
    return answers.first({ questionId, ifReply: 1 }, { by: 'gmtReply' })?.id === id ? traffic.firstAnswer : traffic.answer
  }
}

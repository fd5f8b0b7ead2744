import type { Collectable, ContentKind } from '@domain/community/reactions'
import type { ContentComment, LinkedComment, ReactionSummary, ShownComment, User } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import type { PageQuery } from '../../utils/pagination'
import type { Mark } from './marks'
import { collectable, contentKinds } from '@domain/community/reactions'
import { pageRange } from '../../utils/pagination'
import { Marks } from './marks'
import { anonymousAuthor } from './posts'

export interface StoredComment extends ContentComment {
  /** The content that was commented on, such as "article-5". */
  about: string
  kind: ContentKind
  linkId: number
}
interface Content { id: number, userId: number }

/** How many replies are shown below a comment at most. */
const mostReplies = 200

declare module '../../store' {
  interface Kinds {
    comment: StoredComment
    [marks: `liked_${string}` | `collected_${string}`]: Mark
  }
}

declare module '..' {
  interface Services { reactions: Reactions }
}

export const provides: Provides = {
  reactions: services => new Reactions(services),
}

/** An object with the same keys as `table`. Each value is created from its key. */
const mapKeys = <Name extends string, Value>(table: Record<Name, unknown>, make: (name: Name) => Value) =>
  Object.fromEntries((Object.keys(table) as Name[]).map(name => [name, make(name)])) as Record<Name, Value>

/**
 * Likes, collections and comments for all kinds of content. The author of the content gets a message about each
 * reaction.
 */
export class Reactions {
  readonly liked: Record<ContentKind, Marks>
  readonly collected: Record<Collectable, Marks>
  readonly comments: Records<StoredComment>
  readonly likedComments: Marks

  constructor(private services: Pick<Services, 'messages' | 'profiles' | 'store'>) {
    const { store } = services
    this.liked = mapKeys(contentKinds, kind => new Marks(store, `liked_${kind}`))
    this.collected = mapKeys(collectable, kind => new Marks(store, `collected_${kind}`))
    this.comments = store.records('comment')
    this.likedComments = new Marks(store, 'liked_comment')
  }

  of(kind: ContentKind | Collectable, id: number, user?: { id: number }): ReactionSummary {
    const liked = (this.liked as Record<string, Marks | undefined>)[kind]
    const collected = (this.collected as Record<string, Marks | undefined>)[kind]
    return {
      helpNum: liked?.count(id) ?? 0,
      ifHelp: !!liked?.has(user, id),
      collectNum: collected?.count(id) ?? 0,
      ifCollect: !!collected?.has(user, id),
      commentNum: this.comments.count({ about: `${kind}-${id}` }),
    }
  }

  /** Returns a function with the score of each answer: likes and collections count twice as much as comments. */
  scores(kind: ContentKind & Collectable, ids: number[]) {
    const [liked, collected] = [this.liked[kind].counts(ids), this.collected[kind].counts(ids)]
    const comments = this.comments.counts('about', ids.map(id => `${kind}-${id}`))
    return (id: number) => 2 * liked(id) + 2 * collected(id) + comments(`${kind}-${id}`)
  }

  like(kind: ContentKind, { id, userId }: Content, user: User) {
    if (this.liked[kind].has(user, id))
      return
    this.liked[kind].add(user, id)
    this.services.messages.tell('like', { to: userId, by: user, about: kind, linkId: id })
  }

  unlike(kind: ContentKind, { id, userId }: Content, user: User) {
    this.liked[kind].remove(user, id)
    this.services.messages.retract('like', { to: userId, by: user, about: kind, linkId: id })
  }

  collect(kind: Collectable, { id, userId }: Content, user: User) {
    if (this.collected[kind].has(user, id))
      return
    this.collected[kind].add(user, id)
    this.services.messages.tell('collect', { to: userId, by: user, about: kind, linkId: id })
  }

  uncollect(kind: Collectable, { id, userId }: Content, user: User) {
    this.collected[kind].remove(user, id)
    this.services.messages.retract('collect', { to: userId, by: user, about: kind, linkId: id })
  }

  likeComment(comment: StoredComment, user: User) {
    if (this.likedComments.has(user, comment.id))
      return
    this.likedComments.add(user, comment.id)
    this.services.messages.tell('like', {
      to: comment.userId,
      by: user,
      about: comment.kind,
      linkId: comment.linkId,
      commentId: comment.id,
    })
  }

  unlikeComment(comment: StoredComment, user: User) {
    this.likedComments.remove(user, comment.id)
    this.services.messages.retract('like', {
      to: comment.userId,
      by: user,
      about: comment.kind,
      linkId: comment.linkId,
      commentId: comment.id,
    })
  }

  /**
   * The author of the question above this answer, if the question is anonymous. Comments must not reveal its author.
   */
  anonymousAsker(kind: string, id: number) {
    const { store } = this.services
    const answer = kind === 'answer' ? store.records('questionReply').get(id) : undefined
    const question = answer && store.records('questionInfo').get(answer.questionId)
    return question?.ifAnonymous ? question.userId : undefined
  }

  /** A comment with the id of its content. The field for that id depends on the kind of content. */
  withContentId({ about: _, kind, linkId, userId, ipTerritory = '', ...comment }: StoredComment, anonymousAsker?: number, user?: User): LinkedComment {
    const isAnonymous = userId === anonymousAsker
    return {
      ...comment,
      userId: isAnonymous && userId !== user?.id ? 0 : userId,
      ipTerritory: isAnonymous ? '' : ipTerritory,
      [contentKinds[kind].idField]: linkId,
    }
  }

  /** A page of comments, latest first. The replies below each of them are in chronological order. */
  commentPage(kind: ContentKind, content: Content, query: PageQuery, user?: User) {
    const anonymousAsker = this.anonymousAsker(kind, content.id)
    const profile = (userId = 0) =>
      userId === anonymousAsker ? anonymousAuthor : this.services.profiles.records.first({ userId })
    const shown = (comment: StoredComment, replies: StoredComment[] = []): ShownComment => ({
      ...this.withContentId(comment, anonymousAsker, user),
      userHomepageVo: profile(comment.userId),
      replyUserHomepageVo: comment.level === 2 ? profile(this.comments.get(comment.replyCommentId)?.userId) : undefined,
      likeNum: this.likedComments.count(comment.id),
      ifLike: this.likedComments.has(user, comment.id),
      ifCanDelete: !!user && [comment.userId, content.userId].includes(user.id),
      questionReplyCommentSonList: replies.map(reply => shown(reply)),
    })
    const { size, from } = pageRange({ limit: 30, ...query })
    const about = `${kind}-${content.id}`
    const ids = this.comments.ids({ about, level: 0 }, 'id')
    const list = ids.slice(from, from + size).map(id => shown(
      this.comments.get(id)!,
      this.comments.find({ parentId: id }, { latestFirst: true, limit: mostReplies }).reverse(),
    ))
    return { list, commentNum: this.comments.count({ about }), ifMore: from + size < ids.length }
  }

  /**
   * Adds a comment. Replies to a reply stay below the same top-level comment. Both the author of the content and the
   * author of the answered comment get a message.
   */
  addComment(
    kind: ContentKind,
    { id: linkId, userId }: Content,
    user: User,
    commentInfo: string,
    answered?: StoredComment,
    ipTerritory?: string,
  ) {
    const comment = this.comments.insert({
      about: `${kind}-${linkId}`,
      kind,
      linkId,
      userId: user.id,
      commentInfo,
      ipTerritory,
      level: answered ? answered.level === 0 ? 1 : 2 : 0,
      parentId: answered ? answered.parentId || answered.id : 0,
      replyCommentId: answered?.id ?? 0,
    })
    if (answered) {
      this.services.messages.tell('reply', {
        to: answered.userId,
        by: user,
        about: kind,
        linkId,
        commentId: comment.id,
      })
    }
    if (answered?.userId !== userId)
      this.services.messages.tell('comment', { to: userId, by: user, about: kind, linkId, commentId: comment.id })
    return comment
  }

  /** Deletes a comment with its replies and the messages about them. */
  removeComment(comment: StoredComment, content?: Content) {
    for (const { id, kind, linkId, userId, replyCommentId } of [
      ...this.comments.find({ parentId: comment.id }, { latestFirst: true }),
      comment,
    ]) {
      const action = { by: { id: userId }, about: kind, linkId, commentId: id }
      const answered = this.comments.get(replyCommentId)
      if (answered)
        this.services.messages.retract('reply', { ...action, to: answered.userId })
      if (content)
        this.services.messages.retract('comment', { ...action, to: content.userId })
      this.comments.remove({ id })
      this.likedComments.forget(id)
    }
  }

  /** Deletes all reactions to deleted content. */
  forget(kind: ContentKind | Collectable, id: number) {
    this.comments.find({ about: `${kind}-${id}` }).forEach(comment => this.likedComments.forget(comment.id))
    this.comments.remove({ about: `${kind}-${id}` })
    for (const marks of [this.liked, this.collected] as Record<string, Marks | undefined>[])
      marks[kind]?.forget(id)
  }

  /** What a user has collected, latest first. */
  collectedBy(user: User) {
    return (Object.keys(collectable) as Collectable[])
      .flatMap(kind => this.collected[kind].datedOf(user).map(mark => ({ ...mark, kind })))
      .sort((a, b) => b.at.localeCompare(a.at))
  }
}

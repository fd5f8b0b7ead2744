import type { ContentKind } from '@domain/community/reactions'
import type { ContentComment, Reacted, ShownComment, User } from '@domain/records'
import type { Records, Store } from '../../store'
import type { Profiles } from '../people/profiles'
import type { Mark } from './marks'
import { contentKinds } from '@domain/community/reactions'
import { Marks } from './marks'

interface KeptComment extends ContentComment { kind: ContentKind, linkId: number }
interface Content { id: number, userId: number }

declare module '../../store' {
  interface Kinds {
    comment: KeptComment
    [marks: `liked_${string}` | `collected_${string}`]: Mark
  }
}

/** What readers make of content of any kind. Every count is that of the records. */
export class Reactions {
  readonly liked: Record<ContentKind, Marks>
  readonly collected: Record<ContentKind, Marks>
  readonly comments: Records<KeptComment>
  readonly likedComments: Marks

  constructor(store: Store, private profiles: Profiles) {
    const marks = (name: 'liked' | 'collected') => Object.fromEntries((Object.keys(contentKinds) as ContentKind[]).map(kind => [kind, new Marks(store, `${name}_${kind}`)])) as Record<ContentKind, Marks>
    this.liked = marks('liked')
    this.collected = marks('collected')
    this.comments = store.records('comment')
    this.likedComments = new Marks(store, 'liked_comment')
  }

  to(kind: ContentKind, id: number, user?: User): Reacted {
    return {
      helpNum: this.liked[kind].count(id),
      ifHelp: this.liked[kind].has(user, id),
      collectNum: this.collected[kind].count(id),
      ifCollect: this.collected[kind].has(user, id),
      commentNum: this.comments.count({ kind, linkId: id }),
    }
  }

  /** The comments on the content itself, the latest first, each with all replies below it in the order of talking. */
  tree(kind: ContentKind, content: Content, user: User): ShownComment[] {
    const all = this.comments.find({ kind, linkId: content.id })
    const profile = (userId?: number) => userId ? this.profiles.records.first({ userId }) : undefined
    const shown = (comment: KeptComment): ShownComment => ({
      ...comment,
      userHomepageVo: profile(comment.userId),
      replyUserHomepageVo: comment.level === 2 ? profile(all.find(({ id }) => id === comment.replyCommentId)?.userId) : undefined,
      likeNum: this.likedComments.count(comment.id),
      ifLike: this.likedComments.has(user, comment.id),
      ifCanDelete: [comment.userId, content.userId].includes(user.id),
      questionReplyCommentSonList: all.filter(({ parentId }) => parentId === comment.id).map(shown),
    })
    return all.filter(({ level }) => level === 0).reverse().map(shown)
  }

  /** A reply stands below the same first comment as the one that it answers. */
  say(kind: ContentKind, linkId: number, user: User, commentInfo: string, answered?: KeptComment) {
    return this.comments.insert({
      kind,
      linkId,
      userId: user.id,
      commentInfo,
      level: answered ? answered.level === 0 ? 1 : 2 : 0,
      parentId: answered ? answered.parentId || answered.id : 0,
      replyCommentId: answered?.id ?? 0,
    })
  }

  /** Takes a comment away with what stands below it. */
  unsay({ id }: KeptComment) {
    for (const gone of [id, ...this.comments.find({ parentId: id }).map(reply => reply.id)]) {
      this.comments.remove({ id: gone })
      this.likedComments.forget(gone)
    }
  }
}

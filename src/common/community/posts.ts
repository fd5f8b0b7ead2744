import type { FeedItem, ReactionSummary } from '@domain/records'
import { openPage } from '@/platform/pages'

type PostId = Pick<FeedItem, 'id' | 'type' | 'replyId'>

declare module '@/platform/events' {
  interface Events {
    /** A post was opened, or the user has reacted to it. */
    postChanged: PostId & Partial<ReactionSummary & { views: number }>
    /** One of the user's posts was deleted. */
    delRefresh: { msg: string }
  }
}

/** Identifies a post. Articles and questions can have the same id. */
export const postKey = ({ type, id, replyId = 0 }: PostId) => `${type}-${id}-${replyId}`

/** Opens the page of a post. */
export function openPost({ type, id, replyId }: PostId) {
  if (type === 0)
    return openPage('/pages/community/articleInfo', { id })
  return replyId ? openPage('/pages/community/answerInfo', { replyId, questionId: id }) : openPage('/pages/community/questionInfo', { questionId: id })
}

import type { FeedItem, Reacted } from '@domain/records'
import { openPage } from '@/platform/pages'

type Place = Pick<FeedItem, 'id' | 'type' | 'replyId'>

declare module '@/platform/events' {
  interface Events {
    /** Somebody has opened a post, or done something with it. */
    postChanged: Place & Partial<Reacted & { views: number }>
    /** An article, an answer or a question of the user's is gone. */
    delRefresh: { msg: string }
  }
}

/** Tells posts apart: articles and questions have numbers of their own. */
export const placeOf = ({ type, id, replyId = 0 }: Place) => `${type}-${id}-${replyId}`

/** Opens an article, an answer or a question on its own page. */
export function openPost({ type, id, replyId }: Place) {
  if (type === 0)
    return openPage('/pages/community/articleInfo', { id })
  return replyId ? openPage('/pages/community/answerInfo', { replyId, questionId: id }) : openPage('/pages/community/questionInfo', { questionId: id })
}

import type { ContentKind } from '@domain/community/reactions'
import type { Area } from '../../api'
import { contentKinds, longestComment } from '@domain/community/reactions'
import { Refusal, textOf } from '../../api'

/** Likes, collections and comments, the same for every kind of content. */
export const reactions: Area = ({ get, post }, { articles, profiles, reactions }) => {
  /** The content as far as everybody may read it. */
  const find: Record<ContentKind, (id: unknown) => { id: number, userId: number }> = {
    article: id => articles.published(id),
  }
  const kinds = Object.keys(contentKinds) as ContentKind[]

  const comment = (id: unknown) => {
    const found = reactions.comments.get(id)
    if (!found)
      throw new Refusal('评论不存在或已删除', 404)
    return found
  }

  for (const kind of kinds) {
    const { idField, like, unlike, comments, commentList, comment: say } = contentKinds[kind]
    post(like, ({ user, body }) => reactions.liked[kind].add(user, find[kind](body[idField]).id))
    post(unlike, ({ user, body }) => reactions.liked[kind].remove(user, body[idField]))

    get(comments, ({ user, query }) => ({ [commentList]: reactions.tree(kind, find[kind](query[idField]), user) }))

    post(say, ({ user, body }) => {
      const { id } = find[kind](body[idField])
      const answered = body.replyCommentId ? comment(body.replyCommentId) : undefined
      if (answered && (answered.kind !== kind || answered.linkId !== id))
        throw new Refusal('评论不存在或已删除', 404)
      const commentInfo = textOf(body.commentInfo, longestComment + 1)
      if (!commentInfo)
        throw new Refusal('请输入评论内容')
      if (commentInfo.length > longestComment)
        throw new Refusal(`评论最多${longestComment}字`)
      if (!profiles.isComplete(user))
        throw new Refusal('请先完善社区身份')
      reactions.say(kind, id, user, commentInfo, answered)
    })
  }

  const kindOf = (linkType: unknown) => {
    const kind = kinds.find(kind => contentKinds[kind].linkType === Number(linkType))
    if (!kind)
      throw new Refusal('内容不存在或已删除', 404)
    return kind
  }
  post('app/communitycollection/addCollect', ({ user, body: { linkId, linkType } }) => {
    const kind = kindOf(linkType)
    reactions.collected[kind].add(user, find[kind](linkId).id)
  })
  post('app/communitycollection/cancelCollect', ({ user, body: { linkId, linkType } }) => reactions.collected[kindOf(linkType)].remove(user, linkId))

  // A comment has its id for itself alone, whatever it stands below.
  post('app/project/questioninfo/addHelpReplyComment', ({ user, body }) => reactions.likedComments.add(user, comment(body.commentId).id))
  post('app/project/questioninfo/cancelHelpReplyComment', ({ user, body }) => reactions.likedComments.remove(user, body.commentId))
  get('app/project/questioninfo/deleteReplyComment/:id', ({ user, params }) => {
    const found = comment(params.id)
    if (![found.userId, find[found.kind](found.linkId).userId].includes(user.id))
      throw new Refusal('只能删除自己的评论', 403)
    reactions.unsay(found)
  })
}

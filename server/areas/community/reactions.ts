import type { Collectable, ContentKind } from '@domain/community/reactions'
import type { Answer, ShownInterviewReply, User } from '@domain/records'
import type { Area, GuestCall } from '../../api'
import { collectable, contentKinds, longestComment } from '@domain/community/reactions'
import { lettersIn } from '@domain/excerpts'
import { Refusal } from '../../refusals'
import { isInterviewReply } from '../../services/questions/records'

/** Likes, collections and comments, the same for every kind of content. */
export const reactions: Area = ({ get, post, guest }, services) => {
  const { articles, interviewReplies, posts, profiles, questions, reactions } = services
  /** The content as far as everybody may read it. Its owner may delete every comment below it. */
  const find: Record<ContentKind | Collectable, (id: unknown) => { id: number, userId: number }> = {
    article: id => articles.published(id),
    answer: id => questions.published(id),
    question: id => questions.open(id),
    interviewAnswer: id => interviewReplies.published(id),
  }
  /** What a talk is about, where that is an answer that its reader may see. */
  const answer: Partial<Record<ContentKind, (id: number, user?: User) => Answer | ShownInterviewReply | undefined>> = {
    answer: (id, user) => questions.shownAnswer(questions.published(id), user),
    interviewAnswer(id, user) {
      const reply = interviewReplies.published(id)
      return interviewReplies.isOpen(reply, user) ? interviewReplies.shown(reply, user) : undefined
    },
  }
  /** The posts that stand in the community's lists, in an order that follows what readers make of them. */
  const rank = (kind: string, id: number) => kind in collectable && posts.rank(kind as Collectable, id)

  const comment = (id: unknown) => {
    const found = reactions.comments.get(id)
    if (!found)
      throw new Refusal('评论不存在或已删除', 404)
    return found
  }

  function like(kind: ContentKind, content: { id: number, userId: number }, user: User) {
    reactions.like(kind, content, user)
    rank(kind, content.id)
  }
  function unlike(kind: ContentKind, content: { id: number, userId: number }, user: User) {
    reactions.unlike(kind, content, user)
    rank(kind, content.id)
  }
  get('app/article/articleinfo/addLikeByArticleId', ({ user, query }) => like('article', find.article(query.articleId), user))
  get('app/article/articleinfo/cancelLikeByArticleId', ({ user, query }) => unlike('article', find.article(query.articleId), user))

  for (const kind of Object.keys(contentKinds) as ContentKind[]) {
    const { idField, askedBy, comments, guestComments, commentList, comment: say, ...paths } = contentKinds[kind]
    /**
     * Each kind has a name of its own for what was sent of it. Ways to answer a question of interviews stand beside
     * the community's answers, and their readers use the calls of these.
     */
    function named(sent: { [field in typeof idField | typeof askedBy]?: number }, field: keyof typeof sent) {
      const id = sent[field]
      const meant = kind === 'answer' && isInterviewReply(id) ? 'interviewAnswer' : kind
      return [meant, find[meant](id)] as const
    }

    post(paths.like, ({ user, body }) => like(...named(body, idField), user))
    post(paths.unlike, ({ user, body }) => unlike(...named(body, idField), user))

    const tree = ({ user, query }: GuestCall<typeof guestComments>) => {
      const [meant, content] = named(query, askedBy)
      const { list, ...talk } = reactions.talk(meant, content, query, user)
      return { ...talk, [commentList]: list, questionReply: answer[meant]?.(content.id, user) } as any
    }
    get(comments, tree)
    guest.get(guestComments, tree)

    post(say, ({ user, body, ipTerritory }) => {
      const [meant, content] = named(body, idField)
      const answered = body.replyCommentId ? comment(body.replyCommentId) : undefined
      if (answered && (answered.kind !== meant || answered.linkId !== content.id))
        throw new Refusal('评论不存在或已删除', 404)
      const { commentInfo } = body
      if (!commentInfo)
        throw new Refusal('请输入评论内容')
      if (lettersIn(commentInfo) > longestComment)
        throw new Refusal(`评论最多${longestComment}字`)
      if (!profiles.isComplete(user))
        throw new Refusal('请先完善社区身份')
      reactions.say(meant, content, user, commentInfo, answered, ipTerritory)
      rank(meant, content.id)
    })
  }

  const kindOf = (linkType: number) => {
    const kind = (Object.keys(collectable) as Collectable[]).find(kind => collectable[kind] === linkType)
    if (!kind)
      throw new Refusal('内容不存在或已删除', 404)
    return kind
  }
  post('app/communitycollection/addCollect', ({ user, body: { linkId, linkType } }) => {
    const kind = kindOf(linkType)
    const content = find[kind](linkId)
    reactions.collect(kind, content, user)
    rank(kind, content.id)
  })
  post('app/communitycollection/cancelCollect', ({ user, body: { linkId, linkType } }) => {
    const kind = kindOf(linkType)
    const content = find[kind](linkId)
    reactions.uncollect(kind, content, user)
    rank(kind, content.id)
  })

  // A comment has its id for itself alone, whatever it stands below.
  post('app/project/questioninfo/addHelpReplyComment', ({ user, body }) => reactions.likeComment(comment(body.commentId), user))
  post('app/project/questioninfo/cancelHelpReplyComment', ({ user, body }) => reactions.unlikeComment(comment(body.commentId), user))
  for (const path of ['app/project/questioninfo/deleteReplyComment/:id', 'app/project/interviewinfo/deleteReplyComment/:id'] as const) {
    get(path, ({ user, params }) => {
      const found = reactions.comments.get(params.id)
      // Deleted already: the answer was lost on its way.
      if (!found)
        return
      const content = find[found.kind](found.linkId)
      if (![found.userId, content.userId].includes(user.id))
        throw new Refusal('只能删除自己的评论', 403)
      reactions.unsay(found, content)
      rank(found.kind, found.linkId)
    })
  }
}

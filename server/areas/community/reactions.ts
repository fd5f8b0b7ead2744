/*
 * Registers the calls for likes, comments and collections. A handler that changes a reaction to
 * content turns the id from the request into content through `find`, which throws when there is
 * nothing to react to, then has the `reactions` service record the change, and last calls
 * `updateScore`. Likes, comments and comment lists get their paths and field names from
 * `contentKinds`, one round of the loop per kind. Collections choose the kind by the number
 * `linkType`, and calls about a single comment go by the comment's own id.
 */
import type { Collectable, ContentKind } from '@domain/community/reactions'
import type { Answer, ShownInterviewReply, User } from '@domain/records'
import type { Area, GuestCall } from '../../api'
import { collectable, contentKinds, longestComment } from '@domain/community/reactions'
import { characterCount } from '@domain/excerpts'
import { Refusal } from '../../refusals'
import { isInterviewReply } from '../../services/questions/interviewRecords'

/** Likes, collections and comments for all kinds of content. */
export const reactions: Area = ({ get, post, guest }, services) => {
  // Inside this function `reactions` is the service, not the exported area of the same name.
  const { articles, interviewReplies, posts, profiles, questions, reactions } = services
  /** Finds published content, or throws. `userId` is its author, who may delete all comments on the content. */
  const find: Record<ContentKind | Collectable, (id: unknown) => { id: number, userId: number }> = {
    article: id => articles.published(id),
    answer: id => questions.published(id),
    question: id => questions.open(id),
    interviewAnswer: id => interviewReplies.getPublic(id),
  }
  /** The answer on which a list of comments was written, if the reader may see that answer. */
  const answer: Partial<Record<ContentKind, (id: number, user?: User) => Answer | ShownInterviewReply | undefined>> = {
    answer: (id, user) => questions.shownAnswer(questions.published(id), user),
    interviewAnswer(id, user) {
      const reply = interviewReplies.getPublic(id)
      // A reader who may not see the reply still gets the list of comments, just with
      // `questionReply` undefined.
      return interviewReplies.isOpen(reply, user) ? interviewReplies.shown(reply, user) : undefined
    },
  }
  /** Updates the order of the community's lists after a reaction. */
  const updateScore = (kind: string, id: number) => kind in collectable && posts.updateScore(kind as Collectable, id)

  // Used where a missing comment is an error, as for likes and replies. Deletion looks the comment
  // up itself, because there a missing one counts as done.
  const comment = (id: unknown) => {
    const found = reactions.comments.get(id)
    if (!found)
      throw new Refusal('评论不存在或已删除', 404)
    return found
  }

  function like(kind: ContentKind, content: { id: number, userId: number }, user: User) {
    reactions.like(kind, content, user)
    updateScore(kind, content.id)
  }
  function unlike(kind: ContentKind, content: { id: number, userId: number }, user: User) {
    reactions.unlike(kind, content, user)
    updateScore(kind, content.id)
  }
  get('app/article/articleinfo/addLikeByArticleId', ({ user, query }) => like('article', find.article(query.articleId), user))
  get('app/article/articleinfo/cancelLikeByArticleId', ({ user, query }) => unlike('article', find.article(query.articleId), user))

  for (const kind of Object.keys(contentKinds) as ContentKind[]) {
    // What remains in `paths` are the three POST paths `like`, `unlike` and `comment`.
    const { idField, listIdField, comments, guestComments, commentList, ...paths } = contentKinds[kind]
    /**
     * The content that a request is about. The calls for community answers are also used for answers to interview
     * questions. The two kinds have different ranges of ids.
     */
    function contentOf(sent: { [field in typeof idField | typeof listIdField]?: number }, field: keyof typeof sent) {
      // The field depends on the call: changes send the id in `idField`, lists of comments in
      // `listIdField`.
      const id = sent[field]
      // The kind is decided before the lookup, so that likes and comments are recorded under the
      // kind that the id really belongs to. Only the calls for `answer` can switch kinds.
      const contentKind = kind === 'answer' && isInterviewReply(id) ? 'interviewAnswer' : kind
      // The pair has the order of the first two parameters of `like` and `unlike`, so the callers
      // can spread it.
      return [contentKind, find[contentKind](id)] as const
    }

    post(paths.like, ({ user, body }) => like(...contentOf(body, idField), user))
    post(paths.unlike, ({ user, body }) => unlike(...contentOf(body, idField), user))

    const commentPage = ({ user, query }: GuestCall<typeof guestComments>) => {
      const [contentKind, content] = contentOf(query, listIdField)
      // The list leaves under the name that `commentList` gives for this kind, and the counts keep
      // their names.
      const { list, ...counts } = reactions.commentPage(contentKind, content, query, user)
      return { ...counts, [commentList]: list, questionReply: answer[contentKind]?.(content.id, user) } as any
    }
    get(comments, commentPage)
    guest.get(guestComments, commentPage)

    post(paths.comment, ({ user, body, ipTerritory }) => {
      const [contentKind, content] = contentOf(body, idField)
      const answered = body.replyCommentId ? comment(body.replyCommentId) : undefined
      // A reply has to stay on the content of the comment it answers. Answering a comment on
      // article 7 in a request for article 8 is refused just like a comment that doesn't exist.
      if (answered && (answered.kind !== contentKind || answered.linkId !== content.id))
        throw new Refusal('评论不存在或已删除', 404)
      const { commentInfo } = body
      if (!commentInfo)
        throw new Refusal('请输入评论内容')
      // A comment of exactly `longestComment` characters still passes.
      if (characterCount(commentInfo) > longestComment)
        throw new Refusal(`评论最多${longestComment}字`)
      if (!profiles.isComplete(user))
        throw new Refusal('请先完善社区身份')
      // Reached only after all the checks above, so a refused comment leaves nothing behind.
      reactions.addComment(contentKind, content, user, commentInfo, answered, ipTerritory)
      updateScore(contentKind, content.id)
    })
  }

  // Reverses `collectable`: finds the kind whose number equals `linkType`. The comparison is
  // strict, so the number must not arrive as a string.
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
    updateScore(kind, content.id)
  })
  post('app/communitycollection/cancelCollect', ({ user, body: { linkId, linkType } }) => {
    const kind = kindOf(linkType)
    const content = find[kind](linkId)
    reactions.uncollect(kind, content, user)
    updateScore(kind, content.id)
  })

  // The ids of comments are unique across all kinds of content.
  post('app/project/questioninfo/addHelpReplyComment', ({ user, body }) => reactions.likeComment(comment(body.commentId), user))
  post('app/project/questioninfo/cancelHelpReplyComment', ({ user, body }) => reactions.unlikeComment(comment(body.commentId), user))
  for (const path of ['app/project/questioninfo/deleteReplyComment/:id', 'app/project/interviewinfo/deleteReplyComment/:id'] as const) {
    get(path, ({ user, params }) => {
      const found = reactions.comments.get(params.id)
      // The comment was already deleted by an earlier request whose response got lost.
      if (!found)
        return
      const content = find[found.kind](found.linkId)
      // Two users may delete a comment: the one who wrote it and the author of the content below
      // which it stands.
      if (![found.userId, content.userId].includes(user.id))
        throw new Refusal('只能删除自己的评论', 403)
      reactions.removeComment(found, content)
      updateScore(found.kind, found.linkId)
    })
  }
}

/*
 * Builds the lists of the message centre and marks messages as read. A stored message only holds
 * ids, so shown looks up the content, the comment and the sender for the current reader each time
 * a list is requested. Content that the reader may no longer see is left out, while the message
 * itself stays in the list. An anonymous asker is replaced before the sender's profile is loaded,
 * so their name doesn't reach the reader.
 */
import type { MessageType } from '@domain/community/messages'
import type { MessageInfo, ShownMessage, User } from '@domain/records'
import type { Area } from '../../api'
import type { PageQuery } from '../../utils/pagination'
import { isComment, messageKinds, messageLinks, messageTypes } from '@domain/community/messages'
import { answerStates, articleKinds, articleStates, questionStates } from '@domain/community/states'
import { bankAnswerStates as interviewAnswerStates } from '@domain/questions/bank'
import { Refusal } from '../../refusals'
import { anonymousAuthor, briefOf } from '../../services/community/posts'

/** The message centre, with a list for each type. */
export const messages: Area = ({ get }, services) => {
  const { articles, follows, interviewReplies, messages, profiles, questions, reactions } = services

  /** The content that a message is about, if the reader may still see it. */
  const contents: Record<string, (id: number, user: User) => Partial<ShownMessage>> = {
    // A missing article falls back to userId 0 and has no status, so it counts as unseen and adds
    // nothing to the message.
    article(id, user) {
      const article = articles.records.get(id)
      const { title = '', from = articleKinds.article, userId = 0 } = article ?? {}
      const isSeen = article?.status === articleStates.published || userId === user.id
      return isSeen ? { articleInfo: { id, title, from, userId } } : {}
    },
    answer(id, user) {
      const answer = questions.answers.get(id)
      // Authors can see their answer even if its question was taken down.
      const isSeen = answer?.ifReply === answerStates.published
        || (answer?.ifReply === answerStates.hidden && answer.userId === user.id)
      return isSeen
        ? { questionReply: { ...questions.shownAnswer(answer, user), replyInfo: briefOf(answer.replyInfo) } }
        : {}
    },
    interviewAnswer(id, user) {
      const reply = interviewReplies.records.get(id)
      // Also covers a missing reply: its status and userId are both undefined, so both comparisons
      // hold and the result is empty. The destructuring below relies on this.
      if (reply?.status !== interviewAnswerStates.published && reply?.userId !== user.id)
        return {}
      const { questionId, replyType, userId } = reply
      // A reply that isn't open to this reader is still listed, but with an empty text.
      const replyInfo = interviewReplies.isOpen(reply, user) ? briefOf(reply.replyInfo) : ''
      return { interviewReply: { id, questionId, replyType, userId, replyInfo } }
    },
    question(id, user) {
      const question = questions.records.get(id)
      const isSeen = question?.status === questionStates.open
        || (question?.status === questionStates.rejected && question.userId === user.id)
      return isSeen ? { questionInfo: questions.shown(question!, [], user) } : {}
    },
  }

  /** The comment that was liked, or that was written to the reader. */
  function commentOf(message: MessageInfo, user: User, anonymousAsker?: number): Partial<ShownMessage> {
    // The field that holds the comment depends on what it is about and on whether the message is
    // itself a comment: for an article, articleInfoCommentReply if so and articleInfoComment if
    // not. A comment that is no longer stored adds no field at all.
    const { commentId, about } = message
    const stored = reactions.comments.get(commentId)
    if (!stored)
      return {}
    const comment = reactions.withContentId(stored, anonymousAsker, user)
    const ifLike = reactions.likedComments.has(user, commentId)
    if (about === 'interviewAnswer')
      return { interviewReplyComment: comment, ifLike }
    if (!isComment(message))
      return about === 'article' ? { articleInfoComment: comment } : { questionReplyComment: comment }
    return { ...about === 'article' ? { articleInfoCommentReply: comment } : { questionReplyCommentReply: comment }, ifLike }
  }

  // For example, a comment on an article gives the content link although commentId is set, while a
  // reply to that comment gives the comment link. Content without an entry in messageLinks has no
  // link type.
  function linkTypeOf({ kind, about, commentId }: MessageInfo) {
    const link = about in messageLinks ? messageLinks[about as keyof typeof messageLinks] : undefined
    // A comment on an article links to the article, a reply to the comment.
    return commentId && !(about === 'article' && kind === 'comment') ? link?.comment : link?.content
  }

  const shown = (user: User) => (message: MessageInfo): ShownMessage => {
    const { id, gmtCreate, kind, ifRead, linkId, about, title, content, page, oppositeUserId } = message
    const common = { id, gmtCreate, kind, ifRead, title, content, page }
    if (kind === 'notice')
      return common
    // questionInfo is split off because an invitation needs it to tell whether the question is
    // still visible. Content without a loader yields an empty object.
    const { questionInfo, ...shownContent } = contents[about]?.(linkId, user) ?? {}
    if (kind === 'invitation') {
      // Falls back to the reader's deleted answer, so that an invitation they once answered still
      // shows it.
      const questionReply = questions.answerOf(user, linkId) ?? questions.answerOf(user, linkId, answerStates.deleted)
      // If the author of the question is anonymous, `questionInfo` already names a placeholder.
      const userHomepageVo = questionInfo?.userHomepageVo
      return questionInfo ? { ...common, questionInfo, userHomepageVo, questionReply } : { ...common, ...shownContent }
    }
    const anonymousAsker = reactions.anonymousAsker(about, linkId)
    // The id becomes 0 if the sender is the anonymous asker. The lines below then use the
    // placeholder author instead of a profile, and the follow check runs on 0 rather than the real
    // id.
    const sender = oppositeUserId === anonymousAsker ? 0 : oppositeUserId
    return {
      ...common,
      linkType: linkTypeOf(message),
      subdivisionType: messageKinds[kind].number,
      oppositeUserId: sender,
      userHomepageVo: sender ? profiles.shown(sender, user) : anonymousAuthor,
      ifFollow: follows.has(user, sender),
      questionInfo,
      ...shownContent,
      ...commentOf(message, user, anonymousAsker),
    }
  }

  function list(user: User, messageType: MessageType, query: PageQuery) {
    // The page is built before the messages are marked, so new ones still arrive with ifRead 0 the
    // first time. Only the first page marks them, and it does so for the whole type, not just for
    // the entries shown.
    const page = messages.records.page({ userId: user.id, messageType }, query, { show: shown(user) })
    if (page.current === 1)
      messages.read(user, messageType)
    return { page }
  }

  get('app/messageinfo/getUserMessageNoRead', ({ user }) => ({ userMessageTypeNum: messages.unread(user) }))

  get('app/messageinfo/queryMessageListBySystem', ({ user, query }) => list(user, 0, query))

  get('app/messageinfo/queryMessageListByType', ({ user, query }) => {
    const type = messageTypes.find(type => type === query.messageType)
    // Compared with undefined instead of tested for truth, because 0 is a valid message type.
    if (type === undefined)
      throw new Refusal('没有这类消息')
    return list(user, type, query)
  })
}

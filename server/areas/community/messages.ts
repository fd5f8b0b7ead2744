import type { MessageType } from '@domain/community/messages'
import type { MessageInfo, ShownMessage, User } from '@domain/records'
import type { Area } from '../../api'
import type { PageQuery } from '../../pagination'
import { isTalk, messageKinds, messageLinks, messageTypes } from '@domain/community/messages'
import { Refusal } from '../../refusals'
import { briefOf, stranger } from '../../services/community/posts'

/** What a user is told, in a list for each type. */
export const messages: Area = ({ get }, services) => {
  const { articles, follows, interviewReplies, messages, profiles, questions, reactions } = services

  /** What a message is about, as far as its reader may open it. */
  const contents: Record<string, (id: number, user: User) => Partial<ShownMessage>> = {
    article(id, user) {
      const article = articles.records.get(id)
      const { title = '', from = 1, userId = 0 } = article ?? {}
      const isSeen = article?.status === 1 || userId === user.id
      return isSeen ? { articleInfo: { id, title, from, userId } } : {}
    },
    answer(id, user) {
      const answer = questions.answers.get(id)
      // Its author keeps it, also when the staff have taken its question down.
      const isSeen = answer?.ifReply === 1 || (answer?.ifReply === -3 && answer.userId === user.id)
      return isSeen
        ? { questionReply: { ...questions.shownAnswer(answer, user), replyInfo: briefOf(answer.replyInfo) } }
        : {}
    },
    interviewAnswer(id, user) {
      const reply = interviewReplies.records.get(id)
      if (reply?.status !== 1 && reply?.userId !== user.id)
        return {}
      const { questionId, replyType, userId } = reply
      const replyInfo = interviewReplies.isOpen(reply, user) ? briefOf(reply.replyInfo) : ''
      return { interviewReply: { id, questionId, replyType, userId, replyInfo } }
    },
    question(id, user) {
      const question = questions.records.get(id)
      const isSeen = question?.status === 1 || (question?.status === 0 && question.userId === user.id)
      return isSeen ? { questionInfo: questions.shown(question!, [], user) } : {}
    },
  }

  /** The comment that was liked, or that somebody has written to the reader. */
  function commentOf(message: MessageInfo, user: User, nameless?: number): Partial<ShownMessage> {
    const { commentId, about } = message
    const kept = reactions.comments.get(commentId)
    if (!kept)
      return {}
    const comment = reactions.bare(kept, nameless, user)
    const ifLike = reactions.likedComments.has(user, commentId)
    if (about === 'interviewAnswer')
      return { interviewReplyComment: comment, ifLike }
    if (!isTalk(message))
      return about === 'article' ? { articleInfoComment: comment } : { questionReplyComment: comment }
    return { ...about === 'article' ? { articleInfoCommentReply: comment } : { questionReplyCommentReply: comment }, ifLike }
  }

  function linkTypeOf({ kind, about, commentId }: MessageInfo) {
    const link = about in messageLinks ? messageLinks[about as keyof typeof messageLinks] : undefined
    // A comment on an article is about that, and only the answer to it about a comment.
    return commentId && !(about === 'article' && kind === 'comment') ? link?.comment : link?.content
  }

  const shown = (user: User) => (message: MessageInfo): ShownMessage => {
    const { id, gmtCreate, kind, ifRead, linkId, about, title, content, page, oppositeUserId } = message
    const told = { id, gmtCreate, kind, ifRead, title, content, page }
    if (kind === 'notice')
      return told
    const { questionInfo, ...carried } = contents[about]?.(linkId, user) ?? {}
    if (kind === 'invitation') {
      const questionReply = questions.answerOf(user, linkId) ?? questions.answerOf(user, linkId, 0)
      // Who asks without a name is told to nobody.
      const userHomepageVo = questionInfo?.userHomepageVo
      return questionInfo ? { ...told, questionInfo, userHomepageVo, questionReply } : { ...told, ...carried }
    }
    const nameless = reactions.nameless(about, linkId)
    const sender = oppositeUserId === nameless ? 0 : oppositeUserId
    return {
      ...told,
      linkType: linkTypeOf(message),
      subdivisionType: messageKinds[kind].number,
      oppositeUserId: sender,
      userHomepageVo: sender ? profiles.shown(sender, user) : stranger,
      ifFollow: follows.has(user, sender),
      questionInfo,
      ...carried,
      ...commentOf(message, user, nameless),
    }
  }

  function list(user: User, messageType: MessageType, query: PageQuery) {
    const page = messages.records.page({ userId: user.id, messageType }, query, { show: shown(user) })
    if (page.current === 1)
      messages.read(user, messageType)
    return { page }
  }

  get('app/messageinfo/getUserMessageNoRead', ({ user }) => ({ userMessageTypeNum: messages.unread(user) }))

  get('app/messageinfo/queryMessageListBySystem', ({ user, query }) => list(user, 0, query))

  get('app/messageinfo/queryMessageListByType', ({ user, query }) => {
    const type = messageTypes.find(type => type === query.messageType)
    if (type === undefined)
      throw new Refusal('没有这类消息')
    return list(user, type, query)
  })
}

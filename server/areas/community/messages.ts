import type { MessageType } from '@domain/community/messages'
import type { MessageInfo, ShownMessage, User } from '@domain/records'
import type { Area } from '../../api'
import type { Asked } from '../../listPage'
import { messageKinds, messageTypes } from '@domain/community/messages'
import { Refusal } from '../../refusals'

/** What a user is told, in a list for each type. */
export const messages: Area = ({ get }, { messages, profiles, questions, reactions }) => {
  function commentOf({ commentId }: MessageInfo, user: User) {
    const comment = reactions.comments.get(commentId)
    return commentId ? { id: commentId, commentInfo: comment?.commentInfo ?? '', ifLike: reactions.likedComments.has(user, commentId) } : undefined
  }

  /** What waits for an answer. Who asked without a name is told to nobody. */
  function invitationOf({ kind, linkId }: MessageInfo, user: User) {
    const question = kind === 'invitation' ? questions.records.get(linkId) : undefined
    if (question?.status !== 1)
      return {}
    const answer = questions.answerOf(user, question.id) ?? questions.answerOf(user, question.id, 0)
    return {
      questionInfo: questions.shown(question, [], user),
      questionReply: answer && { id: answer.id, ifReply: answer.ifReply },
    }
  }

  const shown = (user: User) => (message: MessageInfo): ShownMessage => {
    const { id, gmtCreate, kind, ifRead, about, linkId, title, content, page } = message
    const subject = messages.subjectOf(message)
    return {
      ...{ id, gmtCreate, kind, ifRead, about, linkId, title, content, page, subject },
      text: messageKinds[kind].text(kind === 'like' && message.commentId ? '评论' : subject?.name ?? '内容'),
      userHomepageVo: kind === 'invitation' ? undefined : profiles.shown(message.oppositeUserId, user),
      comment: commentOf(message, user),
      ...invitationOf(message, user),
    }
  }

  function list(user: User, messageType: MessageType, query: Asked) {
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

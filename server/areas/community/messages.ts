import type { MessageType } from '@domain/community/messages'
import type { MessageInfo, ShownMessage, User } from '@domain/records'
import type { Area } from '../../api'
import { messageTypes } from '@domain/community/messages'
import { Refusal } from '../../api'

/** What a user is told, in a list for each type. */
export const messages: Area = ({ get }, { messages, profiles, questions, reactions }) => {
  function commentOf({ commentId }: MessageInfo, user: User) {
    const comment = commentId ? reactions.comments.get(commentId) : undefined
    return comment && { id: comment.id, commentInfo: comment.commentInfo, kind: comment.kind, linkId: comment.linkId, ifLike: reactions.likedComments.has(user, comment.id) }
  }

  /** What waits for an answer. Who asked without a name is told to nobody. */
  function invitationOf({ kind, linkId }: MessageInfo, user: User) {
    const question = kind === 'invitation' ? questions.records.get(linkId) : undefined
    return question?.status === 1 ? questions.shown(question, [], user) : undefined
  }

  const shown = (user: User) => (message: MessageInfo): ShownMessage => ({
    id: message.id,
    gmtCreate: message.gmtCreate,
    kind: message.kind,
    ifRead: message.ifRead,
    title: message.title,
    content: message.content,
    page: message.page,
    userHomepageVo: message.kind === 'invitation' ? undefined : profiles.shown(message.oppositeUserId, user),
    subject: messages.subjectOf(message),
    comment: commentOf(message, user),
    questionInfo: invitationOf(message, user),
  })

  function list(user: User, messageType: MessageType, query: Record<string, string>) {
    const page = messages.records.page({ userId: user.id, messageType }, query, { show: shown(user) })
    if (page.current === 1)
      messages.read(user, messageType)
    return { page }
  }

  get('app/messageinfo/getUserMessageNoRead', ({ user }) => ({ userMessageTypeNum: messages.unread(user) }))

  get('app/messageinfo/queryMessageListBySystem', ({ user, query }) => list(user, 0, query))

  get('app/messageinfo/queryMessageListByType', ({ user, query }) => {
    const type = messageTypes.find(type => type === Number(query.messageType))
    if (type === undefined)
      throw new Refusal('没有这类消息')
    return list(user, type, query)
  })
}

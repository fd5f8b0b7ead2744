import type { MessageKind, messageLinks, MessageType } from '@domain/community/messages'
import type { MessageInfo } from '@domain/records'
import type { Provides } from '..'
import type { Records, Store } from '../../store'
import { messageKinds, messageTypes } from '@domain/community/messages'

declare module '../../store' {
  interface Kinds {
    messageInfo: MessageInfo
  }
}

declare module '..' {
  interface Services { messages: Messages }
}

export const provides: Provides = { messages: ({ store }) => new Messages(store) }

/** What one user did, and whom the message goes to. */
interface UserAction {
  /** The recipient's user id. */
  to: number
  by: { id: number }
  /** The content that was acted on: its kind and its id. */
  about?: keyof typeof messageLinks | ''
  linkId?: number
  /** The comment that was liked or written, if any. */
  commentId?: number
}

/** The message centre: notices from the staff, and messages about what other users did. */
export class Messages {
  readonly records: Records<MessageInfo>

  constructor(store: Store) {
    this.records = store.records('messageInfo')
  }

  /** Sends a notice as plain text. A tap on it opens `page`. */
  notify(userId: number, title: string, content: string, page = '') {
    const messageType = messageKinds.notice.list
    this.records.insert({ userId, title, content, page, kind: 'notice', messageType, ifRead: 0, oppositeUserId: 0, about: '', linkId: 0, commentId: 0 })
  }

  /** Adds a reason to the titles of earlier notices that link to `page`, for example 已取消. */
  markOutdated(userId: number, page: string, reason: string) {
    this.records
      .find({ userId, page })
      .filter(({ title }) => !title.endsWith('）'))
      .forEach(notice => this.records.updateQuietly(notice, { title: `${notice.title}（${reason}）` }))
  }

  /**
   * Tells a user what another user did. Users get no messages about their own actions. The text isn't stored: the app
   * composes it when it shows the message, with an excerpt of the content.
   */
  tell(kind: MessageKind, { to, by, about = '', linkId = 0, commentId = 0 }: UserAction) {
    if (to && to !== by.id) {
      this.records.insert({
        userId: to,
        oppositeUserId: by.id,
        kind,
        messageType: messageKinds[kind].list,
        about,
        linkId,
        commentId,
        ifRead: 0,
        title: '',
        content: '',
        page: '',
      })
    }
  }

  /** Deletes the message about an action that was undone, for example a like. */
  retract(kind: MessageKind, { to, by, about = '', linkId = 0, commentId = 0 }: UserAction) {
    // The search by sender is faster: a popular author receives far more messages than any user sends.
    this.records
      .find({ oppositeUserId: by.id })
      .filter(
        message =>
          message.userId === to
          && message.kind === kind
          && message.about === about
          && message.linkId === linkId
          && message.commentId === commentId,
      )
      .forEach(({ id }) => this.records.remove({ id }))
  }

  /** The numbers of unread messages by type. */
  unread(user: { id: number }) {
    return Object.fromEntries(messageTypes.map(type => [`messageType${type}`, this.records.count({ userId: user.id, messageType: type, ifRead: 0 })]))
  }

  /** Marks all messages of a list as read. */
  read(user: { id: number }, messageType: MessageType) {
    this.records
      .find({ userId: user.id, messageType, ifRead: 0 })
      .forEach(message => this.records.updateQuietly(message, { ifRead: 1 }))
  }
}

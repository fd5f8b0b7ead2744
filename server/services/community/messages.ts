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

/** Something that one user has done, and whom it concerns. */
interface Deed {
  /** Whom it concerns, by the id of their account. */
  to: number
  by: { id: number }
  /** The kind of content that it is about, and its id. */
  about?: keyof typeof messageLinks | ''
  linkId?: number
  /** The comment below that content: the one that was liked, or that was written. */
  commentId?: number
}

/** What users are told: by the house, and of what others do with their contents. */
export class Messages {
  readonly records: Records<MessageInfo>

  constructor(store: Store) {
    this.records = store.records('messageInfo')
  }

  /** A notice of the house, as plain text. A tap on it opens `page`. */
  notify(userId: number, title: string, content: string, page = '') {
    this.records.insert({ userId, title, content, page, kind: 'notice', messageType: 0, ifRead: 0, oppositeUserId: 0, about: '', linkId: 0, commentId: 0 })
  }

  /** Says of the earlier notices that open this page why they no longer hold. */
  outdate(userId: number, page: string, why: string) {
    this.records
      .find({ userId, page })
      .filter(({ title }) => !title.endsWith('）'))
      .forEach(notice => this.records.note(notice, { title: `${notice.title}（${why}）` }))
  }

  /** Tells a user what another one did; nobody hears of their own deeds, and the house of none. */
  tell(kind: MessageKind, { to, by, about = '', linkId = 0, commentId = 0 }: Deed) {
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

  /** Takes back what is no longer so: a like, a comment. */
  untell(kind: MessageKind, { to, by, about = '', linkId = 0, commentId = 0 }: Deed) {
    // By the doer alone: a well-known author has far more messages than anybody has done deeds.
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

  /** How many wait unread, by type. */
  unread(user: { id: number }) {
    return Object.fromEntries(messageTypes.map(type => [`messageType${type}`, this.records.count({ userId: user.id, messageType: type, ifRead: 0 })]))
  }

  /** Whoever opens a list has read what stands in it. */
  read(user: { id: number }, messageType: MessageType) {
    this.records
      .find({ userId: user.id, messageType, ifRead: 0 })
      .forEach(message => this.records.note(message, { ifRead: 1 }))
  }
}

import type { Draft, Stored } from '@domain/records'
import type { Provides, Services } from '.'
import type { Records } from '../store'
import { userKey } from '../http/caller'
import { userMailRate } from '../limits'

export interface Message extends Stored {
  by: 'sms' | 'email'
  to: string
  subject: string
  text: string
  /** `text` is sanitized HTML. */
  ifHtml?: boolean
  /** The user who sends the message, and their address for replies. */
  userId?: number
  replyTo?: string
  /** The recipient's account. If set, `page` is for the recipient and not for the sender. */
  readerId?: number
  /** The id of an earlier mail in the same conversation. Mail programs show the two together. */
  after?: number
  /** Stored files, with the ids of the resumes that they were printed from. */
  attachments: { name: string, url: string, cvId?: number }[]
  /** How long the content is valid, in milliseconds, as for a verification code. After that, it isn't sent any more. */
  patience?: number
  /** Part of a mass mailing, which is sent after all other messages. */
  isNews?: true
  /**
   * The delivery state, if the message is sent to a real server. `handed`: transmitted, but not confirmed yet.
   * `returned`: failed for good. `unsure`: it may have arrived.
   */
  journey?: 'waiting' | 'handed' | 'sent' | 'returned' | 'unsure'
  tries?: number
  /** Unix time in milliseconds. */
  nextTry?: number
  /** The last error message of the mail or SMS server. */
  trouble?: string
  /** The error message for the sender, and the page that shows the message. */
  reason?: string
  page?: string
}

interface Mail extends Pick<Message, 'patience' | 'isNews' | 'readerId'> {
  attachments?: Message['attachments']
  ifHtml?: boolean
  /** The user who writes the mail. The default is the app itself. */
  from?: { id: number, email: string }
  after?: number
  /** The page that shows the message to its sender, or to the user `readerId`. */
  page?: string
}

declare module '../store' {
  interface Kinds {
    message: Message
  }
}

declare module '.' {
  interface Services { outbox: Outbox }
}

export const provides: Provides = { outbox: services => new Outbox(services) }

/** Says how a delivery has failed. The sender needs to know whether the mail may have arrived after all. */
export const deliveryFailure = ({ journey }: Pick<Message, 'journey'>) => journey === 'unsure' ? '可能没有送达' : '没有送达'

/**
 * Stores all SMS and mails. The staff read them at /desk. If real servers are configured, the postman delivers them.
 */
export class Outbox {
  private messages: Records<Message>

  constructor(private services: Pick<Services, 'postman' | 'store' | 'rateLimiter'>) {
    const { store } = services
    this.messages = store.records('message')
  }

  sms(to: string, text: string, { patience }: Pick<Message, 'patience'> = {}) {
    return this.add({ by: 'sms', to, subject: '', text, attachments: [], patience })
  }

  mail(to: string, subject: string, text: string, { attachments = [], from, ...rest }: Mail = {}) {
    if (from)
      this.services.rateLimiter.count({ [`mail by ${userKey(from)}`]: userMailRate }, wait => `发送的邮件太多了，请${wait}后再试`)
    const singleLine = subject.replace(/\s+/g, ' ')
    const sender = from && { userId: from.id, replyTo: from.email }
    return this.add({ by: 'email', to, subject: singleLine, text, attachments, ...rest, ...sender })
  }

  private add(message: Draft<Message>) {
    const isDelivered = this.services.postman.canDeliver(message)
    if (isDelivered)
      this.services.postman.wake()
    return this.messages.insert({ ...message, ...isDelivered && { journey: 'waiting' } })
  }

  get(id: number) {
    return this.messages.get(id)
  }

  /** Why a mail wasn't delivered; '' if it was, or is still on its way. */
  deliveryErrorOf(id: unknown) {
    const { journey = 'sent', reason } = this.messages.get(id) ?? {}
    return ['returned', 'unsure'].includes(journey) ? [`邮件${deliveryFailure({ journey })}`, reason].filter(Boolean).join('：') : ''
  }

  latest(limit = 100, to = '') {
    return this.messages.find(to ? { to: [to, to.toLowerCase()] } : {}, { latestFirst: true, limit })
  }

  lastTo(to: string) {
    return this.messages.first({ to }, { latestFirst: true })
  }

  private withAttachment(url: string, { id: userId }: { id: number }) {
    return this.messages.find({ userId }).filter(({ attachments }) => attachments.some(file => file.url === url))
  }

  /** Whether a user has mailed a file. Its recipients keep their access to it. */
  hasSent(user: { id: number }, url: string) {
    return this.withAttachment(url, user).length > 0
  }

  /**
   * Deletes the stored mails of a closed account, and the app's messages to it. Mails stay if they are only shown at
   * the desk, or are still being delivered. Returns whether any mail is still being delivered.
   */
  erase({ id: userId }: { id: number }, to: string[]) {
    const journey = ['sent', 'returned', 'unsure'] as const
    this.messages.remove({ userId, journey })
    this.messages.remove({ to, userId: null, journey })
    this.messages.remove({ to, by: 'sms' })
    return this.messages.count({ userId, journey: ['waiting', 'handed'] }) > 0
  }

  /** Deletes the copies of the mails that a file was attached to. */
  deleteMailsWith(url: string, user: { id: number }) {
    this.withAttachment(url, user).forEach(({ id }) => this.messages.remove({ id }))
  }
}

import type { Draft, Stored } from '@domain/records'
import type { Provides, Services } from '.'
import type { Records } from '../store'
import { userKey } from '../caller'
import { ownMails } from '../limits'

export interface Message extends Stored {
  by: 'sms' | 'email'
  to: string
  subject: string
  text: string
  /** The text is clean HTML. */
  ifHtml?: boolean
  /** The account that it is sent for, and where an answer goes. */
  userId?: number
  replyTo?: string
  /** The account of whom it is for: they, and not its sender, then find at `page` what hasn't come. */
  readerId?: number
  /** The mail that it follows: mailboxes show the two together. */
  after?: number
  /** Paths of stored files, and the resumes that were printed in them. */
  attachments: { name: string, url: string, cvId?: number }[]
  /** For how long it is worth sending, in milliseconds. */
  patience?: number
  /** Thousands get it at once: it leaves after all else. */
  isNews?: true
  /**
   * How far a message has come that leaves this machine: its server has the whole of it and hasn't answered yet, has
   * taken it, will never take it, or nobody knows.
   */
  journey?: 'waiting' | 'handed' | 'sent' | 'returned' | 'unsure'
  tries?: number
  /** By the clock, in milliseconds. */
  nextTry?: number
  /** Why it hasn't come yet, as the server says it. */
  trouble?: string
  /** The same for its sender, and the page where they find it. */
  reason?: string
  page?: string
}

interface Mail extends Pick<Message, 'patience' | 'isNews' | 'readerId'> {
  attachments?: Message['attachments']
  ifHtml?: boolean
  /** Who writes; without it the app does. */
  from?: { id: number, email: string }
  after?: number
  /** Where its sender finds it, or the account that it is for. */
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

/** Whoever writes again should know whether the first mail may have come. */
export const lostAs = ({ journey }: Pick<Message, 'journey'>) => journey === 'unsure' ? '可能没有送达' : '没有送达'

/** SMS and mails. A person reads them at /desk; only the postman takes them further, where there are servers. */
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
      this.services.rateLimiter.count({ [`mail by ${userKey(from)}`]: ownMails }, wait => `发送的邮件太多了，请${wait}后再试`)
    const line = subject.replace(/\s+/g, ' ')
    const sender = from && { userId: from.id, replyTo: from.email }
    return this.add({ by: 'email', to, subject: line, text, attachments, ...rest, ...sender })
  }

  private add(message: Draft<Message>) {
    const leaves = this.services.postman.takes(message)
    if (leaves)
      this.services.postman.wake()
    return this.messages.insert({ ...message, ...leaves && { journey: 'waiting' } })
  }

  get(id: number) {
    return this.messages.get(id)
  }

  /** What the sender of a mail must know: nothing, unless it hasn't come. */
  undelivered(id: unknown) {
    const { journey = 'sent', reason } = this.messages.get(id) ?? {}
    return ['returned', 'unsure'].includes(journey) ? [`邮件${lostAs({ journey })}`, reason].filter(Boolean).join('：') : ''
  }

  latest(limit = 100, to = '') {
    return this.messages.find(to ? { to: [to, to.toLowerCase()] } : {}, { latestFirst: true, limit })
  }

  /** The last message to a number or an address. */
  lastTo(to: string) {
    return this.messages.first({ to }, { latestFirst: true })
  }

  private carrying(url: string, { id: userId }: { id: number }) {
    return this.messages.find({ userId }).filter(({ attachments }) => attachments.some(file => file.url === url))
  }

  /** Whether a user has sent a file. Whoever got it keeps it. */
  hasSent(user: { id: number }, url: string) {
    return this.carrying(url, user).length > 0
  }

  /**
   * Whoever leaves takes along the copies of their mails that have gone, and of what the app has sent to their number
   * and address. Mails that never leave stand here alone. Answers whether some are still on their way.
   */
  erase({ id: userId }: { id: number }, to: string[]) {
    const journey = ['sent', 'returned', 'unsure'] as const
    this.messages.remove({ userId, journey })
    this.messages.remove({ to, userId: null, journey })
    this.messages.remove({ to, by: 'sms' })
    return this.messages.count({ userId, journey: ['waiting', 'handed'] }) > 0
  }

  /** Keeps no copy of the mail that a user's file went with. */
  forget(url: string, user: { id: number }) {
    this.carrying(url, user).forEach(({ id }) => this.messages.remove({ id }))
  }
}

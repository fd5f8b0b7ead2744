import type { Stored } from '@domain/records'
import type { Provides } from '.'
import type { Records, Store } from '../store'
import type { Tally } from './tally'
import { callerName } from '../caller'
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
  /** Paths of stored files. */
  attachments: { name: string, url: string }[]
}

interface Mail {
  attachments?: Message['attachments']
  ifHtml?: boolean
  /** Who writes; without it the app does. */
  from?: { id: number, email: string }
}

declare module '../store' {
  interface Kinds {
    message: Message
  }
}

declare module '.' {
  interface Services { outbox: Outbox }
}

export const provides: Provides = { outbox: ({ store, tally }) => new Outbox(store, tally) }

/** SMS and mails. None leaves this machine: a person reads them at /desk. */
export class Outbox {
  private messages: Records<Message>

  constructor(store: Store, private tally: Tally) {
    this.messages = store.records('message')
  }

  sms(to: string, text: string) {
    return this.messages.insert({ by: 'sms', to, subject: '', text, attachments: [] })
  }

  mail(to: string, subject: string, text: string, { attachments = [], ifHtml, from }: Mail = {}) {
    if (from)
      this.tally.count({ [`mail by ${callerName(from)}`]: ownMails }, wait => `发送的邮件太多了，请${wait}后再试`)
    const line = subject.replace(/\s+/g, ' ')
    return this.messages.insert({ by: 'email', to, subject: line, text, attachments, ifHtml, ...from && { userId: from.id, replyTo: from.email } })
  }

  get(id: number) {
    return this.messages.get(id)
  }

  latest(limit = 100) {
    return this.messages.find({}, { latestFirst: true, limit })
  }

  /** The last message to a number or an address. */
  lastTo(to: string) {
    return this.messages.first({ to }, { latestFirst: true })
  }

  /** Whether a user has sent a file. Whoever got it keeps it. */
  hasSent(user: { id: number }, url: string) {
    return this.messages.find({ userId: user.id }).some(({ attachments }) => attachments.some(file => file.url === url))
  }
}

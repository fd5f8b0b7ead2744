import type { Stored } from '@domain/records'
import type { Records, Store } from '../store'

export interface Message extends Stored {
  by: 'sms' | 'email'
  to: string
  subject: string
  text: string
  /** Paths of stored files. */
  attachments: { name: string, url: string }[]
}

declare module '../store' {
  interface Kinds {
    message: Message
  }
}

/** SMS and mails. None leaves this machine: a person reads them at /desk. */
export class Outbox {
  private messages: Records<Message>

  constructor(store: Store) {
    this.messages = store.records('message')
  }

  sms(to: string, text: string) {
    return this.messages.insert({ by: 'sms', to, subject: '', text, attachments: [] })
  }

  mail(to: string, subject: string, text: string, attachments: Message['attachments'] = []) {
    return this.messages.insert({ by: 'email', to, subject, text, attachments })
  }

  latest(limit = 100) {
    return this.messages.find({}, { latestFirst: true, limit })
  }

  /** The last message to a number or an address. */
  lastTo(to: string) {
    return this.messages.first({ to }, { latestFirst: true })
  }
}

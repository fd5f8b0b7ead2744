import type { Provides } from '.'
import type { Records, Store } from '../store'
import type { Messages } from './community/messages'
import type { Files } from './files'
import type { Message } from './outbox'
import http from 'node:http'
import https from 'node:https'
import { Readable } from 'node:stream'
import { setTimeout } from 'node:timers/promises'
import { parseDate, parseLongDate } from '@domain/dates'
import { cleanHtml, plainTextForMail } from '@domain/richText'
import { createTransport } from 'nodemailer'
import { mailLimits } from '../limits'
import { isEncryptedOrLocal, isValidServerUrl } from '../utils/externalServers'
import { isLocalhost } from '../utils/localhost'
import { deliveryFailure } from './outbox'
import { WorkQueue } from './workQueue'

declare module '.' {
  interface Services {
    postman: Postman
  }
}

export const provides: Provides = {
  postman: ({ store, files, messages }, { smtp, sms }) => new Postman(store, files, messages, { email: smtp, sms }),
}

/** The error of a failed delivery, with the server's reply if there was one. */
interface Failure {
  message: string
  command?: string
  response?: string
  responseCode?: number
}

/** Why mail servers refuse a mail, by exact codes or by words. 550 and 552 alone may also mean spam. */
const refusalReasons: [words: RegExp, reason: string][] = [
  [/\b5\.7\.\d|\bspam\b|\bpolicy\b/i, '对方的邮件服务器拒收'],
  [/\b5\.(?:3\.4|2\.3)\b|too (?:large|big|long)|(?:message|mail) ?size/i, '附件太大，对方的邮箱不接收'],
  [/\b5\.2\.2\b|\bquota\b|\bfull\b/i, '对方的邮箱已满'],
  [/\b5\.1\.[1-36]\b|\bunknown\b|\bno such\b|not (?:found|exist)|invalid (?:user|recipient)|mailbox unavailable/i, '没有这个邮箱地址'],
]
const refusalReason = (reply: string) => refusalReasons.find(([words]) => words.test(reply))?.[1] ?? '对方的邮件服务器拒收'

export const isMailServer = (address: string) =>
  isValidServerUrl(address, ({ protocol, pathname }) => /^smtps?:$/.test(protocol) && /^\/?$/.test(pathname))

export const isSmsServer = (address: string) => isValidServerUrl(address, isEncryptedOrLocal)

/** The sender's address: that of the account on the mail server, unless `?from=` names another one. */
function senderOf(server: string) {
  const { hostname, username, searchParams } = new URL(server)
  const login = decodeURIComponent(username) || 'velto'
  return searchParams.get('from') ?? (login.includes('@') ? login : `${login}@${hostname}`)
}

/** Delivers mails and SMS to real servers in the background. It retries failed ones for up to a day. */
export class Postman {
  private messages: Records<Message>
  private queues = { email: new WorkQueue(mailLimits), sms: new WorkQueue(mailLimits) }
  private deliveries = new Map<number, Promise<void>>()
  /** Whether more messages may be waiting than the last round has loaded. */
  private hasMore = false
  /** The number of messages that the servers have accepted since the start. */
  private acceptedCounts = { email: 0, sms: 0 }
  /**
   * The last logged error that affects all messages. Replies are compared by their code, as many servers change the
   * text with each reply.
   */
  private lastErrors: Partial<Record<Message['by'], string | number>> = {}
  private scheduledRound?: NodeJS.Immediate

  constructor(
    private store: Store,
    private files: Files,
    private notifications: Messages,
    private servers: Partial<Record<Message['by'], string>>,
  ) {
    this.messages = store.records('message')
    if (!servers.email && !servers.sms)
      return
    // The server was stopped before the delivery of these messages was confirmed. They may have arrived, so they aren't
    // sent again.
    this.messages
      .find({ journey: 'handed' })
      .forEach(message => this.giveUp(message, { journey: 'unsure', trouble: '等待确认时本服务器重新启动' }))
    setInterval(() => void this.round(), mailLimits.pause / 2).unref()
    this.wake()
  }

  /** Whether a message is sent to a real server. Addresses of sample data don't exist. */
  canDeliver({ by, to = '' }: Pick<Message, 'by'> & { to?: string }) {
    return !!this.servers[by] && !/[@.]example(?:\.(?:com|net|org))?$/i.test(to)
  }

  /** Sends the waiting messages after the current transaction. If the transaction is rolled back, nothing is sent. */
  wake() {
    this.scheduledRound ??= setImmediate(() => {
      this.scheduledRound = undefined
      void this.round()
    })
  }

  /**
   * Sends all due messages, and resolves when each has been sent or has failed. Mass mailings are read separately, so
   * that they don't crowd out other messages.
   */
  async round() {
    const now = this.store.now().getTime()
    const waiting = (['sms', 'email'] as const)
      .filter(by => this.canDeliver({ by }))
      .flatMap(by => [null, true as const].map(isNews =>
        this.messages.page(
          { journey: 'waiting', by, isNews },
          { limit: mailLimits.batch },
          { by: 'nextTry', latestFirst: false },
        ).records))
    this.hasMore = waiting.some(({ length }) => length >= mailLimits.batch)
    const due = waiting.flat().filter(({ id, nextTry = 0 }) => nextTry <= now && !this.deliveries.has(id))
    await Promise.all(due.map(message => this.enqueue(message)))
  }

  /** Sends a message at once, and returns it with its new state. Waits some seconds at most. */
  async sendNow(id: unknown) {
    const message = this.messages.get(id)
    if (message?.journey === 'waiting' || message?.journey === 'handed')
      await Promise.race([this.enqueue(message), setTimeout(mailLimits.replyTimeout, undefined, { ref: false })])
    return this.messages.get(id)
  }

  private enqueue(message: Message) {
    const { id, by, to, userId, isNews, patience } = message
    // Mass mailings come last, verification codes first.
    const delivery = this.deliveries.get(id) ?? this.queues[by]
      .run(isNews ? '' : String(userId ?? to), () => this.attemptDelivery(message), !!patience)
      .finally(() => this.deliveries.delete(id))
      .then(
        () => {
          if (this.hasMore && this.deliveries.size < mailLimits.batch / 2)
            this.wake()
        },
        fault => console.error(`The new state of message ${id} can't be stored:`, fault),
      )
    this.deliveries.set(id, delivery)
    return delivery
  }

  private async attemptDelivery(message: Message) {
    const { id, by, patience } = message
    // An old verification code is of no use any more.
    if (patience && this.isLate(message))
      return this.giveUp(message, { journey: 'returned' })
    let isTransmitted = false
    try {
      await this.transmit(message, () => {
        this.messages.update(id, { journey: 'handed' })
        isTransmitted = true
      })
    }
    catch (fault) {
      return this.onFailure(message, fault as Failure, isTransmitted)
    }
    delete this.lastErrors[by]
    this.messages.update(id, { journey: 'sent', trouble: '' })
  }

  private isLate({ gmtCreate, patience = mailLimits.giveUpAfter }: Message) {
    return this.store.now().getTime() > parseLongDate(gmtCreate) + patience
  }

  /** Schedules another attempt, or gives up. */
  private onFailure(message: Message, failure: Failure, isTransmitted: boolean) {
    const { id, by, tries = 0 } = message
    const { command = '', responseCode = 0, response } = failure
    // The reply to a failed login may contain the password.
    const trouble = command.startsWith('AUTH')
      ? `邮件服务器不接受登录（${responseCode || '没有答复'}）`
      : (response ?? failure.message)
    const isAboutMail = /^(?:RCPT|DATA)/.test(command)
    // A sending quota of our own account says nothing about this mail.
    const isRefused = responseCode >= 500 && isAboutMail && !/sending quota/i.test(trouble)
    const journey = isTransmitted && !responseCode ? 'unsure' : isRefused || this.isLate(message) ? 'returned' : 'waiting'
    const nextTry = this.store.now().getTime() + Math.min(mailLimits.pause * 2 ** tries, mailLimits.longestPause)
    const state = { journey, trouble: trouble.slice(0, 500), tries: tries + 1, nextTry } as const
    const errorKey = responseCode || trouble
    if (!isAboutMail && errorKey !== this.lastErrors[by]) {
      this.lastErrors[by] = errorKey
      console.warn(`Can't send any ${by}: ${trouble}`)
    }
    if (journey === 'waiting')
      this.messages.update(id, state)
    else this.giveUp(message, { ...state, reason: isRefused ? refusalReason(trouble) : undefined })
  }

  /** Transmits a message. A server that is busy replies 421, and is tried again after a moment. */
  private async transmit(message: Message, beforeEnd: () => void) {
    const { by } = message
    const acceptedBefore = this.acceptedCounts[by]
    for (let attempt = 1; ; attempt++) {
      try {
        await this[by](message, beforeEnd)
        this.acceptedCounts[by]++
        return
      }
      catch (fault) {
        const { command, responseCode } = fault as Failure
        const isProgressing = this.acceptedCounts[by] > acceptedBefore
        const maxAttempts = isProgressing ? mailLimits.busyRetries : mailLimits.busyRetriesWithoutProgress
        if (responseCode !== 421 || command === 'DATA' || attempt >= maxAttempts)
          throw fault
        await setTimeout(mailLimits.busyPause, undefined, { ref: false })
      }
    }
  }

  /** Marks a message as failed, and notifies its sender and its recipient. */
  private giveUp({ id, userId, readerId, to, subject, page }: Message, state: Partial<Message>) {
    const reason = state.reason ?? (state.journey === 'unsure' ? '对方的邮件服务器没有确认收到' : '一直没能发出')
    this.messages.update(id, { ...state, reason })
    const failure = deliveryFailure(state)
    const text = `发给${to}的“${subject}”${failure}：${reason}`
    for (const accountId of new Set([userId, readerId])) {
      if (accountId)
        this.notifications.notify(accountId, `邮件${failure}`, text, accountId === (readerId ?? userId) ? page : undefined)
    }
  }

  private async sms({ to: phone, text }: Message, afterEnd: () => void) {
    const server = this.servers.sms!
    const { request } = server.startsWith('https:') ? https : http
    const signal = AbortSignal.timeout(mailLimits.replyTimeout)
    const status = await new Promise<number>((resolve, reject) => {
      // A new connection: a reused one may just be closing, and then it would be unclear whether the SMS was received.
      request(server, { method: 'POST', headers: { 'content-type': 'application/json' }, agent: false, signal })
        .on('finish', afterEnd)
        .on('response', reply => resolve(reply.resume().statusCode!))
        .on('error', reject)
        .end(JSON.stringify({ phone, text }))
    })
    if (status < 200 || status > 299)
      throw Object.assign(new Error(`短信服务回答 ${status}`), { responseCode: status })
  }

  /** `beforeEnd` is called before the last line is sent. Until then, the mail server discards an incomplete mail. */
  private async email(
    { id, to, subject, text, ifHtml, replyTo, after, gmtCreate, attachments }: Message,
    beforeEnd: () => void,
  ) {
    const server = this.servers.email!
    const from = senderOf(server)
    const address = new URL(server)
    // Nodemailer warns about unknown parameters.
    address.searchParams.delete('from')
    // A local mail server has a self-signed certificate, and the connection can't be intercepted.
    const tls = isLocalhost(address.hostname) ? { rejectUnauthorized: false } : {}
    const transport = createTransport({ url: address.href, ...mailLimits.timeouts, disableUrlAccess: true, tls })
    transport.use('stream', ({ message }, done) => {
      const readMessage = message.createReadStream.bind(message)
      message.createReadStream = () =>
        Readable.from(
          (async function* () {
            yield* readMessage()
            beforeEnd()
          })(),
        ) as ReturnType<typeof readMessage>
      done()
    })
    // The message id stays the same when a mail is retried, so that mailboxes recognize duplicates. It contains only
    // the domain, as spam filters dislike a whole address there.
    const messageIdOf = (mail: Pick<Message, 'id' | 'gmtCreate'>) =>
      `<${mail.id}.${parseLongDate(mail.gmtCreate)}@${from.split('@').at(-1)}>`
    const previous = this.messages.get(after)
    await transport.sendMail({
      from: { name: 'Velto简历', address: from },
      to: { name: '', address: to },
      replyTo: replyTo && { name: '', address: replyTo },
      subject,
      text: ifHtml ? plainTextForMail(text) : text,
      html: ifHtml ? cleanHtml(text) : undefined,
      date: parseDate(gmtCreate),
      messageId: messageIdOf({ id, gmtCreate }),
      ...previous && { inReplyTo: messageIdOf(previous), references: messageIdOf(previous) },
      attachments: attachments.map(({ name, url }) => ({ filename: name, path: this.files.path({ url }) })),
    })
  }
}

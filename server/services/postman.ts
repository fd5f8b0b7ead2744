import type { Provides } from '.'
import type { Records, Store } from '../store'
import type { Messages } from './community/messages'
import type { Files } from './files'
import type { Message } from './outbox'
import http from 'node:http'
import https from 'node:https'
import { Readable } from 'node:stream'
import { setTimeout } from 'node:timers/promises'
import { parseLongDate } from '@domain/dates'
import { cleanHtml, markedLines } from '@domain/richText'
import { createTransport } from 'nodemailer'
import { mailing } from '../limits'
import { isLocalhost } from '../localhost'
import { isPrivate, isServer } from '../serverAddress'
import { lostAs } from './outbox'
import { WorkQueue } from './workQueue'

declare module '.' {
  interface Services {
    postman: Postman
  }
}

export const provides: Provides = {
  postman: ({ store, files, messages }, { smtp, sms }) => new Postman(store, files, messages, { email: smtp, sms }),
}

/** What is told of a message that didn't go: the reply of the server, where it gave one. */
interface Failure {
  message: string
  command?: string
  response?: string
  responseCode?: number
}

/** What mail servers mean when they refuse a mail, by exact codes or their words. 550 and 552 alone may mean spam. */
const refusals: [words: RegExp, reason: string][] = [
  [/\b5\.7\.\d|\bspam\b|\bpolicy\b/i, '对方的邮件服务器拒收'],
  [/\b5\.(?:3\.4|2\.3)\b|too (?:large|big|long)|(?:message|mail) ?size/i, '附件太大，对方的邮箱不接收'],
  [/\b5\.2\.2\b|\bquota\b|\bfull\b/i, '对方的邮箱已满'],
  [/\b5\.1\.[1-36]\b|\bunknown\b|\bno such\b|not (?:found|exist)|invalid (?:user|recipient)|mailbox unavailable/i, '没有这个邮箱地址'],
]
const whyRefused = (reply: string) => refusals.find(([words]) => words.test(reply))?.[1] ?? '对方的邮件服务器拒收'

export const isMailServer = (address: string) =>
  isServer(address, ({ protocol, pathname }) => /^smtps?:$/.test(protocol) && /^\/?$/.test(pathname))

export const isSmsServer = (address: string) => isServer(address, isPrivate)

/** The address that mails come from: the login's, unless `?from=` names another. */
function senderOf(server: string) {
  const { hostname, username, searchParams } = new URL(server)
  const login = decodeURIComponent(username) || 'velto'
  return searchParams.get('from') ?? (login.includes('@') ? login : `${login}@${hostname}`)
}

/**
 * Takes messages to real servers, mails to one and SMS to another. It is the only one who works in the background:
 * whoever sends a mail doesn't wait for it, and it may take a day until the server takes it.
 */
export class Postman {
  private messages: Records<Message>
  private lines = { email: new WorkQueue(mailing), sms: new WorkQueue(mailing) }
  private underway = new Map<number, Promise<void>>()
  /** More may be waiting than the last round has read. */
  private isMore = false
  /** How many have left since the start. */
  private taken = { email: 0, sms: 0 }
  /** Why nobody's messages leave, as it was last said: by its number, as many servers word each reply anew. */
  private troubles: Partial<Record<Message['by'], string | number>> = {}
  private woken?: NodeJS.Immediate

  constructor(
    private store: Store,
    private files: Files,
    private notices: Messages,
    private servers: Partial<Record<Message['by'], string>>,
  ) {
    this.messages = store.records('message')
    if (!servers.email && !servers.sms)
      return
    // The server was stopped before it heard whether these had come. They may have: nothing is sent twice.
    this.messages
      .find({ journey: 'handed' })
      .forEach(message => this.giveUp(message, { journey: 'unsure', trouble: '等待确认时本服务器重新启动' }))
    setInterval(() => void this.round(), mailing.pause / 2).unref()
    this.wake()
  }

  /** Whether a message to this number or address leaves the machine. Those of samples lead nowhere. */
  takes({ by, to = '' }: Pick<Message, 'by'> & { to?: string }) {
    return !!this.servers[by] && !/[@.]example(?:\.(?:com|net|org))?$/i.test(to)
  }

  /** Messages go when the transaction that has written them is over, however many: one that is undone sends none. */
  wake() {
    this.woken ??= setImmediate(() => {
      this.woken = undefined
      void this.round()
    })
  }

  /**
   * Sends what is due, and answers when each of these has gone or failed. News to thousands may be waiting: they are
   * read apart from all else, and an index keeps them in their order.
   */
  async round() {
    const now = this.store.now().getTime()
    const waiting = (['sms', 'email'] as const)
      .filter(by => this.takes({ by }))
      .flatMap(by => [null, true as const].map(isNews =>
        this.messages.page({ journey: 'waiting', by, isNews }, { limit: mailing.batch }, { by: 'nextTry', latestFirst: false }).records))
    this.isMore = waiting.some(({ length }) => length >= mailing.batch)
    const due = waiting.flat().filter(({ id, nextTry = 0 }) => nextTry <= now && !this.underway.has(id))
    await Promise.all(due.map(message => this.carry(message)))
  }

  /** Whoever waits for a message hears how far it has come at once, or after some seconds. */
  async hurry(id: unknown) {
    const message = this.messages.get(id)
    if (message?.journey === 'waiting' || message?.journey === 'handed')
      await Promise.race([this.carry(message), setTimeout(mailing.attention, undefined, { ref: false })])
    return this.messages.get(id)
  }

  private carry(message: Message) {
    const { id, by, to, userId, isNews, patience } = message
    // News let pass whoever writes, and all of them whoever waits for a code.
    const carried = this.underway.get(id) ?? this.lines[by]
      .run(isNews ? '' : String(userId ?? to), () => this.deliver(message), !!patience)
      .finally(() => this.underway.delete(id))
      .then(
        () => {
          if (this.isMore && this.underway.size < mailing.batch / 2)
            this.wake()
        },
        fault => console.error(`What became of message ${id} can't be noted:`, fault),
      )
    this.underway.set(id, carried)
    return carried
  }

  private async deliver(message: Message) {
    const { id, by, tries = 0, gmtCreate, patience = mailing.patience } = message
    const isLate = () => this.store.now().getTime() > parseLongDate(gmtCreate) + patience
    // Nobody waits for an old code any more.
    if (message.patience && isLate())
      return this.giveUp(message, { journey: 'returned' })
    let isHanded = false
    try {
      await this.hand(message, () => {
        this.messages.update(id, { journey: 'handed' })
        isHanded = true
      })
    }
    catch (fault) {
      const { command = '', responseCode = 0, response, message: reason } = fault as Failure
      // A reply to a login may repeat the login.
      const trouble = command.startsWith('AUTH')
        ? `邮件服务器不接受登录（${responseCode || '没有答复'}）`
        : (response ?? reason)
      // What this sender may send in a day says nothing about the mail.
      const isRefused = responseCode >= 500 && /^(?:RCPT|DATA)/.test(command) && !/sending quota/i.test(trouble)
      const journey = isHanded && !responseCode ? 'unsure' : isRefused || isLate() ? 'returned' : 'waiting'
      const nextTry = this.store.now().getTime() + Math.min(mailing.pause * 2 ** tries, mailing.longestPause)
      const state = { journey, trouble: trouble.slice(0, 500), tries: tries + 1, nextTry } as const
      const kind = responseCode || trouble
      if (!/^(?:RCPT|DATA)/.test(command) && kind !== this.troubles[by]) {
        this.troubles[by] = kind
        console.warn(`No ${by} leaves: ${trouble}`)
      }
      if (journey === 'waiting')
        this.messages.update(id, state)
      else this.giveUp(message, { ...state, reason: isRefused ? whyRefused(trouble) : undefined })
      return
    }
    delete this.troubles[by]
    this.messages.update(id, { journey: 'sent', trouble: '' })
  }

  /** A server that takes only so many at once says 421 to the next, which soon has its turn. */
  private async hand(message: Message, beforeEnd: () => void) {
    const { by } = message
    const before = this.taken[by]
    for (let asked = 1; ; asked++) {
      try {
        await this[by](message, beforeEnd)
        this.taken[by]++
        return
      }
      catch (fault) {
        const { command, responseCode } = fault as Failure
        const asks = this.taken[by] > before ? mailing.asks : mailing.asksInVain
        if (responseCode !== 421 || command === 'DATA' || asked >= asks)
          throw fault
        await setTimeout(mailing.breath, undefined, { ref: false })
      }
    }
  }

  /** Whoever has sent it waits for an answer, and hears that none will come. */
  private giveUp({ id, userId, readerId, to, subject, page }: Message, state: Partial<Message>) {
    const reason = state.reason ?? (state.journey === 'unsure' ? '对方的邮件服务器没有确认收到' : '一直没能发出')
    this.messages.update(id, { ...state, reason })
    const lost = lostAs(state)
    const text = `发给${to}的“${subject}”${lost}：${reason}`
    for (const hearer of new Set([userId, readerId])) {
      if (hearer)
        this.notices.notify(hearer, `邮件${lost}`, text, hearer === (readerId ?? userId) ? page : undefined)
    }
  }

  private async sms({ to: phone, text }: Message, afterEnd: () => void) {
    const server = this.servers.sms!
    const { request } = server.startsWith('https:') ? https : http
    const signal = AbortSignal.timeout(mailing.attention)
    const status = await new Promise<number>((answered, failed) => {
      // A connection of its own: an old one may just be closing, and nobody would know whether this has come.
      request(server, { method: 'POST', headers: { 'content-type': 'application/json' }, agent: false, signal })
        .on('finish', afterEnd)
        .on('response', reply => answered(reply.resume().statusCode!))
        .on('error', failed)
        .end(JSON.stringify({ phone, text }))
    })
    if (status < 200 || status > 299)
      throw Object.assign(new Error(`短信服务回答 ${status}`), { responseCode: status })
  }

  /** `beforeEnd` is called when all but the last line has gone: until then the mail server keeps nothing. */
  private async email(
    { id, to, subject, text, ifHtml, replyTo, after, gmtCreate, attachments }: Message,
    beforeEnd: () => void,
  ) {
    const server = this.servers.email!
    const from = senderOf(server)
    const address = new URL(server)
    // The library doesn't know it, and would warn.
    address.searchParams.delete('from')
    // A mail server on this machine has signed its certificate itself, and nobody stands between.
    const tls = isLocalhost(address.hostname) ? { rejectUnauthorized: false } : {}
    const transport = createTransport({ url: address.href, ...mailing.timeouts, disableUrlAccess: true, tls })
    transport.use('stream', ({ message }, done) => {
      const letter = message.createReadStream.bind(message)
      message.createReadStream = () =>
        Readable.from(
          (async function* () {
            yield* letter()
            beforeEnd()
          })(),
        ) as ReturnType<typeof letter>
      done()
    })
    // The same at each try, so that a mailbox knows a twin. Spam filters count the whole address there against a mail.
    const nameOf = (mail: Pick<Message, 'id' | 'gmtCreate'>) =>
      `<${mail.id}.${parseLongDate(mail.gmtCreate)}@${from.split('@').at(-1)}>`
    const earlier = this.messages.get(after)
    await transport.sendMail({
      from: { name: 'Velto简历', address: from },
      to: { name: '', address: to },
      replyTo: replyTo && { name: '', address: replyTo },
      subject,
      text: ifHtml ? markedLines(text) : text,
      html: ifHtml ? cleanHtml(text) : undefined,
      date: new Date(parseLongDate(gmtCreate)),
      messageId: nameOf({ id, gmtCreate }),
      ...earlier && { inReplyTo: nameOf(earlier), references: nameOf(earlier) },
      attachments: attachments.map(({ name, url }) => ({ filename: name, path: this.files.path({ url }) })),
    })
  }
}

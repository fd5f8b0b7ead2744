import type { Provides } from '.'
import type { Records, Store } from '../store'
import type { Messages } from './community/messages'
import type { Files } from './files'
import type { Message } from './outbox'
import { Readable } from 'node:stream'
import { parseLongDate } from '@domain/dates'
import { cleanHtml, markedLines } from '@domain/richText'
import { createTransport } from 'nodemailer'
import { mailing } from '../limits'
import { Line } from './line'

declare module '.' {
  interface Services {
    postman: Postman
  }
}

export const provides: Provides = {
  postman: ({ store, files, messages }, { smtp }) => new Postman(store, files, messages, smtp),
}

/** What nodemailer tells of a mail that didn't go: the reply of the mail server, where it gave one. */
interface Failure {
  message: string
  command?: string
  response?: string
  responseCode?: number
}

/** What mail servers mean when they refuse a mail: by the numbers that they agree on, or by their words. */
const refusals: [words: RegExp, reason: string][] = [
  [/\b5\.3\.4\b|\b552\b|too (?:large|big)|\bsize\b/i, '附件太大，对方的邮箱不接收'],
  [/\b5\.2\.2\b|\bquota\b|\bfull\b/i, '对方的邮箱已满'],
  [/\b5\.7\.\d|\bspam\b|\bpolicy\b/i, '对方的邮件服务器拒收'],
  [/\b5\.1\.\d|\b550\b|\bunknown\b|\bno such\b/i, '没有这个邮箱地址'],
]
const whyRefused = (reply: string) => refusals.find(([words]) => words.test(reply))?.[1] ?? '对方的邮件服务器拒收'

/** Whether an address of a mail server can be used. Nobody prints one: it holds a password. */
export function isMailServer(address: string) {
  try {
    const { protocol, hostname, username, password, pathname, search, hash } = new URL(address)
    // The rest of a password with an unencoded / ? or # would stand behind the host.
    const isWhole = /^\/?$/.test(pathname) && !/^[^=]*@/.test(search) && !hash
    return /^smtps?:$/.test(protocol) && !!hostname && isWhole && !/[\r\n]/.test(decodeURIComponent(username + password))
  }
  catch {
    return false
  }
}

/** The address that mails come from: the login's, unless `?from=` names another. */
function senderOf(server: string) {
  const { hostname, username, searchParams } = new URL(server)
  const login = decodeURIComponent(username) || 'velto'
  return searchParams.get('from') ?? (login.includes('@') ? login : `${login}@${hostname}`)
}

/**
 * Takes mails to a real mail server. It is the only one who works in the background: whoever sends a mail doesn't wait
 * for it, and it may take a day until the server takes it.
 */
export class Postman {
  private messages: Records<Message>
  private line = new Line(mailing)
  private underway = new Set<number>()

  constructor(
    private store: Store,
    private files: Files,
    private notices: Messages,
    private server = '',
  ) {
    this.messages = store.records('message')
    if (!server)
      return
    // The server was stopped before it heard whether these had come. They may have: nothing is sent twice.
    this.messages
      .find({ journey: 'handed' })
      .forEach(message => this.giveUp(message, { journey: 'unsure', trouble: '等待确认时本服务器重新启动' }))
    setInterval(() => void this.round(), mailing.pause / 2).unref()
    this.wake()
  }

  get isOn() {
    return !!this.server
  }

  /** Whether a mail to this address leaves the machine. Those of samples lead nowhere. */
  takes(to: string) {
    return !!this.server && !/[@.]example(?:\.(?:com|net|org))?$/i.test(to)
  }

  /** Mails go when the transaction that has written them is over: one that is undone sends none. */
  wake() {
    setImmediate(() => void this.round())
  }

  /** Sends what is due, and answers when each of these has gone or failed. */
  async round() {
    const now = this.store.now().getTime()
    const due = this.messages
      .find({ journey: 'waiting' }, { by: 'nextTry', limit: mailing.batch })
      .filter(({ id, nextTry = 0 }) => nextTry <= now && !this.underway.has(id))
    due.forEach(({ id }) => this.underway.add(id))
    const noted = await Promise.all(
      due.map(async (message) => {
        try {
          await this.line.run(String(message.userId ?? message.to), () => this.deliver(message))
          return true
        }
        catch (fault) {
          console.error(`What became of mail ${message.id} can't be noted:`, fault)
          return false
        }
        finally {
          this.underway.delete(message.id)
        }
      }),
    )
    // More than one round takes may have been waiting.
    if (due.length === mailing.batch && noted.every(Boolean))
      await this.round()
  }

  private async deliver(message: Message) {
    const { id, tries = 0, gmtCreate } = message
    let isHanded = false
    try {
      await this.send(message, () => {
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
      const now = this.store.now().getTime()
      const isRefused = responseCode >= 500 && /^(?:RCPT|DATA)/.test(command)
      const isOver = isRefused || now > parseLongDate(gmtCreate) + mailing.patience
      const journey = isHanded && !responseCode ? 'unsure' : isOver ? 'returned' : 'waiting'
      const nextTry = now + Math.min(mailing.pause * 2 ** tries, mailing.longestPause)
      const state = { journey, trouble: trouble.slice(0, 500), tries: tries + 1, nextTry } as const
      if (journey === 'waiting')
        this.messages.update(id, state)
      else this.giveUp(message, { ...state, reason: isRefused ? whyRefused(trouble) : undefined })
      return
    }
    this.messages.update(id, { journey: 'sent', trouble: '' })
  }

  /** Whoever has sent it waits for an answer, and hears that none will come. */
  private giveUp({ id, userId, to, subject, page }: Message, state: Partial<Message>) {
    const reason = state.reason ?? (state.journey === 'unsure' ? '对方的邮件服务器没有确认收到' : '一天里都没能发出')
    this.messages.update(id, { ...state, reason })
    if (userId)
      this.notices.notify(userId, '邮件没有送达', `发给${to}的“${subject}”没有送达：${reason}`, page)
  }

  /** `beforeEnd` is called when all but the last line has gone: until then the mail server keeps nothing. */
  private async send(
    { id, to, subject, text, ifHtml, replyTo, after, gmtCreate, attachments }: Message,
    beforeEnd: () => void,
  ) {
    const from = senderOf(this.server)
    const transport = createTransport({ url: this.server, ...mailing.timeouts, disableUrlAccess: true })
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
    // The same at each try, so that a mailbox knows a twin.
    const nameOf = (mail: Pick<Message, 'id' | 'gmtCreate'>) => `<${mail.id}.${parseLongDate(mail.gmtCreate)}.${from}>`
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

import type { Context } from 'hono'
import type { Services } from '../services'
import type { DeskQueue } from '../services/desk'
import type { Attempts } from '../services/people/attempts'
import { createHash, timingSafeEqual } from 'node:crypto'
import { Hono } from 'hono'
import { csrf } from 'hono/csrf'
import { html } from 'hono/html'
import { HTTPException } from 'hono/http-exception'
import { isLocalRequest, networkOf } from '../http/caller'
import { orNotFound, Refusal, refuseIf } from '../refusals'
import { asSentence, refusalChoices } from '../services/desk'
import { isLocalhost } from '../utils/localhost'
import { contentHash, deskPage, deskPath, errorPage, itemCard, messageCard, queueSection, sectionQuery } from './deskPage'
import { filenameParameter } from './staticFiles'

const password = process.env.DESK_PASSWORD ?? ''

/**
 * All sent messages. If users call because one hasn't arrived, the staff look it up by phone number or email address.
 */
const outboxSection = { title: '发件箱', ifAnytime: true, ifOpen: true, lookup: '收件的手机号或邮箱' }

const asStrings = (fields: object) =>
  Object.fromEntries(Object.entries(fields).map(([name, value]) => [name, String(value)]))

/**
 * CSV as spreadsheets need it: a byte order mark for UTF-8, an apostrophe before what would be a formula, and a tab
 * before long numbers, which would otherwise become 2.02312E+11.
 */
const asCell = (text: string) => text.replace(/^[=+\-@\t\r]/, '\'$&').replace(/^(?:0\d+|\d{12,}|\d+E\d+)$/i, '\t$&')
const asCsv = (rows: string[][]) =>
  `\uFEFF${rows.map(row => row.map(cell => `"${asCell(cell).replaceAll('"', '""')}"`).join(',')).join('\r\n')}`

/** The staff's page at /desk: tasks that wait for a decision, and the outbox. */
export function deskPages({ address, attempts, desk, outbox, postman, store }: Services) {
  const app = new Hono()

  app.use(async (context, next) => {
    if (!await mayEnter(context, attempts, address.isPublic)) {
      return context.text(
        password
          ? '没有输入正确的密码。刷新页面可以重新输入。'
          : '需要设置 DESK_PASSWORD。只有没设置 SITE 时，才能不设密码，在本机直接打开。',
        401,
        { 'www-authenticate': 'Basic realm="desk", charset="UTF-8"' },
      )
    }
    await next()
  })
  // Forms of other sites must not decide anything here (CSRF).
  app.use(csrf({ origin: (origin, { req }) => origin === address.baseUrlFor(req.url) }))

  app.get('/', (context) => {
    const { req } = context
    const sectionOf = (queue: DeskQueue) => queueSection(
      queue,
      req,
      (limit, searchText) => queue.waiting({}, { limit }, searchText),
      item => itemCard(queue, item, req),
    )
    const sections = (ifAnytime: boolean) => desk.queues.filter(queue => !!queue.ifAnytime === ifAnytime).map(sectionOf)
    const pending = sections(false).filter(content => content)
    return context.html(deskPage(html`
<h2>等待处理</h2>
${pending.length ? pending : html`<p><small>暂无</small></p>`}
<h2>随时可用</h2>
${sections(true)}
${queueSection(outboxSection, req, (limit, recipient) => outbox.latest(limit, recipient), messageCard)}
<p><small>${[!postman.canDeliver({ by: 'sms' }) && '短信', postman.canDeliver({ by: 'email' }) ? '发往 .example 的邮件' : '邮件']
  .filter(Boolean)
  .join('和')}不会离开本机，在这里查看。</small></p>`))
  })

  app.get('/:queue/:id', (context) => {
    const { queue: title, id } = context.req.param()
    const [item] = desk.queues.find(queue => queue.title === title)?.waiting({ id: Number(id) }) ?? []
    const { name, rows } = orNotFound(item?.table)
    return context.body(asCsv(rows()), 200, {
      'content-type': 'text/csv; charset=utf-8',
      'content-disposition': `attachment; ${filenameParameter(`${name}.csv`)}`,
    })
  })

  app.post('/:queue/:id', async (context) => {
    const form = asStrings(await context.req.parseBody())
    const { choice, remark = '', read, ...answers } = form
    const title = context.req.param('queue')
    const queue = desk.queues.find(queue => queue.title === title)
    const id = Number(context.req.param('id'))
    if (!queue?.choices.includes(choice))
      throw new Refusal('没有这个选项，请刷新工作台后重试')
    // The item is missing if a colleague has decided on it meanwhile, or if the button was tapped twice.
    const item = queue.waiting({ id }).find(item => item.id === id)
    if (!item)
      throw new Refusal('这件事刚刚已经处理过了，这一次没有改动任何内容')
    const isRefused = refusalChoices.includes(choice) && queue.remark !== ''
    const reason = isRefused ? asSentence(remark) : remark
    try {
      refuseIf(!read || read === contentHash(item) ? undefined : '这件事刚刚有了变化，请看过最新的内容再决定，这一次没有改动任何内容')
      refuseIf(isRefused && !reason ? '请写明原因，对方会看到' : undefined)
      store.transaction(() => queue.decide(id, choice, reason, answers))
    }
    catch (fault) {
      if (!(fault instanceof Refusal))
        throw fault
      return context.html(errorPage(fault.message, itemCard(queue, item, context.req, form)), 400)
    }
    const decided = { saved: title, decided: `${item.title}：${choice}` }
    return context.redirect(deskPath(title, { ...sectionQuery(queue, context.req), ...decided }))
  })

  app.onError((fault, context) => {
    if (fault instanceof HTTPException)
      return context.html(errorPage(`请在 ${address.baseUrlFor(context.req.url)}/desk 操作，这一次没有改动任何内容`), fault.status)
    if (!(fault instanceof Refusal))
      throw fault
    return fault.code === 429
      ? context.text('密码错误次数过多，请稍后再试。', 429)
      : context.html(errorPage(fault.message), 400)
  })

  return app
}

/**
 * With DESK_PASSWORD set, that password is required. Without it, the desk only opens on this machine under a local
 * name, and never on a public server, where requests through a proxy may look local.
 */
async function mayEnter(context: Context, attempts: Attempts, isPublic: boolean) {
  const { req } = context
  if (!password)
    return !isPublic && isLocalRequest(context) && isLocalhost(new URL(req.url).hostname)
  const header = req.header('authorization')
  if (!header)
    return false
  const typed = Buffer.from(header.replace(/^Basic /, ''), 'base64').toString().replace(/^[^:]*:/, '')
  const [a, b] = [typed, password].map(text => createHash('sha256').update(text).digest())
  const guess = { caller: networkOf(context), target: 'desk', isStranger: false }
  return attempts.isRight(guess, () => timingSafeEqual(a, b))
}

import type { Context } from 'hono'
import type { Services } from './services'
import type { Queue } from './services/desk'
import type { Attempts } from './services/people/attempts'
import { createHash, timingSafeEqual } from 'node:crypto'
import { Hono } from 'hono'
import { csrf } from 'hono/csrf'
import { html } from 'hono/html'
import { HTTPException } from 'hono/http-exception'
import { isLocalRequest, networkOf } from './caller'
import { asRead, deskNotice, deskPage, deskPath, matter, part, placeIn, sentMessage } from './deskPage'
import { isLocalhost } from './localhost'
import { check, found, Refusal } from './refusals'
import { asSentence, refusals } from './services/desk'
import { fileNamed } from './web'

const password = process.env.DESK_PASSWORD ?? ''

/** Whoever calls because nothing has come is found by where it went. */
const sent = { title: '发件箱', ifAnytime: true, ifOpen: true, lookup: '收件的手机号或邮箱' }

const textsOf = (fields: object) =>
  Object.fromEntries(Object.entries(fields).map(([name, value]) => [name, String(value)]))

/**
 * As spreadsheets read it: in UTF-8 by the mark at its beginning, and no cell as a formula. Behind a tab a number stays
 * as it is, and doesn't become 2.02312E+11, nor does 2023E0015 become 2.023E+18.
 */
const asCell = (text: string) => text.replace(/^[=+\-@\t\r]/, '\'$&').replace(/^(?:0\d+|\d{12,}|\d+E\d+)$/i, '\t$&')
const asCsv = (rows: string[][]) =>
  `\uFEFF${rows.map(row => row.map(cell => `"${asCell(cell).replaceAll('"', '""')}"`).join(',')).join('\r\n')}`

/** The staff's page: messages that would have left this machine, and whatever waits for a person. */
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
  // A form of another site must not decide anything here.
  app.use(csrf({ origin: (origin, { req }) => origin === address.of(req.url) }))

  app.get('/', (context) => {
    const { req } = context
    const rowOf = (queue: Queue) =>
      part(queue, req, (limit, sought) => queue.waiting({}, { limit }, sought), one => matter(queue, one, req))
    const shown = (ifAnytime: boolean) => desk.queues.filter(queue => !!queue.ifAnytime === ifAnytime).map(rowOf)
    const busy = shown(false).filter(content => content)
    return context.html(deskPage(html`
<h2>等待处理</h2>
${busy.length ? busy : html`<p><small>暂无</small></p>`}
<h2>随时可用</h2>
${shown(true)}
${part(sent, req, (limit, to) => outbox.latest(limit, to), sentMessage)}
<p><small>${[!postman.takes({ by: 'sms' }) && '短信', postman.takes({ by: 'email' }) ? '发往 .example 的邮件' : '邮件']
  .filter(Boolean)
  .join('和')}不会离开本机，在这里查看。</small></p>`))
  })

  app.get('/:queue/:id', (context) => {
    const { queue: title, id } = context.req.param()
    const [matter] = desk.queues.find(one => one.title === title)?.waiting({ id: Number(id) }) ?? []
    const { name, rows } = found(matter?.table)
    return context.body(asCsv(rows()), 200, {
      'content-type': 'text/csv; charset=utf-8',
      'content-disposition': `attachment; ${fileNamed(`${name}.csv`)}`,
    })
  })

  app.post('/:queue/:id', async (context) => {
    const typed = textsOf(await context.req.parseBody())
    const { choice, remark = '', read, ...answers } = typed
    const title = context.req.param('queue')
    const queue = desk.queues.find(one => one.title === title)
    const id = Number(context.req.param('id'))
    if (!queue?.choices.includes(choice))
      throw new Refusal('没有这个选项，请刷新工作台后重试')
    // A colleague may have been faster, or a finger has tapped twice.
    const waiting = queue.waiting({ id }).find(matter => matter.id === id)
    if (!waiting)
      throw new Refusal('这件事刚刚已经处理过了，这一次没有改动任何内容')
    const isRefused = refusals.includes(choice) && queue.remark !== ''
    const said = isRefused ? asSentence(remark) : remark
    try {
      check(!read || read === asRead(waiting) ? undefined : '这件事刚刚有了变化，请看过最新的内容再决定，这一次没有改动任何内容')
      check(isRefused && !said ? '请写明原因，对方会看到' : undefined)
      store.transaction(() => queue.decide(id, choice, said, answers))
    }
    catch (fault) {
      if (!(fault instanceof Refusal))
        throw fault
      return context.html(deskNotice(fault.message, matter(queue, waiting, context.req, typed)), 400)
    }
    const decided = { saved: title, decided: `${waiting.title}：${choice}` }
    return context.redirect(deskPath(title, { ...placeIn(queue, context.req), ...decided }))
  })

  app.onError((fault, context) => {
    if (fault instanceof HTTPException)
      return context.html(deskNotice(`请在 ${address.of(context.req.url)}/desk 操作，这一次没有改动任何内容`), fault.status)
    if (!(fault instanceof Refusal))
      throw fault
    return fault.code === 429
      ? context.text('密码错误次数过多，请稍后再试。', 429)
      : context.html(deskNotice(fault.message), 400)
  })

  return app
}

/**
 * With DESK_PASSWORD whoever knows it; without one this machine alone, addressed by its own name. Where others come,
 * too, a proxy may look like this machine.
 */
async function mayEnter(context: Context, attempts: Attempts, othersCome: boolean) {
  const { req } = context
  if (!password)
    return !othersCome && isLocalRequest(context) && isLocalhost(new URL(req.url).hostname)
  const sent = req.header('authorization')
  if (!sent)
    return false
  const given = Buffer.from(sent.replace(/^Basic /, ''), 'base64').toString().replace(/^[^:]*:/, '')
  const [a, b] = [given, password].map(text => createHash('sha256').update(text).digest())
  const guess = { caller: networkOf(context), at: 'desk', isStranger: false }
  return attempts.isRight(guess, () => timingSafeEqual(a, b))
}

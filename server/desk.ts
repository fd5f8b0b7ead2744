import type { Context, HonoRequest } from 'hono'
import type { Services } from './services'
import type { Message } from './services/outbox'
import type { Attempts } from './services/people/attempts'
import { createHash, timingSafeEqual } from 'node:crypto'
import { cleanHtml } from '@domain/richText'
import { Hono } from 'hono'
import { csrf } from 'hono/csrf'
import { html, raw } from 'hono/html'
import { addressOf, isFromHere } from './caller'
import { Refusal } from './refusals'
import { isThisMachine } from './thisMachine'

const password = process.env.DESK_PASSWORD ?? ''

/** A text whose paths can be followed. */
const linked = (text: string) => text.split(/(\/(?:pages|file)\/\S+)/).map((piece, index) => index % 2 ? html`<a href="${piece}">${piece}</a>` : piece)

const journeys = { waiting: '等待发送', handed: '正在发送', sent: '邮件服务器已接收', returned: '没有送达', unsure: '没有确认，可能没有送达' }
/** How far a mail has come that leaves this machine. */
const journeyOf = ({ journey, trouble, tries }: Message) =>
  journey && html`<p><small>${journeys[journey]}${tries && ` · 试过${tries}次`}${trouble && ` · ${trouble}`}</small></p>`

/** A message as its receiver gets it. */
const letter = ({ to, subject, text, ifHtml, replyTo, gmtCreate, attachments }: Message) => html`
<small>${gmtCreate} · 发给 ${to}${replyTo && ` · 回复至 ${replyTo}`}</small>${subject && html`<br><strong>${subject}</strong>`}
${ifHtml ? html`<div>${raw(cleanHtml(text))}</div>` : html`<pre>${linked(text)}</pre>`}
${attachments.map(({ name, url }) => html`<a href="/file/images/${url}?name=${encodeURIComponent(name)}">${name}</a> `)}`

const inputs = { text: 'text', moment: 'datetime-local' }
const field = ([name, kind]: [string, keyof typeof inputs | string[]]) => html`<label>${name} ${typeof kind === 'string'
  ? html`<input type="${inputs[kind]}" name="${name}">`
  : html`<select name="${name}">${kind.map(word => html`<option>${word}</option>`)}</select>`}</label> `

const pageSize = 30
/** One page of what stands below a title, and the way to its neighbours. The address names each page by the title. */
type First<Entry> = (limit: number) => Entry[]
function part<Entry>(title: string, req: HonoRequest, first: First<Entry>, show: (entry: Entry) => unknown) {
  const page = Math.max(Math.trunc(Number(req.query(title))) || 1, 1)
  const entries = first(page * pageSize + 1)
  const name = encodeURIComponent(title)
  const link = (to: number, text: string) => html`<a href="/desk?${name}=${to}#${name}">${text}</a> `
  return html`${entries.slice((page - 1) * pageSize, page * pageSize).map(show)}
${entries.length ? '' : html`<p><small>暂无</small></p>`}
${page > 1 ? link(page - 1, '上一页') : ''}${entries.length > page * pageSize ? link(page + 1, '下一页') : ''}`
}

const textsOf = (fields: object) =>
  Object.fromEntries(Object.entries(fields).map(([name, value]) => [name, String(value)]))

/** The staff's page: messages that would have left this machine, and whatever waits for a person. */
export function deskPages({ attempts, desk, outbox, postman, store }: Services) {
  const app = new Hono()

  app.use(async (context, next) => {
    if (!await mayEnter(context, attempts))
      return context.text('只能在本机直接打开；在其他设备上，或经过代理时，需要设置 DESK_PASSWORD。', 401, { 'www-authenticate': 'Basic realm="desk", charset="UTF-8"' })
    await next()
  })
  // A form of another site must not decide anything here.
  app.use(csrf())

  app.get('/', context => context.html(html`<!doctype html>
<html lang="zh-CN">
<meta charset="utf-8"><meta name="viewport" content="width=device-width,initial-scale=1"><title>工作台</title>
<style>
body{font:15px/1.6 system-ui,sans-serif;max-width:720px;margin:0 auto;padding:16px;color:#1f2329;background:#f6f7f9}
article{background:#fff;border-radius:12px;padding:12px 16px;margin:12px 0}pre{white-space:pre-wrap;font:inherit;margin:4px 0}
small{color:#8e949d}button{margin:3px 0;padding:6px 14px;border:1px solid #f75a45;border-radius:99px;background:#fff;color:#d8402c}
input,select{padding:6px 10px;border:1px solid #ddd;border-radius:8px;margin:3px 8px 3px 0;font:inherit}summary{color:#d8402c;cursor:pointer}a{color:#d8402c}
</style>
<h1>工作台</h1>
${desk.queues.map(queue => html`<h2 id="${queue.title}">${queue.title}</h2>
${part(queue.title, context.req, limit => queue.waiting({}, { limit }), ({ id, title, details, mail }) => html`<article><strong>${title}</strong><pre>${linked(details)}</pre>
${mail && html`<details><summary>查看邮件</summary>${letter(mail)}</details>`}
<form method="post" action="/desk/${encodeURIComponent(queue.title)}/${id}${new URL(context.req.url).search}">${Object.entries(queue.asks ?? {}).map(field)}<input name="remark" placeholder="备注（可不填）">
${queue.choices.map(choice => html`<button name="choice" value="${choice}">${choice}</button> `)}</form></article>`)}`)}
<h2 id="发件箱">发件箱</h2>
<p><small>${postman.isOn ? '短信和发往 .example 的邮件不会离开本机；其他邮件由邮件服务器送出。' : '短信和邮件不会离开本机，都在这里查看。'}</small></p>
${part('发件箱', context.req, limit => outbox.latest(limit), message => html`<article>${letter(message)}${journeyOf(message)}</article>`)}
</html>`))

  app.post('/:queue/:id', async (context) => {
    const { choice, remark, ...answers } = await context.req.parseBody()
    const queue = desk.queues.find(({ title }) => title === context.req.param('queue'))
    const id = Number(context.req.param('id'))
    if (!queue?.choices.includes(String(choice)))
      return context.text('没有这个选项，请刷新工作台后重试', 400)
    // Whoever taps twice decides once.
    if (queue.waiting({ id }).some(matter => matter.id === id))
      store.transaction(() => queue.decide(id, String(choice), String(remark ?? ''), textsOf(answers)))
    return context.redirect(`/desk${new URL(context.req.url).search}`)
  })

  app.onError((fault, context) => {
    if (!(fault instanceof Refusal))
      throw fault
    return fault.code === 429 ? context.text('密码错误次数过多，请稍后再试。', 429) : context.text(fault.message, 400)
  })

  return app
}

/** With DESK_PASSWORD whoever knows it; without one this machine alone, addressed by its own name. */
async function mayEnter(context: Context, attempts: Attempts) {
  const { req } = context
  if (!password)
    return isFromHere(context) && isThisMachine(new URL(req.url).hostname)
  const sent = req.header('authorization')
  if (!sent)
    return false
  const given = Buffer.from(sent.replace(/^Basic /, ''), 'base64').toString().replace(/^[^:]*:/, '')
  const [a, b] = [given, password].map(text => createHash('sha256').update(text).digest())
  return attempts.isRight({ caller: addressOf(context), at: 'desk', isStranger: false }, () => timingSafeEqual(a, b))
}

import type { HonoRequest } from 'hono'
import type { DeskItem, Queue } from './services/desk'
import type { Message } from './services/outbox'
import { createHash } from 'node:crypto'
import { cleanHtml } from '@domain/richText'
import { plainContact } from '@domain/validators'
import { html, raw } from 'hono/html'
import { refundQueue, refusals } from './services/desk'

const style = `
body{font:16px/1.6 system-ui,sans-serif;max-width:720px;margin:0 auto;padding:16px;color:#1f2329;background:#f6f7f9}
article{background:#fff;border-radius:12px;padding:12px 16px;margin:12px 0;overflow-wrap:anywhere}
pre{white-space:pre-wrap;font:inherit;margin:4px 0}article img,article table{max-width:100%}pre img{max-height:240px;vertical-align:top}
small{color:#6b7280}a,summary{color:#c93a27}label{display:inline-block}summary{cursor:pointer;padding:10px 0}
button,input,select,form summary{box-sizing:border-box;min-height:44px;font:inherit;margin:4px 8px 4px 0}
button,form summary{padding:0 16px;border:1px solid #f75a45;border-radius:99px;background:#fff;color:#c93a27}
form details{display:inline-block;vertical-align:top}form summary{display:inline-block;line-height:42px}
input,select{max-width:100%;padding:0 10px;border:1px solid #8e949d;border-radius:8px}input[name=remark]{display:block;width:100%}
[role=status]{color:#12734c}[role=alert]{color:#c93a27}
.part{border-bottom:1px solid #e3e5e8}.part>summary{padding:12px 0;color:inherit;font-weight:600}.part>summary b{color:#c93a27}
.part[open]>summary{position:sticky;top:0;background:#f6f7f9}
.find{display:flex}.find input{flex:1;min-width:0}.find button{margin-right:0;white-space:nowrap}
h2{font-size:18px;margin:28px 0 4px}`

export const deskPage = (content: unknown) => html`<!doctype html>
<html lang="zh-CN">
<meta charset="utf-8"><meta name="viewport" content="width=device-width,initial-scale=1"><title>工作台</title>
<style>${raw(style)}</style>
<h1>工作台</h1>
${content}
</html>`

/** Why something wasn't done, and what was to be decided, as it was filled in. */
export const deskNotice = (text: string, again: unknown = '') =>
  deskPage(html`<p role="alert">${text}</p>${again}<p><a href="/desk">回到工作台</a></p>`)

export const deskPath = (title: string, query: Record<string, string>) =>
  `/desk?${new URLSearchParams(query)}#${encodeURIComponent(title)}`

/** The number of an order leads to its refund. */
const pathOf = (piece: string) =>
  piece.startsWith('订单编号') ? deskPath(refundQueue.title, { [refundQueue.lookup]: piece.slice(4) }) : piece
/** What a path leads to, for those who don't read paths. */
function shownPath(piece: string) {
  if (/^\/.+\.(?:png|jpe?g|webp|gif|svg)$/i.test(piece))
    return html`<img src="${piece}" alt="打开图片" loading="lazy">`
  return piece.startsWith('/pages') ? '打开页面' : piece.startsWith('/file') ? '打开文件' : piece
}
/** A text whose paths can be followed. What its writer has typed opens beside the desk, and isn't told of it. */
const linked = (text: string, shown: (piece: string) => unknown = piece => piece) =>
  text.split(/(https?:\/\/[\x21-\x7E]+|\/(?:pages|file)\/\S+|订单编号\d+)/).map((piece, index) =>
    index % 2
      ? html`<a href="${pathOf(piece)}"${piece.startsWith('订单编号') ? '' : raw(' target="_blank" rel="noreferrer"')}>${shown(piece)}</a>`
      : piece)

const journeys = { waiting: '等待发送', handed: '正在发送', sent: '已发出', returned: '没有送达', unsure: '没有确认，可能没有送达' }
/** How far a message has come that leaves this machine. */
const journeyOf = ({ journey, trouble, tries }: Message) =>
  journey && html`<p><small>${journeys[journey]}${tries && ` · 试过${tries}次`}${trouble && ` · ${trouble}`}</small></p>`

/** A message as its receiver gets it. */
const letter = ({ to, subject, text, ifHtml, replyTo, gmtCreate, attachments }: Message) => html`
<small>${gmtCreate} · 发给 ${to}${replyTo && ` · 回复至 ${replyTo}`}</small>${subject && html`<br><strong>${subject}</strong>`}
${ifHtml ? html`<div>${raw(cleanHtml(text))}</div>` : html`<pre>${linked(text)}</pre>`}
${attachments.map(({ name, url }) => html`<a href="/file/images/${url}?name=${encodeURIComponent(name)}" target="_blank" rel="noreferrer">${name}</a> `)}`

/** Codes and users' letters that have left are none of the staff's business. What hasn't come they can read out. */
export function sentMessage(message: Message) {
  const { journey, patience, userId } = message
  const isPrivate = journey === 'sent' && (patience || userId)
  const seen = isPrivate ? { ...message, subject: '', text: '', attachments: [] } : message
  return html`<article>${letter(seen)}${journeyOf(message)}</article>`
}

const inputs = { text: 'text', moment: 'datetime-local' }
const field = (name: string, kind: keyof typeof inputs | string[], typed = '') => html`<label>${name} ${
  typeof kind === 'string'
    ? html`<input type="${inputs[kind]}" name="${name}" value="${typed}">`
    : html`<select name="${name}">${
      kind.map(word => html`<option${word === typed ? raw(' selected') : ''}>${word}</option>`)}</select>`}</label> `

function button(choice: string, { ifFinal, remark }: Queue) {
  const needsReason = refusals.includes(choice) && remark !== ''
  const ready = html`<button name="choice" value="${choice}"${needsReason ? '' : raw(' formnovalidate')}>${
    ifFinal ? `确定${choice}` : choice}</button>`
  return ifFinal ? html`<details><summary>${choice}</summary>不能撤回。${ready}</details>` : ready
}

interface Part extends Pick<Queue, 'title' | 'ifAnytime' | 'lookup'> { ifOpen?: boolean }

/** What the address says of one part: its page by its title, and what was looked up in it. */
export const placeIn = ({ title, lookup = title }: Part, req: HonoRequest) =>
  Object.fromEntries([title, lookup].flatMap(name => name in req.query() ? [[name, req.query(name)!]] : []))

/** By this a decision says what its maker has read. */
export const asRead = ({ title, details }: DeskItem) =>
  createHash('sha256').update(title + details).digest('base64url').slice(0, 12)

/** Enter in a field would choose the first button, unasked: this one comes before it, and does nothing. */
const noEnter = html`<button disabled hidden></button>`

/** Something that waits, and how it is decided; `typed` is what was filled in before. */
export function matter(queue: Queue, about: DeskItem, req: HonoRequest, typed: Record<string, string> = {}) {
  const { id, title, details, beside, isOver, mail, table } = about
  const { asks = {}, choices, remark } = queue
  const mayRefuse = choices.some(choice => refusals.includes(choice))
  const hint = remark ?? `${mayRefuse ? '说明，不同意时必填' : '说明，可不填'}，对方会看到`
  const place = new URLSearchParams(placeIn(queue, req))
  return html`<article><strong>${title}</strong><pre>${linked([details, beside].filter(Boolean).join('\n'), shownPath)}</pre>
${table && html`<p><a href="/desk/${encodeURIComponent(queue.title)}/${id}" download>下载${table.name}</a></p>`}
${mail && html`${journeyOf(mail)}<details><summary>查看邮件</summary>${letter(mail)}</details>`}
${!isOver && html`<form method="post" action="/desk/${encodeURIComponent(queue.title)}/${id}?${place}">
<input type="hidden" name="read" value="${asRead(about)}">
${(queue.ifFinal || choices.length > 1) && noEnter}
${Object.entries(asks).map(([name, kind]) => field(name, kind, typed[name]))}
${hint && html`<input name="remark" value="${typed.remark ?? ''}" placeholder="${hint}" aria-label="${hint}"${mayRefuse ? raw(' required') : ''}>`}
${choices.map(choice => button(choice, queue))}
</form>`}</article>`
}

const pageSize = 30

/**
 * A row with a title and a number, below which its entries stand: one page of them, the way to its neighbours, and a
 * field to look others up. Where nothing waits there is no row.
 */
export function part<Entry>(
  { ifOpen, ...about }: Part,
  req: HonoRequest,
  first: (limit: number, sought: string) => Entry[],
  show: (entry: Entry) => unknown,
) {
  const { title, ifAnytime, lookup = '' } = about
  const { saved, decided } = req.query()
  const place = placeIn(about, req)
  const isHere = saved === title || Object.keys(place).length > 0
  // Phones show and copy +86 138 0000 0000.
  const find = plainContact(place[lookup]?.trim() ?? '')
  const wanted = Math.max(Math.trunc(Number(place[title])) || 1, 1)
  const entries = first(wanted * pageSize + 1, find)
  if (!entries.length && !ifAnytime && !isHere)
    return ''
  // The last one of a page may just have been decided.
  const page = Math.min(wanted, Math.ceil(entries.length / pageSize) || 1)
  const isMore = entries.length > page * pageSize
  const count = isMore ? `${page * pageSize}+` : entries.length
  const link = (to: number, text: string) => html`<a href="${deskPath(title, { ...place, [title]: String(to) })}">${text}</a> `
  return html`<details class="part" id="${title}"${isHere || ifOpen ? raw(' open') : ''}>
<summary>${title}${ifAnytime ? '' : html` <b>${count}</b>`}</summary>
${saved === title && html`<p role="status">已保存。${decided}</p>`}
${lookup && html`<form class="find" action="/desk#${title}"><input name="${lookup}" value="${find}" placeholder="${lookup}" aria-label="${lookup}"><button>查找</button></form>`}
${entries.slice((page - 1) * pageSize, page * pageSize).map(show)}
${entries.length || (lookup && (!find || saved === title)) ? '' : html`<p><small>${find ? `没有找到“${find}”` : '暂无'}</small></p>`}
${page > 1 ? link(page - 1, '上一页') : ''}${isMore ? link(page + 1, '下一页') : ''}</details>`
}

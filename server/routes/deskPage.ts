import type { HonoRequest } from 'hono'
import type { DeskItem, DeskQueue } from '../services/desk'
import type { Message } from '../services/outbox'
import { createHash } from 'node:crypto'
import { cleanHtml } from '@domain/richText'
import { normalizeContact } from '@domain/validators'
import { html, raw } from 'hono/html'
import { refundQueue, refusalChoices } from '../services/desk'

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

/** Says why a decision wasn't saved, and shows its form again as it was filled in. */
export const errorPage = (text: string, form: unknown = '') =>
  deskPage(html`<p role="alert">${text}</p>${form}<p><a href="/desk">回到工作台</a></p>`)

export const deskPath = (title: string, query: Record<string, string>) =>
  `/desk?${new URLSearchParams(query)}#${encodeURIComponent(title)}`

/** An order number links to the order's refund. */
const addressOf = (piece: string) =>
  piece.startsWith('订单编号') ? deskPath(refundQueue.title, { [refundQueue.lookup]: piece.slice(4) }) : piece
/** The text of a link: a description in place of a path, or the picture that the path leads to. */
function linkText(piece: string) {
  if (/^\/.+\.(?:png|jpe?g|webp|gif|svg)$/i.test(piece))
    return html`<img src="${piece}" alt="打开图片" loading="lazy">`
  return piece.startsWith('/pages') ? '打开页面' : piece.startsWith('/file') ? '打开文件' : piece
}
/**
 * A text with its paths and addresses as links. They open in a new tab without a referrer, as users may have typed
 * them.
 */
const linked = (text: string, textOf: (piece: string) => unknown = piece => piece) =>
  text.split(/(https?:\/\/[\x21-\x7E]+|\/(?:pages|file)\/\S+|订单编号\d+)/).map((piece, index) =>
    index % 2
      ? html`<a href="${addressOf(piece)}"${piece.startsWith('订单编号') ? '' : raw(' target="_blank" rel="noreferrer"')}>${textOf(piece)}</a>`
      : piece)

const deliveryStates = { waiting: '等待发送', handed: '正在发送', sent: '已发出', returned: '没有送达', unsure: '没有确认，可能没有送达' }
/** The delivery state of a message that is sent to a real server. */
const deliveryStateOf = ({ journey, trouble, tries }: Message) =>
  journey && html`<p><small>${deliveryStates[journey]}${tries && ` · 试过${tries}次`}${trouble && ` · ${trouble}`}</small></p>`

/** A message as its recipient sees it. */
const messageContent = ({ to, subject, text, ifHtml, replyTo, gmtCreate, attachments }: Message) => html`
<small>${gmtCreate} · 发给 ${to}${replyTo && ` · 回复至 ${replyTo}`}</small>${subject && html`<br><strong>${subject}</strong>`}
${ifHtml ? html`<div>${raw(cleanHtml(text))}</div>` : html`<pre>${linked(text)}</pre>`}
${attachments.map(({ name, url }) => html`<a href="/file/images/${url}?name=${encodeURIComponent(name)}" target="_blank" rel="noreferrer">${name}</a> `)}`

/**
 * A message in the outbox. Hides the text of delivered verification codes and of users' own mails, which are private.
 * The staff can see undelivered codes, and tell them to users who call.
 */
export function messageCard(message: Message) {
  const { journey, patience, userId } = message
  const isPrivate = journey === 'sent' && (patience || userId)
  const shown = isPrivate ? { ...message, subject: '', text: '', attachments: [] } : message
  return html`<article>${messageContent(shown)}${deliveryStateOf(message)}</article>`
}

const inputTypes = { text: 'text', moment: 'datetime-local' }
const field = (name: string, kind: keyof typeof inputTypes | string[], value = '') => html`<label>${name} ${
  typeof kind === 'string'
    ? html`<input type="${inputTypes[kind]}" name="${name}" value="${value}">`
    : html`<select name="${name}">${
      kind.map(word => html`<option${word === value ? raw(' selected') : ''}>${word}</option>`)}</select>`}</label> `

function button(choice: string, { ifFinal, remark }: DeskQueue) {
  const needsReason = refusalChoices.includes(choice) && remark !== ''
  const submit = html`<button name="choice" value="${choice}"${needsReason ? '' : raw(' formnovalidate')}>${
    ifFinal ? `确定${choice}` : choice}</button>`
  return ifFinal ? html`<details><summary>${choice}</summary>不能撤回。${submit}</details>` : submit
}

interface Section extends Pick<DeskQueue, 'title' | 'ifAnytime' | 'lookup'> { ifOpen?: boolean }

/** The query parameters of a section: its page number under its title, and its search text. */
export const sectionQuery = ({ title, lookup = title }: Section, req: HonoRequest) =>
  Object.fromEntries([title, lookup].flatMap(name => name in req.query() ? [[name, req.query(name)!]] : []))

/** A hash of the shown text. A decision sends it back, which shows whether the item has changed meanwhile. */
export const contentHash = ({ title, details }: DeskItem) =>
  createHash('sha256').update(title + details).digest('base64url').slice(0, 12)

/** Pressing Enter would submit the form's first button. This disabled one comes first, so that nothing happens. */
const enterBlocker = html`<button disabled hidden></button>`

/** An item that waits for a decision, with its form. `typed` is what was filled in before an error. */
export function itemCard(queue: DeskQueue, item: DeskItem, req: HonoRequest, typed: Record<string, string> = {}) {
  const { id, title, details, context, isReadOnly, mail, table } = item
  const { inputs = {}, choices, remark } = queue
  const mayRefuse = choices.some(choice => refusalChoices.includes(choice))
  const hint = remark ?? `${mayRefuse ? '说明，不同意时必填' : '说明，可不填'}，对方会看到`
  const query = new URLSearchParams(sectionQuery(queue, req))
  return html`<article><strong>${title}</strong><pre>${linked([details, context].filter(Boolean).join('\n'), linkText)}</pre>
${table && html`<p><a href="/desk/${encodeURIComponent(queue.title)}/${id}" download>下载${table.name}</a></p>`}
${mail && html`${deliveryStateOf(mail)}<details><summary>查看邮件</summary>${messageContent(mail)}</details>`}
${!isReadOnly && html`<form method="post" action="/desk/${encodeURIComponent(queue.title)}/${id}?${query}">
<input type="hidden" name="read" value="${contentHash(item)}">
${(queue.ifFinal || choices.length > 1) && enterBlocker}
${Object.entries(inputs).map(([name, kind]) => field(name, kind, typed[name]))}
${hint && html`<input name="remark" value="${typed.remark ?? ''}" placeholder="${hint}" aria-label="${hint}"${mayRefuse ? raw(' required') : ''}>`}
${choices.map(choice => button(choice, queue))}
</form>`}</article>`
}

const pageSize = 30

/**
 * A collapsible section with one page of its entries, links to the neighbouring pages, and a search field. An empty
 * section is left out.
 */
export function queueSection<Entry>(
  { ifOpen, ...section }: Section,
  req: HonoRequest,
  load: (limit: number, searchText: string) => Entry[],
  show: (entry: Entry) => unknown,
) {
  const { title, ifAnytime, lookup = '' } = section
  const { saved, decided } = req.query()
  const query = sectionQuery(section, req)
  const isActive = saved === title || Object.keys(query).length > 0
  // Staff paste numbers as phones show them: +86 138 0000 0000.
  const searchText = normalizeContact(query[lookup]?.trim() ?? '')
  const requestedPage = Math.max(Math.trunc(Number(query[title])) || 1, 1)
  const entries = load(requestedPage * pageSize + 1, searchText)
  if (!entries.length && !ifAnytime && !isActive)
    return ''
  // The only entry of the last page may have been decided just now.
  const page = Math.min(requestedPage, Math.ceil(entries.length / pageSize) || 1)
  const isMore = entries.length > page * pageSize
  const count = isMore ? `${page * pageSize}+` : entries.length
  const link = (to: number, text: string) => html`<a href="${deskPath(title, { ...query, [title]: String(to) })}">${text}</a> `
  return html`<details class="part" id="${title}"${isActive || ifOpen ? raw(' open') : ''}>
<summary>${title}${ifAnytime ? '' : html` <b>${count}</b>`}</summary>
${saved === title && html`<p role="status">已保存。${decided}</p>`}
${lookup && html`<form class="find" action="/desk#${title}"><input name="${lookup}" value="${searchText}" placeholder="${lookup}" aria-label="${lookup}"><button>查找</button></form>`}
${entries.slice((page - 1) * pageSize, page * pageSize).map(show)}
${entries.length || (lookup && (!searchText || saved === title)) ? '' : html`<p><small>${searchText ? `没有找到“${searchText}”` : '暂无'}</small></p>`}
${page > 1 ? link(page - 1, '上一页') : ''}${isMore ? link(page + 1, '下一页') : ''}</details>`
}

/*
 * Builds the HTML that a tester sees in place of the pages of Alipay and WeChat. `page` supplies
 * the common layout, and the exported functions fill it with a notice, a payment, a list of codes
 * or a choice of users. Hono's `html` escapes each inserted text, so a subject with `<` is shown
 * as written, while `raw` marks the parts that must stay unchanged. Choices go back to the server
 * through plain forms and links. `messagePage` does without the layout, because it only hands a
 * result to the surrounding window.
 */
import type { Charge } from './charges'
import type { Person } from './wechatUsers'
import { html, raw } from 'hono/html'

type Name = '支付宝' | '微信支付' | '微信'
/**
 * Must have an entry for each `Name`, as `page` looks up the colour by the name in its title.
 */
const colours = { 支付宝: '#1268d6', 微信支付: '#067d41', 微信: '#067d41' }

/**
 * `--colour` isn't set here but in `page`, so that one style serves all names.
 */
const style = `
body{font:16px/1.6 'Noto Sans SC',system-ui,sans-serif;max-width:480px;margin:0 auto;padding:16px;color:#1f2329;background:#f6f7f9;text-align:center}
main{background:#fff;border-radius:12px;padding:24px 16px;overflow-wrap:anywhere}
h1{margin:0;font-size:18px}b{display:block;font-size:36px}small{color:#5f6672}
button,input,.button{box-sizing:border-box;display:block;width:100%;margin:12px 0 0;padding:10px 12px;border:1px solid #8e949d;border-radius:8px;background:#fff;color:inherit;font:inherit;text-decoration:none}
.main{border-color:var(--colour);background:var(--colour);color:#fff}`

/**
 * The style is inserted with `raw`, because escaping would turn the quotes around the font's name
 * into entities, which a browser doesn't decode inside `<style>`.
 */
const page = (name: Name, content: unknown) => html`<!doctype html>
<html lang="zh-CN">
<meta charset="utf-8"><meta name="viewport" content="width=device-width,initial-scale=1"><title>${name}</title>
<link rel="icon" href="data:,"><link rel="stylesheet" href="/fonts/400.css"><style>:root{--colour:${colours[name]}}${raw(style)}</style>
<main>${content}</main>
</html>`

export const noticePage = (name: Name, title: string, text = '') => page(name, html`<h1>${title}</h1><p>${text}</p>`)

interface Payment {
  name: Name
  charge: Charge
  /** The URL that receives the payment with these values. */
  action: string
  /**
   * Sent as hidden fields of the form. They come back unchanged with the payment, so the receiver
   * can tell from them which charge is meant.
   */
  values: Record<string, string>
  /** The link of the button 取消. By default, the button leads to the previous page. */
  quit?: string
}

/** In a frame, as WeChat shows it, this page must not add entries to the browser's history. */
const keepHistory = raw(`<script>
if (parent !== window) {
  document.querySelector('a').onclick = ({ target }) => (location.replace(target.href), false)
  document.querySelector('form').onsubmit = ({ target }) => {
    fetch(target.action, { method: 'POST', body: new URLSearchParams(new FormData(target)) })
      .then(answer => answer.text()).then(page => document.write(page))
    return false
  }
}</script>`)

/**
 * The amount is in fen, so 1999 is shown as ¥19.99. `keepHistory` must come last, since its script
 * looks for the link and the form as soon as it runs and would not find elements that follow it.
 */
export const payPage = ({ name, charge, action, values, quit }: Payment) => page(name, html`
<h1>${name}</h1>
<p>${charge.subject}<b>¥${(charge.amount / 100).toFixed(2)}</b><small>${charge.number}</small></p>
<form method="post" action="${action}">${Object.entries(values).map(([name, value]) => html`
<input type="hidden" name="${name}" value="${value}">`)}
<button class="main">付款</button></form>
${quit ? html`<a class="button" href="${quit}">取消</a>` : html`<button onclick="history.back()">取消</button>`}${keepHistory}`)

/** Simulates scanning a QR code from another screen. */
export const scanPage = (waiting: { code: string, charge: Charge }[]) => page('微信支付', html`
<h1>扫一扫</h1>
${waiting.map(({ code, charge }) => html`
<a class="button" href="?code=${encodeURIComponent(code)}">${charge.subject} ¥${(charge.amount / 100).toFixed(2)}</a>`)}
<form><input name="code" placeholder="或填写二维码的内容" aria-label="二维码的内容"><button class="main">识别</button></form>`)

/** Lets the tester choose a WeChat user. */
export const allowPage = (people: Person[]) => page('微信', html`
<h1>网页申请获取你的昵称、头像</h1>
<form method="post">${people.map(({ openid, nickname }) => html`
<button class="main" name="openid" value="${openid}">${nickname}</button>`)}
<button name="openid" value="none">拒绝</button></form>
<script>if (location.hash !== '#wechat_redirect') document.querySelector('main').textContent = '链接有误：缺少#wechat_redirect'</script>`)

/** Sends a result to the page that contains this frame. */
export const messagePage = (answer: string) =>
  html`<!doctype html><script>parent.postMessage(${raw(JSON.stringify(answer))}, '*')</script>`

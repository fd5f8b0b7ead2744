/*
 * Serves the pages on which a user pays a charge, and settles it through the `payable` and `pay`
 * of `wechatPay`. The H5 link, a scanned code and the bridge each check what is particular to
 * them, then lead to the same page, whose form is posted to `/wechat/pay`. No charge is kept here:
 * the id from the order travels with the form and is looked up again when it arrives. `payAddress`
 * does the same without a page.
 */
import type { Context } from 'hono'
import type { GatewayContext } from './context'
import type { account } from './officialAccount'
import type { wechatPay } from './wechatPay'
import { Buffer } from 'node:buffer'
import { verify } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { Hono } from 'hono'
import { isWechat } from './context'
import { appId, personHere } from './officialAccount'
import { messagePage, noticePage, payPage, scanPage } from './pages'

const bridge = readFileSync('scripts/gateways/bridge.js', 'utf8')
const codePrefix = 'weixin://wxpay/bizpayurl?pr='
const hostOf = (address: string) => URL.canParse(address) ? new URL(address).host : ''

/** The payment pages of WeChat: for browsers on phones, for QR codes, and inside WeChat. */
export function wechatCashier(
  { url, keys }: GatewayContext,
  { pay, payable, codes }: ReturnType<typeof wechatPay>,
  { isSigned }: ReturnType<typeof account>,
) {
  const app = new Hono()
  const refuse = (context: Context, title: string, text?: string) => context.html(noticePage('微信支付', title, text), 400)

  // `quit` is split off for the page itself; the other values join `id` as what `/wechat/pay`
  // later reads, such as `next` or `isInside`.
  function show(context: Context, id: string, { quit, ...values }: Record<'quit', string> & Record<string, string>) {
    const charge = payable(id)
    return typeof charge === 'string'
      ? refuse(context, charge)
      : context.html(payPage({ name: '微信支付', charge, action: '/wechat/pay', values: { id, ...values }, quit }))
  }

  app.get('/cgi-bin/mmpayweb-bin/checkmweb', (context) => {
    const { prepay_id: id = '', redirect_url: next = '' } = context.req.query()
    const from = context.req.header('Referer') ?? ''
    if (isWechat(context))
      return refuse(context, '请在微信外打开订单，进行支付')
    if (!from)
      return refuse(context, '商家参数格式有误，请联系商家解决', '打开这里的页面没有带上Referer，它的Referrer-Policy至少要允许域名。')
    // `host` includes the port, so pages on ports 8080 and 5173 of one machine don't match.
    // Without a `redirect_url`, there is nothing to compare.
    if (next && hostOf(next) !== hostOf(from))
      return refuse(context, '商家存在未配置的参数，请联系商家解决', `redirect_url的域名应与Referer的一致：${hostOf(from)}`)
    return show(context, id, { next, quit: next })
  })

  app.get('/scan', (context) => {
    const code = context.req.query('code')
    if (!code)
      return context.html(scanPage(codes().map(([id, { charge }]) => ({ code: `${codePrefix}${id}`, charge }))))
    return code.startsWith(codePrefix) ? show(context, code.slice(codePrefix.length), { quit: '/scan' }) : refuse(context, '无法识别', code)
  })

  app.post('/wechat/pay', async (context) => {
    const { id, next, isInside } = Object.fromEntries(new URLSearchParams(await context.req.text()))
    // The page may have been open for long, so the charge is checked again: it may have been paid,
    // closed or ended since.
    const charge = payable(id)
    if (typeof charge === 'string')
      return refuse(context, charge)
    pay(charge, personHere(context))
    if (isInside)
      return context.html(messagePage('ok'))
    return next ? context.redirect(next) : context.html(noticePage('微信支付', '支付成功'))
  })

  app.get('/bridge.js', ({ body }) => body(
    `((gateways) => {\n${bridge}})(${JSON.stringify(url)})\n`,
    200,
    { 'Content-Type': 'text/javascript; charset=utf-8', 'Access-Control-Allow-Origin': '*' },
  ))

  app.get('/bridge/config', ({ req, html }) => html(messagePage(isSigned(req.query()) ? 'ok' : 'invalid signature')))

  app.get('/bridge/pay', (context) => {
    const { appId: id, timeStamp, nonceStr, package: prepay = '', signType, paySign = '' } = context.req.query()
    // The merchant signs these four values in this order, each followed by a line break, so
    // `prepay_id=` belongs to the signed text. It is only cut off, as the first ten characters, to
    // look up the charge.
    const text = `${id}\n${timeStamp}\n${nonceStr}\n${prepay}\n`
    const isValid = id === appId && signType === 'RSA' && /^\d{10}$/.test(timeStamp) && prepay.startsWith('prepay_id=')
      && verify('sha256', Buffer.from(text), keys.merchant, Buffer.from(paySign, 'base64'))
    const charge = isValid ? payable(prepay.slice(10)) : '支付验证签名失败'
    if (typeof charge === 'string')
      return context.html(messagePage(`fail_${charge}`))
    // If no person is known here, the buyer is compared with itself, which lets the payment
    // continue.
    return charge.buyer !== (personHere(context) ?? charge.buyer)
      ? context.html(messagePage('fail_下单账号与支付账号不一致，请核实后再支付'))
      : show(context, prepay.slice(10), { isInside: 'yes', quit: '/bridge/cancelled' })
  })
  app.get('/bridge/cancelled', ({ html }) => html(messagePage('cancel')))

  return {
    app,
    /** Pays a charge by its H5 page, its QR code or its `prepay_id`. */
    payAddress(address: string) {
      // The id is found by the name before it, and ends before the next `&`. An address without
      // such a name is looked up as an empty id.
      const charge = payable(/\b(?:prepay_id|pr)=([\w-]+)/.exec(address)?.[1] ?? '')
      if (typeof charge === 'string')
        throw new Error(charge)
      pay(charge)
    },
  }
}

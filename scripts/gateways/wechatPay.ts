/*
 * Simulates the merchant API of WeChat Pay, with signed JSON in both directions. An order becomes
 * a charge in the shared `charges`, and gets a temporary id in `prepaid`, by which the payment
 * pages find it through `payable`. `pay` then marks the charge as paid and hands an encrypted
 * notification to `notifications`. Requests that break a rule throw `Refused`, which the wrapper
 * `on` turns into an error reply, so the functions for orders and refunds return nothing but
 * successful answers.
 */
import type { Context } from 'hono'
import type { Charge, Refund } from './charges'
import type { GatewayContext } from './context'
import type { Call } from './faults'
import type { Body } from './wechatPayRequests'
import { Buffer } from 'node:buffer'
import { createCipheriv, randomBytes, randomUUID, sign } from 'node:crypto'
import { isIP } from 'node:net'
import { Hono } from 'hono'
import { beijing, digits, hasEnded, requestedRefunds, today } from './charges'
import { appId } from './officialAccount'
import { checkFields, checkSignature, kindRules, merchant, orderRules, refundRules, Refused } from './wechatPayRequests'
import { people, personOf } from './wechatUsers'

/**
 * AES-256 uses the characters of this text directly as its key, so it must be exactly 32 bytes
 * long.
 */
export const apiKey = 'StandInForTheApiV3KeyOfMerchants'

const after = (minutes: number) => Date.now() + minutes * 60_000
const timeOf = (at: Date) => `${beijing(at)}+08:00`

const tradeTypes = { jsapi: 'JSAPI', h5: 'MWEB', native: 'NATIVE', wap: '' }
const states = { open: ['NOTPAY', '订单未支付'], paid: ['SUCCESS', '支付成功'], closed: ['CLOSED', '订单已关闭'] }
const refundStates = { open: 'PROCESSING', done: 'SUCCESS', abnormal: 'ABNORMAL' }

export function wechatPay({ url, keys, charges, faults, notifications, respond }: GatewayContext) {
  /** The charges by the id in their payment page, QR code or `prepay_id`, and how long the id is valid. */
  const prepaid = new Map<string, { charge: Charge, ends: Date }>()

  // Signs the time, the nonce and the body, each followed by a line break. The body must be the
  // very text that is sent: serializing an object a second time could change it and break the
  // signature.
  function signatureOf(body: string, fault?: 'signature'): Record<string, string> {
    const timestamp = String(Math.floor(Date.now() / 1000))
    const nonce = randomBytes(16).toString('hex')
    const signature = sign('sha256', Buffer.from(`${timestamp}\n${nonce}\n${body}\n`), keys.wechatPay).toString('base64')
    // The prefix for the fault has 19 characters and replaces as many, so the invalid signature is
    // as long as a valid one.
    return {
      'Request-ID': randomUUID(),
      'Wechatpay-Nonce': nonce,
      // The real API sometimes sends an invalid signature like this, to test whether it is checked.
      'Wechatpay-Signature': fault ? `WECHATPAY/SIGNTEST/${signature.slice(19)}` : signature,
      'Wechatpay-Signature-Type': 'WECHATPAY2-SHA256-RSA2048',
      'Wechatpay-Timestamp': timestamp,
      'Wechatpay-Serial': keys.wechatPayId,
    }
  }

  function reply(status: number, answer?: object) {
    const body = answer ? JSON.stringify(answer) : ''
    const headers = { ...signatureOf(body), ...body && { 'Content-Type': 'application/json; charset=utf-8' } }
    // An empty body is signed as empty text but passed as `null`, because `Response` throws if a
    // reply with status 204 has a body, even an empty string.
    return new Response(body || null, { status, headers })
  }

  // Text that isn't JSON and JSON that isn't an object, such as `5` or `null`, both reach the
  // error at the end. It stands outside of `try`, where the empty `catch` can't swallow it.
  function parsed(body: string): Body {
    try {
      const content = JSON.parse(body)
      if (content && typeof content === 'object')
        return content
    }
    catch {}
    throw new Refused(400, 'PARAM_ERROR', '请求报文应为JSON对象')
  }

  function checkMerchant(mchid: unknown) {
    if (mchid !== merchant)
      throw new Refused(400, 'PARAM_ERROR', '请求中的mchid与签名的商户号不一致')
  }

  // Ordering again with the same number and the same data is allowed while the charge is open: it
  // returns a new id for the same charge. The state is checked before the data, so a paid order is
  // reported as paid even if the data differ.
  function order(kind: 'jsapi' | 'h5' | 'native', body: Body) {
    // This must come first, since the lines below read nested fields such as `body.amount.total`
    // without checking that their parents exist.
    checkFields(body, { ...orderRules, ...kindRules[kind] })
    checkMerchant(body.mchid)
    if (body.appid !== appId)
      throw new Refused(400, 'APPID_MCHID_NOT_MATCH', 'appid和mch_id不匹配，请检查后再试')
    // Only `jsapi` orders must name their buyer. For the other kinds, the buyer is usually open
    // until `pay` sets it.
    const buyer = personOf(body.payer?.openid)
    if (kind === 'jsapi' && !buyer)
      throw new Refused(400, 'PARAM_ERROR', '无效的openid')
    if (kind === 'h5' && !isIP(body.scene_info.payer_client_ip))
      throw new Refused(400, 'PARAM_ERROR', '用户终端IP应为IPv4或IPv6地址')

    const { out_trade_no: number, description: subject, notify_url: notifyUrl } = body
    const amount = body.amount.total
    // Contains all that must stay the same when an order is repeated. As the kind is included, a
    // number first used for `h5` can't be used for `native` later.
    const fingerprint = JSON.stringify([kind, amount, subject, notifyUrl, buyer, body.time_expire])
    const known = charges.find({ channel: 'wxpay', number })
    if (known?.state === 'paid')
      throw new Refused(400, 'ORDERPAID', '该订单已支付')
    if (known?.state === 'closed')
      throw new Refused(400, 'ORDER_CLOSED', '订单已关闭')
    if (known && known.fingerprint !== fingerprint)
      throw new Refused(400, 'INVALID_REQUEST', '201 商户订单号重复：参数与首次下单时不一致')
    if (known && hasEnded(known))
      throw new Refused(400, 'INVALID_REQUEST', '订单已超过支付结束时间，请使用新的商户订单号下单')
    // An end that is past or too close is moved to one minute from now; without `time_expire`, the
    // order ends after a week. A repeated order keeps the end of its existing charge.
    const ends = body.time_expire ? Math.max(Date.parse(body.time_expire), after(1)) : after(7 * 24 * 60)
    const charge = known ?? charges.add({
      channel: 'wxpay',
      kind,
      number,
      amount,
      subject,
      id: `42000${digits(5)}${today()}${digits(10)}`,
      fingerprint,
      notifyUrl,
      ends: new Date(ends),
      buyer,
    })
    // Both forms consist of letters, digits, `-` and `_`, so they fit into an address without
    // escaping. Six random bytes make a code of 8 characters.
    const id = kind === 'native'
      ? randomBytes(6).toString('base64url')
      : `wx${beijing(new Date()).replace(/\D/g, '')}${randomBytes(9).toString('hex')}0000`
    // The id ends independently of the charge. If an H5 order is made at 12:00, its id ends at
    // 12:05, but repeating the order at 12:10 gives the same charge another id. Earlier ids aren't
    // removed.
    prepaid.set(id, { charge, ends: new Date(after(kind === 'h5' ? 5 : 120)) })
    return {
      jsapi: { prepay_id: id },
      h5: { h5_url: `${url}/cgi-bin/mmpayweb-bin/checkmweb?prepay_id=${id}&package=${digits(10)}` },
      native: { code_url: `weixin://wxpay/bizpayurl?pr=${id}` },
    }[kind]
  }

  function transactionOf(charge: Charge) {
    // WeChat Pay reports this state after a partial refund, too.
    const [state, text] = charge.refunds.length ? ['REFUND', '转入退款'] : states[charge.state]
    // The details of the payment appear only once `paid` is set. `pay` sets `buyer` at the same
    // time, which the `!` below relies on.
    return {
      appid: appId,
      mchid: merchant,
      out_trade_no: charge.number,
      trade_state: state,
      trade_state_desc: text,
      promotion_detail: [],
      amount: { total: charge.amount, currency: 'CNY', ...charge.paid && { payer_total: charge.amount, payer_currency: 'CNY' } },
      ...charge.paid && {
        transaction_id: charge.id,
        trade_type: tradeTypes[charge.kind],
        bank_type: 'OTHERS',
        success_time: timeOf(charge.paid),
        payer: { openid: charge.buyer!.openid },
      },
    }
  }

  function chargeOf(number = '') {
    const charge = charges.find({ channel: 'wxpay', number })
    if (!charge)
      throw new Refused(404, 'ORDER_NOT_EXIST', '订单不存在')
    return charge
  }

  // The entries in `prepaid` refer to the same charge, so closing it also makes its payment pages
  // and codes unusable, without removing them.
  function close(number?: string) {
    const charge = chargeOf(number)
    if (charge.state === 'paid')
      throw new Refused(400, 'ORDERPAID', '该订单已支付')
    if (charge.state === 'closed')
      throw new Refused(400, 'ORDER_CLOSED', '订单已关闭')
    charges.close(charge)
  }

  // There are no discounts, so the amounts of the payer and of the settlement equal those of the
  // order and the refund. `success_time` is missing until the refund is done.
  const refundOf = (charge: Charge, refund: Refund) => ({
    refund_id: refund.id,
    out_refund_no: refund.number,
    transaction_id: charge.id,
    out_trade_no: charge.number,
    user_received_account: '支付用户零钱',
    ...refund.done && { success_time: timeOf(refund.done) },
    channel: 'ORIGINAL',
    create_time: timeOf(refund.made),
    status: refundStates[refund.state],
    funds_account: 'AVAILABLE',
    promotion_detail: [],
    amount: {
      total: charge.amount,
      refund: refund.amount,
      payer_total: charge.amount,
      payer_refund: refund.amount,
      settlement_refund: refund.amount,
      settlement_total: charge.amount,
      discount_refund: 0,
      currency: 'CNY',
    },
  })

  // Searches all charges of this channel, not just one order, so that a refund number used for
  // another order is noticed. The charge is returned as well, to let `refund` compare it.
  function findRefund(number?: string) {
    for (const charge of charges.list()) {
      const refund = charge.channel === 'wxpay' && charge.refunds.find(refund => refund.number === number)
      if (refund)
        return { charge, refund }
    }
  }

  function refund(body: Body) {
    checkFields(body, refundRules)
    const { transaction_id: id, out_trade_no: number, out_refund_no, amount } = body
    // The two sides are equal if both numbers are given or neither is, so exactly one passes.
    if (!id === !number)
      throw new Refused(400, 'PARAM_ERROR', '微信支付订单号和商户订单号必须二选一')
    const charge = charges.find({ channel: 'wxpay', ...id ? { id } : { number } })
    if (charge?.state !== 'paid')
      throw new Refused(404, 'RESOURCE_NOT_EXISTS', '订单不存在，或者未支付')
    const known = findRefund(out_refund_no)
    // A refund number stands for one order and one amount. If 30 of 100 were refunded under a
    // number, asking for 30 again returns that refund in its current state, while asking for 40
    // under it is refused.
    if (amount.total !== charge.amount || (known && (known.charge !== charge || known.refund.amount !== amount.refund)))
      throw new Refused(400, 'PARAM_ERROR', '订单金额或退款金额与之前请求不一致，请核实后再试')
    if (known)
      return refundOf(charge, known.refund)
    if (requestedRefunds(charge) === charge.amount)
      throw new Refused(400, 'INVALID_REQUEST', '订单已全额退款')
    // With 70 of 100 already requested, another 30 is accepted, but 40 is refused because 110
    // exceeds the payment.
    if (requestedRefunds(charge) + amount.refund > charge.amount)
      throw new Refused(400, 'INVALID_REQUEST', '申请退款金额大于订单可退金额')

    // Faults come after the checks, so invalid and repeated requests don't take one. The two that
    // throw leave no refund behind, and the same number can be tried again.
    const fault = faults.take('refund')
    if (fault === 'refused')
      throw new Refused(403, 'NOT_ENOUGH', '基本账户余额不足，请充值后重新发起')
    // Right after a payment, the real API may not know the order yet.
    if (fault === 'later')
      throw new Refused(404, 'RESOURCE_NOT_EXISTS', '订单不存在')
    const newRefund: Refund = {
      number: out_refund_no,
      amount: amount.refund,
      state: 'open',
      id: `50${digits(8)}${today()}${digits(11)}`,
      made: new Date(),
    }
    // The refund is stored while still open, so queries and further refunds see it at once. The
    // reply doesn't wait for the end: this same object is changed later, to `done` or, without a
    // time of success, to `abnormal`.
    charge.refunds.push(newRefund)
    void faults.hold(typeof fault === 'number' ? fault : 200).then(() =>
      Object.assign(newRefund, fault === 'abnormal' ? { state: 'abnormal' } : { state: 'done', done: new Date() }))
    return refundOf(charge, newRefund)
  }

  // Doesn't check the state of the charge, so callers must get it from `payable` first. A buyer
  // named in the order takes precedence over the given one, and the first of `people` pays if
  // there is neither.
  function pay(charge: Charge, buyer = people[0]) {
    Object.assign(charge, { state: 'paid', paid: new Date(), buyer: charge.buyer ?? buyer })
    // The state at the time of the payment, even if a refund follows before the notification arrives.
    const transaction = transactionOf(charge)
    // The id and the time are made once, outside of `make`, so a notification that is made again
    // is recognizable as the same event, although its nonces and signature are new.
    const id = randomUUID()
    const create_time = timeOf(new Date())
    /** The content is encrypted with the merchant's key. */
    const make = (fault?: 'signature' | 'amount') => {
      // The wrong amount, for example 101 instead of 100, is encrypted and signed correctly. It
      // can only be noticed by comparing it with the order.
      const total = charge.amount + (fault === 'amount' ? 1 : 0)
      const content = JSON.stringify({ ...transaction, amount: { ...transaction.amount, total, payer_total: total } })
      const kind = 'transaction'
      // GCM works with a nonce of 12 bytes: 6 random bytes give 12 hexadecimal characters, which
      // are used as text.
      const nonce = randomBytes(6).toString('hex')
      const cipher = createCipheriv('aes-256-gcm', apiKey, nonce).setAAD(Buffer.from(kind))
      // The tag exists only after `final()`, so the order matters. It is appended to the encrypted
      // content, where the receiver must split it off before decrypting, with `associated_data` as
      // additional data.
      const ciphertext = Buffer.concat([cipher.update(content), cipher.final(), cipher.getAuthTag()]).toString('base64')
      const body = JSON.stringify({
        id,
        create_time,
        resource_type: 'encrypt-resource',
        event_type: 'TRANSACTION.SUCCESS',
        summary: '支付成功',
        resource: { original_type: kind, algorithm: 'AEAD_AES_256_GCM', ciphertext, associated_data: kind, nonce },
      })
      const signature = signatureOf(body, fault === 'signature' ? fault : undefined)
      return { body, headers: { ...signature, 'Content-Type': 'application/json', 'User-Agent': 'Mozilla/4.0' } }
    }
    const isAccepted = (status: number) => status === 200 || status === 204
    void notifications.notify({ url: charge.notifyUrl, make, isAccepted })
  }

  const app = new Hono()
  /** Adds an endpoint that checks the signature of requests and signs its replies. */
  const on = (method: 'GET' | 'POST', path: string, call: Call, action: (context: Context, body: Body) => object | void) =>
    app.on(method, path, async (context) => {
      // The signature covers the raw text, so the body is read as text and only parsed after the
      // check. It is read before `respond`, whose callback isn't asynchronous.
      const body = await context.req.text()
      return respond(context, call, () => {
        try {
          checkSignature(context.req, body, keys)
          const answer = action(context, method === 'POST' ? parsed(body) : {})
          return answer ? reply(200, answer) : reply(204)
        }
        catch (fault) {
          // Only refusals become replies; any other error is passed on. A `detail` that is
          // undefined is left out by `JSON.stringify`.
          if (!(fault instanceof Refused))
            throw fault
          const { status, code, detail, message } = fault
          return reply(status, { code, detail, message })
        }
      })
    })

  for (const kind of ['jsapi', 'h5', 'native'] as const)
    on('POST', `/v3/pay/transactions/${kind}`, 'pay', (_, body) => order(kind, body))
  on('GET', '/v3/pay/transactions/out-trade-no/:number', 'query', ({ req }) => {
    checkMerchant(req.query('mchid'))
    return transactionOf(chargeOf(req.param('number')))
  })
  on('POST', '/v3/pay/transactions/out-trade-no/:number/close', 'close', ({ req }, { mchid }) => {
    checkMerchant(mchid)
    close(req.param('number'))
  })
  on('POST', '/v3/refund/domestic/refunds', 'refund', (_, body) => refund(body))
  on('GET', '/v3/refund/domestic/refunds/:number', 'query', ({ req }) => {
    const found = findRefund(req.param('number'))
    if (!found)
      throw new Refused(404, 'RESOURCE_NOT_EXISTS', '退款单不存在')
    return refundOf(found.charge, found.refund)
  })

  return {
    app,
    pay,
    /** Returns the charge for a payment page, a QR code or a `prepay_id`, or the reason why it can't be paid. */
    payable(id: string) {
      // The order of these checks decides which reason is given: an old id of a paid order reports
      // the payment, not its expiry. The id and the charge end separately. If `time_expire` is in
      // 10 minutes, a `jsapi` id would last 120, but from the tenth minute on, the end of the
      // order is reported.
      const found = prepaid.get(id)
      if (found?.charge.state === 'paid')
        return '订单已支付，请勿重复支付'
      if (!found || found.charge.state === 'closed' || hasEnded(found))
        return '支付请求已失效，请重新发起支付'
      return hasEnded(found.charge) ? '订单已超过商户设置的最晚支付成功时间，请重新发起支付' : found.charge
    },
    /** The QR codes that haven't been paid yet. */
    codes: () => [...prepaid].filter(([, { charge }]) => charge.kind === 'native' && charge.state === 'open'),
  }
}

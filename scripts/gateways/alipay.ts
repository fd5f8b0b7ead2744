/*
 * Answers what a merchant's server and a buyer's browser send to Alipay, and notifies the merchant
 * of changes. Opening a payment page creates a trade in the shared `charges`; paying it changes
 * its state, and the calls for queries, closing and refunds then look it up by either of its
 * numbers. Refusals are thrown as `Refused` from any depth, and become a JSON reply or an error
 * page in `answer` and `show`. Since notifications and replies derive the status from the stored
 * trade, its state must be changed before `notify` is called.
 */
import type { Context } from 'hono'
import type { Content, Values } from './alipayRequests'
import type { Charge, Refund } from './charges'
import type { GatewayContext } from './context'
import type { Call } from './faults'
import { Buffer } from 'node:buffer'
import { sign } from 'node:crypto'
import { Hono } from 'hono'
import { appId, check, checkText, endOf, failed, fenOf, invalid, Refused, signedText, valuesOf } from './alipayRequests'
import { beijing, completedRefunds, digits, requestedRefunds, today } from './charges'
import { isWechat } from './context'
import { noticePage, payPage } from './pages'

const seller = '2088000000000017'
const buyer = { buyer_logon_id: '138****0017', buyer_user_id: '2088000000000128' }
/**
 * The general text for each code of a `Refused`. The exact reason is sent beside it as `sub_code`
 * and `sub_msg`.
 */
const messages = { 40001: 'Missing Required Arguments', 40002: 'Invalid Arguments', 40004: 'Business Failed', 40005: 'Call Limited' }

/**
 * Amounts are kept as whole fen and become yuan only in messages: 5 gives `0.05`, 1234 gives
 * `12.34`.
 */
const yuan = (fen: number) => (fen / 100).toFixed(2)
const timeOf = (at: Date) => beijing(at).replace('T', ' ')

/**
 * A full refund closes the trade for Alipay, although `charge.state` stays `paid`. With an amount
 * of 1000, completed refunds of 400 still give `TRADE_SUCCESS`, and 1000 give `TRADE_CLOSED`.
 */
const stateOf = (charge: Charge) =>
  charge.state === 'open'
    ? 'WAIT_BUYER_PAY'
    : charge.state === 'closed' || completedRefunds(charge) === charge.amount ? 'TRADE_CLOSED' : 'TRADE_SUCCESS'

export function alipay({ keys, charges, faults, notifications, respond }: GatewayContext) {
  // Signs with Alipay's key, whereas requests are checked with the app's key. The text must be
  // exactly what the receiver verifies, down to each character.
  const signatureOf = (text: string) => sign('sha256', Buffer.from(text), keys.alipay).toString('base64')
  /** Alipay signs its own messages without `sign_type`, unlike requests to it. */
  const signed = (values: Values) => ({ ...values, sign: signatureOf(signedText(values, 'sign_type')) })

  /** Returns the trade for a signed URL. It is created when the buyer opens the page, as at Alipay. */
  function openTrade(values: Values) {
    // All checks come before `charges.add`, so a refused request leaves no trade behind.
    const content = check(values, keys.app)
    checkText(content, 'out_trade_no', 64, /^\w+$/)
    checkText(content, 'subject', 256, /^[^/=&]+$/)
    checkText(content, 'body', 128)
    checkText(content, 'quit_url', 400)
    if (content.product_code !== 'QUICK_WAP_WAY')
      throw failed('INVALID_PARAMETER', '参数无效：product_code应为QUICK_WAP_WAY')
    const { out_trade_no: number, subject } = content
    const amount = fenOf(content, 'total_amount')
    // A page can be reloaded, and its form is posted with the same values, so a known number has
    // to lead to the same trade. Only the amount and the subject must match: opening number A with
    // 1000 fen and then with 1200 is refused. Other changed values are ignored, and the trade
    // keeps its first notification URL and end.
    const fingerprint = JSON.stringify([amount, subject])
    const known = charges.find({ channel: 'alipay', number })
    if (known?.state === 'paid')
      throw failed('TRADE_HAS_SUCCESS', '交易已被支付')
    if (known?.state === 'closed')
      throw failed('TRADE_HAS_CLOSE', '交易已经关闭')
    if (known && known.fingerprint !== fingerprint)
      throw failed('CONTEXT_INCONSISTENT', '交易信息被篡改')
    const ends = endOf(content)
    return known ?? charges.add({
      channel: 'alipay',
      kind: 'wap',
      number,
      amount,
      subject,
      id: `${today()}2200${digits(16)}`,
      fingerprint,
      notifyUrl: values.notify_url,
      ends,
      // Passes on the charge alone, since `notify` would take a second argument for a refund.
      afterClose: charge => notify(charge),
    })
  }

  /** Sends a notification of a payment, a refund, or a trade that was closed without a payment. */
  function notify(charge: Charge, refund?: Refund) {
    if (!charge.notifyUrl)
      return
    // The ID, the status and the refunded total are fixed here, outside `make`. However often
    // `make` runs, these stay the same, even if the trade changes in the meantime, while the time
    // and the signature are new.
    const notify_id = `${today()}00222${digits(17)}`
    const trade_status = stateOf(charge)
    const refund_fee = yuan(completedRefunds(charge))
    const make = (fault?: 'signature' | 'amount') => {
      // The wrong amount is one fen too high, such as `10.01` for 1000, and is signed correctly.
      // Only a comparison with the order reveals it.
      const amount = yuan(charge.amount + (fault === 'amount' ? 1 : 0))
      const values = signed({
        notify_time: timeOf(new Date()),
        notify_type: 'trade_status_sync',
        notify_id,
        app_id: appId,
        auth_app_id: appId,
        charset: 'utf-8',
        version: '1.0',
        sign_type: 'RSA2',
        trade_no: charge.id,
        out_trade_no: charge.number,
        buyer_id: buyer.buyer_user_id,
        buyer_logon_id: buyer.buyer_logon_id,
        seller_id: seller,
        seller_email: 'merchant@velto.example',
        trade_status,
        subject: charge.subject,
        total_amount: amount,
        gmt_create: timeOf(charge.made),
        ...charge.paid && {
          receipt_amount: amount,
          invoice_amount: amount,
          buyer_pay_amount: amount,
          point_amount: '0.00',
          gmt_payment: timeOf(charge.paid),
          fund_bill_list: JSON.stringify([{ amount, fundChannel: 'ALIPAYACCOUNT' }]),
        },
        ...refund && { refund_fee, gmt_refund: `${timeOf(refund.done!)}.${digits(3)}`, out_biz_no: refund.number },
        ...trade_status === 'TRADE_CLOSED' && { gmt_close: timeOf(charge.closed ?? new Date()) },
      })
      // For a wrong signature, the signature itself is signed: the result looks genuine but
      // doesn't fit the values. It replaces the right one because it is spread last. Encoding for
      // the form happens after signing, so the receiver must decode the values before it verifies
      // them.
      return {
        headers: { 'Content-Type': 'application/x-www-form-urlencoded; charset=utf-8' },
        body: `${new URLSearchParams({ ...values, ...fault === 'signature' && { sign: signatureOf(values.sign) } })}`,
      }
    }
    // The reply's text has to be exactly `success`; the first argument is ignored, and even a
    // trailing line break counts as a failure.
    const isAccepted = (_: number, text: string) => text === 'success'
    // Simulated faults only apply to payments and refunds.
    void notifications.notify({ url: charge.notifyUrl, make, isAccepted }, charge.paid ? undefined : 0)
  }

  // Doesn't check the state itself. Callers must pass an open trade, which `openTrade` ensures by
  // refusing paid and closed ones.
  function pay(charge: Charge) {
    Object.assign(charge, { state: 'paid', paid: new Date() })
    notify(charge)
  }

  /** The URL to which the buyer returns after the payment. */
  function returnUrlOf({ return_url: address }: Values, charge: Charge) {
    const returnValues = signed({
      charset: 'utf-8',
      out_trade_no: charge.number,
      method: 'alipay.trade.wap.pay.return',
      total_amount: yuan(charge.amount),
      trade_no: charge.id,
      auth_app_id: appId,
      version: '1.0',
      app_id: appId,
      sign_type: 'RSA2',
      seller_id: seller,
      timestamp: timeOf(new Date()),
    })
    // An address that already has a query, such as `/done?id=7`, is continued with `&`. Without a
    // `return_url`, the result is empty and the buyer sees a notice instead.
    return address && `${address}${address.includes('?') ? '&' : '?'}${new URLSearchParams(returnValues)}`
  }

  function tradeOf({ trade_no: id, out_trade_no: number }: Content) {
    if (!id && !number)
      throw failed('INVALID_PARAMETER', '参数无效：out_trade_no与trade_no不能同时为空')
    // If both numbers are given, `trade_no` decides and `out_trade_no` isn't compared.
    const charge = charges.find({ channel: 'alipay', ...id ? { id } : { number } })
    if (!charge)
      throw failed('TRADE_NOT_EXIST', '交易不存在')
    return charge
  }
  const namesOf = ({ id, number }: Charge) => ({ out_trade_no: number, trade_no: id })

  function query(content: Content) {
    const charge = tradeOf(content)
    // Depends on the time of payment, not on the status, so a refunded trade still shows its full
    // paid amount. An unpaid one shows `0.00`.
    const paid = yuan(charge.paid ? charge.amount : 0)
    return {
      ...buyer,
      buyer_pay_amount: paid,
      invoice_amount: paid,
      ...namesOf(charge),
      point_amount: '0.00',
      receipt_amount: paid,
      ...charge.paid && { send_pay_date: timeOf(charge.paid) },
      total_amount: yuan(charge.amount),
      trade_status: stateOf(charge),
    }
  }

  function close(content: Content) {
    const charge = tradeOf(content)
    if (charge.state !== 'open')
      throw failed('REASON_TRADE_STATUS_INVALID', '交易状态异常')
    // The notification isn't sent here, but is left to the `afterClose` callback that the trade
    // got when it was created.
    charges.close(charge)
    return namesOf(charge)
  }

  function refund(content: Content) {
    const charge = tradeOf(content)
    const amount = fenOf(content, 'refund_amount')
    checkText(content, 'out_request_no', 64)
    checkText(content, 'refund_reason', 256)
    // A refund without its own number goes by the trade's number, which is accepted only for the
    // full amount. For a trade of 1000, a refund of 1000 may omit `out_request_no`, and one of 400
    // may not.
    const number = content.out_request_no ?? charge.number
    if (charge.state !== 'paid')
      throw failed('TRADE_STATUS_ERROR', '交易状态不合法')
    if (!content.out_request_no && amount !== charge.amount)
      throw failed('INVALID_PARAMETER', '参数无效：部分退款时out_request_no必填')
    // `refund_fee` is the total of all refunds for this trade.
    const answer = (fund_change: 'Y' | 'N') => ({
      ...buyer,
      ...namesOf(charge),
      fund_change,
      gmt_refund_pay: timeOf(new Date()),
      refund_fee: yuan(requestedRefunds(charge)),
    })
    // Repeating a refund must be harmless, so the same number and amount get a success with `N`
    // and move no money. This has to come before the check of the total: after a full refund of
    // 1000, its repetition would count as 2000 and be refused.
    const known = charge.refunds.find(refund => refund.number === number)
    if (known && known.amount !== amount)
      throw failed('DISCORDANT_REPEAT_REQUEST', '请求信息不一致')
    if (known)
      return answer('N')
    // Refunds may add up to exactly the amount: if 700 of 1000 are requested, 300 more pass and
    // 301 are refused.
    if (requestedRefunds(charge) + amount > charge.amount)
      throw failed('REFUND_AMT_NOT_EQUAL_TOTAL', '退款金额超限')

    // Asked for only now, so that invalid or repeated requests never get a simulated fault. The
    // three refusals below are thrown before the refund is stored, so the same number can be tried
    // again.
    const fault = faults.take('refund')
    if (fault === 'refused')
      throw failed('SELLER_BALANCE_NOT_ENOUGH', '卖家余额不足')
    if (fault === 'abnormal')
      throw failed('REASON_TRADE_BEEN_FREEZEN', '请求退款的交易被冻结')
    if (fault === 'later')
      throw new Refused('40005', 'isv.method-call-limited', 'API调用次数超限')
    const newRefund: Refund = { number, amount, state: 'open', id: digits(28), made: new Date() }
    // Stored while still open, so that a repeated request finds it even before it is done.
    charge.refunds.push(newRefund)
    const end = () => {
      Object.assign(newRefund, { state: 'done', done: new Date() })
      notify(charge, newRefund)
    }
    // Any remaining fault delays the refund: the reply says `N` at once, and the refund is
    // completed and notified when `hold` resolves. Without a fault, `end` runs before the reply,
    // which then says `Y`.
    if (fault)
      void faults.hold(fault).then(end)
    else
      end()
    return answer(fault ? 'N' : 'Y')
  }

  function refundState(content: Content) {
    // The pattern `/./` demands at least one character.
    checkText(content, 'out_request_no', 64, /./)
    const charge = tradeOf(content)
    const refund = charge.refunds.find(({ number, state }) => number === content.out_request_no && state === 'done')
    // For an unknown or unfinished refund, Alipay also replies with success, but without a status.
    return refund && {
      ...namesOf(charge),
      gmt_refund_pay: timeOf(refund.done!),
      out_request_no: refund.number,
      refund_amount: yuan(refund.amount),
      refund_status: 'REFUND_SUCCESS',
      total_amount: yuan(charge.amount),
    }
  }

  type Action = (content: Content) => Content | undefined
  // The first entry is the kind of call that `respond` gets, which both queries share; the second
  // makes the content of the reply.
  const calls: Partial<Record<string, [Call, Action]>> = {
    'alipay.trade.query': ['query', query],
    'alipay.trade.close': ['close', close],
    'alipay.trade.refund': ['refund', refund],
    'alipay.trade.fastpay.refund.query': ['query', refundState],
  }

  /** Replies under the name of the call. Errors of the gateway itself aren't signed. */
  function reply({ body }: Context, name: string, answer: Content, isSigned = true) {
    // Alipay escapes slashes, and the signature is for exactly this text.
    const text = JSON.stringify(answer).replaceAll('/', '\\/')
    // The reply is put together by hand, because serializing it as a whole would escape the text
    // again and the signature would no longer fit.
    const signature = isSigned ? `,"sign":"${signatureOf(text)}"` : ''
    return body(`{"${name}_response":${text}${signature}}`, 200, { 'Content-Type': 'text/html;charset=utf-8' })
  }

  function answer(context: Context, values: Values, action?: Action) {
    // `alipay.trade.query` is answered as `alipay_trade_query_response`, and an unknown method as
    // `error_response`.
    const name = action ? values.method.replaceAll('.', '_') : 'error'
    try {
      // Runs before the test for an unknown method, so a request that fails the check is refused
      // for that reason first.
      const content = check(values, keys.app)
      if (!action)
        throw invalid('method', '不存在的方法名')
      return reply(context, name, { code: '10000', msg: 'Success', ...action(content) })
    }
    catch (fault) {
      if (!(fault instanceof Refused))
        throw fault
      const { code, reason, message } = fault
      // The codes are texts of equal length, so they compare like numbers: replies with 40004 and
      // 40005 are signed, those with 40001 and 40002 aren't. Other errors are thrown on above, as
      // they aren't answers of Alipay.
      return reply(context, name, { code, msg: messages[code], sub_code: reason, sub_msg: message }, code >= '40004')
    }
  }

  /** Shows a page to the buyer, or an error page. */
  function show(context: Context, make: () => Response | Promise<Response>) {
    // The result isn't awaited, so only what `make` throws directly becomes an error page. Its
    // checks must therefore run synchronously, as they do in both callers.
    try {
      return make()
    }
    catch (fault) {
      if (!(fault instanceof Refused))
        throw fault
      return context.html(noticePage('支付宝', `错误代码 ${fault.reason.replace('isv.', '')}`, fault.message), 400)
    }
  }

  const app = new Hono()
  app.on(['GET', 'POST'], '/gateway.do', async (context) => {
    const values = await valuesOf(context.req.raw)
    if (values.method !== 'alipay.trade.wap.pay') {
      // An unknown method has no entry, so it skips `respond` and gets its error from `answer`.
      const [call, action] = calls[values.method] ?? []
      return call ? respond(context, call, () => answer(context, values, action)) : answer(context, values)
    }
    // Comes before `openTrade`, so that a visit from WeChat creates no trade.
    if (isWechat(context))
      return context.html(noticePage('微信', '已停止访问该网页', '微信不打开支付宝的页面。'), 403)
    return show(context, () => {
      const charge = openTrade(values)
      return context.html(payPage({ name: '支付宝', charge, action: '/alipay/pay', values, quit: JSON.parse(values.biz_content).quit_url }))
    })
  })

  app.post('/alipay/pay', async (context) => {
    const values = Object.fromEntries(new URLSearchParams(await context.req.text()))
    return show(context, () => {
      // The form repeats the signed values, so they are checked again and lead to the trade that
      // the page created. If it is sent twice, the second attempt ends with the page for
      // `TRADE_HAS_SUCCESS`.
      const charge = openTrade(values)
      pay(charge)
      const next = returnUrlOf(values, charge)
      return next ? context.redirect(next) : context.html(noticePage('支付宝', '支付成功'))
    })
  })

  return {
    app,
    pay,
    /** Pays the trade of a payment page, and returns where its buyer goes next. */
    payAddress(address: string) {
      // The page needn't have been opened, since `openTrade` creates the trade if necessary. A
      // refusal isn't turned into a page here, but reaches the caller.
      const values = Object.fromEntries(new URL(address).searchParams)
      const charge = openTrade(values)
      pay(charge)
      return returnUrlOf(values, charge)
    },
  }
}

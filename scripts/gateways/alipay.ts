import type { Context } from 'hono'
import type { Asked, Values } from './alipayRequests'
import type { Charge, Refund } from './charges'
import type { Call } from './faults'
import type { World } from './world'
import { Buffer } from 'node:buffer'
import { sign } from 'node:crypto'
import { Hono } from 'hono'
import { appId, check, checkText, endOf, failed, fenOf, invalid, Refused, signedText, valuesOf } from './alipayRequests'
import { askedBack, beijing, digits, givenBack, today } from './charges'
import { noticePage, payPage } from './pages'
import { isWechat } from './world'

const seller = '2088000000000017'
const buyer = { buyer_logon_id: '138****0017', buyer_user_id: '2088000000000128' }
const messages = { 40001: 'Missing Required Arguments', 40002: 'Invalid Arguments', 40004: 'Business Failed', 40005: 'Call Limited' }

const yuan = (fen: number) => (fen / 100).toFixed(2)
const timeOf = (at: Date) => beijing(at).replace('T', ' ')

const stateOf = (charge: Charge) =>
  charge.state === 'open'
    ? 'WAIT_BUYER_PAY'
    : charge.state === 'closed' || givenBack(charge) === charge.amount ? 'TRADE_CLOSED' : 'TRADE_SUCCESS'

export function alipay({ keys, charges, faults, notices, answering }: World) {
  const signatureOf = (text: string) => sign('sha256', Buffer.from(text), keys.alipay).toString('base64')
  /** What Alipay itself tells is signed without the kind of the signature, unlike what it is asked. */
  const signed = (values: Values) => ({ ...values, sign: signatureOf(signedText(values, 'sign_type')) })

  /** The trade that a signed address stands for. It comes to be when a buyer opens its page, and not before. */
  function open(values: Values) {
    const asked = check(values, keys.app)
    checkText(asked, 'out_trade_no', 64, /^\w+$/)
    checkText(asked, 'subject', 256, /^[^/=&]+$/)
    checkText(asked, 'body', 128)
    checkText(asked, 'quit_url', 400)
    if (asked.product_code !== 'QUICK_WAP_WAY')
      throw failed('INVALID_PARAMETER', '参数无效：product_code应为QUICK_WAP_WAY')
    const { out_trade_no: number, subject } = asked
    const amount = fenOf(asked, 'total_amount')
    const same = JSON.stringify([amount, subject])
    const known = charges.find({ channel: 'alipay', number })
    if (known?.state === 'paid')
      throw failed('TRADE_HAS_SUCCESS', '交易已被支付')
    if (known?.state === 'closed')
      throw failed('TRADE_HAS_CLOSE', '交易已经关闭')
    if (known && known.asked !== same)
      throw failed('CONTEXT_INCONSISTENT', '交易信息被篡改')
    const ends = endOf(asked)
    return known ?? charges.add({
      channel: 'alipay',
      kind: 'wap',
      number,
      amount,
      subject,
      id: `${today()}2200${digits(16)}`,
      asked: same,
      notifyUrl: values.notify_url,
      ends,
      afterClose: charge => notify(charge),
    })
  }

  /** Tells of a payment, of a refund, and of a trade that has ended unpaid. */
  function notify(charge: Charge, refund?: Refund) {
    if (!charge.notifyUrl)
      return
    const notify_id = `${today()}00222${digits(17)}`
    const trade_status = stateOf(charge)
    const refund_fee = yuan(givenBack(charge))
    const make = (fault?: 'signature' | 'amount') => {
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
      return {
        headers: { 'Content-Type': 'application/x-www-form-urlencoded; charset=utf-8' },
        body: `${new URLSearchParams({ ...values, ...fault === 'signature' && { sign: signatureOf(values.sign) } })}`,
      }
    }
    const isTaken = (_: number, text: string) => text === 'success'
    // Faults are meant for money that moves: a trade that ends unpaid has none.
    void notices.notify({ url: charge.notifyUrl, make, isTaken }, charge.paid ? undefined : 0)
  }

  function pay(charge: Charge) {
    Object.assign(charge, { state: 'paid', paid: new Date() })
    notify(charge)
  }

  /** Where the buyer goes on after the payment. */
  function returnOf({ return_url: address }: Values, charge: Charge) {
    const told = signed({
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
    return address && `${address}${address.includes('?') ? '&' : '?'}${new URLSearchParams(told)}`
  }

  function tradeOf({ trade_no: id, out_trade_no: number }: Asked) {
    if (!id && !number)
      throw failed('INVALID_PARAMETER', '参数无效：out_trade_no与trade_no不能同时为空')
    const charge = charges.find({ channel: 'alipay', ...id ? { id } : { number } })
    if (!charge)
      throw failed('TRADE_NOT_EXIST', '交易不存在')
    return charge
  }
  const namesOf = ({ id, number }: Charge) => ({ out_trade_no: number, trade_no: id })

  function query(asked: Asked) {
    const charge = tradeOf(asked)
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

  function close(asked: Asked) {
    const charge = tradeOf(asked)
    if (charge.state !== 'open')
      throw failed('REASON_TRADE_STATUS_INVALID', '交易状态异常')
    charges.close(charge)
    return namesOf(charge)
  }

  function refund(asked: Asked) {
    const charge = tradeOf(asked)
    const amount = fenOf(asked, 'refund_amount')
    checkText(asked, 'out_request_no', 64)
    checkText(asked, 'refund_reason', 256)
    const number = asked.out_request_no ?? charge.number
    if (charge.state !== 'paid')
      throw failed('TRADE_STATUS_ERROR', '交易状态不合法')
    if (!asked.out_request_no && amount !== charge.amount)
      throw failed('INVALID_PARAMETER', '参数无效：部分退款时out_request_no必填')
    // `refund_fee` is what has been given back of the trade altogether.
    const answer = (fund_change: 'Y' | 'N') => ({
      ...buyer,
      ...namesOf(charge),
      fund_change,
      gmt_refund_pay: timeOf(new Date()),
      refund_fee: yuan(askedBack(charge)),
    })
    const known = charge.refunds.find(refund => refund.number === number)
    if (known && known.amount !== amount)
      throw failed('DISCORDANT_REPEAT_REQUEST', '请求信息不一致')
    if (known)
      return answer('N')
    if (askedBack(charge) + amount > charge.amount)
      throw failed('REFUND_AMT_NOT_EQUAL_TOTAL', '退款金额超限')

    const fault = faults.take('refund')
    if (fault === 'refused')
      throw failed('SELLER_BALANCE_NOT_ENOUGH', '卖家余额不足')
    if (fault === 'abnormal')
      throw failed('REASON_TRADE_BEEN_FREEZEN', '请求退款的交易被冻结')
    if (fault === 'later')
      throw new Refused('40005', 'isv.method-call-limited', 'API调用次数超限')
    const made: Refund = { number, amount, state: 'open', id: digits(28), made: new Date() }
    charge.refunds.push(made)
    const end = () => {
      Object.assign(made, { state: 'done', done: new Date() })
      notify(charge, made)
    }
    if (fault)
      void faults.hold(fault).then(end)
    else
      end()
    return answer(fault ? 'N' : 'Y')
  }

  function refundState(asked: Asked) {
    checkText(asked, 'out_request_no', 64, /./)
    const charge = tradeOf(asked)
    const refund = charge.refunds.find(({ number, state }) => number === asked.out_request_no && state === 'done')
    // One that hasn't come, or hasn't gone through, is answered as a success, too, but without a state.
    return refund && {
      ...namesOf(charge),
      gmt_refund_pay: timeOf(refund.done!),
      out_request_no: refund.number,
      refund_amount: yuan(refund.amount),
      refund_status: 'REFUND_SUCCESS',
      total_amount: yuan(charge.amount),
    }
  }

  type Act = (asked: Asked) => Asked | undefined
  const calls: Partial<Record<string, [Call, Act]>> = {
    'alipay.trade.query': ['query', query],
    'alipay.trade.close': ['close', close],
    'alipay.trade.refund': ['refund', refund],
    'alipay.trade.fastpay.refund.query': ['query', refundState],
  }

  /** Answers under the name of the call. What the gateway refuses by itself isn't signed. */
  function reply({ body }: Context, name: string, answer: Asked, isSigned = true) {
    // As Alipay writes it: whoever checks another text than this very one fails.
    const text = JSON.stringify(answer).replaceAll('/', '\\/')
    const signature = isSigned ? `,"sign":"${signatureOf(text)}"` : ''
    return body(`{"${name}_response":${text}${signature}}`, 200, { 'Content-Type': 'text/html;charset=utf-8' })
  }

  function answer(context: Context, values: Values, act?: Act) {
    const name = act ? values.method.replaceAll('.', '_') : 'error'
    try {
      const asked = check(values, keys.app)
      if (!act)
        throw invalid('method', '不存在的方法名')
      return reply(context, name, { code: '10000', msg: 'Success', ...act(asked) })
    }
    catch (fault) {
      if (!(fault instanceof Refused))
        throw fault
      const { code, reason, message } = fault
      return reply(context, name, { code, msg: messages[code], sub_code: reason, sub_msg: message }, code >= '40004')
    }
  }

  /** A page of the buyer's, or what is wrong with it. */
  function show(context: Context, make: () => Response | Promise<Response>) {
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
      const [call, act] = calls[values.method] ?? []
      return call ? answering(context, call, () => answer(context, values, act)) : answer(context, values)
    }
    if (isWechat(context))
      return context.html(noticePage('微信', '已停止访问该网页', '微信不打开支付宝的页面。'), 403)
    return show(context, () => {
      const charge = open(values)
      return context.html(payPage({ name: '支付宝', charge, action: '/alipay/pay', values, quit: JSON.parse(values.biz_content).quit_url }))
    })
  })

  app.post('/alipay/pay', async (context) => {
    const values = Object.fromEntries(new URLSearchParams(await context.req.text()))
    return show(context, () => {
      const charge = open(values)
      pay(charge)
      const next = returnOf(values, charge)
      return next ? context.redirect(next) : context.html(noticePage('支付宝', '支付成功'))
    })
  })

  return {
    app,
    pay,
    /** Pays what the address of a page stands for, and says where its buyer goes on. */
    payAddress(address: string) {
      const values = Object.fromEntries(new URL(address).searchParams)
      const charge = open(values)
      pay(charge)
      return returnOf(values, charge)
    },
  }
}

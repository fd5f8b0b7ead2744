/*
 * Pays, queries, closes and refunds through WeChat Pay's HTTP API, and turns its answers into the
 * results that `Channel` asks for. Outgoing calls pass through `request`, which signs them and
 * checks the signature of a successful answer before parsing it. Notifications go through the same
 * `check`, and are then decrypted. Failures come in two kinds, which callers must keep apart:
 * `Declined` is a refusal with a code, while another error leaves open what happened, so that the
 * refund queue can try again. The instance keeps no state between calls.
 */
import type { KeyObject } from 'node:crypto'
import type { Channel, Charge, ChargeStatus, Opening, Refund } from './channel'
import { Buffer } from 'node:buffer'
import { createDecipheriv, randomBytes, sign, verify } from 'node:crypto'
import { paymentLimits } from '../../../limits'
import { Declined, truncated } from './channel'

/**
 * `Charges.refresh` records a payment for 'paid' and ends the charge for 'ended'. 'open', or
 * undefined for a state that isn't listed here, leaves the charge as it is.
 */
const states: Record<string, ChargeStatus['state']> = {
  NOTPAY: 'open',
  USERPAYING: 'open',
  PAYERROR: 'open',
  SUCCESS: 'paid',
  CLOSED: 'ended',
  REVOKED: 'ended',
  // The payment was refunded by hand: this server only refunds payments that it has recorded.
  REFUND: 'ended',
}

/** Errors that may occur shortly after a payment, although WeChat Pay has confirmed it. */
const tooEarly = /^(?:RESOURCE_NOT_EXISTS|REFUND_ORDER_STILL_IN_STATE_PAYMENT)$/

export interface WechatPayKeys {
  /** The merchant's private key, and the serial number of its certificate. */
  privateKey: KeyObject
  serial: string
  /** WeChat Pay's public key, and its id. */
  publicKey: KeyObject
  publicKeyId: string
}

type Header = (name: string) => string | null | undefined

const inSeconds = () => String(Math.floor(Date.now() / 1000))

/** WeChat Pay (APIv3): in a phone's browser, by a QR code on a computer, and inside WeChat. */
export class WechatPay implements Channel {
  private merchant: string
  private secret: string
  private origin: string

  /**
   * The user name in `address` is the merchant's number, and the password is the APIv3 key.
   * `origin` contains neither, so they don't end up in the URLs of requests.
   */
  constructor(address: string, private appId: string, private keys: WechatPayKeys) {
    const { origin, username, password } = new URL(address)
    this.origin = origin
    this.merchant = username
    this.secret = decodeURIComponent(password)
  }

  /**
   * `payer` depends on `way`: an openid for 'jsapi', an IP address for 'h5'. `amount` is in fen,
   * so 3000 asks for ¥30.
   */
  async open(charge: Charge, { notify, back }: Parameters<Channel['open']>[1]): Promise<Opening> {
    const { number, amount, goodsName, ends, way, payer } = charge
    const response = await this.request('POST', `/v3/pay/transactions/${way}`, {
      appid: this.appId,
      mchid: this.merchant,
      // WeChat Pay rejects characters of more than three bytes, such as emoji.
      description: truncated(goodsName.replace(/[\u{10000}-\u{10FFFF}]/gu, ' '), 127),
      out_trade_no: number,
      time_expire: `${new Date(ends).toISOString().slice(0, 19)}Z`,
      notify_url: notify,
      amount: { total: amount, currency: 'CNY' },
      ...way === 'jsapi' && { payer: { openid: payer } },
      ...way === 'h5' && { scene_info: { payer_client_ip: payer, h5_info: { type: 'Wap' } } },
    })
    // Encoding keeps the `&` and `?` of the return page from splitting it into parameters of
    // WeChat Pay's own URL.
    if (way === 'h5')
      return { url: `${response.h5_url}&redirect_url=${encodeURIComponent(back)}` }
    if (way === 'native')
      return { qr: response.code_url }
    // The signature covers these values in this order, including the `prepay_id=` prefix, so
    // exactly the same strings must be returned with it.
    const [timeStamp, nonceStr, prepay] = [inSeconds(), randomBytes(16).toString('hex'), `prepay_id=${response.prepay_id}`]
    const paySign = this.sign(this.appId, timeStamp, nonceStr, prepay)
    return { appId: this.appId, timeStamp, nonceStr, package: prepay, signType: 'RSA', paySign }
  }

  /**
   * A charge is stored before WeChat Pay hears of it, so a missing order is an expected answer
   * here and not a failure.
   */
  async query({ number }: Charge): Promise<ChargeStatus> {
    try {
      const { trade_state, amount } = await this.request('GET', `/v3/pay/transactions/out-trade-no/${number}?mchid=${this.merchant}`)
      return { state: states[trade_state], amount: amount?.total ?? 0 }
    }
    catch (fault) {
      if (fault instanceof Declined && /^ORDER_?NOT_?EXIST$/.test(fault.code))
        return { state: 'unknown', amount: 0 }
      throw fault
    }
  }

  async close({ number }: Charge) {
    // Failures of any kind give false, even a timeout. `Charges.refresh` then queries the state,
    // which also finds a payment that came before the closing.
    return this.request('POST', `/v3/pay/transactions/out-trade-no/${number}/close`, { mchid: this.merchant }).then(() => true, () => false)
  }

  /**
   * Resolves to true once the money is back, and to false while the refund is in progress.
   * `number` stays the same when a request is repeated, so that WeChat Pay recognizes it as the
   * same refund.
   */
  async refund({ number, amount, tries = 0 }: Refund, charge: Charge) {
    const path = '/v3/refund/domestic/refunds'
    // On a retry, first ask for the state of the earlier request, which WeChat Pay may not have received.
    const existing = tries > 1 && await this.request('GET', `${path}/${number}`).catch((fault) => {
      if (fault instanceof Declined)
        return undefined
      throw fault
    })
    const { status } = existing || await this.request('POST', path, {
      out_trade_no: charge.number,
      out_refund_no: number,
      amount: { refund: amount, total: charge.amount, currency: 'CNY' },
    }).catch((fault) => {
      // Up to the fifth try, such an answer becomes an ordinary error, which the queue retries.
      // From the sixth on, the `Declined` passes through and the refund goes to the staff.
      throw tries < 6 && tooEarly.test(fault.code) ? new Error(`WeChat Pay: ${fault.code} ${fault.message}`) : fault
    })
    if (status === 'ABNORMAL')
      throw new Declined(status, '退款异常：买家的银行卡已作废或冻结。请在微信支付商户平台处理')
    if (status === 'CLOSED')
      throw new Declined(status, '退款已关闭')
    return status === 'SUCCESS'
  }

  async readNotification(body: string, header: Header) {
    // The signature covers the body as it was received, so it must be checked on the raw text,
    // before parsing.
    this.check(body, header)
    const { event_type, resource } = JSON.parse(body)
    if (event_type !== 'TRANSACTION.SUCCESS')
      return undefined
    const { mchid, appid, out_trade_no, amount } = JSON.parse(this.decrypted(resource))
    if (mchid !== this.merchant || appid !== this.appId)
      throw new Error('It is for another merchant or app.')
    return { number: out_trade_no, amount: amount.total }
  }

  private decrypted({ ciphertext, nonce, associated_data = '' }: Record<string, string>) {
    // The last 16 bytes are the authentication tag, and the text comes before them. `final` throws
    // if key, nonce, data or tag don't match, so no unverified text is returned.
    const sealed = Buffer.from(ciphertext, 'base64')
    const cipher = createDecipheriv('aes-256-gcm', this.secret, nonce)
      .setAAD(Buffer.from(associated_data))
      .setAuthTag(sealed.subarray(-16))
    const text = cipher.update(sealed.subarray(0, -16))
    try {
      return Buffer.concat([text, cipher.final()]).toString()
    }
    catch {
      throw new Error('The APIv3 key in WECHAT_PAY isn\'t that of the merchant.')
    }
  }

  /**
   * Each line ends with a line feed, even the last: an empty body still adds its own empty line to
   * what is signed.
   */
  private sign = (...lines: string[]) =>
    sign('sha256', Buffer.from(lines.map(line => `${line}\n`).join('')), this.keys.privateKey).toString('base64')

  private check(body: string, header: Header) {
    const [timestamp = '', nonce, serial, signature] = ['timestamp', 'nonce', 'serial', 'signature']
      .map(name => header(`wechatpay-${name}`) ?? '')
    // A timestamp may differ by 300 seconds in either direction: 300 passes, 301 doesn't. Text
    // that isn't a number becomes NaN, which fails the comparison too.
    const isValid = serial === this.keys.publicKeyId
      && Math.abs(Number(inSeconds()) - Number(timestamp)) <= 300
      && verify('sha256', Buffer.from(`${timestamp}\n${nonce}\n${body}\n`), this.keys.publicKey, Buffer.from(signature, 'base64'))
    if (!isValid)
      throw new Error(`It isn't signed with ${this.keys.publicKeyId}.pem, or is older than five minutes.`)
  }

  private async request(method: 'GET' | 'POST', path: string, payload?: object): Promise<any> {
    // Serialized only once, because the signature must match the very text that is sent.
    const body = payload ? JSON.stringify(payload) : ''
    const [timestamp, nonce] = [inSeconds(), randomBytes(16).toString('hex')]
    const authorization = {
      mchid: this.merchant,
      serial_no: this.keys.serial,
      nonce_str: nonce,
      timestamp,
      signature: this.sign(method, path, timestamp, nonce, body),
    }
    const response = await fetch(this.origin + path, {
      method,
      body: body || undefined,
      redirect: 'error',
      signal: AbortSignal.timeout(paymentLimits.requestTimeout),
      headers: {
        'accept': 'application/json',
        'content-type': 'application/json',
        'user-agent': 'velto',
        // WeChat Pay then signs its response with this public key instead of a certificate.
        'wechatpay-serial': this.keys.publicKeyId,
        'authorization': `WECHATPAY2-SHA256-RSA2048 ${Object.entries(authorization).map(([name, value]) => `${name}="${value}"`).join(',')}`,
      },
    })
    const text = await response.text()
    if (response.ok && response.status !== 202) {
      this.check(text, name => response.headers.get(name))
      return text ? JSON.parse(text) : {}
    }
    // An answer that isn't JSON, such as a proxy's error page, makes this throw a SyntaxError.
    // That isn't a `Declined`, so the outcome counts as unknown.
    const { code, message } = JSON.parse(text)
    // WeChat Pay is busy, hasn't finished yet, or doesn't know whether the request succeeded.
    if (response.status >= 500 || [202, 429].includes(response.status))
      throw new Error(`WeChat Pay: ${code} ${message}`)
    throw new Declined(code, message)
  }
}

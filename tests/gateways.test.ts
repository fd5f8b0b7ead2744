import { sign } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterAll, expect, it } from 'vitest'
import { startGateways } from '../scripts/gateways'

const { url, settings, keys, close } = await startGateways()
afterAll(close)

const signed = (text: string, key: string) =>
  sign('sha256', Buffer.from(text), readFileSync(join(settings.KEYS, key))).toString('base64')

/** Asks the simulated Alipay for an unknown trade, signed with this key. Returns the error code. */
async function askAlipay(key: string) {
  const values: Record<string, string> = {
    app_id: new URL(settings.ALIPAY).username,
    biz_content: '{"out_trade_no":"20261311"}',
    charset: 'utf-8',
    method: 'alipay.trade.query',
    sign_type: 'RSA2',
    timestamp: '2026-01-31 12:00:00',
    version: '1.0',
  }
  // Alipay signs the parameters sorted by name, so `values` is written in that order. The
  // signature itself isn't part of the text.
  const text = Object.entries(values).map(pair => pair.join('=')).join('&')
  const response = await fetch(`${url}/gateway.do?${new URLSearchParams({ ...values, sign: signed(text, key) })}`)
  return (await response.json()).alipay_trade_query_response.sub_code
}

/** Asks the simulated WeChat Pay for an unknown order. `late` is the age of the request in seconds. */
async function askWechatPay(key: string, { late = 0, serial = keys.merchantSerial } = {}) {
  const { username: mchid } = new URL(settings.WECHAT_PAY)
  const path = `/v3/pay/transactions/out-trade-no/20261311?mchid=${mchid}`
  const timestamp = Math.floor(Date.now() / 1000) - late
  // Method, path, time, nonce and body each end with a line break. The nonce is `once`, as the `n`
  // before it belongs to the escape `\n`; the body is empty.
  const signature = signed(`GET\n${path}\n${timestamp}\nonce\n\n`, key)
  const credentials = { mchid, nonce_str: 'once', timestamp, serial_no: serial, signature }
  // An array in a template string is joined with commas, which is how the header separates its
  // fields.
  const Authorization = `WECHATPAY2-SHA256-RSA2048 ${Object.entries(credentials).map(([name, value]) => `${name}="${value}"`)}`
  return (await (await fetch(url + path, { headers: { Authorization } })).json()).code
}

it('the simulated gateways refuse invalid signatures, as the real ones do', async () => {
  expect(await askAlipay('alipay.pem')).toBe('ACQ.TRADE_NOT_EXIST')
  expect(await askAlipay('apiclient_key.pem')).toBe('isv.invalid-signature')
  expect(await askWechatPay('apiclient_key.pem')).toBe('ORDER_NOT_EXIST')
  expect(await askWechatPay('alipay.pem')).toBe('SIGN_ERROR')
  // The key is right here, but a request that is 400 seconds old is refused like a wrong
  // signature.
  expect(await askWechatPay('apiclient_key.pem', { late: 400 })).toBe('SIGN_ERROR')
  expect(await askWechatPay('apiclient_key.pem', { serial: '5A' })).toBe('SIGN_ERROR')
})

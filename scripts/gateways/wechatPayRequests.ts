/*
 * Checks requests to the simulated payment API before anything is done with them. `checkSignature`
 * handles the headers and the signature over the raw body, then `checkFields` compares the parsed
 * body with a table of rules. Both throw `Refused` at the first problem, with the status, code and
 * message for the reply, so code that runs after them can rely on what they checked. The rules for
 * orders and refunds are plain data, with paths into the body as keys.
 */
import type { HonoRequest } from 'hono'
import type { Keys } from './keys'
import { Buffer } from 'node:buffer'
import { verify } from 'node:crypto'

export const merchant = '1900000109'

export type Body = Record<string, any>

export class Refused extends Error {
  constructor(public status: 400 | 401 | 403 | 404, public code: string, message: string, public detail?: object) {
    super(message)
  }
}
const wrongHeader = (message: string) => new Refused(400, 'PARAM_ERROR', message)
const wrongSign = (message: string, detail?: object) => new Refused(401, 'SIGN_ERROR', message, detail)

/** Checks the headers and the signature of a request. */
export function checkSignature(req: HonoRequest, body: string, { merchant: key, merchantSerial, wechatPayId }: Keys) {
  const accepted = req.header('Accept')
  if (!accepted || !req.header('User-Agent'))
    throw wrongHeader('Http头缺少Accept或User-Agent')
  if (!/application\/json|\*\/\*/.test(accepted))
    throw wrongHeader('Http头Accept应为application/json')
  if (req.method === 'POST' && !req.header('Content-Type')?.startsWith('application/json'))
    throw wrongHeader('Http头Content-Type应为application/json')
  // This header is optional, but if it is sent, it must name the key with which the replies are
  // signed.
  const requestedSerial = req.header('Wechatpay-Serial')
  if (requestedSerial && requestedSerial !== wechatPayId)
    throw wrongHeader('平台证书序列号Wechatpay-Serial错误')

  const [type, ...rest] = (req.header('Authorization') ?? '').split(' ')
  if (type !== 'WECHATPAY2-SHA256-RSA2048')
    throw wrongSign('Http头Authorization认证类型不正确')
  // Turns `mchid="1900000109",nonce_str="abc"` into an object, in whatever order the parts come.
  // Values end at the next quote, so the `=` at the end of a Base64 signature is kept.
  const credentials = Object.fromEntries([...rest.join(' ').matchAll(/(\w+)="([^"]*)"/g)].map(([, name, value]) => [name, value]))
  const missing = ['mchid', 'serial_no', 'nonce_str', 'timestamp', 'signature'].filter(name => !credentials[name])
  if (missing.length)
    throw wrongSign(`Http头Authorization值格式错误，缺少${missing}，请参考《微信支付商户REST API签名规则》`)
  if (credentials.mchid !== merchant)
    throw wrongSign('商户号不存在，请检查Authorization中的mchid')
  if (credentials.serial_no !== merchantSerial)
    throw wrongSign('商户证书序列号有误。请使用签名私钥匹配的证书序列号')
  // The negated comparison also refuses a timestamp that isn't a number: `NaN <= 300` is false,
  // but so is `NaN > 300`.
  if (!(Math.abs(Date.now() / 1000 - Number(credentials.timestamp)) <= 300))
    throw wrongSign('Http头Authorization中的timestamp与发起请求的时间不得超过5分钟')

  const { pathname, search } = new URL(req.url)
  const url = `${pathname}${search}`
  // The query belongs to the signed address. Each of the five parts ends with a line break, even
  // an empty body.
  const text = `${req.method}\n${url}\n${credentials.timestamp}\n${credentials.nonce_str}\n${body}\n`
  if (!verify('sha256', Buffer.from(text), key, Buffer.from(credentials.signature, 'base64'))) {
    const sign_information = { method: req.method, sign_message_length: text.length, truncated_sign_message: text, url }
    const detail = { issue: 'sign not match' }
    throw wrongSign('错误的签名，验签失败', { detail, field: 'signature', location: 'authorization', sign_information })
  }
}

/** The rules for a field. `max` is the length of a text in bytes; numbers have none. */
interface Rule { name: string, max?: number, pattern?: RegExp, isOptional?: boolean }
export type Rules = Record<string, Rule>

/** Checks the fields of a request, and reports errors as WeChat Pay does. */
export function checkFields(body: Body, rules: Rules) {
  for (const [path, { name, max, pattern, isOptional }] of Object.entries(rules)) {
    // `amount/total` leads to `body.amount.total`. If `amount` is missing, the value is undefined
    // and is reported as a missing field, instead of causing a TypeError.
    const value = path.split('/').reduce<any>((part, key) => part?.[key], body)
    // Each check below relies on this function throwing, as it reads the value as if the earlier
    // checks had passed.
    const refuse = (rule: string) => {
      throw new Refused(400, 'PARAM_ERROR', `输入源“/body/${path}”映射到值字段“${name}”${rule}`, { location: 'body', value })
    }
    if (value === undefined || value === null) {
      if (isOptional)
        continue
      refuse('必填性规则校验失败，此字段为必填项')
    }
    // A rule without `max` describes a number, which must be an integer of at least 1, so an
    // amount of 0 is refused.
    if (!max) {
      if (!Number.isInteger(value))
        refuse('数值规则校验失败，应为整数')
      if (value < 1)
        refuse('数值规则校验失败，值低于最小值 1')
      continue
    }
    if (typeof value !== 'string')
      refuse('字符串规则校验失败，应为字符串')
    if (/[\u{10000}-\u{10FFFF}]/u.test(value))
      refuse('字符串规则校验失败，仅支持一至三个字节编码的字符')
    // The limits count bytes in UTF-8, not characters: most Chinese characters take 3, so a
    // description of at most 127 bytes has room for 42 of them.
    const size = Buffer.byteLength(value)
    if (!size)
      refuse('字符串规则校验失败，字节数 0，小于最小值 1')
    if (size > max)
      refuse(`字符串规则校验失败，字节数 ${size}，大于最大值 ${max}`)
    if (pattern?.test(value) === false)
      refuse(`字符串规则校验失败，字符串必须匹配正则表达式“${pattern.source}”`)
  }
}

/**
 * Allows a host, a port and a path, but neither a query nor a fragment.
 */
const address = /^https?:\/\/[^\s/?#@:]+(?::\d{2,5})?(?:\/[^\s?#[\]]*)?$/

export const orderRules: Rules = {
  'appid': { name: '公众号ID', max: 32 },
  'mchid': { name: '直连商户号', max: 32 },
  'description': { name: '商品描述', max: 127 },
  'out_trade_no': { name: '商户订单号', max: 32, pattern: /^[\w\-|*]{6,}$/ },
  'time_expire': { name: '交易结束时间', max: 64, pattern: /^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d(?:\.\d+)?(?:Z|[+-]\d\d:\d\d)$/, isOptional: true },
  'notify_url': { name: '通知地址', max: 255, pattern: address },
  'amount/total': { name: '总金额' },
  'amount/currency': { name: '货币类型', max: 16, pattern: /^CNY$/, isOptional: true },
}

/**
 * These are checked together with `orderRules`, and only for the kind being ordered.
 */
export const kindRules: Record<'jsapi' | 'h5' | 'native', Rules> = {
  jsapi: { 'payer/openid': { name: '用户标识', max: 128 } },
  h5: {
    'scene_info/payer_client_ip': { name: '用户终端IP', max: 45 },
    'scene_info/h5_info/type': { name: '场景类型', max: 32 },
  },
  native: {},
}

/**
 * Both order numbers are optional here, because a rule sees just one field. `refund` checks that
 * exactly one is given.
 */
export const refundRules: Rules = {
  'transaction_id': { name: '微信支付订单号', max: 32, isOptional: true },
  'out_trade_no': { name: '商户订单号', max: 32, isOptional: true },
  'out_refund_no': { name: '商户退款单号', max: 64, pattern: /^[\w\-|*@]+$/ },
  'reason': { name: '退款原因', max: 80, isOptional: true },
  'amount/refund': { name: '退款金额' },
  'amount/total': { name: '原订单金额' },
  'amount/currency': { name: '退款币种', max: 16, pattern: /^CNY$/ },
}

/*
 * Turns an HTTP request into checked parameters for a simulated Alipay gateway. `valuesOf` decodes
 * the query and body into one record, and `check` tests the common parameters and the signature
 * before it returns the parsed `biz_content`. The fields of that content are then tested one by
 * one with `fenOf`, `checkText` and `endOf`. A value that fails a test ends the work with a thrown
 * `Refused`, which carries the code, the reason and the message for the reply. Nothing is kept
 * between requests.
 */
import type { KeyObject } from 'node:crypto'
import { Buffer } from 'node:buffer'
import { verify } from 'node:crypto'

export const appId = '2021005100000017'

export type Values = Record<string, string>
/** The content of `biz_content`. */
export type Content = Record<string, any>

export class Refused extends Error {
  constructor(public code: '40001' | '40002' | '40004' | '40005', public reason: string, message: string) {
    super(message)
  }
}
const missingField = (name: string, what: string) => new Refused('40001', `isv.missing-${name}`, `缺少${what}参数`)
export const invalid = (name: string, message: string) => new Refused('40002', `isv.invalid-${name}`, message)
export const failed = (reason: string, message: string) => new Refused('40004', `ACQ.${reason}`, message)

/** The text that is signed: all parameters with a value, sorted by name. */
export const signedText = (values: Values, ...without: string[]) => Object.keys(values)
  .filter(name => values[name] && !['sign', ...without].includes(name))
  .sort()
  .map(name => `${name}=${values[name]}`)
  .join('&')

/** Parses the parameters in the charset that the URL names. The default is GBK, as at the real gateway. */
export async function valuesOf(request: Request): Promise<Values> {
  const { search } = new URL(request.url)
  // The charset is searched in the raw query, because nothing can be decoded before it is known.
  const decoder = new TextDecoder(/[?&]charset=utf-8(?:&|$)/i.test(search) ? 'utf-8' : 'gbk')
  // Each escape becomes one character per byte, and `latin1` turns these back into the bytes to
  // decode: `%D6%D0` becomes D6 D0, which is 中 in GBK. The plus signs must be replaced first, or
  // an escaped plus (`%2B`) would end up as a space.
  const decode = (text: string) => decoder.decode(Buffer.from(
    text.replaceAll('+', ' ').replace(/%([\da-f]{2})/gi, (_, code) => String.fromCharCode(Number.parseInt(code, 16))),
    'latin1',
  ))
  const body = request.method === 'POST' ? await request.text() : ''
  // The body comes after the query, so its value wins if a name occurs in both.
  return Object.fromEntries(`${search.slice(1)}&${body}`.split('&').filter(Boolean).map((pair) => {
    // Only the first `=` separates name and value. The others belong to the value, such as the
    // padding of a Base64 signature.
    const [name, ...value] = pair.split('=')
    return [decode(name), decode(value.join('='))]
  }))
}

const isAddress = (text: string) => /^https?:\/\//.test(text) && text.length <= 256 && URL.canParse(text)

/** Checks the parameters that all requests have in common, and returns `biz_content`. */
export function check(values: Values, key: KeyObject): Content {
  // The order decides which field is reported if several are absent. An empty value counts as
  // absent.
  const requiredFields = {
    method: ['method', '方法名'],
    app_id: ['app-id', 'appId'],
    sign_type: ['signature-type', '签名类型'],
    sign: ['signature', '签名'],
    timestamp: ['timestamp', '时间戳'],
    version: ['version', '版本'],
  }
  for (const [name, [reason, what]] of Object.entries(requiredFields)) {
    if (!values[name])
      throw missingField(reason, what)
  }
  if (values.app_id !== appId)
    throw invalid('app-id', '无效的AppID参数')
  if (values.sign_type !== 'RSA2')
    throw invalid('signature-type', '无效的签名类型')
  if (!/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/.test(values.timestamp))
    throw invalid('timestamp', '非法的时间戳参数')
  // An absent charset is tested as the text `undefined`, so it is refused here with 40002 instead
  // of 40001.
  if (!/^(?:utf-8|gbk|gb2312)$/i.test(values.charset))
    throw invalid('charset', '字符集错误')
  if (values.version !== '1.0')
    throw invalid('parameter', '参数无效：version')
  if (values.format && values.format.toUpperCase() !== 'JSON')
    throw invalid('format', '无效的数据格式')
  // `sign` is left out of this text, but `sign_type` is part of it.
  const text = signedText(values)
  if (!verify('sha256', Buffer.from(text), key, Buffer.from(values.sign, 'base64')))
    throw invalid('signature', `验签出错，建议检查签名字符串或签名私钥与应用公钥是否匹配，网关生成的验签字符串为：${text}`)
  if (![values.notify_url, values.return_url].every(address => !address || isAddress(address)))
    throw invalid('parameter', '参数无效：notify_url与return_url应为http(s)地址，最长256个字符')
  try {
    // An absent `biz_content` makes `JSON.parse` throw, and `null` fails the test below, so both
    // reach the refusal at the end.
    const content = JSON.parse(values.biz_content)
    if (content && typeof content === 'object')
      return content
  }
  catch {}
  throw invalid('parameter', '参数无效：biz_content应为JSON')
}

/** Converts an amount from yuan to fen. */
export function fenOf(content: Content, name: string) {
  // Rounding is needed because 0.29 * 100 gives 28.999999999999996 instead of 29.
  const amount = Math.round(Number(content[name]) * 100)
  // The pattern refuses signs, exponents and a third decimal, which rounding would hide. It lets
  // 0.00 and 999999999 pass, so the limits in fen are needed too.
  if (!/^\d{1,9}(?:\.\d{1,2})?$/.test(String(content[name])) || amount < 1 || amount > 100_000_000_00)
    throw failed('INVALID_PARAMETER', `参数无效：${name}应为0.01至100000000元，最多两位小数`)
  return amount
}

/** Checks a text. It is optional unless it has a `pattern`. */
export function checkText(content: Content, name: string, max: number, pattern?: RegExp) {
  const value = content[name] ?? ''
  // Without a pattern, `test` isn't called and the result is `undefined`, which is why this
  // compares with `false`.
  if (typeof value !== 'string' || value.length > max || pattern?.test(value) === false)
    throw failed('INVALID_PARAMETER', `参数无效：${name}应为最长${max}个字符的文字${pattern ? `，必填，须符合${pattern}` : ''}`)
}

/** The time until which a payment page can be used, from `time_expire` or `timeout_express`. */
export function endOf({ time_expire: time, timeout_express: span = '15d' }: Content) {
  const units: Record<string, number> = { m: 60_000, h: 3_600_000, d: 86_400_000 }
  // A span of another form leaves `unit` undefined. The sum below is then NaN, which the last
  // check refuses.
  const [, count, unit] = /^(\d+)([mhd])$/.exec(span) ?? []
  const isTime = /^\d{4}-\d\d-\d\d \d\d:\d\d(?::\d\d)?$/.test(time)
  // `time_expire` takes precedence. The fixed offset makes 12:00 mean 04:00 UTC on every machine.
  // A span of `90m` adds 90 * 60,000 = 5,400,000 ms.
  const ends = time ? isTime && +new Date(`${time.replace(' ', 'T')}+08:00`) : Date.now() + Number(count) * units[unit]
  // The first test catches NaN and `false`. The additional minute leaves room for a caller whose
  // clock is slightly ahead.
  if (!(ends && ends > Date.now() && ends <= Date.now() + 15 * units.d + units.m))
    throw failed('INVALID_PARAMETER', '参数无效：time_expire应为北京时间yyyy-MM-dd HH:mm:ss，晚于现在，不超过15天')
  return new Date(ends)
}

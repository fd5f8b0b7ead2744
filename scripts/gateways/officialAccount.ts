/*
 * Plays WeChat's side of two flows, with all state in the memory of one `account` call. For
 * signing in, the authorize page sends the browser back with a code, the server exchanges this
 * code once for an access token, and the token gives access to the user's profile. For page
 * signatures, the server gets a token with its app id and secret, and with that token a ticket.
 * `isSigned` then recomputes a page's signature from the same ticket. The access tokens of the two
 * flows are separate and can't replace each other.
 */
import type { Context } from 'hono'
import type { Person } from './wechatUsers'
import { createHash, randomBytes, randomInt } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { Hono } from 'hono'
import { getCookie, setCookie } from 'hono/cookie'
import { isWechat } from './context'
import { allowPage, noticePage } from './pages'
import { people, personOf } from './wechatUsers'

export const appId = 'wx7a3f0c5e9b1d2468'
export const secret = '5f2c8e1a94b7d06358e1c7a2f4093bd6'

/**
 * The codes and texts of the error replies. `Code` is derived from the keys, so a refusal without
 * a text here doesn't compile.
 */
const refusals = {
  40001: 'invalid credential, access_token is invalid or not latest',
  40002: 'invalid grant_type',
  40003: 'invalid openid',
  40013: 'invalid appid',
  40029: 'invalid code',
  40097: 'invalid args',
  40125: 'invalid appsecret',
  40163: 'code been used',
  41001: 'access_token missing',
  41002: 'appid missing',
  41004: 'appsecret missing',
  41008: 'missing code',
  43002: 'require POST method',
  45011: 'api minute-quota reach limit, must slower, retry next minute',
  47001: 'data format error',
  48001: 'api unauthorized',
}
type Code = keyof typeof refusals

/**
 * In milliseconds, so two hours. The replies state it in seconds, as 7200.
 */
const lifetime = 7_200_000
const token = () => `${randomInt(10, 99)}_${randomBytes(60).toString('base64url')}`
/**
 * Rounds up, so 1,500 ms become 2 seconds and a token that is still valid is never reported with
 * 0.
 */
const secondsUntil = (ends: number) => Math.ceil((ends - Date.now()) / 1000)
const refuse = (code: Code) => ({ errcode: code, errmsg: `${refusals[code]}, rid: ${randomBytes(4).toString('hex')}` })
/**
 * Returns the first error only, and `undefined` if both values are right. The app id is judged
 * before the secret.
 */
const ownerError = ({ appid, secret: given }: Record<string, string>): Code | undefined =>
  !appid ? 41002 : appid !== appId ? 40013 : !given ? 41004 : given !== secret ? 40125 : undefined

/** The WeChat user that was chosen in this browser. */
export const personHere = (context: Context) => personOf(getCookie(context, 'openid'))

/** The order of the parameters matters, as the real page matches the whole URL against a pattern. */
const pageAddress = /^\?appid=([^&]*)&redirect_uri=([^&]*)&response_type=code&scope=(snsapi_base|snsapi_userinfo)(?:&state=([a-z0-9]{0,128}))?$/i

/** Simulates the official account: signing in with WeChat, and signatures for the functions of WeChat's browser. */
export function account(url: string) {
  // `ends` is a time in milliseconds. The same shape serves codes, which last five minutes, and
  // access tokens, which last two hours.
  interface Login { person: Person, scope: string, ends: number, isUsed?: boolean }
  // Used codes stay in the map, so that a second use can be told from an unknown code.
  const codes = new Map<string, Login>()
  const logins = new Map<string, Login>()
  // With `made` at 0 it counts as expired, so the first request creates a token.
  let access = { token: '', made: 0 }
  let ticket = { token: '', made: 0 }
  const app = new Hono()

  // GET shows the page, and POST receives the choice from its form, which has no action and so
  // returns to the same URL with its query.
  app.on(['GET', 'POST'], '/connect/oauth2/authorize', async (context) => {
    const errorPage = (text: string) => context.html(noticePage('微信', '无法打开', text), 400)
    if (!isWechat(context))
      return errorPage('请在微信客户端打开链接')
    // Works on the raw query, because the order and the encoding of the parameters are checked
    // too. Without a match, `scope` stays undefined, which the next line uses as the sign of a
    // malformed URL.
    const [, appid, redirect = '', scope, state = ''] = pageAddress.exec(new URL(context.req.url).search) ?? []
    if (!scope)
      return errorPage('参数及其顺序应为appid、redirect_uri、response_type=code、scope、state，其中state为最长128位的字母和数字。')
    if (appid !== appId)
      return errorPage('appid参数错误')
    const target = decodeURIComponent(redirect)
    if (!/^https?%3A%2F%2F/i.test(redirect) || !URL.canParse(target))
      return errorPage('redirect_uri应为编码后的http(s)地址。')

    const isSilent = scope === 'snsapi_base'
    const chosen = context.req.method === 'POST' ? String((await context.req.parseBody()).openid) : ''
    // The silent scope never asks: it takes the user remembered in the cookie, or else the first
    // one. The other scope accepts only a choice posted just now, even if there is a cookie.
    const person = isSilent ? personHere(context) ?? people[0] : personOf(chosen)
    // `none` is the value of the button 拒绝 in `allowPage`. The browser then stays here and isn't
    // sent back to the app.
    if (!person)
      return context.html(chosen === 'none' ? noticePage('微信', '已拒绝') : allowPage(people))
    // Lets `personHere` find the same user in later requests of this browser.
    setCookie(context, 'openid', person.openid)
    const code = `0${randomBytes(24).toString('base64url').slice(1)}`
    codes.set(code, { person, scope, ends: Date.now() + 300_000 })
    const next = new URL(target)
    // `append` keeps the parameters that the target already has. `state` is added even if it is
    // empty.
    next.searchParams.append('code', code)
    next.searchParams.append('state', state)
    return context.redirect(next.href)
  })

  /** JSON with the content type of a text, as the real API sends it. */
  const text = (answer: object) => new Response(JSON.stringify(answer), { headers: { 'Content-Type': 'text/plain' } })

  app.get('/sns/oauth2/access_token', ({ req }) => {
    const { code, grant_type, ...owner } = req.query()
    // The app's own credentials are judged first, so a wrong secret is reported even if the code
    // is absent too.
    const error = ownerError(owner) ?? (!code ? 41008 : grant_type !== 'authorization_code' ? 40002 : undefined)
    if (error)
      return text(refuse(error))
    const login = codes.get(code)
    // A used code gives 40163 even after it has expired. Unknown and expired codes both give
    // 40029.
    if (!login || login.isUsed || login.ends < Date.now())
      return text(refuse(login?.isUsed ? 40163 : 40029))
    login.isUsed = true
    const { scope, person: { openid, unionid } } = login
    const access_token = token()
    // The copy gets its own end, counted from now and independent of the code's five minutes.
    logins.set(access_token, { ...login, ends: Date.now() + lifetime })
    const forUserInfo = scope === 'snsapi_userinfo' ? { unionid } : {}
    return text({ access_token, expires_in: lifetime / 1000, refresh_token: token(), openid, scope, ...forUserInfo })
  })

  app.get('/sns/userinfo', ({ req }) => {
    const { access_token, openid } = req.query()
    const login = logins.get(access_token)
    if (!login || login.ends < Date.now())
      return text(refuse(access_token ? 40001 : 41001))
    const { nickname, unionid, hasPicture } = login.person
    // The token belongs to one user, so the `openid` of somebody else is refused even if it
    // exists.
    if (login.person.openid !== openid)
      return text(refuse(40003))
    if (login.scope !== 'snsapi_userinfo')
      return text(refuse(48001))
    const headimgurl = hasPicture ? `${url}/mmopen/face/132` : ''
    return text({ openid, nickname, sex: 0, language: '', city: '', province: '', country: '', headimgurl, privilege: [], unionid })
  })

  app.get('/mmopen/face/132', ({ body }) => body(readFileSync('public/images/icon-180.png'), 200, { 'Content-Type': 'image/png' }))

  app.all('/cgi-bin/stable_token', async ({ req, json }) => {
    // `false` stands for a wrong method. A body that can't be parsed becomes an empty object and
    // is refused with 47001 below.
    const body = req.method === 'POST' && await req.json().catch(() => ({}))
    const isLatest = Date.now() < access.made + lifetime
    const wrong = !body
      ? 43002
      : !Object.keys(body).length
          ? 47001
          : ownerError(body) ?? (body.grant_type !== 'client_credential' ? 40002 : undefined)
    if (wrong)
      return json(refuse(wrong))
    // Counts from the creation of the current token, whether or not that was forced.
    if (body.force_refresh && Date.now() < access.made + 30_000)
      return json(refuse(45011))
    // Without `force_refresh`, all callers get the same token until it expires. A new one replaces
    // it, and the former is invalid at once because only one is stored.
    if (body.force_refresh || !isLatest)
      access = { token: token(), made: Date.now() }
    return json({ access_token: access.token, expires_in: secondsUntil(access.made + lifetime) })
  })

  app.get('/cgi-bin/ticket/getticket', ({ req, json }) => {
    const { access_token, type } = req.query()
    if (!access_token || access_token !== access.token || Date.now() >= access.made + lifetime)
      return json(refuse(access_token ? 40001 : 41001))
    if (type !== 'jsapi')
      return json(refuse(40097))
    // The ticket has its own two hours, so a new access token doesn't change it and signed pages
    // stay valid.
    if (Date.now() >= ticket.made + lifetime)
      ticket = { token: `HoagFKDcsGMVCIY2vOjf9${randomBytes(48).toString('base64url')}`, made: Date.now() }
    return json({ errcode: 0, errmsg: 'ok', ticket: ticket.token, expires_in: secondsUntil(ticket.made + lifetime) })
  })

  /** Whether the URL of a page was signed with the ticket. */
  function isSigned({ verifyAppId, verifyNonceStr, verifyTimestamp, verifySignature, url = '' }: Record<string, string>) {
    // The names, their order and their lower case must equal those in the text that the app
    // signed. The part from `#` is cut off, as it doesn't belong to the signed URL.
    const signed = `jsapi_ticket=${ticket.token}&noncestr=${verifyNonceStr}&timestamp=${verifyTimestamp}&url=${url.split('#')[0]}`
    return verifyAppId === appId && !!ticket.token && createHash('sha1').update(signed).digest('hex') === verifySignature
  }

  return { app, isSigned }
}

import type { Context } from 'hono'
import { deleteCookie, getCookie, setCookie } from 'hono/cookie'

/**
 * What a device keeps of a sign-in beside the app's own storage, which some browsers empty after a week without a
 * visit:
 * - `device` tells whose device it was, and opens nothing;
 * - `login` brings the login back: no script reads it, no other site sends it, and it goes to one call alone;
 * - `proven` is that login once more, for some minutes: behind a gift's link, the call that follows the proof of a
 * number brings no token;
 * - `student` says whose first password was right here just now: good for choosing another one, and nothing else;
 * - `openid` is what WeChat Pay calls whoever uses this browser. Another WeChat may be on the phone the next time;
 * - `signedIn` says to the app that there is something to bring back. Whoever signs out takes it away, also without a
 * connection.
 */
const lasting = { maxAge: 400 * 24 * 3600, httpOnly: true, sameSite: 'Lax' } as const
const toCalls = '/halvorin'
const toOneCall = '/halvorin/app/user/loginOnDevice'
const toClaims = '/halvorin/wx/common'
const toStudents = '/halvorin/app/sch'

export const deviceIn = (context: Context) => getCookie(context, 'device')
export const keptLogin = (context: Context) => getCookie(context, 'login') ?? ''
export const provenLogin = (context: Context) =>
  context.req.path.startsWith(`${toClaims}/`) ? getCookie(context, 'proven') ?? '' : ''

export const provenStudent = (context: Context) => getCookie(context, 'student') ?? ''
export const keepStudent = (context: Context, key: string, secure: boolean) =>
  setCookie(context, 'student', key, { ...lasting, secure, maxAge: 10 * 60, path: toStudents, sameSite: 'Strict' })

export const openidIn = (context: Context) => getCookie(context, 'openid') ?? ''
export const keepOpenid = (context: Context, openid: string, secure: boolean) =>
  setCookie(context, 'openid', openid, { ...lasting, secure, maxAge: undefined, path: toCalls })

/** `secure` ones never travel without encryption. */
export function keepSignIn(context: Context, token: string, device: string, secure: boolean) {
  const kept = { ...lasting, secure }
  setCookie(context, 'device', device, { ...kept, path: '/' })
  setCookie(context, 'login', token, { ...kept, path: toOneCall, sameSite: 'Strict' })
  setCookie(context, 'proven', token, { ...kept, maxAge: 10 * 60, path: toClaims, sameSite: 'Strict' })
  setCookie(context, 'signedIn', '1', { ...kept, path: '/', httpOnly: false })
}

export function forgetSignIn(context: Context) {
  deleteCookie(context, 'login', { path: toOneCall })
  deleteCookie(context, 'proven', { path: toClaims })
  deleteCookie(context, 'signedIn', { path: '/' })
}

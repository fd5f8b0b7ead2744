import type { Context } from 'hono'
import { deleteCookie, getCookie, setCookie } from 'hono/cookie'

/**
 * Cookies that keep a device signed in. Some browsers clear the app's own storage after a week without a visit.
 * - `device` names the last user of the device. It grants no access.
 * - `login` is the session token. No script can read it, and it is sent to one call only, which restores the session.
 * - `proven` is the same token for ten minutes. The call that claims a gift after verifying a phone number needs it, as
 * it sends no token itself.
 * - `student` proves that a student's initial password was correct. It only allows setting a new password.
 * - `openid` is the user's id at WeChat Pay. It ends with the browser session, as another WeChat account may be used
 * next.
 * - `signedIn` tells the app that there is a session to restore. The app deletes it on sign-out, even without a
 * connection.
 */
const baseOptions = { maxAge: 400 * 24 * 3600, httpOnly: true, sameSite: 'Lax' } as const
const apiPath = '/halvorin'
const restorePath = '/halvorin/app/user/loginOnDevice'
const claimPath = '/halvorin/wx/common'
const studentPath = '/halvorin/app/sch'

export const deviceCookie = (context: Context) => getCookie(context, 'device')
export const loginCookie = (context: Context) => getCookie(context, 'login') ?? ''
export const provenCookie = (context: Context) =>
  context.req.path.startsWith(`${claimPath}/`) ? getCookie(context, 'proven') ?? '' : ''

export const studentCookie = (context: Context) => getCookie(context, 'student') ?? ''
export const setStudentCookie = (context: Context, key: string, secure: boolean) =>
  setCookie(context, 'student', key, { ...baseOptions, secure, maxAge: 10 * 60, path: studentPath, sameSite: 'Strict' })

export const openidCookie = (context: Context) => getCookie(context, 'openid') ?? ''
export const setOpenidCookie = (context: Context, openid: string, secure: boolean) =>
  setCookie(context, 'openid', openid, { ...baseOptions, secure, maxAge: undefined, path: apiPath })

/** `secure` cookies are only sent over HTTPS. */
export function setSignInCookies(context: Context, token: string, device: string, secure: boolean) {
  const options = { ...baseOptions, secure }
  setCookie(context, 'device', device, { ...options, path: '/' })
  setCookie(context, 'login', token, { ...options, path: restorePath, sameSite: 'Strict' })
  setCookie(context, 'proven', token, { ...options, maxAge: 10 * 60, path: claimPath, sameSite: 'Strict' })
  setCookie(context, 'signedIn', '1', { ...options, path: '/', httpOnly: false })
}

export function clearSignInCookies(context: Context) {
  deleteCookie(context, 'login', { path: restorePath })
  deleteCookie(context, 'proven', { path: claimPath })
  deleteCookie(context, 'signedIn', { path: '/' })
}

import type { Query } from '@/platform/address'
import type { OpenPage } from '@/platform/stack'
import { isMobile } from '@domain/validators'
import { onMounted } from 'vue'
import { address, addressOf, locate } from '@/platform/address'
import { goBack, onAnswer, openPage, restartAt, usePage } from '@/platform/pages'
import { firstPage } from '@/platform/routes'
import { top } from '@/platform/stack'
import { storage } from '@/platform/storage'

declare module '@/platform/storage' {
  interface Keys {
    /** Where a sign-in leads back to. */
    backUrl: string
    /** The number that signed in last, filled in the next time. */
    loginPhone: string
    /** The account's number, and the one that last claimed a gift, as the pages of invitations keep them. */
    phone: string
    activityUserTel: string
    /** Which link and which channel brought the user here. */
    shareLinkId: string
    channelId: string
  }
}

/** Follows the login wherever a view reads it. */
export const isLoggedIn = () => !!storage.get('token')

let asking: OpenPage | undefined
/** Whether a sign-in is open for this page. What the page asks meanwhile opens no second one. */
export const isAsking = (page: OpenPage) => page === asking

/** Opens the sign-in on top of a page, and answers whether the user took it. */
export async function askToSignIn(page: OpenPage) {
  asking = page
  await openPage('/pages/user/login/login')
  asking = undefined
  return isLoggedIn()
}

/** What a guest wanted on which page when they were sent to sign in, and what it was about. */
let wish: { what: string, about: any[] } | undefined

/** Sends a guest to sign in; afterwards the same page opens again, or the one that was wanted. */
export async function toLogin(page = usePage(), wanted = addressOf(page)) {
  storage.set('backUrl', wanted)
  // Whoever declines isn't led here by a later sign-in.
  if (!await askToSignIn(page)) {
    storage.remove('backUrl')
    wish = undefined
  }
}

/**
 * What only members do. A guest signs in first, and it is done once they are back, without another tap: by the part
 * that bears the same `name` on the page, which has begun anew by then. What was chosen there comes along as arguments.
 * `isDone` says that nothing is left to do.
 *
 *     const follow = forMembers(`follow ${userId}`, () => http.post('app/…/addFollow', { userId }))
 */
export function forMembers<About extends any[]>(
  name: string,
  act: (...about: About) => unknown,
  isDone: () => unknown = () => false,
) {
  const page = usePage()
  const what = () => `${addressOf(page)} ${name}`
  onMounted(async () => {
    if (!isLoggedIn() || wish?.what !== what())
      return
    const { about } = wish
    wish = undefined
    if (!await isDone())
      void act(...about as About)
  })
  return (...about: About) => {
    if (isLoggedIn())
      return act(...about)
    wish = { what: what(), about }
    return toLogin(page)
  }
}

/** Opens a page that only members have. A guest signs in first, and comes straight there. */
export function openAsMember(target: string, query?: Query) {
  if (isLoggedIn())
    return openPage(target, query)
  const { route, query: fields } = locate(target, query)
  return toLogin(usePage(), route && address(route.path, fields))
}

/** For pages that have nothing to show a guest: whoever declines to sign in leaves them, too. */
export async function membersOnly(page = usePage()) {
  if (isLoggedIn())
    return
  await toLogin(page)
  if (!isLoggedIn() && page === top.value)
    await goBack()
}

/** Keeps the login that the server has just given, and the number for the next time. */
export function keepLogin(token: string, tel = '') {
  storage.set('token', token)
  if (isMobile(tel))
    storage.set('loginPhone', tel)
}

/** Brings back a login that the browser has emptied out of the app's storage. Whoever has signed out stays so. */
export async function restoreLogin(ask: () => Promise<{ token: string }>) {
  if (isLoggedIn() || !document.cookie.includes('signedIn='))
    return
  const { token } = await ask().catch(() => ({ token: '' }))
  if (token)
    keepLogin(token)
}

/** Whoever comes by somebody's link, to whatever page, came by them: also where they register later. */
export function rememberOrigin({ shareLinkId, channelId }: Record<string, string> = {}) {
  if (shareLinkId !== undefined)
    storage.set('shareLinkId', shareLinkId)
  if (channelId !== undefined)
    storage.set('channelId', channelId)
}

/** Which link and which channel a new account is credited to. */
export const origin = () => ({ shareLinkId: storage.get('shareLinkId'), channelId: storage.get('channelId') })

const wechat = '/pages/user/login/wechat'

/** Asks WeChat who the user is: `take` gets a one-time code that only the server can read. Answers what asks. */
export function useWechat(take: (code: string) => unknown) {
  onAnswer(wechat, take)
  return () => openPage(wechat)
}

/**
 * Forgets the user and what they worked on, and begins anew. Unsaved texts wait for them. `more` names what else
 * goes.
 */
export async function forgetUser(...more: ('backUrl' | 'jumpUrl' | 'loginPhone')[]) {
  document.cookie = 'signedIn=; path=/; max-age=0'
  storage.remove('token', 'activityUserTel', 'phone', 'resume', 'cvBasicEntity', 'currentModule', 'currentModuleItem', 'currentSkill', 'currentSkillInfo', 'address', ...more)
  await restartAt(`/${firstPage}`)
}

import type { Query } from '@/platform/address'
import type { OpenPage } from '@/platform/stack'
import { isMobile } from '@domain/validators'
import { nextTick, onMounted, watch } from 'vue'
import { address, addressOf, locate } from '@/platform/address'
import { tell } from '@/platform/dialogs'
import { goBack, openPage, renewAll, restartAt, usePage } from '@/platform/pages'
import { firstPage } from '@/platform/routes'
import { stack, top } from '@/platform/stack'
import { keepPerSession, storage } from '@/platform/storage'
import { dropOthersTabData, signInKeys, stashUserData } from './userStorage'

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
    /** What a guest wanted on which page when they were sent to sign in, and what it was about. */
    wish: { what: string, path: string, query: Query, about: any[] }
  }
}
// They may look up their code in another app, and the phone drops this one.
keepPerSession('wish', 'backUrl')

/** Follows the login wherever a view reads it. */
export const isLoggedIn = () => !!storage.get('token')

/** The ways in, with the questions about the job that follow them. */
export const isSignIn = (path: string) => /^pages\/(?:user\/(?:login|register|jobInfo)|school\/login)/.test(path)

/**
 * After each change of the open pages: whoever leaves a sign-in without a login, or otherwise than to where it leads
 * back, has given up what it was for.
 */
export function giveUpWishes() {
  // The app may have been closed on one.
  let signingIn = true
  return () => {
    const before = signingIn
    signingIn = stack.some(({ route }) => isSignIn(route.path))
    if (before && !signingIn && (!isLoggedIn() || storage.get('backUrl')))
      storage.remove('backUrl', 'wish')
  }
}

/** Whether somebody has just come back to this page like that. */
const hasDeclined = (page: OpenPage) => [...page.answers.keys()].some(isSignIn)

let asking: { page: OpenPage, answer: Promise<boolean> } | undefined
/** Whether the sign-in was offered for this page already. What the page asks then opens no second one. */
export const isAsked = (page: OpenPage) => page === asking?.page || hasDeclined(page)

/** Opens the sign-in on top of a page, one for all who ask, and answers whether the user took it. */
export function askToSignIn(page: OpenPage) {
  if (asking?.page !== page) {
    const answer = openPage('/pages/user/login/login').then(() => {
      asking = undefined
      return isLoggedIn()
    })
    asking = { page, answer }
  }
  return asking.answer
}

/** Sends a guest to sign in; afterwards the same page opens again, or the one that was wanted. */
export async function toLogin(page = usePage(), wanted = addressOf(page)) {
  storage.set('backUrl', wanted)
  await askToSignIn(page)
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
  const { path } = page.route
  /** A page that has begun anew may name more in its address by now, such as its tab. */
  const isHere = (query: Query = {}) =>
    Object.entries(query).every(([field, value]) => (page.query[field] ?? value) === value)
  onMounted(async () => {
    const wish = storage.get('wish')
    // Below the sign-in the page may draw its parts once more before it begins anew.
    if (!isLoggedIn() || page !== top.value || !wish || wish.what !== name || wish.path !== path || !isHere(wish.query))
      return
    const { about } = wish
    storage.remove('wish')
    if (!await isDone())
      void act(...about as About)
  })
  return (...about: About) => {
    if (isLoggedIn())
      return act(...about)
    storage.set('wish', { what: name, path, query: { ...page.query }, about })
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

/** The page to which somebody has come back who didn't want to sign in for another one. */
let refuge: OpenPage | undefined

/**
 * For pages that have nothing to show a guest: whoever declines to sign in leaves them, too. Where that leads to
 * another such page, it asks no second time.
 */
export async function membersOnly(page = usePage()) {
  if (isLoggedIn())
    return
  if (page === refuge)
    page.answers.set('pages/user/login/login', [undefined, {}])
  // What the page asks for while it begins is still its own.
  await (hasDeclined(page) ? nextTick() : toLogin(page))
  if (isLoggedIn() || page !== top.value)
    return
  const left = goBack()
  refuge = top.value
  await left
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

/** Forgets the user, and begins anew. What they hadn't saved waits for them. */
export async function forgetUser() {
  document.cookie = 'signedIn=; path=/; max-age=0'
  stashUserData()
  storage.remove(...signInKeys)
  await restartAt(`/${firstPage}`)
}

/**
 * What is open here begins anew where a login has ended, here or in another tab, and where another tab has signed
 * somebody in. Only what a guest has begun here goes on as theirs.
 */
export function followOwner() {
  dropOthersTabData()
  storage.set('pagesOf', isLoggedIn() ? storage.get('draftsOf') : '')
  watch(() => storage.get('draftsOf'), (owner) => {
    const former = storage.get('pagesOf')
    const { isHeld, touched } = top.value ?? {}
    if (owner === former || (!owner && isHeld))
      return
    storage.set('pagesOf', owner)
    if (!former && touched)
      return
    void renewAll()
    if (owner && touched)
      void tell('现在登录的是另一个账号，页面已重新打开')
  })
}

import type { Query } from '@/platform/address'
import type { OpenPage } from '@/platform/stack'
import { isMobile } from '@domain/validators'
import { nextTick, onMounted, watch } from 'vue'
import { address, addressOf, resolveAddress } from '@/platform/address'
import { showAlert } from '@/platform/dialogs'
import { goBack, openPage, reloadAllPages, restartAt, usePage } from '@/platform/pages'
import { firstPage } from '@/platform/routes'
import { stack, visiblePage } from '@/platform/stack'
import { keepPerSession, storage } from '@/platform/storage'
import { dropOthersTabData, signInKeys, stashUserData } from './userStorage'

declare module '@/platform/storage' {
  interface Keys {
    /** The page that opens after signing in. */
    backUrl: string
    /** The phone number that signed in last on this device. It prefills the sign-in form. */
    loginPhone: string
    /** The phone number of the account, which is filled in when the user claims a gift. */
    phone: string
    /** The phone number with which a gift was last claimed. */
    activityUserTel: string
    /** The shared link and the channel by which the user found the app. */
    shareLinkId: string
    channelId: string
    /**
     * The action that a guest has started before they had to sign in (see `withLogin`): its name (`what`), its page,
     * and its arguments (`about`).
     */
    wish: { what: string, path: string, query: Query, about: any[] }
  }
}
// The phone may unload the app while the user looks up a verification code in another one.
keepPerSession('wish', 'backUrl')

/** Whether a login is stored on this device. The result is reactive. */
export const isLoggedIn = () => !!storage.get('token')

/** Whether this page belongs to signing in or registering. */
export const isSignIn = (path: string) => /^pages\/(?:user\/(?:login|register|jobInfo)|school\/login)/.test(path)

/**
 * Returns a listener for changes of the open pages. When the user leaves the sign-in pages without a login, or for a
 * page other than `backUrl`, it forgets the action and the page for which they were to sign in.
 */
export function forgetAbandonedSignIn() {
  // Initially true, because the app may have been closed on a sign-in page.
  let isSigningIn = true
  return () => {
    const wasSigningIn = isSigningIn
    isSigningIn = stack.some(({ route }) => isSignIn(route.path))
    if (wasSigningIn && !isSigningIn && (!isLoggedIn() || storage.get('backUrl')))
      storage.remove('backUrl', 'wish')
  }
}

/** Whether the user has just returned to this page from the sign-in page. */
const hasDeclined = (page: OpenPage) => [...page.results.keys()].some(isSignIn)

let openSignIn: { page: OpenPage, result: Promise<boolean> } | undefined
/** Whether the sign-in page has already been opened for this page, so that further requests don't open it again. */
export const wasAskedToSignIn = (page: OpenPage) => page === openSignIn?.page || hasDeclined(page)

/** Opens the sign-in page on top of `page`, only once for several callers. Returns whether the user has signed in. */
export function askToSignIn(page: OpenPage) {
  if (openSignIn?.page !== page) {
    const result = openPage('/pages/user/login/login').then(() => {
      openSignIn = undefined
      return isLoggedIn()
    })
    openSignIn = { page, result }
  }
  return openSignIn.result
}

/** Opens the sign-in page. Afterwards the user gets to `backUrl`, by default this page. */
export async function openSignInPage(page = usePage(), backUrl = addressOf(page)) {
  storage.set('backUrl', backUrl)
  await askToSignIn(page)
}

/**
 * Wraps an action that needs a login. A guest is sent to sign in, and the action then runs without another tap. The
 * page is reloaded in between, so the action is found by its `name`, and its arguments are stored. It doesn't run if
 * `isDone` returns true.
 *
 *     const follow = withLogin(`follow ${userId}`, () => http.post('app/…/addFollow', { userId }))
 */
export function withLogin<Args extends any[]>(
  name: string,
  action: (...args: Args) => unknown,
  isDone: () => unknown = () => false,
) {
  const page = usePage()
  const { path } = page.route
  /** Compares the fields that both queries have: the page may have added some to its address, such as its tab. */
  const isSameQuery = (query: Query = {}) =>
    Object.entries(query).every(([field, value]) => (page.query[field] ?? value) === value)
  onMounted(async () => {
    const wish = storage.get('wish')
    const isOurs = wish && wish.what === name && wish.path === path && isSameQuery(wish.query)
    // While the sign-in page is still on top, components may be mounted again before the page reloads.
    if (!isLoggedIn() || page !== visiblePage.value || !isOurs)
      return
    storage.remove('wish')
    if (!await isDone())
      void action(...wish.about as Args)
  })
  return (...args: Args) => {
    if (isLoggedIn())
      return action(...args)
    storage.set('wish', { what: name, path, query: { ...page.query }, about: args })
    return openSignInPage(page)
  }
}

/** Opens a page that needs a login. A guest signs in first, and then gets to that page. */
export function openWithLogin(target: string, query?: Query) {
  if (isLoggedIn())
    return openPage(target, query)
  const { route, query: fields } = resolveAddress(target, query)
  return openSignInPage(usePage(), route && address(route.path, fields))
}

/** The page that was shown after a guest declined to sign in for another page. */
let pageAfterDeclining: OpenPage | undefined

/**
 * For pages that need a login: opens the sign-in page, and goes back if the user doesn't sign in. If the previous page
 * needs a login as well, it is closed without asking again.
 */
export async function requireLogin(page = usePage()) {
  if (isLoggedIn())
    return
  if (page === pageAfterDeclining)
    page.results.set('pages/user/login/login', [undefined, {}])
  // `nextTick` lets the page's setup finish first, because its requests belong to the visible page.
  await (hasDeclined(page) ? nextTick() : openSignInPage(page))
  if (isLoggedIn() || page !== visiblePage.value)
    return
  const goingBack = goBack()
  pageAfterDeclining = visiblePage.value
  await goingBack
}

/** Stores a new login, and the phone number for the next time. */
export function storeLogin(token: string, tel = '') {
  storage.set('token', token)
  if (isMobile(tel))
    storage.set('loginPhone', tel)
}

/** Restores the login by a cookie if the browser has cleared the app's storage. Signing out removes the cookie. */
export async function restoreLogin(requestToken: () => Promise<{ token: string }>) {
  if (isLoggedIn() || !document.cookie.includes('signedIn='))
    return
  const { token } = await requestToken().catch(() => ({ token: '' }))
  if (token)
    storeLogin(token)
}

/** Remembers who shared the link by which the user came, in case they register later. */
export function rememberReferral({ shareLinkId, channelId }: Record<string, string> = {}) {
  if (shareLinkId !== undefined)
    storage.set('shareLinkId', shareLinkId)
  if (channelId !== undefined)
    storage.set('channelId', channelId)
}

/** The shared link and the channel that a new account is credited to. */
export const referral = () => ({ shareLinkId: storage.get('shareLinkId'), channelId: storage.get('channelId') })

/**
 * Signs out on this device only, and opens the home tab. Unsaved input is set aside until the same user signs in again.
 */
export async function signOutOnDevice() {
  document.cookie = 'signedIn=; path=/; max-age=0'
  stashUserData()
  storage.remove(...signInKeys)
  await restartAt(`/${firstPage}`)
}

/**
 * Reloads all open pages when the account changes, also if that happens in another tab. If a guest has already used the
 * visible page before signing in, the pages stay as they are.
 */
export function reloadOnAccountChange() {
  dropOthersTabData()
  storage.set('pagesOf', isLoggedIn() ? storage.get('draftsOf') : '')
  watch(() => storage.get('draftsOf'), (account) => {
    const previous = storage.get('pagesOf')
    const { preventsReload, touched } = visiblePage.value ?? {}
    if (account === previous || (!account && preventsReload))
      return
    storage.set('pagesOf', account)
    if (!previous && touched)
      return
    void reloadAllPages()
    if (account && touched)
      void showAlert('现在登录的是另一个账号，页面已重新打开')
  })
}

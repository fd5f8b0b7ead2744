import type { Query } from './address'
import type { Route } from './routes'
import { addressOf, resolveAddress } from './address'
import { withSpinner } from './dialogs'
import { stack } from './stack'
import { keepPerTab, storage } from './storage'

declare module './storage' {
  interface Keys {
    /** The addresses of the pages that were open when the user left for another site. */
    left: string[]
  }
}
// The external site may lead back in a new tab of the browser. `keepPerTab` copies the addresses to that tab.
keepPerTab('left')

/**
 * Opens another site, such as a cashier, that leads back to this page afterwards. The open pages are then restored.
 * With `replace`, the browser's back button doesn't return to the current page. If the browser keeps the app in memory,
 * the promise resolves when the user is back, or after 8 seconds.
 */
export function openExternalSite(address: string, { replace = false } = {}) {
  storage.set('left', stack.map(addressOf))
  if (replace)
    location.replace(address)
  // WeChat Pay checks the referrer, which other links of the app don't send.
  else
    Object.assign(document.createElement('a'), { href: address, referrerPolicy: 'origin' }).click()
  return withSpinner('请稍候', () => new Promise<unknown>((back) => {
    ['pageshow', 'popstate'].forEach(event => addEventListener(event, back, { once: true }))
    setTimeout(back, 8000)
  }))
}

/**
 * Returns the pages that `openExternalSite` has saved, and forgets them, if the user has come back to the topmost
 * one. The other site may have added fields to its address.
 */
export function popSavedPages(route: Route | undefined, query: Query) {
  const left = storage.get('left')
  const last = left && !history.state && resolveAddress(left.at(-1)!)
  if (!last || last.route !== route || Object.entries(last.query).some(([name, value]) => query[name] !== value))
    return undefined
  storage.remove('left')
  return left as string[]
}

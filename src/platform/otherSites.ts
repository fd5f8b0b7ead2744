import type { Query } from './address'
import type { Route } from './routes'
import { addressOf, locate } from './address'
import { waitFor } from './dialogs'
import { stack } from './stack'
import { keepPerTab, storage } from './storage'

declare module './storage' {
  interface Keys {
    /** The pages that were open when the app was left for another site that leads back to the last of them. */
    left: string[]
  }
}
// Phones may lead back to a new tab.
keepPerTab('left')

/**
 * Leaves for a page of somebody else's that leads back to this one, perhaps in a new tab: the pages below are there
 * again then. This ends where the browser has kept the page all the same, doesn't get there, or is called back on the
 * way. Nobody comes by going back to a page that is only `passed`.
 */
export function leaveFor(address: string, { passed = false } = {}) {
  storage.set('left', stack.map(addressOf))
  if (passed)
    location.replace(address)
  // WeChat Pay asks from where its page was opened. Other sites don't hear even the name of this one.
  else
    Object.assign(document.createElement('a'), { href: address, referrerPolicy: 'origin' }).click()
  return waitFor('请稍候', () => new Promise<unknown>((back) => {
    ['pageshow', 'popstate'].forEach(event => addEventListener(event, back, { once: true }))
    setTimeout(back, 8000)
  }))
}

/** The pages left like that, where somebody has come back to the last one: its address may say more by now. */
export function pagesLeft(route: Route | undefined, query: Query) {
  const left = storage.get('left')
  const last = left && !history.state && locate(left.at(-1)!)
  if (!last || last.route !== route || Object.entries(last.query).some(([name, value]) => query[name] !== value))
    return undefined
  storage.remove('left')
  return left as string[]
}

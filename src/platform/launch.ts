import { address, resolveAddress } from './address'
import { isTab } from './routes'

/** The address by which the app was opened, before it changed the address bar. */
export const entryUrl = location.href

/** The login that a host app has passed in the address. Only pages made for host apps may use it: see `hostApp`. */
export const launch = { token: '' }

/**
 * Removes login tokens from the address bar, and resolves `veltocv://` links, which arrive as
 * `/?launch=veltocv%3A%2F%2Fpages%2F…`. Returns the page that such a link opens on top of the home tab. A link to a tab
 * replaces the address instead.
 */
export function readLaunchAddress() {
  const link = new URLSearchParams(location.search).get('launch')
  // Only the part between the first and the second "//" is the address.
  const target = link === null ? location.pathname + location.search : `/${link.split('//')[1] ?? ''}`
  // Host apps that show a course call the token `tokenFromWebView`.
  const { route, query: { token = '', tokenFromWebView = token, ...query } } = resolveAddress(target)
  launch.token = tokenFromWebView
  const page = address(route?.path ?? '', query)
  const isOnTop = link !== null && !!route && !isTab(route.path)
  history.replaceState(history.state, '', isOnTop ? '/' : page)
  return isOnTop ? page : ''
}

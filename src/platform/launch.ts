import { address, locate } from './address'
import { isTab } from './routes'

/** The address by which the app was entered, whatever it has made of that. */
export const entryUrl = location.href

/** The login that a host app has brought along. Only pages made for hosts may take it. */
export const launch = { token: '' }

/**
 * Takes out of the address what is not to stay there: a login, and a link as the handler of `veltocv://` links hands it
 * over (/?launch=veltocv%3A%2F%2Fpages%2F…). Answers the page that such a link opens on top of the home tab; a tab is
 * where the app begins instead.
 */
export function takeLaunchAddress() {
  const link = new URLSearchParams(location.search).get('launch')
  // A second "//" ends the link.
  const target = link === null ? location.pathname + location.search : `/${link.split('//')[1] ?? ''}`
  // Hosts name it so where they show a course.
  const { route, query: { token = '', tokenFromWebView = token, ...query } } = locate(target)
  launch.token = tokenFromWebView
  const page = address(route?.path ?? '', query)
  const isOnTop = link !== null && !!route && !isTab(route.path)
  history.replaceState(history.state, '', isOnTop ? '/' : page)
  return isOnTop ? page : ''
}

import { locate } from './address'
import { openPage } from './pages'

/** The login that a host app has brought along. Only pages made for hosts may take it. */
export const launch = { token: '' }

/**
 * Takes out of the address what is not to stay there: a login, and a link as the handler of `veltocv://` links hands it
 * over (/?launch=veltocv%3A%2F%2Fpages%2F…). Answers the link.
 */
export function takeLaunchAddress() {
  const query = new URLSearchParams(location.search)
  const link = query.get('launch')
  if (link === null && !query.has('token'))
    return ''
  launch.token = query.get('token') ?? ''
  query.delete('token')
  history.replaceState(history.state, '', location.pathname + (link !== null || !query.size ? '' : `?${query}`))
  return link ?? ''
}

/** Opens the page that a link names, whatever lies open. A second "//" ends the link. */
export function followLaunchLink(link: string) {
  const page = link.split('//')[1]
  if (page && locate(`/${page}`).route)
    void openPage(`/${page}`)
}

import { locate } from './address'
import { openPage } from './pages'

/** What the app was opened with, read once and then emptied. */
export const launch = {
  /** The text that the system hands over, such as "veltocv://pages/cv/home?cvId=12". */
  arguments: '',
  /** A login that a host app brings along. Only pages made for hosts may take it. */
  token: '',
}

/**
 * Takes out of the address what is not to stay there: a link, as the handler of `veltocv://` links hands it over
 * (/?launch=veltocv%3A%2F%2Fpages%2F…), and a login.
 */
export function takeLaunchAddress() {
  const query = new URLSearchParams(location.search)
  if (!query.has('launch') && !query.has('token'))
    return
  launch.arguments = query.get('launch') ?? ''
  launch.token = query.get('token') ?? ''
  query.delete('token')
  history.replaceState(history.state, '', location.pathname + (query.has('launch') || !query.size ? '' : `?${query}`))
}

/** Opens the page that a link names, whatever lies open. A second "//" ends the link. */
export function followLaunchLink() {
  const link = launch.arguments.split('//')[1]
  launch.arguments = ''
  if (link && locate(`/${link}`).route)
    void openPage(`/${link}`)
}

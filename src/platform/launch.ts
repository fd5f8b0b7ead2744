import { locate, openPage } from './pages'

/** The text with which the system opened the app, such as "veltocv://pages/cv/home?cvId=12". Read once, then emptied. */
export const launch = { arguments: '' }

/** A link handed over in the address, as the handler of `veltocv://` links does: /?launch=veltocv%3A%2F%2Fpages%2F… */
export function takeLaunchAddress() {
  const given = new URLSearchParams(location.search).get('launch')
  if (given === null)
    return
  launch.arguments = given
  history.replaceState(history.state, '', location.pathname)
}

/** Opens the page that a link names, whatever lies open. A second "//" ends the link. */
export function followLaunchLink() {
  const link = launch.arguments.split('//')[1]
  launch.arguments = ''
  if (link && locate(`/${link}`).route)
    void openPage(`/${link}`)
}

import { addressOf, usePage } from '@/platform/pages'
import { storage } from '@/platform/storage'

/** Whether the app is shown by a chat app inside one of its own pages. */
export const inHost = () => /miniProgram|AlipayClient|toutiaomicroapp|swan/i.test(navigator.userAgent)

/**
 * A chat app hands the login over in the address of the page that it shows. Elsewhere a link must not change who is
 * signed in. It doesn't stay in the address.
 */
export function takeHostLogin() {
  const page = usePage()
  const { token } = page.query
  if (!token)
    return
  delete page.query.token
  history.replaceState(history.state, '', addressOf(page))
  if (inHost())
    storage.set('token', token)
}

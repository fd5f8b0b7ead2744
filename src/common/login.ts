import { addressOf, openPage, usePage } from '@/platform/pages'
import { storage } from '@/platform/storage'

declare module '@/platform/storage' {
  interface Keys {
    /** Where a sign-in leads back to. */
    backUrl: string
  }
}

/** Follows the login wherever a view reads it. */
export const isLoggedIn = () => !!storage.get('token')

/** Sends a guest to sign in; afterwards the same page opens again. */
export function toLogin(page = usePage()) {
  storage.set('backUrl', addressOf(page))
  return openPage('/pages/user/login/login')
}

/** True for a signed-in user; a guest is sent to sign in: `if (!signedIn()) return`. */
export function signedIn(page = usePage()) {
  if (!isLoggedIn())
    void toLogin(page)
  return isLoggedIn()
}

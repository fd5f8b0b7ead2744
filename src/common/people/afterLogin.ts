import type { UserJobInfo } from '@domain/records'
import { isLoggedIn, isSignIn } from '@/common/login'
import { loadSession, session } from '@/common/session'
import { addressOf } from '@/platform/address'
import { ConnectionError } from '@/platform/errors'
import { emit } from '@/platform/events'
import { goBack, onBack, replacePage, restartAt } from '@/platform/pages'
import { firstPage } from '@/platform/routes'
import { stack, visiblePage } from '@/platform/stack'
import { storage } from '@/platform/storage'

/** Options of the different sign-in pages. */
interface SignInOptions {
  /** The page's `from` parameter. "1" and "applySchoolPartner" lead to the application as an ambassador. */
  from?: string
  /** The job preferences that are required. If one is missing, a page asks for it first. */
  needed?: (keyof UserJobInfo)[]
  /** Whether to return to the application as a partner first, if the user came from there. */
  partnerFirst?: boolean
}

const partnerApplication = '/pages/school-tutor/apply'
const ambassadorApplication = '/pages/school-friend/apply'

/** The index of the first sign-in page in the page stack. Other sign-in pages may follow it. */
const firstSignIn = () => stack.findIndex(({ route }) => isSignIn(route.path))

/** Continues after a sign-in. Its token must be stored already. */
export async function afterLogin({ from, needed = ['preferenceJob', 'identityType'], partnerFirst = true }: SignInOptions = {}) {
  const page = visiblePage.value
  const previousUser = storage.get('pagesOf')
  // Without a connection the user is signed in all the same, but isn't asked for job preferences.
  const account = await loadSession().catch((fault) => {
    if (!(fault instanceof ConnectionError))
      throw fault
  })
  // Ignores a second call: the last digit of a code and a tap on the button can both trigger the sign-in.
  if ((account && !account.user) || page !== visiblePage.value)
    return
  if (partnerFirst && storage.get('backUrl') === partnerApplication)
    return openNextPage()
  if (from === '1' || from === 'applySchoolPartner')
    storage.set('backUrl', ambassadorApplication)
  const opener = stack[firstSignIn() - 1]
  // Another user was signed in before, so the previous page must be loaded again.
  if (previousUser && previousUser !== account?.userDesId && opener && !storage.get('backUrl'))
    storage.set('backUrl', addressOf(opener))
  if (account && (!account.userJobInfo || needed.some(field => !account.userJobInfo![field]))) {
    // After entering job preferences, users return to the page where they were, unless that was a sign-in page.
    const target = storage.get('backUrl') || (opener ? addressOf(opener) : '')
    storage.set('backUrl', isSignIn(target.slice(1)) ? '' : target)
    return replacePage('/pages/user/jobInfo')
  }
  return openNextPage()
}

/** The open pages below `target`, the page from which the user was sent to sign in. */
function pagesBelow(target: string) {
  const before = stack.slice(0, firstSignIn())
  const index = before.findLastIndex(page => addressOf(page) === target)
  return index < 0 ? before : before.slice(0, index)
}

/** Opens the page that required the sign-in, or goes back to where the user was. */
export async function openNextPage() {
  const page = visiblePage.value
  // Loading the session also restores what the user had typed before the last session expired.
  if (!session.user)
    await loadSession().catch(() => {})
  if (page !== visiblePage.value)
    return
  const target = storage.get('backUrl')
  storage.remove('backUrl')
  if (target)
    return restartAt(target, {}, pagesBelow(target))
  const index = firstSignIn()
  if (index === 0)
    return restartAt(`/${firstPage}`)
  void emit('refreshData')
  await goBack(undefined, index < 0 ? 1 : stack.length - index)
}

/**
 * For pages that follow a sign-in: going back leads to the page that required the sign-in, not to the sign-in pages.
 * Otherwise `backUrl` would remain and take effect at some later sign-in.
 */
export function skipSignInOnBack() {
  onBack(async () => {
    const isDone = isLoggedIn() && (!!storage.get('backUrl') || isSignIn(stack.at(-2)?.route.path ?? ''))
    if (isDone)
      await openNextPage()
    return isDone
  })
}

import type { UserJobInfo } from '@domain/records'
import { loadSession } from '@/common/session'
import { addressOf } from '@/platform/address'
import { emit } from '@/platform/events'
import { goBack, openPage, replacePage, restartAt } from '@/platform/pages'
import { firstPage } from '@/platform/routes'
import { stack, top } from '@/platform/stack'
import { storage } from '@/platform/storage'

declare module '@/platform/storage' {
  interface Keys {
    /** A page below "/pages/school-tutor" that waits for a sign-in. */
    jumpUrl: string
  }
}

/** What the ways to sign in differ in. */
interface WayIn {
  /** Where the sign-in began: "1" and "applySchoolPartner" lead to the ambassador's application. */
  from?: string
  /** What the user must have told about the job they look for; otherwise that is asked first. */
  needed?: (keyof UserJobInfo)[]
  /** Whether a waiting partner's application comes before everything else. */
  partnerFirst?: boolean
}

const partnerApplication = '/pages/school-tutor/apply'
const ambassadorApplication = '/pages/school-friend/apply'

/** Each waiting page is opened once. */
function take(key: 'backUrl' | 'jumpUrl') {
  const page = storage.get(key)
  storage.remove(key)
  return page
}

/** Leads on from a sign-in that has just stored its token. */
export async function afterLogin({ from, needed = ['preferenceJob', 'identityType'], partnerFirst = true }: WayIn = {}) {
  if (partnerFirst && storage.get('backUrl') === partnerApplication)
    return replacePage(take('backUrl'))
  const page = top.value
  const { user, userJobInfo } = await loadSession()
  // Whoever types the last digit of a code and taps the button as well is led on once.
  if (!user || page !== top.value)
    return
  if (!userJobInfo || needed.some(field => !userJobInfo[field])) {
    // The questions about the job lead on to where the user was as well, unless that was among them.
    const opener = stack.at(-2)
    const wanted = storage.get('backUrl') || (opener ? addressOf(opener) : '')
    storage.set('backUrl', /^\/pages\/user\/(?:login|jobInfo)/.test(wanted) ? '' : wanted)
    return replacePage('/pages/user/jobInfo')
  }
  if (from === '1')
    return replacePage(ambassadorApplication)
  if (from === 'applySchoolPartner')
    return void openPage(ambassadorApplication)
  return jumpToNextPage()
}

/** The pages that somebody had come through when they were sent to sign in to see this one. */
function pagesBelow(wanted: string) {
  const signIn = stack.findIndex(({ route }) => /^pages\/(?:user\/(?:login|register|jobInfo)|school\/login)/.test(route.path))
  const before = stack.slice(0, signIn)
  const itself = before.findLastIndex(page => addressOf(page) === wanted)
  return itself < 0 ? before : before.slice(0, itself)
}

/** Opens the page for which the user signed in, or goes back to where they were. */
export async function jumpToNextPage() {
  const wanted = take('backUrl')
  if (wanted)
    return restartAt(wanted, {}, pagesBelow(wanted))
  if (storage.get('jumpUrl'))
    return replacePage(`/pages/school-tutor${take('jumpUrl')}`)
  const below = stack.at(-2)?.route.path
  if (!below || below === 'pages/user/login/login' || below.startsWith('pages/user/jobInfo'))
    return restartAt(`/${firstPage}`)
  void emit('refreshData')
  await goBack()
}

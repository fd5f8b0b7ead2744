import type { UserJobInfo } from '@domain/records'
import { isLoggedIn, isSignIn } from '@/common/login'
import { loadSession, session } from '@/common/session'
import { addressOf } from '@/platform/address'
import { emit } from '@/platform/events'
import { ConnectionFault } from '@/platform/faults'
import { goBack, onBack, replacePage, restartAt } from '@/platform/pages'
import { firstPage } from '@/platform/routes'
import { stack, top } from '@/platform/stack'
import { storage } from '@/platform/storage'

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

/** One way in may have led to another: the page that somebody came from lies below them all. */
const firstSignIn = () => stack.findIndex(({ route }) => isSignIn(route.path))

/** Leads on from a sign-in that has just stored its token. */
export async function afterLogin({ from, needed = ['preferenceJob', 'identityType'], partnerFirst = true }: WayIn = {}) {
  const page = top.value
  const before = storage.get('pagesOf')
  // The connection may be lost just now: they are signed in all the same, and are asked nothing.
  const known = await loadSession().catch((fault) => {
    if (!(fault instanceof ConnectionFault))
      throw fault
  })
  // Whoever types the last digit of a code and taps the button as well is led on once.
  if ((known && !known.user) || page !== top.value)
    return
  if (partnerFirst && storage.get('backUrl') === partnerApplication)
    return jumpToNextPage()
  if (from === '1' || from === 'applySchoolPartner')
    storage.set('backUrl', ambassadorApplication)
  const opener = stack[firstSignIn() - 1]
  // What somebody else had open here, before their login ran out, begins anew.
  if (before && before !== known?.userDesId && opener && !storage.get('backUrl'))
    storage.set('backUrl', addressOf(opener))
  if (known && (!known.userJobInfo || needed.some(field => !known.userJobInfo![field]))) {
    // The questions about the job lead on to where the user was as well, unless that was among them.
    const wanted = storage.get('backUrl') || (opener ? addressOf(opener) : '')
    storage.set('backUrl', isSignIn(wanted.slice(1)) ? '' : wanted)
    return replacePage('/pages/user/jobInfo')
  }
  return jumpToNextPage()
}

/** The pages that somebody had come through when they were sent to sign in to see this one. */
function pagesBelow(wanted: string) {
  const before = stack.slice(0, firstSignIn())
  const itself = before.findLastIndex(page => addressOf(page) === wanted)
  return itself < 0 ? before : before.slice(0, itself)
}

/** Opens the page for which the user signed in, or goes back to where they were. */
export async function jumpToNextPage() {
  const page = top.value
  // What they had typed before they signed out is back by then.
  if (!session.user)
    await loadSession().catch(() => {})
  if (page !== top.value)
    return
  const wanted = storage.get('backUrl')
  storage.remove('backUrl')
  if (wanted)
    return restartAt(wanted, {}, pagesBelow(wanted))
  const place = firstSignIn()
  if (place === 0)
    return restartAt(`/${firstPage}`)
  void emit('refreshData')
  await goBack(undefined, place < 0 ? 1 : stack.length - place)
}

/**
 * For what is asked right after a sign-in: whoever goes back from it has signed in all the same, and comes to what they
 * did that for, past the pages to sign in. Otherwise it would wait, and happen when nobody expects it.
 */
export function backLeadsOn() {
  onBack(async () => {
    const isDone = isLoggedIn() && (!!storage.get('backUrl') || isSignIn(stack.at(-2)?.route.path ?? ''))
    if (isDone)
      await jumpToNextPage()
    return isDone
  })
}

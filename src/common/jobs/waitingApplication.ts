import { onMounted } from 'vue'
import { addressOf } from '@/platform/address'
import { onShow, onUnload, usePage } from '@/platform/pages'
import { top } from '@/platform/stack'
import { storage } from '@/platform/storage'
import { isLoggedIn } from '../login'

type Lacking = 'login' | 'resume'

declare module '@/platform/storage' {
  interface Keys {
    /**
     * An application that waits until its sender has signed in, or has an online resume, and the page where it was
     * begun.
     */
    waitingApplication: { page: string, for: Lacking }
  }
}

/** An application that had to wait goes on once its sender is back. Whoever leaves the page has given it up. */
export function useWaitingApplication(goOn: (lacked: Lacking) => unknown) {
  const page = usePage()
  const address = addressOf(page)
  const waiting = () => {
    const kept = storage.get('waitingApplication')
    return kept && kept.page === address ? kept : undefined
  }

  async function resume() {
    const kept = waiting()
    if (!kept || page !== top.value)
      return
    storage.remove('waitingApplication')
    if (isLoggedIn())
      await goOn(kept.for)
  }
  onShow(resume)
  // A page that opens anew has been shown before what it is about has come.
  onMounted(resume)
  // After a sign-in the same page opens anew in the place of this one.
  onUnload(() => waiting() && (!top.value || addressOf(top.value) !== address) && storage.remove('waitingApplication'))

  return (lacking: Lacking) => storage.set('waitingApplication', { page: address, for: lacking })
}

import { onMounted } from 'vue'
import { addressOf } from '@/platform/address'
import { onShow, onUnload, usePage } from '@/platform/pages'
import { top } from '@/platform/stack'
import { storage } from '@/platform/storage'

declare module '@/platform/storage' {
  interface Keys {
    /** The page on which an application waits until its sender has an online resume. */
    waitingApplication: string
  }
}

/** An application that had to wait goes on once its sender is back. Whoever leaves the page has given it up. */
export function useWaiting(goOn: () => unknown) {
  const page = usePage()
  const address = addressOf(page)
  const waits = () => storage.get('waitingApplication') === address

  async function resume() {
    if (!waits() || page !== top.value)
      return
    storage.remove('waitingApplication')
    await goOn()
  }
  onShow(resume)
  // A page that opens anew has been shown before what it is about has come.
  onMounted(resume)
  onUnload(() => waits() && storage.remove('waitingApplication'))

  return () => storage.set('waitingApplication', address)
}

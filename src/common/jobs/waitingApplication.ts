import { onMounted } from 'vue'
import { addressOf } from '@/platform/address'
import { onHide, onShow, onUnload, usePage } from '@/platform/pages'
import { stack, top } from '@/platform/stack'
import { keepForVisit, storage } from '@/platform/storage'
import { loadSession } from '../session'

declare module '@/platform/storage' {
  interface Keys {
    /** The page where somebody wanted to apply, who is completing their online resume for it. */
    waitingApplication: string
    /** The page where somebody's application lies open, who looks at their online resume before they send it. */
    openApplication: string
  }
}
keepForVisit('waitingApplication', 'openApplication')

const isOfOnlineResume = (path = '') => /^pages\/(?:onlinecv\/|cv\/newOnlineCv)/.test(path)

/**
 * Whoever leaves for their online resume does so to apply: `goOn` once they are back. Whoever leaves the page for good,
 * or signs out, has given it up. An application that `isOpen` already stays so, and hurries nobody back.
 */
export function useWaitingApplication(goOn: () => unknown, isOpen: () => boolean) {
  const page = usePage()
  const address = addressOf(page)
  const ownKey = () => (['waitingApplication', 'openApplication'] as const).find(key => storage.get(key) === address)

  async function resume() {
    if (!ownKey() || page !== top.value)
      return
    // Says who is here: what somebody else wanted is gone then.
    await loadSession()
    const key = ownKey()
    if (!key)
      return
    storage.remove(key)
    // Loaded anew meanwhile, the page has closed what was open.
    if (!isOpen())
      await goOn()
  }
  onShow(resume)
  // A page that opens anew has been shown before what it is about has come.
  onMounted(resume)
  onHide(() => isOfOnlineResume(top.value?.route.path) && storage.set(isOpen() ? 'openApplication' : 'waitingApplication', address))
  onUnload(() => {
    const key = ownKey()
    if (key && !stack.some(open => addressOf(open) === address))
      storage.remove(key)
  })
}

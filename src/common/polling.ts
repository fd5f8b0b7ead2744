import { onUnmounted, ref } from 'vue'
import { ConnectionFault, reportError } from '@/platform/faults'
import { onHide, onShow } from '@/platform/pages'

/**
 * Asks again and again whether something is ready, as long as the page is visible. A lost connection is only a longer
 * wait; a refusal ends it, and is shown.
 */
export function usePolling(isReady: () => Promise<boolean>, ms = 3000) {
  const waiting = ref(false)
  let next: ReturnType<typeof setTimeout> | undefined
  let asking = false
  let visible = true

  async function look() {
    if (asking || !waiting.value)
      return
    asking = true
    try {
      waiting.value = !await isReady()
    }
    catch (fault) {
      if (!(fault instanceof ConnectionFault)) {
        waiting.value = false
        reportError(fault)
      }
    }
    finally {
      asking = false
    }
    clearTimeout(next)
    if (waiting.value && visible)
      next = setTimeout(look, ms)
  }
  const start = () => {
    waiting.value = true
    return look()
  }
  onShow(() => {
    visible = true
    return look()
  })
  const stop = () => {
    visible = false
    clearTimeout(next)
  }
  onHide(stop)
  onUnmounted(stop)
  return { waiting, start }
}

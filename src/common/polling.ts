/*
 * Repeats an asynchronous check, pausing between the end of one and the start of the next: with
 * 3000 ms and a check of one second, checks start about four seconds apart. Starting or showing
 * the page checks at once.
 */
import { onUnmounted, ref } from 'vue'
import { ConnectionError, reportError } from '@/platform/errors'
import { onHide, onShow } from '@/platform/pages'

/** Calls `isReady` repeatedly until it returns true, while the page is visible. Continues after connection errors. */
export function usePolling(isReady: () => Promise<boolean>, ms = 3000) {
  const waiting = ref(false)
  let timer: ReturnType<typeof setTimeout> | undefined
  let isChecking = false
  let isVisible = true

  async function check() {
    // Showing the page during a running check would otherwise start a second one beside it.
    if (isChecking || !waiting.value)
      return
    isChecking = true
    try {
      waiting.value = !await isReady()
    }
    catch (error) {
      if (!(error instanceof ConnectionError)) {
        waiting.value = false
        reportError(error)
      }
    }
    finally {
      isChecking = false
    }
    clearTimeout(timer)
    // A check that ends after hiding sets no timer, but `waiting` stays true, so showing the page
    // resumes.
    if (waiting.value && isVisible)
      timer = setTimeout(check, ms)
  }
  const start = () => {
    waiting.value = true
    return check()
  }
  onShow(() => {
    isVisible = true
    return check()
  })
  const stop = () => {
    isVisible = false
    clearTimeout(timer)
  }
  onHide(stop)
  onUnmounted(stop)
  return { waiting, start }
}

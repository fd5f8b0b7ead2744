import { promiseTimeout, until } from '@vueuse/core'
import { shallowRef } from 'vue'
import { reportError } from '@/platform/errors'
import { usePage } from '@/platform/pages'
import { visiblePage } from '@/platform/stack'

/** Opens popups one after the other, and only while the page is visible without other popups. */
export function usePopupQueue<Popup>() {
  const page = usePage()
  /** The open popup. */
  const popup = shallowRef<Popup>()
  let onClosed = () => {}
  const queue: (() => unknown)[] = []
  let isRunning = false

  const isVisible = () => page === visiblePage.value && !page.popups.size

  /** Waits until the page has been visible for a moment, without other popups. */
  async function untilVisible() {
    await until(isVisible).toBe(true)
    await promiseTimeout(300)
    if (!isVisible())
      await untilVisible()
  }

  async function runQueue() {
    if (isRunning)
      return
    isRunning = true
    while (queue.length) {
      await untilVisible()
      await Promise.resolve(queue.shift()!()).catch(reportError)
    }
    isRunning = false
  }

  const open = (next: Popup) => () => new Promise<void>((closed) => {
    onClosed = closed
    popup.value = next
  })

  /** Queues a function that opens a question or popup itself. Its promise must resolve when that popup is closed. */
  function enqueue(ask: () => Promise<unknown>) {
    queue.push(ask)
    void runQueue()
  }

  return {
    popup,
    enqueue,
    show: (next: Popup) => enqueue(open(next)),
    /** Shows a popup before all others in the queue, because it refers to what the user has just done. */
    showFirst(next: Popup) {
      queue.unshift(open(next))
      void runQueue()
    },
    close() {
      popup.value = undefined
      onClosed()
    },
  }
}

import type { Ref } from 'vue'
import { vibrate } from '@/platform/device'
import { ConnectionFault } from '@/platform/faults'

/** What the server has of each mark after the taps so far: it shall hear them in their order, on a slow line, too. */
const heard = new WeakMap<object, Partial<Record<PropertyKey, Promise<boolean>>>>()

/**
 * Sets a mark of the user's, or takes it back. It shows at once, and is undone if the server doesn't follow. What was
 * tapped without a connection is done once there is one again.
 */
export async function toggleMark<T extends object>(
  marked: Ref<T>,
  flag: keyof T,
  count: keyof T,
  send: (on: boolean) => Promise<unknown>,
) {
  function show(on: boolean) {
    const { [flag]: was, [count]: number } = marked.value
    if (!!was !== on)
      marked.value = { ...marked.value, [flag]: on, [count]: Number(number) + (on ? 1 : -1) }
  }
  const on = !marked.value[flag]
  const marks = heard.get(marked) ?? {}
  heard.set(marked, marks)
  const before = marks[flag] ?? Promise.resolve(!on)
  if (on)
    vibrate()
  show(on)
  const sending = before.then(() => send(on))
  const after = sending.then(() => on, () => before)
  marks[flag] = after
  const isLast = () => marks[flag] === after
  try {
    await sending
  }
  catch (fault) {
    if (isLast()) {
      show(await before)
      if (fault instanceof ConnectionFault && !navigator.onLine)
        addEventListener('online', () => !!marked.value[flag] !== on && toggleMark(marked, flag, count, send), { once: true })
    }
    throw fault
  }
  finally {
    if (isLast())
      delete marks[flag]
  }
}

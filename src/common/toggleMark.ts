import type { Ref } from 'vue'
import { vibrate } from '@/platform/device'
import { ConnectionError } from '@/platform/errors'

/**
 * The state of each mark, such as a like, on the server after the last request. Requests wait for each other, to keep
 * their order.
 */
const serverStates = new WeakMap<object, Partial<Record<PropertyKey, Promise<boolean>>>>()

/**
 * Toggles a mark of the user, such as a like, and its `count`. The change shows at once, and is undone if the request
 * fails. Without a connection it is sent once the device is online.
 */
export async function toggleMark<T extends object>(
  marked: Ref<T>,
  flag: keyof T,
  count: keyof T,
  send: (on: boolean) => Promise<unknown>,
) {
  function show(on: boolean) {
    const { [flag]: wasOn, [count]: number } = marked.value
    if (!!wasOn !== on)
      marked.value = { ...marked.value, [flag]: on, [count]: Number(number) + (on ? 1 : -1) }
  }
  const on = !marked.value[flag]
  const states = serverStates.get(marked) ?? {}
  serverStates.set(marked, states)
  const before = states[flag] ?? Promise.resolve(!on)
  if (on)
    vibrate()
  show(on)
  const sending = before.then(() => send(on))
  const after = sending.then(() => on, () => before)
  states[flag] = after
  const isLast = () => states[flag] === after
  try {
    await sending
  }
  catch (error) {
    if (isLast()) {
      show(await before)
      if (error instanceof ConnectionError && !navigator.onLine)
        addEventListener('online', () => !!marked.value[flag] !== on && toggleMark(marked, flag, count, send), { once: true })
    }
    throw error
  }
  finally {
    if (isLast())
      delete states[flag]
  }
}

import type { Ref } from 'vue'
import { vibrate } from '@/platform/device'

/** What was sent last for each mark: the server shall hear of taps in their order, however slow the connection is. */
const sent = new WeakMap<object, Promise<unknown>>()

/** Sets a mark of the user's, or takes it back. It shows at once, and is undone if the server doesn't follow. */
export async function turn<T extends object>(
  marked: Ref<T>,
  flag: keyof T,
  count: keyof T,
  send: (on: boolean) => Promise<unknown>,
) {
  const { [flag]: was, [count]: number } = marked.value
  const on = !was
  if (on)
    vibrate()
  marked.value = { ...marked.value, [flag]: on, [count]: Number(number) + (on ? 1 : -1) }
  const sending = Promise.resolve(sent.get(marked)).catch(() => {}).then(() => send(on))
  sent.set(marked, sending)
  try {
    await sending
  }
  catch (fault) {
    marked.value = { ...marked.value, [flag]: was, [count]: number }
    throw fault
  }
}

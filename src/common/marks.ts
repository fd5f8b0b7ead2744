import type { Ref } from 'vue'
import { vibrate } from '@/platform/device'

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
  try {
    await send(on)
  }
  catch (fault) {
    marked.value = { ...marked.value, [flag]: was, [count]: number }
    throw fault
  }
}

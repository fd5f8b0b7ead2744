import { getCurrentScope, onScopeDispose } from 'vue'
import { reportError } from './faults'

/** What pages tell each other, and what comes with it. Each area declares its own, as with the storage keys. */
export interface Events {
  /** Someone has signed in. */
  refreshData: undefined
}

const listeners = new Map<string, Set<(payload: any) => unknown>>()

export async function emit<E extends keyof Events>(
  name: E,
  ...[payload]: Events[E] extends undefined ? [] : [Events[E]]
) {
  for (const listener of listeners.get(name) ?? []) {
    try {
      await listener(payload)
    }
    catch (fault) {
      reportError(fault)
    }
  }
}

/**
 * Heard as long as the page is open. What `listener` begins to watch belongs to that page, not to the one that tells,
 * which may be closing.
 */
export function onEvent<E extends keyof Events>(name: E, listener: (payload: Events[E]) => unknown) {
  const scope = getCurrentScope()!
  const hear = (payload: Events[E]) => scope.run(() => listener(payload))
  const heard = listeners.get(name) ?? new Set()
  listeners.set(name, heard.add(hear))
  onScopeDispose(() => heard.delete(hear))
}

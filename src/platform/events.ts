import { getCurrentScope, onScopeDispose } from 'vue'
import { reportError } from './errors'

/** The events between pages, and their payloads. Each module declares its own, like the keys of the storage. */
export interface Events {
  /** The user has signed in. */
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
    catch (error) {
      reportError(error)
    }
  }
}

/**
 * Listens until the calling component is unmounted. Watchers that the listener creates end with that component, too.
 */
export function onEvent<E extends keyof Events>(name: E, listener: (payload: Events[E]) => unknown) {
  const scope = getCurrentScope()!
  const scopedListener = (payload: Events[E]) => scope.run(() => listener(payload))
  const eventListeners = listeners.get(name) ?? new Set()
  listeners.set(name, eventListeners.add(scopedListener))
  onScopeDispose(() => eventListeners.delete(scopedListener))
}

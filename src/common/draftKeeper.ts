import type { Versions } from '@domain/versions'
import { watch } from 'vue'
import { Cancelled, Refused } from '@/platform/faults'
import { storage } from '@/platform/storage'
import { copy, same } from './draftFields'
import { withTimeout } from './loadForEditing'
import { isLoggedIn } from './login'
import { loadSession } from './session'
import { stashFor } from './userStorage'

declare module '@/platform/storage' {
  interface Keys {
    [draft: `draft.${string}`]: object
    /** Which fields of a draft were typed, and over what. */
    [origin: `draft.origin.${string}`]: { typed: string[], versions: Versions }
  }
}

/** Another account has signed in meanwhile, say in another tab. */
export class OfAnother extends Refused {}

/** Keeps a form on the device, for its writer alone. What a guest has begun is theirs who sign in then. */
export function draftKeeper(name: string, isShown: () => boolean) {
  const [key, originKey] = [`draft.${name}`, `draft.origin.${name}`] as const
  // Whose login has run out isn't read by the next guest.
  const isOwn = isLoggedIn() || !storage.get('draftsOf')
  const kept = copy((isOwn && storage.get(key)) || {})
  const origin = (isOwn && storage.get(originKey)) || { typed: Object.keys(kept), versions: undefined }
  let lastKept: object | '' = kept
  let owner = ''
  /** The login that it began with, or a later one of which it is known whose it is. */
  let knownLogin = storage.get('token')
  // Another tab may sign them out before anything is typed here, or while a word still stands open.
  watch(() => storage.get('draftsOf'), (_, before) => {
    owner ||= before === storage.get('pagesOf') ? before : ''
  }, { flush: 'sync' })

  function isForeign() {
    const now = storage.get('draftsOf')
    owner ||= isLoggedIn() ? now : ''
    // Until the account has come that has signed in since, it may be anybody's.
    return !!owner && (now ? owner !== now : !isShown() && isLoggedIn())
  }
  return {
    kept,
    ...origin,
    keep(typed: object, others: object, versions: Versions) {
      const draft = Object.keys(typed).length ? { ...copy(others), ...typed } : ''
      const waiting = storage.get(key)
      // Another tab keeps something newer there.
      if (isForeign() || (waiting && !same(waiting, lastKept) && (!draft || same(draft, lastKept))))
        return
      lastKept = draft
      stashFor(owner, { [key]: draft, [originKey]: draft && { typed: Object.keys(typed), versions } })
    },
    isForeign,
    /** Whether it belongs to whoever holds the phone. */
    isHere: () => !isForeign() && (!knownLogin || isLoggedIn()),
    /** Somebody has signed in since, say in another tab: ends once it is known who that is. */
    newcomer() {
      const now = storage.get('token')
      return now && knownLogin !== now && withTimeout(loadSession()).then(() => knownLogin = now)
    },
    refuseOthers() {
      if (isForeign() || (!isShown() && !isLoggedIn()))
        throw isShown() ? new OfAnother('现在登录的是另一个账号，这里写的没有保存') : new Cancelled('its writer has signed out')
    },
  }
}

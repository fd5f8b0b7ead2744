import type { FieldVersions } from '@domain/fieldVersions'
import { watch } from 'vue'
import { Cancelled, Refused } from '@/platform/errors'
import { storage } from '@/platform/storage'
import { deepCopy, isEqual } from './draftFields'
import { withTimeout } from './loadForEditing'
import { isLoggedIn } from './login'
import { loadSession } from './session'
import { stashFor } from './userStorage'

declare module '@/platform/storage' {
  interface Keys {
    [draft: `draft.${string}`]: object
    /** Which fields of a draft the user has edited, and the server values that were known then. */
    [origin: `draft.origin.${string}`]: { typed: string[], versions: FieldVersions }
  }
}

/** Another account has signed in since the user started to write, for example in another tab. */
export class OtherAccount extends Refused {}

/**
 * Stores a draft on the device, and ensures that only its author gets it back or sends it. A draft that a guest has
 * started belongs to the account that signs in next.
 */
export function draftStorage(name: string, isShown: () => boolean) {
  const [key, originKey] = [`draft.${name}`, `draft.origin.${name}`] as const
  // If the author's login has expired, a guest must not read the draft.
  const isReadable = isLoggedIn() || !storage.get('draftsOf')
  const stored = deepCopy((isReadable && storage.get(key)) || {})
  const origin = (isReadable && storage.get(originKey)) || { typed: Object.keys(stored), versions: undefined }
  let lastStored: object | '' = stored
  let author = ''
  /** The last token whose account is known. */
  let knownToken = storage.get('token')
  // If the author signs out in another tab, `draftsOf` is removed, so their account is remembered here.
  watch(() => storage.get('draftsOf'), (_, before) => {
    author ||= before === storage.get('pagesOf') ? before : ''
  }, { flush: 'sync' })

  function isOfOtherAccount() {
    const account = storage.get('draftsOf')
    author ||= isLoggedIn() ? account : ''
    // Right after a sign-in, the account isn't known yet. Meanwhile only visible drafts count as the user's own.
    return !!author && (account ? author !== account : !isShown() && isLoggedIn())
  }
  return {
    stored,
    ...origin,
    store(typed: object, others: object, versions: FieldVersions) {
      const draft = Object.keys(typed).length ? { ...deepCopy(others), ...typed } : ''
      const current = storage.get(key)
      const isNewerElsewhere = current && !isEqual(current, lastStored) && (!draft || isEqual(draft, lastStored))
      if (isOfOtherAccount() || isNewerElsewhere)
        return
      lastStored = draft
      stashFor(author, { [key]: draft, [originKey]: draft && { typed: Object.keys(typed), versions } })
    },
    isOfOtherAccount,
    isOfCurrentUser: () => !isOfOtherAccount() && (!knownToken || isLoggedIn()),
    /** If there is a new login, for example from another tab, returns a promise that waits for its account. */
    identifyNewLogin() {
      const token = storage.get('token')
      return token && knownToken !== token && withTimeout(loadSession()).then(() => knownToken = token)
    },
    throwUnlessAuthor() {
      if (isOfOtherAccount() || (!isShown() && !isLoggedIn()))
        throw isShown() ? new OtherAccount('现在登录的是另一个账号，这里写的没有保存') : new Cancelled('the author has signed out')
    },
  }
}

import { shallowReactive } from 'vue'

/**
 * The keys of the device's storage and the types of their values. Each module declares its own:
 * `declare module '@/platform/storage' { interface Keys { loginPhone: string } }`
 */
export interface Keys {
  token: string
}

const prefix = 'velto.'
const values = shallowReactive(new Map<string, any>())
const perTabKeys = new Set<string>()

/** Declares keys whose values differ between browser tabs. A new tab starts with the value that was stored last. */
export const keepPerTab = (...keys: (keyof Keys)[]) => keys.forEach(key => perTabKeys.add(key))

const perSessionKeys = new Set<string>()

/** Declares keys that survive a reload, but not the end of the browser session. */
export const keepPerSession = (...keys: (keyof Keys)[]) => keys.forEach(key => perSessionKeys.add(key))

/** Ignores errors of browsers that forbid storage or have no space left. The app then keeps values in memory only. */
export function ifStorageAllowed<Result>(work: () => Result) {
  try {
    return work()
  }
  catch (error) {
    console.info('not stored', error)
  }
}

/**
 * After a reload, the module that calls `keepPerTab` may not have loaded yet. A value in `sessionStorage` then shows
 * that the key differs between tabs.
 */
const isPerTab = (key: string) => perTabKeys.has(key) || sessionStorage.getItem(prefix + key) !== null

const read = (key: string) => ifStorageAllowed(() => {
  const shared = perSessionKeys.has(key) ? null : localStorage.getItem(prefix + key)
  const text = sessionStorage.getItem(prefix + key) ?? shared ?? '""'
  if (perTabKeys.has(key))
    sessionStorage.setItem(prefix + key, text)
  return JSON.parse(text)
}) ?? ''

/** Values stored on the device. A key that was never written reads as "". Reading is reactive. */
export const storage = {
  get<K extends keyof Keys>(key: K): Keys[K] | '' {
    if (!values.has(key))
      values.set(key, read(key))
    return values.get(key)
  },
  set<K extends keyof Keys>(key: K, value: Keys[K] | '') {
    values.set(key, value)
    ifStorageAllowed(() => {
      if (!perSessionKeys.has(key))
        localStorage.setItem(prefix + key, JSON.stringify(value))
      if (perSessionKeys.has(key) || isPerTab(key))
        sessionStorage.setItem(prefix + key, JSON.stringify(value))
    })
  },
  /** All keys with this prefix. */
  keys<Start extends keyof Keys>(start: string) {
    const stored = (ifStorageAllowed(() => [...Object.keys(localStorage), ...Object.keys(sessionStorage)]) ?? [])
      .filter(key => key.startsWith(prefix))
      .map(key => key.slice(prefix.length))
    return [...new Set([...stored, ...values.keys()])].filter(key => key.startsWith(start)) as Start[]
  },
  remove(...keys: (keyof Keys)[]) {
    for (const key of keys) {
      values.set(key, '')
      ifStorageAllowed(() => {
        localStorage.removeItem(prefix + key)
        sessionStorage.removeItem(prefix + key)
      })
    }
  },
}

globalThis.addEventListener?.('storage', ({ key: storedKey, newValue }) => {
  const key = storedKey?.startsWith(prefix) && storedKey.slice(prefix.length)
  if (!key || (isPerTab(key) && newValue !== null))
    return
  // A key that another tab has removed is removed here as well.
  sessionStorage.removeItem(storedKey!)
  values.set(key, read(key))
})

/** Clears the storage between tests. */
export function resetStorage() {
  localStorage.clear()
  sessionStorage.clear()
  values.clear()
}

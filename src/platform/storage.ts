import { shallowReactive } from 'vue'

/**
 * The keys of the device storage and what stands under them. Each area declares its own:
 * `declare module '@/platform/storage' { interface Keys { loginPhone: string } }`
 */
export interface Keys {
  token: string
}

const prefix = 'velto.'
const values = shallowReactive(new Map<string, any>())
const apart = new Set<string>()

/**
 * Keys of what is being worked on: a new tab of the browser begins with what was stored last, and then goes its own
 * way.
 */
export const keepPerTab = (...keys: (keyof Keys)[]) => keys.forEach(key => apart.add(key))

const passing = new Set<string>()

/** Keys of what goes on after a reload, and never on a later visit. */
export const keepPerSession = (...keys: (keyof Keys)[]) => keys.forEach(key => passing.add(key))

/** Some browsers are told to store nothing, or have no room left: the app remembers as long as it is open. */
export function ifStorageAllowed<Answer>(work: () => Answer) {
  try {
    return work()
  }
  catch (fault) {
    console.info('not stored', fault)
  }
}

/** Loaded anew, a page may write such a key before the module that says so is there: this tab keeps its own value. */
const isApart = (key: string) => apart.has(key) || sessionStorage.getItem(prefix + key) !== null

const read = (key: string) => ifStorageAllowed(() => {
  const lasting = passing.has(key) ? null : localStorage.getItem(prefix + key)
  const text = sessionStorage.getItem(prefix + key) ?? lasting ?? '""'
  if (apart.has(key))
    sessionStorage.setItem(prefix + key, text)
  return JSON.parse(text)
}) ?? ''

/**
 * Outlives the app. Values are kept whole, and what was never written reads as "". A view that reads a key follows
 * its changes.
 */
export const storage = {
  get<K extends keyof Keys>(key: K): Keys[K] | '' {
    if (!values.has(key))
      values.set(key, read(key))
    return values.get(key)
  },
  set<K extends keyof Keys>(key: K, value: Keys[K] | '') {
    values.set(key, value)
    ifStorageAllowed(() => {
      if (!passing.has(key))
        localStorage.setItem(prefix + key, JSON.stringify(value))
      if (passing.has(key) || isApart(key))
        sessionStorage.setItem(prefix + key, JSON.stringify(value))
    })
  },
  /** All keys that begin so. */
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

globalThis.addEventListener?.('storage', ({ key: stored, newValue }) => {
  const key = stored?.startsWith(prefix) && stored.slice(prefix.length)
  if (!key || (isApart(key) && newValue !== null))
    return
  // What was forgotten is forgotten everywhere.
  sessionStorage.removeItem(stored!)
  values.set(key, read(key))
})

/** As on a new phone. */
export function resetStorage() {
  localStorage.clear()
  sessionStorage.clear()
  values.clear()
}

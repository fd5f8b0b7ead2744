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
export const keepTabsApart = (...keys: (keyof Keys)[]) => keys.forEach(key => apart.add(key))

function read(key: string) {
  try {
    const text = sessionStorage.getItem(prefix + key) ?? localStorage.getItem(prefix + key) ?? '""'
    if (apart.has(key))
      sessionStorage.setItem(prefix + key, text)
    return JSON.parse(text)
  }
  catch {
    return ''
  }
}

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
    try {
      localStorage.setItem(prefix + key, JSON.stringify(value))
      if (apart.has(key))
        sessionStorage.setItem(prefix + key, JSON.stringify(value))
    }
    catch (fault) {
      // A full device: the value lasts as long as the app stays open.
      console.warn(`${key} could not be stored`, fault)
    }
  },
  /** All keys that begin so. */
  keys: <Start extends keyof Keys>(start: string) => Object.keys(localStorage)
    .filter(key => key.startsWith(prefix + start))
    .map(key => key.slice(prefix.length) as Start),
  remove(...keys: (keyof Keys)[]) {
    for (const key of keys) {
      values.set(key, '')
      localStorage.removeItem(prefix + key)
      sessionStorage.removeItem(prefix + key)
    }
  },
}

globalThis.addEventListener?.('storage', ({ key: stored, newValue }) => {
  const key = stored?.startsWith(prefix) && stored.slice(prefix.length)
  if (!key || (apart.has(key) && newValue !== null))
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

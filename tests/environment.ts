import type { Environment } from 'vitest/runtime'
import { Window } from 'happy-dom'
import { populateGlobal } from 'vitest/runtime'

/** Node keeps its own fetch and all that travels through it, because the server runs in the same process. */
const kept = [
  'fetch',
  'Request',
  'Response',
  'Headers',
  'FormData',
  'Blob',
  'File',
  'ReadableStream',
  'URL',
  'URLSearchParams',
  'AbortController',
  'AbortSignal',
] as const

export default {
  name: 'app',
  viteEnvironment: 'client',
  setup(global) {
    const own = Object.fromEntries(kept.map(name => [name, global[name]]))
    // A tap on a file to be saved would leave the page, in the midst of whichever test comes next.
    const navigation = { disableMainFrameNavigation: true, disableFallbackToSetURL: true }
    const window = new Window({ url: 'http://localhost/', width: 375, height: 812, settings: { navigation } })
    // From 25 on, Node has a storage of its own, which keeps nothing.
    const additionalKeys = ['localStorage', 'sessionStorage']
    const { keys, originals } = populateGlobal(global, window, { bindFunctions: true, additionalKeys })
    Object.assign(global, own)
    return {
      async teardown() {
        await window.happyDOM.abort()
        keys.forEach(key => delete global[key])
        originals.forEach((value, key) => global[key] = value)
      },
    }
  },
} satisfies Environment

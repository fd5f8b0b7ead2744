import type { Environment } from 'vitest/runtime'
import { Window } from 'happy-dom'
import { populateGlobal } from 'vitest/runtime'

/** Globals that stay those of Node.js, because the server runs in the same process. */
const nodeGlobals = [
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
    const original = Object.fromEntries(nodeGlobals.map(name => [name, global[name]]))
    // Without these settings, a click on a download link would leave the page, and break the tests that follow.
    const navigation = { disableMainFrameNavigation: true, disableFallbackToSetURL: true }
    const window = new Window({ url: 'http://localhost/', width: 375, height: 812, settings: { navigation } })
    // Replaces the storage that Node.js has since version 25, which isn't usable without a file.
    const additionalKeys = ['localStorage', 'sessionStorage']
    const { keys, originals } = populateGlobal(global, window, { bindFunctions: true, additionalKeys })
    Object.assign(global, original)
    return {
      async teardown() {
        await window.happyDOM.abort()
        keys.forEach(key => delete global[key])
        originals.forEach((value, key) => global[key] = value)
      },
    }
  },
} satisfies Environment

import process from 'node:process'
import { configure } from '@testing-library/dom'
import { afterAll, vi } from 'vitest'

// A wait ends as soon as what it waits for is there. Only a busy machine needs this long.
const timeout = 15_000
configure({ asyncUtilTimeout: timeout })
const { waitFor } = vi
vi.waitFor = (check, options) => waitFor(check, options ?? { timeout })

// What no page has handled reaches the app as it does in a browser.
function tellApp(reason: unknown) {
  if (globalThis.window)
    window.dispatchEvent(Object.assign(new Event('unhandledrejection', { cancelable: true }), { reason }))
}
process.on('unhandledRejection', tellApp)
afterAll(() => process.off('unhandledRejection', tellApp))

import { syncBuiltinESMExports } from 'node:module'
import os from 'node:os'
import process from 'node:process'
import { afterAll } from 'vitest'
import './patience'

// What the server does behind everybody's answers would wait for all other tests, too.
os.setPriority = () => {}
syncBuiltinESMExports()

// What no page has handled reaches the app as it does in a browser.
function tellApp(reason: unknown) {
  if (globalThis.window)
    window.dispatchEvent(Object.assign(new Event('unhandledrejection', { cancelable: true }), { reason }))
}
process.on('unhandledRejection', tellApp)
afterAll(() => process.off('unhandledRejection', tellApp))

import { syncBuiltinESMExports } from 'node:module'
import os from 'node:os'
import process from 'node:process'
import { afterAll } from 'vitest'
import './adaptiveTimeouts'

// The server lowers the priority of its background work, which would then wait for all other tests.
os.setPriority = () => {}
syncBuiltinESMExports()

// Passes unhandled rejections to the app, as a browser does.
function forwardRejection(reason: unknown) {
  if (globalThis.window)
    window.dispatchEvent(Object.assign(new Event('unhandledrejection', { cancelable: true }), { reason }))
}
process.on('unhandledRejection', forwardRejection)
afterAll(() => process.off('unhandledRejection', forwardRejection))

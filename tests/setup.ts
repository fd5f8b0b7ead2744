import { afterEach } from 'vitest'

// Walks through a real browser run without a page of their own.
afterEach(async () => {
  if (globalThis.document)
    await (await import('./kit')).closeApp()
})

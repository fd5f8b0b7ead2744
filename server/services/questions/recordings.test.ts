/*
 * Runs `withLength` on a small clip in a temporary folder and reads the length back from the bytes
 * of the file it returns.
 */
import { mkdtempSync, readFileSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, it } from 'vitest'
import { withLength } from './recordings'

it('a recording made in Firefox, which begins a moment too early, gets its length, too', async () => {
  // Its first three packets, of 20 ms each, without their sound.
  const recorded = [
    'GkXfowEAAAAAAAAfQoaBAUL3gQFC8oEEQvOBCEKChHdlYm1Ch4ECQoWBAhhTgGcB/////////xFNm3QBAAAAAAAAABVJqWYBAAAAAAAASSrXsYMP',
    'QkBEiYgAAAAAAAAAAE2AmFFUbXV4aW5nQXBwTGliV2ViTS0wLjAuMVdBmVFUd3JpdGluZ0FwcExpYldlYk0tMC4wLjEWVK5rAQAAAAAAAGCuAQAA',
    'AAAAAFfXgQJzxYS04Vrng4ECVqqEAGMuoFa7hATEtACGhkFfT1BVU2Oik09wdXNIZWFkAQE4AUSsAAAAAAAlhoiET1BVU+EBAAAAAAAADbWIQOWI',
    'gAAAAACfgQEfQ7Z1Af/////////ngQajhYIAAAB4o4WCABQAeKOFggAoAHg=',
  ]
  const path = join(mkdtempSync(join(tmpdir(), 'recording-')), 'answer')
  writeFileSync(path, Buffer.from(recorded.join(''), 'base64'))
  // The size of 0 does no harm: `withLength` reads the clip from its path and counts the size of
  // its result itself.
  const timed = await withLength({ path, name: 'answer', size: 0 })
  // The result lies at a path of its own, so `timed.path` is read and not `path`.
  const file = readFileSync(timed.path)
  // Where WebM names it.
  expect(file.readDoubleBE(file.indexOf('448988', 'hex') + 3)).toBeGreaterThan(0)
})

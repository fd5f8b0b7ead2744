import { existsSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { basename, join } from 'node:path'
import process from 'node:process'
import { setTimeout } from 'node:timers/promises'

const name = 'velto-tests-'

/** Servers and browsers of the tests leave their passing files in one folder, which goes after the last test. */
export default function () {
  // All three kinds of tests come here. One folder in the other makes a path too long for the socket of a browser.
  if (basename(tmpdir()).startsWith(name))
    return
  const folder = mkdtempSync(join(tmpdir(), name))
  // Windows goes by the second.
  process.env.TMPDIR = process.env.TEMP = folder
  return async () => {
    // A browser that is just closing may still write here: then all is cleared once more.
    for (let tries = 0; existsSync(folder) && tries < 30; tries++) {
      try {
        rmSync(folder, { recursive: true, force: true })
      }
      catch {
        await setTimeout(100)
      }
    }
  }
}

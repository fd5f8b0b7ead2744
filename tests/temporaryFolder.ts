import { existsSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { basename, join } from 'node:path'
import process from 'node:process'
import { setTimeout } from 'node:timers/promises'

const name = 'velto-tests-'

/** Puts the temporary files of all servers and browsers into one folder, and deletes it after the last test. */
export default function () {
  // This runs once for each project of Vitest. In nested folders the path would be too long for a browser's socket.
  if (basename(tmpdir()).startsWith(name))
    return
  const folder = mkdtempSync(join(tmpdir(), name))
  // Windows uses `TEMP`.
  process.env.TMPDIR = process.env.TEMP = folder
  return async () => {
    // Retries, because a browser that is closing may still write files.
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

import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import process from 'node:process'

/** Servers and browsers of the tests leave their passing files in one folder, which goes after the last test. */
export default function () {
  const folder = mkdtempSync(join(tmpdir(), 'velto-tests-'))
  process.env.TMPDIR = folder
  return () => rmSync(folder, { recursive: true, force: true, maxRetries: 5 })
}

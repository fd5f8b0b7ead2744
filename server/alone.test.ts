/*
 * Checks that a second hold on a folder throws while the first is open, and succeeds once it is
 * closed.
 */
import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, it } from 'vitest'
import { holdAlone } from './alone'

it('a folder serves one server at a time', () => {
  const folder = mkdtempSync(join(tmpdir(), 'alone-'))
  const first = holdAlone(folder)
  expect(() => holdAlone(folder)).toThrow('locked')
  first.close()
  holdAlone(folder).close()
})

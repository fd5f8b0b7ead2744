/*
 * Checks that one holder at a time gets a data folder, and that a store opens even while another
 * process is still about to let go of its database.
 */
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, it } from 'vitest'
import { Store } from '../store'
import { lockData } from './dataLock'

it('only one server at a time can use a data folder', () => {
  const folder = mkdtempSync(join(tmpdir(), 'alone-'))
  const first = lockData(folder)
  // Takes about three seconds, because the lock's busy timeout runs out before the call throws.
  expect(() => lockData(folder)).toThrow('locked')
  first.close()
  lockData(folder).close()
})

it('a server can start while a killed one still releases the database', async () => {
  const file = join(mkdtempSync(join(tmpdir(), 'alone-')), 'data.db')
  const before = spawn('node', ['-e', `
    new (require('libsql'))(process.argv[1]).exec('pragma locking_mode = exclusive; pragma journal_mode = wal; create table held (id)')
    console.log('held')
    setTimeout(() => process.exit(), 500)
  `, file])
  // Without this wait, the store could open before the child has its exclusive lock, and the test
  // would prove nothing.
  await once(before.stdout, 'data')
  new Store(file).close()
})

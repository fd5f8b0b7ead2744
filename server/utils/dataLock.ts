import { join } from 'node:path'
import Database from 'libsql'

/**
 * Prevents two servers from using the same data folder: both would send its mails. The lock is held on a separate file,
 * so that the database can be copied meanwhile. It ends with the process, even after a crash.
 */
export function lockData(folder: string) {
  const lock = new Database(join(folder, 'running.lock'))
  // A previous server may still be shutting down.
  lock.exec('pragma busy_timeout = 3000; begin exclusive')
  return lock
}

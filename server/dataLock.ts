import { join } from 'node:path'
import Database from 'libsql'

/**
 * Two servers on one folder would both send its mails. The lock lies on a file of its own, so that the database can be
 * read and copied meanwhile, and ends with the process, however that ends.
 */
export function lockData(folder: string) {
  const lock = new Database(join(folder, 'running.lock'))
  // The one before may just be ending.
  lock.exec('pragma busy_timeout = 3000; begin exclusive')
  return lock
}

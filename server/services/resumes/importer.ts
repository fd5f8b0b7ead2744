import { reversedIfOldestFirst } from '@domain/resumes/newestFirst'
import { userKey } from '../../http/caller'
import { importLimits } from '../../limits'
import { Refusal } from '../../refusals'
import { WorkerPool } from '../workerPool'

const reader = new WorkerPool(importLimits, '这个文件太复杂，无法读取，请只保留简历后再试')

/**
 * Reads a resume from an uploaded file, given as its path or its content. The file is read in a worker, as it may be
 * broken or malicious. If education or jobs begin with the oldest, their order is reversed: employers expect the latest
 * first.
 */
export async function importResume(file: string | Buffer, name: string, user: { id: number }) {
  const source = await reader.run(userKey(user), 'readResume', file, name).catch((fault) => {
    if (fault instanceof Refusal)
      throw fault
    console.warn(`${name} can't be read:`, fault)
    throw new Refusal('无法打开这个文件，可能已加密或损坏')
  })
  // Other sections keep their order: projects and awards may be sorted by importance.
  const info = Object.fromEntries(Object.entries(source.info).map(([key, items]) =>
    [key, ['education', 'practice'].includes(key) ? reversedIfOldestFirst(items) : items]))
  return { ...source, info }
}

import type { LedgerEntry } from '@domain/records'
import type { Step } from '.'
import { tasks } from '@domain/money/tasks'

/**
 * The balance of points was the sum of all `taskUserFinish` records, in which `taskId` 0 stood for purchases and
 * spending. Now a ledger has an entry for each change of the balance. The records of finished tasks are kept.
 */
export const change: Step = ({ points, store }) => {
  const finished = store.records('taskUserFinish')
  for (const { userId, taskId, integral: amount, gmtCreate, ...other } of finished.find()) {
    const reason = tasks.find(({ id }) => id === taskId)?.taskName ?? (other as { reason?: string }).reason ?? '消费赠送'
    points.records.insert({
      userId,
      amount,
      balance: points.balance({ id: userId }) + amount,
      reason,
      gmtCreate,
    } as LedgerEntry)
  }
  finished.remove({ taskId: 0 })
}

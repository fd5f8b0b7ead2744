import type { Movement } from '@domain/records'
import type { Step } from '.'
import { tasks } from '@domain/money/tasks'

/** Points used to be the sum of the tasks done; now each movement has a row of its own. */
export const change: Step = ({ points, store }) => {
  const finished = store.records('taskUserFinish')
  for (const { userId, taskId, integral: amount, gmtCreate, ...entry } of finished.find()) {
    const reason = tasks.find(({ id }) => id === taskId)?.taskName ?? (entry as { reason?: string }).reason ?? '消费赠送'
    points.records.insert({
      userId,
      amount,
      balance: points.balance({ id: userId }) + amount,
      reason,
      gmtCreate,
    } as Movement)
  }
  finished.remove({ taskId: 0 })
}

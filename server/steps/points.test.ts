/*
 * Converts three old entries, two with a reason and one with only a task id, and checks the
 * balance, the reasons and what is left of the old records.
 */
import type { FinishedTask } from '@domain/records'
import { createServer } from '@server/app'
import { expect, it } from 'vitest'
import { change as convertPoints } from './100-points'

it('points that were earned before the ledger existed are kept', () => {
  const { services } = createServer()
  const finished = services.store.records('taskUserFinish')
  const earn = (fields: object) => finished.insert({ userId: 7, day: '2026-03-01', ...fields } as FinishedTask)
  earn({ taskId: 11, integral: 10 })
  earn({ taskId: 0, integral: 96, reason: '购买简历终身会员' })
  earn({ taskId: 0, integral: -60, reason: '兑换优惠券' })
  convertPoints(services)
  // 10 + 96 - 60 = 46, so spent points count, too.
  expect(services.points.balance({ id: 7 })).toBe(46)
  expect(services.points.records.find().map(({ reason }) => reason)).toEqual(['创建本地简历', '购买简历终身会员', '兑换优惠券'])
  // Finished tasks stay finished.
  expect(finished.count()).toBe(1)
})

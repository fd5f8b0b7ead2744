/*
 * Checks that three lists over 20,000 added positions take little processor time, and that the
 * order follows closed positions but neither views nor changes that were rolled back.
 */
import { createServer } from '@server/app'
import { expect, it } from 'vitest'

it('20,000 positions are looked through at once, as they are now', () => {
  const { services: { jobs, store, users } } = createServer()
  const { id, ...one } = jobs.records.get(1)!
  // Every ninth copy, 2,223 in all, is in the user's preferred city.
  store.transaction(() => jobs.records.insertAll(Array.from({ length: 20_000 }, (_, place) => ({ ...one, ifSample: 0, workCity: place % 9 ? '上海' : '成都' }))))
  const user = users.create({ tel: '13800000000' })
  users.changeJobInfo(user, { preferenceJob: one.jobThree, preferenceCity: '成都' })
  // Keeps the first look after the insert out of the measured time.
  jobs.find()

  const began = process.cpuUsage()
  const { ids: [first, second] } = jobs.search(one.jobThree, {}, user)
  const near = jobs.similar(id, user)
  const chosen = jobs.expected([one.jobThree], user)
  // `cpuUsage` counts microseconds, hence the division. Time spent waiting for other processes
  // isn't included.
  expect(process.cpuUsage(began).user / 1000, 'ms for three lists').toBeLessThan(200)
  expect(jobs.get(first).workCity).toBe('成都')
  expect([near.length, chosen.length]).toEqual([10, 20])

  // Readers move nothing, a refusal undoes what it saw, and whatever closes is gone.
  jobs.read(second)
  expect(() => store.transaction(() => {
    jobs.records.update(first, { jobStatus: 0 })
    expect(jobs.find({}, user)[0]).toBe(second)
    throw new Error('refused')
  })).toThrow('refused')
  expect(jobs.find({}, user)[0]).toBe(first)
  jobs.records.update(first, { jobStatus: 0 })
  expect(jobs.find({}, user)[0]).toBe(second)
})

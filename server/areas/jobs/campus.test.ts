/*
 * Checks the campus calendar at four dates between 2026 and 2031, then times a filtered search
 * after filling the store up to about 5000 records.
 */
import { createServer } from '@server/app'
import { expect, it } from 'vitest'

// The test is repeated, as the machine may be busy.
it('the calendar always has open recruitments, and filters 5000 of them quickly', { retry: 2 }, () => {
  let time = new Date('2026-03-02T10:00:00')
  const { services: { campus, store } } = createServer({ now: () => time })
  for (const day of ['2026-03-02', '2026-04-20', '2027-01-01', '2031-08-15']) {
    time = new Date(`${day}T10:00:00`)
    const types = campus.find({}).map(id => campus.listed(id).deadlineType)
    expect(types).toHaveLength(60)
    for (const type of [0, 1, 2, -1])
      expect(types.filter(one => one === type).length, `${day} ${type}`).toBeGreaterThan(0)
    // Closed recruitments come last.
    expect(types.lastIndexOf(0)).toBeLessThan(types.indexOf(-1))
  }

  store.transaction(() => {
    // The id is left out, so that the copies don't all carry that of the first record.
    const { id, ...one } = campus.records.get(1)!
    for (let count = 60; count < 5000; count++)
      campus.records.insert({ ...one, ifSample: 0, companyId: count % 55 + 1, workCity: count % 3 ? '上海,成都' : '杭州' })
  })
  campus.find({})
  // The call above ran on the day before, so the timed one is the first of a new day.
  time = new Date('2031-08-16T10:00:00')
  // CPU time leaves out waiting for other processes. It is in microseconds, hence the division by
  // 1000.
  const began = process.cpuUsage()
  const found = campus.find({ industryId: 2, companyTypeId: 2, workCity: '上海' })
  expect(process.cpuUsage(began).user / 1000, 'ms for the first of a day').toBeLessThan(60)
  expect(found.length).toBeGreaterThan(50)
})

/*
 * Runs one desk queue against a server created in the test: an opted-out user is absent, an
 * opted-in one appears without the phone number from their own text, and a decision reaches them
 * as a message.
 */
import { createServer } from '@server/app'
import { expect, it } from 'vitest'

it('the staff can invite the owner of an online resume without seeing who it is', () => {
  const { services: { desk, messages, users } } = createServer({})
  const user = users.by({ tel: '13800000035' })!
  const queue = desk.queues.find(({ title }) => title === '推荐给HR的在线简历')!
  const find = () => queue.waiting({ id: user.id })
  users.records.update(user.id, { ifRecommend: -1 })
  expect(find()).toEqual([])
  users.records.update(user.id, { ifRecommend: 1, personalAdvantage: `请打${user.tel}` })
  users.create({ ifRecommend: 1 })
  // The newest user comes first, so the read-only entry belongs to the user just created, and the
  // second one to the user under test.
  const [{ isReadOnly }, { title, details }] = queue.waiting({}, { limit: 2 })
  expect(isReadOnly).toBe(true)
  expect(title).toBe('用户运营、客户成功专员')
  expect(details).not.toContain(user.tel)
  queue.decide(user.id, '邀请投递', '周五前都可以', { 职位的网址或编号: 'https://velto.example/pages/recruitment/positionDetail?jobId=1' })
  expect(messages.records.first({ userId: user.id }, { latestFirst: true })).toMatchObject({ title: '星河互动邀请您投递', content: expect.stringContaining('周五前都可以') })
})

// @vitest-environment node
import { createServer } from '@server/app'
import { blankArticle } from '@server/services/community/articles'
import { expect, it } from 'vitest'

it('an experience that the staff choose brings its writer the fee, once', () => {
  const { services: { articles, desk, earnings, users } } = createServer()
  const writer = users.create({ userName: '周一鸣', tel: '13800000000' })
  const { id } = articles.records.insert({ ...blankArticle, userId: writer.id, title: '三面记', from: 3, status: 1 })
  const queue = desk.queues.find(({ title }) => title === '精选面经')!
  expect(queue.waiting({ id })).toMatchObject([{ title: '三面记', details: expect.stringContaining('周一鸣 13800000000') }])
  queue.decide(id, '精选', '', { 稿费: '200元' })
  expect([earnings.balance(writer), earnings.rewards(writer), queue.waiting({ id })]).toEqual([200, 0, []])
})

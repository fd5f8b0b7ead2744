// @vitest-environment node
import { createServer } from '@server/app'
import { blankArticle } from '@server/services/community/articles'
import { expect, it } from 'vitest'

it('a selected interview experience earns its author the fee once', () => {
  const { services: { articles, desk, earnings, users } } = createServer()
  const writer = users.create({ userName: '周一鸣', tel: '13800000000' })
  // Kind 3 with status 1 is what the queue looks for: a published interview experience.
  const { id } = articles.records.insert({ ...blankArticle, userId: writer.id, title: '三面记', from: 3, status: 1 })
  const queue = desk.queues.find(({ title }) => title === '精选面经')!
  expect(queue.waiting({ id })).toMatchObject([{ title: '三面记', details: expect.stringContaining('周一鸣 13800000000') }])
  queue.decide(id, '精选', '', { 稿费: '200元' })
  // The fee "200元" arrives as the number 200 in the balance but not among the rewards, and the
  // article has left the queue.
  expect([earnings.balance(writer), earnings.rewards(writer), queue.waiting({ id })]).toEqual([200, 0, []])
})

it('an article counts in the month in which it was first submitted, also if it is published or changed later', () => {
  // The server's clock reads this variable at each call, so assigning to it moves the server into
  // December.
  let time = '2026-11-30T20:00:00'
  const { services: { articles, users } } = createServer({ now: () => new Date(time) })
  const writer = users.create({})
  const { id } = articles.submit(writer, { title: '三面记', content: `<p>${'写'.repeat(20)}</p>` })
  expect(articles.submittedThisMonth(writer)).toBe(1)
  time = '2026-12-01T10:00:00'
  articles.publish(articles.records.get(id)!)
  expect(articles.submittedThisMonth(writer)).toBe(0)
  // Submitting the published article again in December must not count it there: it still belongs
  // to November.
  articles.submit(writer, { id, title: '四面记' })
  expect(articles.submittedThisMonth(writer)).toBe(0)
})

import type { Writers } from './aiTasks'
import { expect, it, vi } from 'vitest'
import { createServices } from '.'

declare module './aiTasks' {
  interface AiTaskTypes { poem: { facts: { name: string }, text: string } }
}

function poems(writers?: Writers) {
  let now = Date.parse('2026-03-01T08:00:00')
  const { users, aiPoints, aiTasks } = createServices({ now: () => new Date(now), writers })
  const user = users.create({ tel: '13800000000' })
  const kept: string[] = []
  /** As a server does when it starts. */
  const begin = () => aiTasks.offers('poem', {
    name: '写诗',
    price: 5,
    write: ({ name }) => `给${name}`,
    keep: (id, text) => void kept.push(`${id}：${text}`),
  })
  begin()
  aiPoints.add(user, 9, '测试')
  const pass = (seconds: number) => now += seconds * 1000
  return { begin, aiTasks, user, kept, points: () => aiPoints.balance(user), pass }
}

it('a second start costs nothing', () => {
  const { aiTasks, user, kept, points } = poems()
  expect(aiTasks.state('poem', 7)).toBe('none')
  aiTasks.start('poem', 7, user, { name: '小红' })
  aiTasks.start('poem', 7, user, { name: '小红' })
  expect([points(), kept, aiTasks.state('poem', 7)]).toEqual([4, ['7：给小红'], 'ready'])
  expect(() => aiTasks.start('poem', 8, user, { name: '小红' })).toThrow('AI点数不足')
  expect([points(), aiTasks.state('poem', 8)]).toEqual([4, 'none'])
})

it('a right of the user\'s own saves the points, as often as it says', () => {
  const { aiTasks, user, points } = poems()
  aiTasks.grant(user, 'poem', 1)
  const { userEquityId: payLinkId } = aiTasks.means(user, 'poem')
  aiTasks.start('poem', 1, user, { name: '小红' }, { payType: 1, payLinkId })
  expect([points(), aiTasks.means(user, 'poem').userEquityNum]).toEqual([9, 0])
  expect(() => aiTasks.start('poem', 2, user, { name: '小红' }, { payType: 1, payLinkId })).toThrow('权益次数已用完')
  aiTasks.grant(user, 'poem', 30)
  aiTasks.grant(user, 'poem', 80)
  expect(aiTasks.means(user, 'poem').userEquityNum).toBe(110)
})

it('a model takes the place of the rules, and the points come back where it fails or never answers', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const { begin, aiTasks, user, kept, points, pass } = poems({
    poem: async ({ name }) => name === '没有' ? new Promise(() => {}) : Promise.reject(new Error('busy')),
  })
  aiTasks.start('poem', 1, user, { name: '小红' })
  expect([aiTasks.state('poem', 1), points()]).toEqual(['underway', 4])
  await new Promise(done => setTimeout(done))
  expect([aiTasks.state('poem', 1), points()]).toEqual(['failed', 9])

  aiTasks.start('poem', 1, user, { name: '没有' })
  expect(points()).toBe(4)
  pass(200)
  expect([aiTasks.state('poem', 1), points(), kept]).toEqual(['failed', 9, []])

  void aiTasks.ask('poem', user, { name: '没有' })
  expect([points(), aiTasks.times(user, 'poem')]).toEqual([4, 1])
  begin()
  expect([points(), aiTasks.times(user, 'poem')]).toEqual([9, 0])

  const better = poems({ poem: async ({ name }) => `写给${name}` })
  better.aiTasks.start('poem', 1, better.user, { name: '小红' })
  await new Promise(done => setTimeout(done))
  expect([better.aiTasks.state('poem', 1), better.kept]).toEqual(['ready', ['1：写给小红']])
})

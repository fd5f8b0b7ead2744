/*
 * Checks that a run is paid for once, by points or a prepaid use, and that points come back when
 * no text results. The tests get their services from `poems`, with a clock that moves only through
 * `advance`, so timeouts need no waiting; promises still settle in real time.
 */
import type { Writers } from './aiTasks'
import { expect, it, vi } from 'vitest'
import { createServices } from '.'

declare module './aiTasks' {
  interface AiTaskTypes { poem: { facts: { name: string }, text: string } }
}

/**
 * The 9 points pay for one poem at 5 and leave 4, too few for a second.
 */
function poems(writers?: Writers) {
  let now = Date.parse('2026-03-01T08:00:00')
  const { users, aiPoints, aiTasks } = createServices({ now: () => new Date(now), writers })
  const user = users.create({ tel: '13800000000' })
  const stored: string[] = []
  aiTasks.offers('poem', {
    name: '写诗',
    price: 5,
    write: ({ name }) => `给${name}`,
    keep: (id, text) => void stored.push(`${id}：${text}`),
  })
  aiPoints.add(user, 9, '测试')
  const advance = (seconds: number) => now += seconds * 1000
  return { aiTasks, user, stored, points: () => aiPoints.balance(user), advance }
}

it('starting a task twice charges once', () => {
  const { aiTasks, user, stored, points } = poems()
  expect(aiTasks.state('poem', 7)).toBe('none')
  aiTasks.start('poem', 7, user, { name: '小红' })
  aiTasks.start('poem', 7, user, { name: '小红' })
  expect([points(), stored, aiTasks.state('poem', 7)]).toEqual([4, ['7：给小红'], 'ready'])
  // The refusal comes before the run is recorded, so the state of 8 stays `none`.
  expect(() => aiTasks.start('poem', 8, user, { name: '小红' })).toThrow('AI点数不足')
  expect([points(), aiTasks.state('poem', 8)]).toEqual([4, 'none'])
})

it('prepaid uses replace AI points until they are used up', () => {
  const { aiTasks, user, points } = poems()
  aiTasks.grant(user, 'poem', 1)
  const { userEquityId: payLinkId } = aiTasks.paymentOptions(user, 'poem')
  aiTasks.start('poem', 1, user, { name: '小红' }, { payType: 1, payLinkId })
  expect([points(), aiTasks.paymentOptions(user, 'poem').userEquityNum]).toEqual([9, 0])
  // The used-up record still exists with `num` 0, so its id is found but refused.
  expect(() => aiTasks.start('poem', 2, user, { name: '小红' }, { payType: 1, payLinkId })).toThrow('权益次数已用完')
  aiTasks.grant(user, 'poem', 30)
  aiTasks.grant(user, 'poem', 80)
  expect(aiTasks.paymentOptions(user, 'poem').userEquityNum).toBe(110)
})

it('a model replaces the rules, and points are refunded if it fails or never replies', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // One name gets a promise that never settles, any other a rejection.
  const { aiTasks, user, stored, points, advance } = poems({
    poem: async ({ name }) => name === '没有' ? new Promise(() => {}) : Promise.reject(new Error('busy')),
  })
  aiTasks.start('poem', 1, user, { name: '小红' })
  expect([aiTasks.state('poem', 1), points()]).toEqual(['underway', 4])
  // A timer fires after pending promise callbacks, so the rejection has been handled by then.
  await new Promise(done => setTimeout(done))
  expect([aiTasks.state('poem', 1), points()]).toEqual(['failed', 9])

  aiTasks.start('poem', 1, user, { name: '没有' })
  expect(points()).toBe(4)
  // 200 seconds exceed the limit of 180. Asking for the state is what fails the run and refunds
  // it.
  advance(200)
  expect([aiTasks.state('poem', 1), points(), stored]).toEqual(['failed', 9, []])

  // Not awaited, since it never ends. With a model, the charge happens before the first `await`,
  // so the points are gone at once.
  void aiTasks.generate('poem', user, { name: '没有' })
  expect([points(), aiTasks.countRuns(user, 'poem')]).toEqual([4, 1])
  aiTasks.refundInterrupted()
  expect([points(), aiTasks.countRuns(user, 'poem')]).toEqual([9, 0])

  // The model's 写给 differs from the rule's 给, which shows whose text was kept.
  const better = poems({ poem: async ({ name }) => `写给${name}` })
  better.aiTasks.start('poem', 1, better.user, { name: '小红' })
  await new Promise(done => setTimeout(done))
  expect([better.aiTasks.state('poem', 1), better.stored]).toEqual(['ready', ['1：写给小红']])
})

import { createServer } from '@server/app'
import { Refusal } from '@server/refusals'
import { expect, it } from 'vitest'

let time = new Date('2026-03-01 10:00:00')
const { services: { idempotency, store } } = createServer({ now: () => time })
const [one, other] = [{ id: 1 }, { id: 2 }]

it('the same key does it once, for its owner alone and for a day', async () => {
  let done = 0
  const work = () => ({ done: ++done })
  expect(
    [
      idempotency.once(one, 'a', work),
      idempotency.once(one, 'a', work),
      idempotency.once(one, 'b', work),
      idempotency.once(other, 'a', work),
    ].map(({ done }) => done),
  ).toEqual([1, 1, 2, 3])
  const slow = async () => work()
  expect(await Promise.all([idempotency.waiting(one, 'c', slow), idempotency.waiting(one, 'c', slow)])).toEqual([{ done: 4 }, { done: 4 }])
  expect(await idempotency.waiting(one, 'c', slow)).toEqual({ done: 4 })

  time = new Date('2026-03-03 10:00:00')
  for (let key = 0; key < 130; key++)
    idempotency.once(one, `later ${key}`, work)
  expect(store.records('repeat').count()).toBeLessThan(105)
})

it('what was refused or failed is tried again, and a login is kept nowhere', async () => {
  const refuse = () => {
    throw new Refusal('库存不足')
  }
  expect(() => idempotency.once(one, 'x', refuse)).toThrow('库存不足')
  await expect(idempotency.waiting(one, 'x', async () => refuse())).rejects.toThrow('库存不足')
  expect(idempotency.once(one, 'x', () => 1)).toBe(1)
  idempotency.once(one, 'y', () => ({ token: 'secret' }))
  let gifts = 0
  const claim = () => idempotency.once({ ...one, login: 'secret' }, 'z', () => ({ gifts: ++gifts, token: 'secret' }))
  expect([claim(), claim()]).toEqual([{ gifts: 1, token: 'secret' }, { gifts: 1, token: 'secret' }])
  expect(JSON.stringify(store.records('repeat').find())).not.toContain('secret')
})

it('a guest whose answer got lost is answered once more, and a refused one tries again', async () => {
  let codes = 1
  const signIn = async () => {
    if (!codes--)
      throw new Refusal('短信验证码不正确')
    return { token: 'secret' }
  }
  expect([await idempotency.forGuest('a', signIn), await idempotency.forGuest('a', signIn)]).toEqual([{ token: 'secret' }, { token: 'secret' }])
  await expect(idempotency.forGuest('b', signIn)).rejects.toThrow('短信验证码不正确')
  codes = 1
  expect(await idempotency.forGuest('b', signIn)).toEqual({ token: 'secret' })
})

import { createServer } from '@server/app'
import { Refusal } from '@server/refusals'
import { expect, it } from 'vitest'

let time = new Date('2026-03-01 10:00:00')
const { services: { idempotency, store } } = createServer({ now: () => time })
const [user, other] = [{ id: 1 }, { id: 2 }]

it('a key works once, for its user only, and for a day', async () => {
  let done = 0
  const work = () => ({ done: ++done })
  expect(
    [
      idempotency.run(user, 'a', work),
      idempotency.run(user, 'a', work),
      idempotency.run(user, 'b', work),
      idempotency.run(other, 'a', work),
    ].map(({ done }) => done),
  ).toEqual([1, 1, 2, 3])
  const slow = async () => work()
  expect(await Promise.all([idempotency.runAsync(user, 'c', slow), idempotency.runAsync(user, 'c', slow)])).toEqual([{ done: 4 }, { done: 4 }])
  expect(await idempotency.runAsync(user, 'c', slow)).toEqual({ done: 4 })

  time = new Date('2026-03-03 10:00:00')
  for (let key = 0; key < 130; key++)
    idempotency.run(user, `later ${key}`, work)
  expect(store.records('repeat').count()).toBeLessThan(105)
})

it('refused and failed requests are tried again, and tokens aren\'t stored', async () => {
  const refuse = () => {
    throw new Refusal('库存不足')
  }
  expect(() => idempotency.run(user, 'x', refuse)).toThrow('库存不足')
  await expect(idempotency.runAsync(user, 'x', async () => refuse())).rejects.toThrow('库存不足')
  expect(idempotency.run(user, 'x', () => 1)).toBe(1)
  idempotency.run(user, 'y', () => ({ token: 'secret' }))
  let gifts = 0
  const claim = () => idempotency.run({ ...user, login: 'secret' }, 'z', () => ({ gifts: ++gifts, token: 'secret' }))
  expect([claim(), claim()]).toEqual([{ gifts: 1, token: 'secret' }, { gifts: 1, token: 'secret' }])
  expect(JSON.stringify(store.records('repeat').find())).not.toContain('secret')
})

it('a guest gets a lost reply again, and can retry after a refusal', async () => {
  let codes = 1
  const signIn = async () => {
    if (!codes--)
      throw new Refusal('短信验证码不正确')
    return { token: 'secret' }
  }
  expect([await idempotency.runForGuest('a', signIn), await idempotency.runForGuest('a', signIn)]).toEqual([{ token: 'secret' }, { token: 'secret' }])
  await expect(idempotency.runForGuest('b', signIn)).rejects.toThrow('短信验证码不正确')
  codes = 1
  expect(await idempotency.runForGuest('b', signIn)).toEqual({ token: 'secret' })
})

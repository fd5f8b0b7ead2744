/*
 * Checks how the server treats requests that came through a proxy: which address is taken for the
 * client's, whether replies may be cached, and when the desk demands a password. The address cases
 * call networkOf with a hand-built context; the others send Request objects straight to the fetch
 * of a new createServer().
 */
import type { Context } from 'hono'
import { expect, it, vi } from 'vitest'
import { createServer } from '../app'
import { networkOf } from './caller'

function addressOf(remoteAddress: string, forwardedFor?: string) {
  // Holds just what networkOf reads. header() ignores the name it is asked for, as only
  // x-forwarded-for is read here.
  const request = { env: { incoming: { socket: { remoteAddress } } }, req: { header: () => forwardedFor } }
  return networkOf(request as unknown as Context)
}

it.each([
  ['of a direct request with a forged header', '10.0.0.1', '9.9.9.9', '10.0.0.1'],
  ['behind a proxy on this machine', '::ffff:127.0.0.1', '10.0.0.1', '10.0.0.1'],
  ['behind several proxies, with a forged header', '127.0.0.1', '9.9.9.9, 10.0.0.1, 127.0.0.2', '10.0.0.1'],
  ['of this machine', '127.0.0.1', undefined, '127.0.0.1'],
])('finds the address %s', (_, socket, forwardedFor, address) => {
  expect(addressOf(socket, forwardedFor)).toBe(address)
})

it.each(['desk', 'halvorin/app/user/getUserInfo'])('no proxy may cache /%s for the next caller', async (path) => {
  const { headers } = await createServer().fetch(new Request(`http://localhost/${path}`))
  expect(headers.get('cache-control')).toMatch(/private|no-store/)
  expect(headers.get('x-accel-expires')).toBe('0')
})

it('the desk stays closed behind a proxy that adds no headers', async () => {
  const warnings = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const { fetch } = createServer()
  const ask = async (path: string, headers = {}) => (await fetch(new Request(`http://127.0.0.1/${path}`, { headers }))).status
  expect(await ask('desk/')).toBe(200)
  // Only the headers matter here: a same-origin request from an https page without X-Forwarded-For
  // makes checkProxy set isPublic.
  await ask('images/logo.svg', { 'sec-fetch-site': 'same-origin', 'referer': 'https://velto.example/' })
  expect(await ask('desk/')).toBe(401)
  expect(warnings).toHaveBeenCalledWith(expect.stringContaining('X-Forwarded-For'))
  warnings.mockRestore()
})

it('with SITE set, links and cookies use its address, and the desk requires its password', async () => {
  const { fetch, services } = createServer({ address: 'https://velto.example' })
  const ask = (path: string, init?: RequestInit) => fetch(new Request(`http://127.0.0.1/${path}`, init))
  expect((await ask('desk')).status).toBe(401)

  services.desk.queues.find(({ title }) => title === '项目销售')!.decide(1, '发送加入链接', '13800000000')
  expect(services.outbox.lastTo('13800000000')!.text).toContain('打开 https://velto.example/pages/user/projectBinding?')

  services.codes.send('13800000000', 'login', '127.0.0.1')
  // Must follow send(), as the joining link went to the same number and lastTo() returns the
  // latest message.
  const smsCode = /\d{6}/.exec(services.outbox.lastTo('13800000000')!.text)![0]
  const reply = await ask('halvorin/app/user/userLoginByPhone', { method: 'POST', body: JSON.stringify({ tel: '13800000000', smsCode }) })
  expect(reply.headers.getSetCookie().every(cookie => cookie.includes('; Secure'))).toBe(true)
})

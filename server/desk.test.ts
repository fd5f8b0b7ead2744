// @vitest-environment node
import { expect, it } from 'vitest'
import { createServer } from './app'

it.each([
  ['this machine', {}, {}, 200],
  ['a proxy that says so', { 'x-forwarded-for': '1.2.3.4' }, {}, 401],
  ['a proxy that only speaks as the old ones do', {}, { httpVersion: '1.0' }, 401],
  ['another machine', {}, { socket: { remoteAddress: '::ffff:192.168.0.7' } }, 401],
])('without a password the desk opens for this machine alone: %s', async (_, headers, incoming, status) => {
  const { fetch } = createServer()
  const request = new Request('http://localhost/desk', { headers })
  expect((await fetch(request, { incoming: { httpVersion: '1.1', socket: { remoteAddress: '127.0.0.1' }, ...incoming } })).status).toBe(status)
})

it('the desk shows thousands of messages page by page, and decides on each', async () => {
  const { fetch, services } = createServer()
  const messages = services.store.records('supportMessage')
  const long = '长'.repeat(1500)
  messages.insertAll(Array.from({ length: 9000 }, (_, index) => ({ content: `第${index + 1}条。${long}`, contact: '13800000000', answered: 0 })))
  const read = async (address: string, init?: RequestInit) => (await fetch(new Request(`http://localhost${address}`, init))).text()
  const first = await read('/desk')
  expect(first.length).toBeLessThan(300_000)
  const [, next] = /href="([^"]+)">下一页/.exec(first)!
  expect(await read(next)).toContain('第31条')
  const last = messages.first({}, { latestFirst: true })!.id
  const decision = { method: 'POST', headers: { origin: 'http://localhost' }, body: new URLSearchParams({ choice: '已处理' }) }
  await read(`/desk/${encodeURIComponent('客服留言')}/${last}`, decision)
  expect(messages.get(last)!.answered).toBe(1)
})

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

// @vitest-environment node
import type { AddressInfo } from 'node:net'
import { once } from 'node:events'
import { request } from 'node:http'
import { connect } from 'node:net'
import { promisify } from 'node:util'
import { afterEach, expect, it } from 'vitest'
import { createServer } from '../app'
import { listen } from './listen'

let server: ReturnType<typeof listen>
afterEach(() => server.close())

/**
 * Port 0 lets the system choose a free port, which can be read only after 'listening'. The
 * afterEach hook closes the server stored last, so a test should call this once.
 */
async function start() {
  const { fetch, services } = createServer()
  server = listen({ fetch, port: 0, hostname: 'localhost' }, services.live.acceptConnection)
  await once(server, 'listening')
  return { host: 'localhost', port: (server.address() as AddressInfo).port }
}

it('a thousand headers can\'t push out the X-Forwarded-For of a proxy', async () => {
  const many = Object.fromEntries(Array.from({ length: 1100 }, (_, index) => [`a${index}`, '']))
  // The proxy's header goes last, where a limit on the number of headers would drop it. Without
  // it, the request would pass for a local one.
  const headers = { 'host': 'localhost', ...many, 'x-forwarded-for': '1.2.3.4' }
  const [response] = await once(request({ ...await start(), path: '/desk', headers }).end(), 'response')
  expect(response.statusCode).toBe(401)
})

it('a WebSocket request to a wrong path is disconnected', async () => {
  // With allowHalfOpen this side stays open after the server's end, so the connection count
  // reaches 0 only if the server destroys the socket.
  const socket = connect({ ...await start(), allowHalfOpen: true })
  socket.write('GET / HTTP/1.1\r\nHost: localhost\r\nConnection: Upgrade\r\nUpgrade: websocket\r\n\r\n')
  await once(socket.resume(), 'end')
  await expect.poll(promisify(server.getConnections.bind(server))).toBe(0).finally(() => socket.destroy())
})

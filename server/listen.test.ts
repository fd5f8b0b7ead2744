// @vitest-environment node
import type { AddressInfo } from 'node:net'
import { once } from 'node:events'
import { request } from 'node:http'
import { text } from 'node:stream/consumers'
import { afterEach, expect, it } from 'vitest'
import { createServer } from './app'
import { listen } from './listen'

let server: ReturnType<typeof listen>
afterEach(() => server.close())

/** Asks by a real port, with headers that `fetch` doesn't send. */
async function ask(path: string, headers: Record<string, string>) {
  const { fetch, services } = createServer()
  server = listen({ fetch, port: 0, hostname: 'localhost' }, services.live.enter)
  await once(server, 'listening')
  const { port } = server.address() as AddressInfo
  const [response] = await once(request({ port, host: 'localhost', path, headers: { host: 'localhost', ...headers } }).end(), 'response')
  return { status: response.statusCode, said: await text(response) }
}

it('whoever sends a thousand headers can\'t hide from the desk that a proxy asks for them', async () => {
  const many = Object.fromEntries(Array.from({ length: 1100 }, (_, index) => [`a${index}`, '']))
  expect((await ask('/desk', { ...many, 'x-forwarded-for': '1.2.3.4' })).status).toBe(401)
})

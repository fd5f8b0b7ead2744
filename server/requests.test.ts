// @vitest-environment node
import { readdirSync } from 'node:fs'
import { afterEach, expect, it } from 'vitest'
import { createServer } from './app'
import { receiving } from './limits'

/**
 * Tests share this one limits object, so a value that one of them lowers is put back afterwards;
 * otherwise later uploads would be cut off early.
 */
const { patience } = receiving
afterEach(() => void (receiving.patience = patience))

const png = new Uint8Array([0x89, 0x50, 0x4E, 0x47, 1])

function start() {
  const { fetch, services } = createServer()
  const user = () => services.sessions.start(services.users.create({}))
  // The fetch standard demands `duplex: 'half'` for a body that is a stream. Callers get the
  // parsed JSON, so the codes they compare are those in the answer's body, not the HTTP status.
  async function upload(token: string, body: BodyInit, headers: HeadersInit = {}) {
    const request = new Request('http://localhost/halvorin/app/upload/picture', { method: 'POST', headers: { token, ...headers }, body, duplex: 'half' } as RequestInit)
    return (await fetch(request)).json()
  }
  return { services, user, upload }
}

function form(...parts: [name: string, value: string | Blob, fileName?: string][]) {
  const body = new FormData()
  parts.forEach(([name, value, fileName]) => value instanceof Blob ? body.append(name, value, fileName) : body.append(name, value))
  return body
}

it('slow senders keep nobody else from sending, and are ended', async () => {
  const { services, user, upload } = start()
  receiving.patience = 500
  const head = { 'content-type': 'multipart/form-data; boundary=x', 'content-length': '20000000' }
  // Sends the head of a file part and never closes, so the upload lasts until the server ends it.
  // `receive` looks once a second whether 500 ms, plus an allowance for the bytes received, have
  // passed.
  const trickle = () => new ReadableStream({ start: body => body.enqueue(new TextEncoder().encode('--x\r\ncontent-disposition: form-data; name="file"; filename="a.png"\r\n\r\n')) })
  const slow = [user(), user()].flatMap(token => Array.from({ length: receiving.each }, () => upload(token, trickle(), head)))
  // Awaited while the slow uploads still hang. FormData sends the quotes as %22, and `readForm`
  // turns them back.
  expect(await upload(user(), form(['file', new Blob([png]), '我的"照片".png']))).toMatchObject({ code: 0, fileInfo: { name: '我的"照片".png', size: 5 } })
  expect(new Set((await Promise.all(slow)).map(({ code }) => code))).toEqual(new Set([408]))
  expect(readdirSync(services.files.incoming())).toEqual([])
})

// 23,000,000 bytes exceed what a whole form may hold, hence 413. The others break the parts limit
// or the parser, hence 400.
it.each([
  ['thousands of fields', form(...Array.from({ length: 3000 }, (_, index): [string, string] => [`field${index}`, 'x'])), {}, 400],
  ['half a form', '--x\r\ncontent-disposition: form-data; name="file"; filename="a.png"\r\n\r\nhalf', { 'content-type': 'multipart/form-data; boundary=x' }, 400],
  ['no form at all', 'x', { 'content-type': 'multipart/form-data' }, 400],
  ['a file without an end', form(['file', new Blob([new Uint8Array(23_000_000)]), 'a.png']), {}, 413],
])('refuses %s and keeps nothing of it', async (_, body, headers, code) => {
  const { services, user, upload } = start()
  expect(await upload(user(), body, headers)).toMatchObject({ code })
  expect(readdirSync(services.files.incoming())).toEqual([])
})

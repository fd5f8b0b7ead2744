// @vitest-environment node
import { readdirSync } from 'node:fs'
import { afterEach, expect, it } from 'vitest'
import { createServer } from '../app'
import { largeRequestLimits } from '../limits'

/**
 * The limits are one object shared with the server, so the value that a test shortens must be put
 * back.
 */
const { baseTime } = largeRequestLimits
afterEach(() => void (largeRequestLimits.baseTime = baseTime))

/**
 * Five bytes, the size that the upload below must report.
 */
const png = new Uint8Array([0x89, 0x50, 0x4E, 0x47, 1])

function start() {
  const { fetch, services } = createServer()
  const user = () => services.sessions.start(services.users.create({}))
  async function upload(token: string, body: BodyInit, headers: HeadersInit = {}) {
    // A Request whose body is a stream requires duplex 'half'.
    const options = { method: 'POST', headers: { token, ...headers }, body, duplex: 'half' } as RequestInit
    return (await fetch(new Request('http://localhost/halvorin/app/upload/picture', options))).json()
  }
  return { services, user, upload }
}

function form(parts: Record<string, string | File>) {
  const body = new FormData()
  Object.entries(parts).forEach(([name, value]) => body.append(name, value))
  return body
}
/** The beginning of a form that is never completed. */
const half = '--x\r\ncontent-disposition: form-data; name="file"; filename="a.png"\r\n\r\nhalf'
/**
 * The boundary has to match the --x that begins the half form. Complete forms need no such header,
 * as Request derives it from FormData.
 */
const halfHead = { 'content-type': 'multipart/form-data; boundary=x' }

it('slow uploads don\'t block others, and are aborted', async () => {
  const { services, user, upload } = start()
  largeRequestLimits.baseTime = 500
  // Sends one chunk and never closes, so only the server's time limit can end the upload.
  const trickle = () => new ReadableStream({ start: body => body.enqueue(new TextEncoder().encode(half)) })
  const send = (token: string) => upload(token, trickle(), { ...halfHead, 'content-length': '20000000' })
  // Two users fill their own quota of simultaneous large requests, and a third user's photo must
  // still get through meanwhile.
  const slow = [user(), user()].flatMap(token =>
    Array.from({ length: largeRequestLimits.maxPerCaller }, () => send(token)))
  const photo = new File([png], '我的"照片".png')
  expect(await upload(user(), form({ file: photo }))).toMatchObject({
    code: 0,
    fileInfo: { name: photo.name, size: 5 },
  })
  // The timer checks once a second, so with a baseTime of 500 ms a stalled upload ends at about
  // one second.
  expect(new Set((await Promise.all(slow)).map(({ code }) => code))).toEqual(new Set([408]))
  expect(readdirSync(services.files.incoming())).toEqual([])
})

// Each case fails elsewhere: at the parts limit, at the premature end of the form, at the missing
// boundary when the parser is created, and at the byte count.
it.each([
  ['thousands of fields', form(Object.fromEntries(Array.from({ length: 3000 }, (_, index) => [`f${index}`, 'x']))), {}, 400],
  ['half a form', half, halfHead, 400],
  ['no form at all', 'x', { 'content-type': 'multipart/form-data' }, 400],
  ['a file without an end', form({ file: new File([new Uint8Array(23_000_000)], 'a.png') }), {}, 413],
])('refuses %s and stores nothing', async (_, body, headers, code) => {
  const { services, user, upload } = start()
  expect(await upload(user(), body, headers)).toMatchObject({ code })
  expect(readdirSync(services.files.incoming())).toEqual([])
})

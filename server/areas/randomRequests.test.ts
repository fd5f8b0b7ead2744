// @vitest-environment node
import { expect, it, vi } from 'vitest'
import { createApi, declaredCalls } from '../api'
import { areas, createServer } from '../app'

/**
 * Covers wrong types, empty and overlong texts, and a date that doesn't exist. `String()` throws
 * for `{ toString: 1 }`, because that property isn't a function.
 */
const oddValues: unknown[] = [
  7,
  0,
  -1,
  1e300,
  true,
  null,
  '',
  'x',
  '\u0000',
  '2020-13-45',
  '13800000000',
  '长'.repeat(3000),
  '长 a '.repeat(900),
  { toString: 1 },
  [{ toString: 1 }],
  [],
  [null],
  [1, 2],
  [{ id: {} }],
  {},
]

let seed = 1
function pickOne<T>(values: T[]) {
  // The fixed seed repeats the same choices in each run, so a failure can be reproduced. The first
  // call gives 48271, and 48271 % 20 picks index 11 of `oddValues`.
  seed = seed * 48271 % 2147483647
  return values[seed % values.length]
}

it('every endpoint accepts or properly refuses random values', async () => {
  const faults = vi.spyOn(console, 'error').mockImplementation(() => {})
  // The clock runs fast, so that the requests stay within the rate limits.
  let time = Date.now()
  // Each reading of the clock moves it on by 100 ms.
  const { fetch, services } = createServer({ now: () => new Date(time += 100) })
  const rich = { ifLifeMember: 1, aiRefuelNum: 1000 } as const
  const user = services.users.create(rich)
  // Leaves out endpoints that print, because printing is slow.
  const routes = createApi(services, areas).routes.filter(({ method, path }) => method !== 'ALL' && !/toPdf|[pP]oster|Img|Ewm|qrCode|captcha/.test(path))
  // Without this, the test would also pass if the filter left no endpoints.
  expect(routes.length).toBeGreaterThan(200)

  for (const { method, path } of [...routes, ...routes, ...routes]) {
    const { fields } = declaredCalls.get(path.slice(1))!
    const values = Object.fromEntries(Object.keys(fields).map(field => [field, pickOne(oddValues)]))
    // Replaces path parameters with their optional mark or pattern, so `/:id` may become `/x`.
    const address = path.replace(/:\w+\??(?:\{[^}]*\})?/g, () => pickOne(['1', '0', 'x', '%00']))
    const query = Object.entries(values)
      .filter(() => pickOne([true, false]))
      .map(([field, value]): [string, string] => [field, String(JSON.stringify(value)).slice(0, 50)])
    // One of the calls closes the account.
    const token = services.sessions.start(services.users.get(user.id) ?? services.users.create(rich))
    // A GET request can't have a body, so its values travel in the query instead.
    const request = method === 'GET' ? { headers: { token } } : { method, headers: { token }, body: JSON.stringify(values) }
    await fetch(new Request(`http://localhost/halvorin${address}${method === 'GET' ? `?${new URLSearchParams(query)}` : ''}`, request))
  }
  // Comparing the texts with an empty list shows the place and stack of each fault when the test
  // fails.
  expect(faults.mock.calls.map(([place, fault]) => `${place} ${fault?.stack}`)).toEqual([])
})

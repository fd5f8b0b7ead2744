import type { createServer } from '@server/app'
import { Cancelled } from '@/platform/errors'

/**
 * Connects the app to a server in the same process, without a port. The returned functions simulate faults of the
 * connection.
 */
export function connectTo({ fetch, services }: ReturnType<typeof createServer>) {
  const cookies = new Map<string, string>()
  const runningRequests = new Set<Promise<Response>>()
  const lostResponses = { path: '', tries: 0 }
  const heldResponses = { path: '', release: [] as (() => void)[] }
  let isOffline = false
  let isClosed = false

  /** Requests of a closed app must not affect the next test. */
  function throwIfClosed() {
    if (isClosed)
      throw new Cancelled('the app is closed')
  }

  Object.defineProperty(navigator, 'onLine', { configurable: true, get: () => !isOffline })
  globalThis.fetch = async (input, init) => {
    throwIfClosed()
    if (isOffline)
      throw new TypeError('fetch failed')
    const request = new Request(input as string, init)
    request.headers.set('cookie', [...cookies].map(pair => pair.join('=')).join('; '))
    const response = Promise.resolve(fetch(request))
    runningRequests.add(response)
    await response.finally(() => runningRequests.delete(response))
    throwIfClosed()
    if (lostResponses.tries > 0 && String(input).includes(lostResponses.path)) {
      lostResponses.tries--
      throw new TypeError('fetch failed')
    }
    if (heldResponses.path && String(input).includes(heldResponses.path)) {
      await new Promise<void>(release => heldResponses.release.push(release))
      throwIfClosed()
    }
    // Cookies are HTTP-only, so the simulated browser must store them itself.
    for (const cookie of (await response).headers.getSetCookie())
      cookies.set(...cookie.split(';')[0].split(/=(.*)/) as [string, string])
    return response
  }
  globalThis.WebSocket = class {
    onopen?: () => void
    onmessage?: (event: { data: string }) => void
    private stop?: () => void
    constructor() {
      queueMicrotask(() => this.onopen?.())
    }

    send = (token: string) => this.stop = services.live.listen(token, data => this.onmessage?.({ data }))
    close = () => this.stop?.()
  } as any

  return {
    /** Makes all requests fail, as without a connection. */
    disconnect: () => void (isOffline = true),
    reconnect: () => void (isOffline = false),
    /**
     * The next request to this path reaches the server, but its response gets lost, and by default also the response to
     * its retry.
     */
    loseResponse: (path: string, tries = 2) => Object.assign(lostResponses, { path, tries }),
    /**
     * Delays responses from this path. Returns an array of functions, one for each response, that deliver them. With ''
     * further responses aren't delayed any more.
     */
    delayResponses: (path: string) => Object.assign(heldResponses, { path }).release,
    /** Cancels all requests, and waits until the server has finished them. */
    async close() {
      isClosed = true
      // Delivers delayed responses. Pending requests would keep the buttons of the next app in their loading state.
      heldResponses.release.forEach(release => release())
      await Promise.allSettled(runningRequests)
    },
  }
}

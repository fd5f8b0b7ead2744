import type { MiddlewareHandler } from 'hono'
import type { Address } from '../services/address'

/**
 * Logs mistakes in the proxy's configuration, each only once. Users would merely notice that something doesn't work.
 */
export function checkProxy(address: Address): MiddlewareHandler {
  const warned = new Set<string>()
  const warn = (duty: string) => {
    if (!warned.has(duty))
      console.warn(`The proxy must ${duty}.`)
    warned.add(duty)
  }

  return async ({ req }, next) => {
    if (req.path === '/halvorin/live')
      warn('pass on WebSockets, as docs/running.md shows: without them open chats don\'t show what is new')
    // This server speaks no HTTPS, so a page that was loaded by HTTPS came through a proxy.
    const isByHttps = req.header('sec-fetch-site') === 'same-origin' && req.header('referer')?.startsWith('https:')
    if (isByHttps && !req.header('x-forwarded-for')) {
      address.isPublic = true
      warn('pass on X-Forwarded-For, as docs/running.md shows: without it all visitors share their limits, and anybody gets around them')
    }
    if (address.isSecure && req.header('origin') === address.configured.replace('https:', 'http:'))
      warn('lead http to https, as docs/running.md shows: by http no lesson plays, and no microphone is heard')
    await next()
  }
}

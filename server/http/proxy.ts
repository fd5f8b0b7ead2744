import type { MiddlewareHandler } from 'hono'
import type { Address } from '../services/address'

/**
 * Logs mistakes in the proxy's configuration, each only once. Without these messages they would be hard to find.
 */
export function checkProxy(address: Address): MiddlewareHandler {
  const warned = new Set<string>()
  const warn = (requirement: string) => {
    if (!warned.has(requirement))
      console.warn(`The proxy must ${requirement}.`)
    warned.add(requirement)
  }

  return async ({ req }, next) => {
    if (req.path === '/halvorin/live')
      warn('pass on WebSocket connections, as docs/running.md shows. Otherwise, open chats don\'t show new messages')
    // This server speaks no HTTPS, so a page that was loaded by HTTPS came through a proxy.
    const isByHttps = req.header('sec-fetch-site') === 'same-origin' && req.header('referer')?.startsWith('https:')
    if (isByHttps && !req.header('x-forwarded-for')) {
      address.isPublic = true
      warn('pass on X-Forwarded-For, as docs/running.md shows. Otherwise, all visitors share one rate limit, which anybody can evade')
    }
    if (address.isSecure && req.header('origin') === address.configured.replace('https:', 'http:'))
      warn('redirect http to https, as docs/running.md shows. Over http, lessons and microphones don\'t work')
    await next()
  }
}

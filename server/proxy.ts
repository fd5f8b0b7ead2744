import type { MiddlewareHandler } from 'hono'
import type { Address } from './services/address'

/** Says in the log, once each, what the proxy should do and doesn't. Users only see that something is missing. */
export function checkProxy(address: Address): MiddlewareHandler {
  const said = new Set<string>()
  const say = (fault: string) => {
    if (!said.has(fault))
      console.warn(`The proxy must ${fault}.`)
    said.add(fault)
  }

  return async ({ req }, next) => {
    if (req.path === '/halvorin/live')
      say('pass on WebSockets, as docs/running.md shows: without them open chats don\'t show what is new')
    // This server speaks no https: a page that came by it asks through a proxy.
    const isByHttps = req.header('sec-fetch-site') === 'same-origin' && req.header('referer')?.startsWith('https:')
    if (isByHttps && !req.header('x-forwarded-for')) {
      address.isPublic = true
      say('pass on X-Forwarded-For, as docs/running.md shows: without it all visitors share their limits, and anybody gets around them')
    }
    if (address.isSecure && req.header('origin') === address.named.replace('https:', 'http:'))
      say('lead http to https, as docs/running.md shows: by http no lesson plays, and no microphone is heard')
    await next()
  }
}

import type { Context } from 'hono'
import process from 'node:process'

/** The key by which rate limits count a user's requests. */
export const userKey = ({ id }: { id: number }) => `user ${id}`

/** Trusted proxies: this machine, and the addresses in PROXY. Only they may set X-Forwarded-For. */
const proxies = (process.env.PROXY ?? '').split(/[\s,]+/)
const isProxy = (address: string) => /^127\.|^::1$/.test(address) || proxies.includes(address)

const peerAddress = ({ env }: Context): string => (env?.incoming?.socket.remoteAddress ?? '127.0.0.1').replace(/^::ffff:/, '')

/** The client's full IP address. */
export function ipAddressOf(context: Context) {
  // Each proxy appends the address that called it. The rightmost one that isn't a trusted proxy is the client.
  const forwarded = context.req.header('x-forwarded-for')?.split(',').map(address => address.trim().replace(/^::ffff:/, '')) ?? []
  const chain = [...forwarded.filter(Boolean), peerAddress(context)]
  return chain[Math.max(chain.findLastIndex(address => !isProxy(address)), 0)]
}

/** The client's address as rate limits count it. Of IPv6 that is the /64 network, which belongs to one customer. */
export function networkOf(context: Context) {
  const address = ipAddressOf(context)
  return address.includes(':') ? [...address.split('::')[0].split(':'), '', '', ''].slice(0, 4).join(':') : address
}

/**
 * Whether the request comes from this machine itself, and not through a proxy. Proxies add one of these headers, or at
 * least speak HTTP/1.0.
 */
export function isLocalRequest(context: Context) {
  const isForwarded = ['forwarded', 'via', 'x-forwarded-for', 'x-forwarded-host', 'x-forwarded-proto', 'x-real-ip'].some(name => context.req.header(name))
  return !isForwarded && context.env?.incoming?.httpVersion !== '1.0' && /^127\.|^::1$/.test(peerAddress(context))
}

import type { Context } from 'hono'
import process from 'node:process'

/** Under this name limits count what a user does. */
export const userKey = ({ id }: { id: number }) => `user ${id}`

/** Proxies stand on this machine, or where the operator says. Nobody else may tell for whom they ask. */
const proxies = (process.env.PROXY ?? '').split(/[\s,]+/)
const isProxy = (address: string) => /^127\.|^::1$/.test(address) || proxies.includes(address)

const socketAddress = ({ env }: Context): string => (env?.incoming?.socket.remoteAddress ?? '127.0.0.1').replace(/^::ffff:/, '')

/** The whole network address of whoever asks. */
export function ipAddressOf(context: Context) {
  // Each proxy adds whom it heard: of several known ones the first stranger from the right is the caller.
  const heard = context.req.header('x-forwarded-for')?.split(',').map(one => one.trim().replace(/^::ffff:/, '')) ?? []
  const known = [...heard.filter(Boolean), socketAddress(context)]
  return known[Math.max(known.findLastIndex(one => !isProxy(one)), 0)]
}

/** By this limits know it: one customer has a whole block of the long ones. */
export function networkOf(context: Context) {
  const address = ipAddressOf(context)
  return address.includes(':') ? [...address.split('::')[0].split(':'), '', '', ''].slice(0, 4).join(':') : address
}

/**
 * Whether a request was made on this machine itself. Proxies hand on what comes from anywhere, and mostly say so;
 * some by their old HTTP alone.
 */
export function isLocalRequest(context: Context) {
  const told = ['forwarded', 'via', 'x-forwarded-for', 'x-forwarded-host', 'x-forwarded-proto', 'x-real-ip'].some(name => context.req.header(name))
  return !told && context.env?.incoming?.httpVersion !== '1.0' && /^127\.|^::1$/.test(socketAddress(context))
}

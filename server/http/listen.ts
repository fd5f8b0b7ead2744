import type { IncomingMessage, Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { Duplex } from 'node:stream'
import { createServer } from 'node:net'
import { largestFile } from '@domain/uploads'
import { serve } from '@hono/node-server'
import { largeRequestLimits } from '../limits'

type ServeOptions = Parameters<typeof serve>[0]
type UpgradeHandler = (request: IncomingMessage, socket: Duplex, head: Buffer) => void

/** Listens on 127.0.0.1 as well. On many machines `localhost` means ::1 only, but proxies usually call 127.0.0.1. */
function listenOnIPv4(server: Server) {
  const { family, port } = server.address() as AddressInfo
  if (family === 'IPv6') {
    createServer({ allowHalfOpen: true, noDelay: true }, socket => server.emit('connection', socket))
      .on('error', fault => console.warn(`Proxies don't find this server at 127.0.0.1:${port}: ${fault.message}`))
      .listen(port, '127.0.0.1')
      .unref()
  }
}

/** Starts the HTTP server with settings that suit proxies. WebSocket connections go to `onUpgrade`. */
export function listen(options: ServeOptions, onUpgrade: UpgradeHandler, onReady?: Parameters<typeof serve>[1]) {
  const server = serve(options, onReady) as Server
  // Longer than proxies keep an idle connection (two minutes at most). Otherwise they could send a request while this
  // server is closing it.
  server.keepAliveTimeout = 130_000
  // The default of five minutes is too short for a large file on a weak network.
  server.requestTimeout = largeRequestLimits.baseTime + largestFile / largeRequestLimits.bytesPerMs
  // No limit. By default Node.js ignores headers beyond a certain number, which a client could use to hide the proxy's
  // X-Forwarded-For.
  server.maxHeadersCount = 0
  if (options.hostname === 'localhost')
    server.once('listening', () => listenOnIPv4(server))
  return server.on('upgrade', onUpgrade)
}

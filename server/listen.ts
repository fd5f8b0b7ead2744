import type { IncomingMessage, Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { Duplex } from 'node:stream'
import { createServer } from 'node:net'
import { largestFile } from '@domain/uploads'
import { serve } from '@hono/node-server'
import { receiving } from './limits'

type Served = Parameters<typeof serve>[0]
type Enter = (request: IncomingMessage, socket: Duplex, head: Buffer) => void

/** Many machines take `localhost` for ::1 alone, while most proxies are told 127.0.0.1. */
function answerProxies(server: Server) {
  const { family, port } = server.address() as AddressInfo
  if (family === 'IPv6') {
    createServer({ allowHalfOpen: true, noDelay: true }, socket => server.emit('connection', socket))
      .on('error', fault => console.warn(`Proxies don't find this server at 127.0.0.1:${port}: ${fault.message}`))
      .listen(port, '127.0.0.1')
      .unref()
  }
}

/** Puts a port around the server, as proxies need it. WebSockets come in by `enter`. */
export function listen(served: Served, enter: Enter, ready?: Parameters<typeof serve>[1]) {
  const server = serve(served, ready) as Server
  // Proxies keep a connection for up to two minutes. What they send while this server closes it would get no answer.
  server.keepAliveTimeout = 130_000
  // Node cuts off whatever takes five minutes, such as a large file from a weak network.
  server.requestTimeout = receiving.patience + largestFile / receiving.slowest
  // Node leaves out what comes after a thousand headers, and with it for whom a proxy asks.
  server.maxHeadersCount = 0
  if (served.hostname === 'localhost')
    server.once('listening', () => answerProxies(server))
  return server.on('upgrade', enter)
}

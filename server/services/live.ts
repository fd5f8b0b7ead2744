import type { Buffer } from 'node:buffer'
import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import type { Provides } from '.'
import type { Sessions } from './people/sessions'
import { WebSocketServer } from 'ws'
import { liveLimits } from '../limits'

declare module '.' {
  interface Services { live: Live }
}

export const provides: Provides = { live: ({ sessions }) => new Live(sessions) }

/** An open page of a signed-in user. */
interface Subscriber { token: string, notify: (topic: string) => void }

/**
 * Tells open pages by WebSocket that something has changed. A message only contains a topic, such as "service-12", and
 * the page then requests the data. Pages also do that whenever they are shown, so they never miss a change.
 */
export class Live {
  private subscribers = new Map<number, Set<Subscriber>>()
  private socketServer = new WebSocketServer({ noServer: true, path: '/halvorin/live', maxPayload: 1024 })

  constructor(private sessions: Sessions) {}

  /**
   * Notifies a page of its user's changes as long as the session is valid. Returns a function to stop, or undefined if
   * the token is invalid or the user has too many pages open.
   */
  listen(token: string, notify: Subscriber['notify']) {
    const user = this.sessions.user(token)
    if (!user)
      return
    const pages = this.subscribers.get(user.id) ?? new Set()
    if (pages.size >= liveLimits.perUser)
      return
    const subscriber = { token, notify }
    this.subscribers.set(user.id, pages.add(subscriber))
    return () => {
      pages.delete(subscriber)
      if (!pages.size && this.subscribers.get(user.id) === pages)
        this.subscribers.delete(user.id)
    }
  }

  /** Notifies the pages of these users, after the current transaction. */
  notifyUsers(userIds: (number | undefined)[], topic: string) {
    queueMicrotask(() => {
      for (const { token, notify } of userIds.flatMap(id => [...this.subscribers.get(id!) ?? []])) {
        if (this.sessions.user(token))
          notify(topic)
      }
    })
  }

  /**
   * Accepts WebSocket connections: `server.on('upgrade', live.acceptConnection)`. The first message of a page is its
   * session token, as the URL might be logged.
   */
  acceptConnection = (request: IncomingMessage, socket: Duplex, head: Buffer) => {
    this.socketServer.handleUpgrade(request, socket, head, (connection) => {
      const signInTimer = setTimeout(() => connection.close(), liveLimits.signInTimeout)
      connection.on('error', () => connection.terminate())
      // Detects phones that are gone without closing the connection.
      let isAlive = true
      const heartbeat = setInterval(() => {
        if (!isAlive)
          return connection.terminate()
        isAlive = false
        connection.ping()
      }, liveLimits.pingInterval)
      connection.on('pong', () => isAlive = true).on('close', () => clearInterval(heartbeat))
      connection.once('message', (token) => {
        clearTimeout(signInTimer)
        const stop = this.listen(String(token), topic => connection.send(topic))
        if (stop)
          connection.on('close', stop)
        else
          connection.close()
      })
    })
  }
}

import type { Buffer } from 'node:buffer'
import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import type { Provides } from '.'
import type { Sessions } from './people/sessions'
import { WebSocketServer } from 'ws'
import { listening } from '../limits'

declare module '.' {
  interface Services { live: Live }
}

export const provides: Provides = { live: ({ sessions }) => new Live(sessions) }

/** An open page of somebody. */
interface Listener { token: string, hear: (about: string) => void }

/**
 * Tells open pages at once that something has changed. Only its name travels, as "service-12": the page then asks for
 * the rest, as it does whenever it shows. So nothing is lost with a connection.
 */
export class Live {
  private listeners = new Map<number, Set<Listener>>()
  private door = new WebSocketServer({ noServer: true, path: '/halvorin/live', maxPayload: 1024 })

  constructor(private sessions: Sessions) {}

  /**
   * Whoever shows a login hears what concerns its user, as long as it is good. Answers how to stop; nothing for a bad
   * one, or too many.
   */
  listen(token: string, hear: Listener['hear']) {
    const user = this.sessions.user(token)
    if (!user)
      return
    const own = this.listeners.get(user.id) ?? new Set()
    if (own.size >= listening.each)
      return
    const listener = { token, hear }
    this.listeners.set(user.id, own.add(listener))
    return () => {
      own.delete(listener)
      if (!own.size && this.listeners.get(user.id) === own)
        this.listeners.delete(user.id)
    }
  }

  /** Says to these users, and nobody else, that something has changed: once the change is stored. */
  tell(userIds: (number | undefined)[], about: string) {
    queueMicrotask(() => {
      for (const { token, hear } of userIds.flatMap(id => [...this.listeners.get(id!) ?? []])) {
        if (this.sessions.user(token))
          hear(about)
      }
    })
  }

  /**
   * Pages come in here: `server.on('upgrade', live.enter)`. What they say first is their login: an address would end
   * in logs.
   */
  enter = (request: IncomingMessage, socket: Duplex, head: Buffer) => {
    this.door.handleUpgrade(request, socket, head, (connection) => {
      const tooLate = setTimeout(() => connection.close(), listening.patience)
      connection.on('error', () => connection.terminate())
      // A phone that is gone doesn't say so (heartbeat).
      let isThere = true
      const beat = setInterval(() => {
        if (!isThere)
          return connection.terminate()
        isThere = false
        connection.ping()
      }, listening.beat)
      connection.on('pong', () => isThere = true).on('close', () => clearInterval(beat))
      connection.once('message', (token) => {
        clearTimeout(tooLate)
        const stop = this.listen(String(token), about => connection.send(about))
        if (stop)
          connection.on('close', stop)
        else
          connection.close()
      })
    })
  }
}

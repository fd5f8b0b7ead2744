import type { Stored } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import { createHash, randomBytes } from 'node:crypto'

interface Session extends Stored { userId: number, mark: string, ended?: boolean }

const markOf = (token: string) => createHash('sha256').update(token).digest('hex')

declare module '../../store' {
  interface Kinds {
    session: Session
  }
}

declare module '..' {
  interface Services { sessions: Sessions }
}

export const provides: Provides = { sessions: services => new Sessions(services) }

/** Who is signed in. The store holds only a hash of each token, so a copy of the database opens no account. */
export class Sessions {
  private sessions: Records<Session>

  constructor(private services: Pick<Services, 'store' | 'users'>) {
    const { store } = services
    this.sessions = store.records('session')
  }

  /** What else happens whenever somebody signs in. */
  readonly started: ((user: { id: number }) => void)[] = []

  /** Signs the user in and answers the new token. */
  start(user: { id: number }) {
    this.started.forEach(greet => greet(user))
    const token = randomBytes(24).toString('base64url')
    this.sessions.insert({ userId: user.id, mark: markOf(token) })
    return token
  }

  user(token: string) {
    const session = token ? this.sessions.first({ mark: markOf(token) }) : undefined
    return session && !session.ended ? this.services.users.get(session.userId) : undefined
  }

  /** What a device keeps of a sign-in: it opens nothing, and tells whose device it was after they have signed out. */
  deviceOf = markOf
  lastOn(device = '') {
    const session = this.sessions.first({ mark: device })
    return session && this.services.users.get(session.userId)
  }

  /** From now on this login opens another account, which the user has shown to be theirs as well. */
  handOver(token: string, user: { id: number }) {
    this.sessions.find({ mark: markOf(token) }).forEach(({ id }) => this.sessions.update(id, { userId: user.id }))
  }

  end(token: string) {
    this.sessions.find({ mark: markOf(token) }).forEach(({ id }) => this.sessions.update(id, { ended: true }))
  }

  /** Signs the user out everywhere. */
  endAll(user: { id: number }) {
    this.sessions.find({ userId: user.id }).forEach(({ id }) => this.sessions.update(id, { ended: true }))
  }
}

import type { Stored } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import { createHash, randomBytes } from 'node:crypto'

/** `mark` is the hash of the token. */
interface Session extends Stored { userId: number, mark: string, ended?: boolean }

const hashOf = (token: string) => createHash('sha256').update(token).digest('hex')

declare module '../../store' {
  interface Kinds {
    session: Session
  }
}

declare module '..' {
  interface Services { sessions: Sessions }
}

export const provides: Provides = { sessions: services => new Sessions(services) }

/** Signed-in users. Only a hash of each token is stored, so that a copy of the database gives access to no account. */
export class Sessions {
  private sessions: Records<Session>

  constructor(private services: Pick<Services, 'store' | 'users'>) {
    const { store } = services
    this.sessions = store.records('session')
  }

  /** Callbacks for each sign-in. */
  readonly started: ((user: { id: number }) => void)[] = []

  /** Starts a session and returns its token. */
  start(user: { id: number }) {
    this.started.forEach(callback => callback(user))
    const token = randomBytes(24).toString('base64url')
    this.sessions.insert({ userId: user.id, mark: hashOf(token) })
    return token
  }

  user(token: string) {
    const session = token ? this.sessions.first({ mark: hashOf(token) }) : undefined
    return session && !session.ended ? this.services.users.get(session.userId) : undefined
  }

  /**
   * The id of a device is the hash of its last token. By this id, the server knows the last user of the device, also
   * after signing out. The id gives no access to the account.
   */
  deviceIdOf = hashOf
  lastUserOn(deviceId = '') {
    const session = this.sessions.first({ mark: deviceId })
    return session && this.services.users.get(session.userId)
  }

  /** Switches a session to another account of the same user. */
  handOver(token: string, user: { id: number }) {
    this.sessions.find({ mark: hashOf(token) }).forEach(({ id }) => this.sessions.update(id, { userId: user.id }))
  }

  end(token: string) {
    this.sessions.find({ mark: hashOf(token) }).forEach(({ id }) => this.sessions.update(id, { ended: true }))
  }

  /** Ends all sessions of a user. */
  endAll(user: { id: number }) {
    this.sessions.find({ userId: user.id }).forEach(({ id }) => this.sessions.update(id, { ended: true }))
  }
}

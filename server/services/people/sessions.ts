import type { Stored } from '@domain/records'
import type { Records, Store } from '../../store'
import type { Users } from './users'
import { createHash, randomBytes } from 'node:crypto'

interface Session extends Stored { userId: number, mark: string }

const markOf = (token: string) => createHash('sha256').update(token).digest('hex')

/** Who is signed in. The store holds only a hash of each token, so a copy of the database opens no account. */
export class Sessions {
  private sessions: Records<Session>

  constructor(store: Store, private users: Users) {
    this.sessions = store.records('session')
  }

  /** Signs the user in and answers the new token. */
  start(user: { id: number }) {
    const token = randomBytes(24).toString('base64url')
    this.sessions.insert({ userId: user.id, mark: markOf(token) })
    return token
  }

  user(token: string) {
    const session = token && this.sessions.first({ mark: markOf(token) })
    return session ? this.users.get(session.userId) : undefined
  }

  /** Signs the user out everywhere. */
  end(user: { id: number }) {
    this.sessions.remove({ userId: user.id })
  }
}

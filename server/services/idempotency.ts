import type { Stored } from '@domain/records'
import type { Provides, Services } from '.'
import type { Records } from '../store'
import { addDays, formatLongDate } from '@domain/dates'
import { maxGuestReplies } from '../limits'

interface StoredReply extends Stored {
  userId: number
  key: string
  answer: unknown
  /** The reply also contained the caller's session token, which isn't stored. */
  withLogin?: boolean
  /** The request has ended its own session, for example by setting a new password. */
  isLast?: boolean
}

declare module '../store' {
  interface Kinds {
    repeat: StoredReply
  }
}

declare module '.' {
  interface Services { idempotency: Idempotency }
}

export const provides: Provides = { idempotency: services => new Idempotency(services) }

interface Caller { id: number, login?: string }

const minute = 60_000

/**
 * Stores the replies to changes. If a reply gets lost and the app sends the same request again, with the same key, it
 * gets the stored reply and nothing happens twice. Refused requests have changed nothing, and are processed again.
 */
export class Idempotency {
  private records: Records<StoredReply>
  /** Requests that are still being processed. */
  private pending = new Map<string, Promise<unknown>>()
  private guestReplies = new Map<string, Promise<unknown>>()
  /** For some paths, whether a stored reply is still valid. */
  readonly validityChecks = new Map<string, (answer: any, call: any) => boolean>()

  constructor(private services: Pick<Services, 'sessions' | 'store'>) {
    this.records = services.store.records('repeat')
  }

  /**
   * Processes a request once, and stores its reply in the same transaction. If the stored reply is no longer valid, the
   * request is processed again.
   */
  run<Answer>(user: Caller, key: string, work: () => Answer, isStillValid?: (answer: Answer) => boolean): Answer {
    return this.services.store.transaction(() => {
      const known = this.findReply(user, key, isStillValid)
      return known ? known.answer as Answer : this.keep(user, key, work())
    })
  }

  /** Like `run`, for asynchronous requests. A repeated request waits for the first one. */
  async runAsync<Answer>(
    user: Caller,
    key: string,
    work: () => Promise<Answer>,
    isStillValid?: (answer: Answer) => boolean,
  ): Promise<Answer> {
    const name = `${user.id} ${key}`
    const known = this.findReply(user, key, isStillValid)
    if (known)
      return known.answer as Answer
    if (!this.pending.has(name)) {
      this.pending.set(
        name,
        work()
          .then(answer => this.keep(user, key, answer))
          .finally(() => this.pending.delete(name)),
      )
    }
    return this.pending.get(name) as Promise<Answer>
  }

  /**
   * Like `run`, for guests: a verification code must not be wrong because the first reply was lost. As replies may
   * contain session tokens, they are only kept in memory, for a minute.
   */
  async runForGuest<Answer>(key: string, work: () => Answer | Promise<Answer>): Promise<Answer> {
    const known = this.guestReplies.get(key)
    if (known)
      return known as Promise<Answer>
    const answer = (async () => work())()
    this.guestReplies.set(key, answer)
    // Limits the memory that someone could fill by sending ever new keys.
    if (this.guestReplies.size > maxGuestReplies)
      this.guestReplies.delete(this.guestReplies.keys().next().value!)
    answer.then(() => setTimeout(this.forget, minute, key).unref(), () => this.forget(key))
    return answer
  }

  /** All timers share this function: a closure for each timer would keep a whole request in memory. */
  private forget = (key: string) => this.guestReplies.delete(key)

  /**
   * The reply to a request that has ended its own session, such as setting a new password. When it is repeated, its
   * session can't identify the user any more.
   */
  replyAfterSignOut(key: string) {
    const known = this.records.first({ key })
    return known?.isLast ? known : undefined
  }

  private findReply({ id: userId, login }: Caller, key: string, isStillValid: (answer: any) => boolean = () => true) {
    const known = this.records.first({ userId, key })
    if (known && !isStillValid(known.answer))
      return void this.records.remove({ id: known.id })
    return known?.withLogin ? { answer: { ...known.answer as object, token: login } } : known
  }

  private keep<Answer>({ id: userId, login }: Caller, key: string, answer: Answer) {
    const { token, ...rest } = (answer ?? {}) as { token?: string }
    // Session tokens are never stored. A repeated request brings its own token.
    if (!token)
      this.records.insert({ userId, key, answer, isLast: !!login && !this.services.sessions.user(login) })
    else if (token === login)
      this.records.insert({ userId, key, answer: rest, withLogin: true })
    // A request may be repeated hours later, but not after a day.
    const limit = formatLongDate(addDays(this.services.store.now(), -1))
    const old = [
      ...this.records.find({ userId }, { latestFirst: true, skip: 100, limit: 2 }),
      ...this.records.find({}, { limit: 2 }).filter(({ gmtCreate }) => gmtCreate < limit),
    ]
    if (old.length)
      this.records.remove({ id: old.map(({ id }) => id) })
    return answer
  }
}

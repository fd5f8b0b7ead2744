import type { Stored } from '@domain/records'
import type { Provides, Services } from '.'
import type { Records } from '../store'
import { addDays, formatLongDate } from '@domain/dates'
import { mostRepeats } from '../limits'

interface Repeat extends Stored {
  userId: number
  key: string
  answer: unknown
  /** The caller's own login belongs to it, too. */
  withLogin?: boolean
  /** The change has ended the login that it came with. */
  isLast?: boolean
}

declare module '../store' {
  interface Kinds {
    repeat: Repeat
  }
}

declare module '.' {
  interface Services { idempotency: Idempotency }
}

export const provides: Provides = { idempotency: services => new Idempotency(services) }

interface Caller { id: number, login?: string }

const minute = 60_000

/**
 * A change arrives, its answer gets lost, and the user confirms once more: the same key gets the same answer, and
 * nothing happens twice (idempotency). What was refused has changed nothing, and is tried again.
 */
export class Idempotency {
  private records: Records<Repeat>
  /** What is still being worked on. */
  private underway = new Map<string, Promise<unknown>>()
  private guests = new Map<string, Promise<unknown>>()
  /** By path, whether what was answered to a call still holds. */
  readonly holding = new Map<string, (answer: any, call: any) => boolean>()

  constructor(private services: Pick<Services, 'sessions' | 'store'>) {
    this.records = services.store.records('repeat')
  }

  /**
   * In one transaction with the change itself. Where what was answered no longer `holds`, the same once more is meant
   * anew.
   */
  once<Answer>(user: Caller, key: string, work: () => Answer, holds?: (answer: Answer) => boolean): Answer {
    return this.services.store.transaction(() => {
      const known = this.known(user, key, holds)
      return known ? known.answer as Answer : this.keep(user, key, work())
    })
  }

  /** The same for what must wait: whoever asks again meanwhile waits for the first. */
  async waiting<Answer>(
    user: Caller,
    key: string,
    work: () => Promise<Answer>,
    holds?: (answer: Answer) => boolean,
  ): Promise<Answer> {
    const name = `${user.id} ${key}`
    const known = this.known(user, key, holds)
    if (known)
      return known.answer as Answer
    if (!this.underway.has(name)) {
      this.underway.set(
        name,
        work()
          .then(answer => this.keep(user, key, answer))
          .finally(() => this.underway.delete(name)),
      )
    }
    return this.underway.get(name) as Promise<Answer>
  }

  /**
   * The same for guests, who sign in or book something by a code: no code was wrong because its answer got lost. A
   * login is kept nowhere but here, for a moment.
   */
  async forGuest<Answer>(key: string, work: () => Answer | Promise<Answer>): Promise<Answer> {
    const known = this.guests.get(key)
    if (known)
      return known as Promise<Answer>
    const answer = (async () => work())()
    this.guests.set(key, answer)
    // Whoever asks for long lists under ever new keys would fill the memory.
    if (this.guests.size > mostRepeats)
      this.guests.delete(this.guests.keys().next().value!)
    answer.then(() => setTimeout(this.forget, minute, key).unref(), () => this.forget(key))
    return answer
  }

  /** Made once: one of each answer's own would hold on to the whole request. */
  private forget = (key: string) => this.guests.delete(key)

  /**
   * Who has set a password or closed their account has ended their login by it: asked with that once more, the answer
   * is the same.
   */
  last(key: string) {
    const known = this.records.first({ key })
    return known?.isLast ? known : undefined
  }

  private known({ id: userId, login }: Caller, key: string, holds: (answer: any) => boolean = () => true) {
    const known = this.records.first({ userId, key })
    if (known && !holds(known.answer))
      return void this.records.remove({ id: known.id })
    return known?.withLogin ? { answer: { ...known.answer as object, token: login } } : known
  }

  private keep<Answer>({ id: userId, login }: Caller, key: string, answer: Answer) {
    const { token, ...rest } = (answer ?? {}) as { token?: string }
    // A login is kept nowhere. The caller brings their own along again.
    if (!token)
      this.records.insert({ userId, key, answer, isLast: !!login && !this.services.sessions.user(login) })
    else if (token === login)
      this.records.insert({ userId, key, answer: rest, withLogin: true })
    // Whoever goes on with something else may send it again hours later. After a day nobody does.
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

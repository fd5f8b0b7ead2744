import type { Provides } from '.'
import type { Message } from './outbox'

declare module '.' {
  interface Services { desk: Desk }
}

export const provides: Provides = { desk: () => new Desk() }

/** Something that waits for a person of the staff. */
export interface Matter {
  id: number
  title: string
  details: string
  /** The mail that it came with. */
  mail?: Message
}

export interface Queue {
  /** Its own: decisions name the queue by it. */
  title: string
  /**
   * All that waits, or only `one` of it, or the `first` so many:
   * `(one, first) => notes.find({ state: 0, ...one }, first).map(…)`.
   */
  waiting(one?: { id?: number }, first?: { limit: number }): Matter[]
  /** What can be decided, in the words of the buttons. */
  choices: string[]
  /** What else a decision may need, by its name: a text, a moment, or one of these words. */
  asks?: Record<string, 'text' | 'moment' | string[]>
  decide(id: number, choice: string, remark: string, answers?: Record<string, string>): void
}

/** The queues that /desk shows. An area adds its own: `desk.queues.push({ … })`. */
export class Desk {
  queues: Queue[] = []
}

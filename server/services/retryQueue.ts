import type { Stored } from '@domain/records'
import type { Records, Where } from '../store'

/** Something outside that is asked for again and again until it has come to an end. */
export interface Retryable extends Stored {
  tries?: number
  /** By the clock, in milliseconds. */
  nextTry?: number
}

interface Pauses { pause: number, longestPause: number, batch: number }

/**
 * Runs errands in the background, soon at first and then more seldom. What is stored tells which ones wait: after a
 * crash they go on.
 */
export class RetryQueue<T extends Retryable> {
  private underway = new Map<number, Promise<boolean>>()
  private woken?: NodeJS.Immediate

  constructor(
    private records: Records<T>,
    private waiting: Where<T>,
    private work: (errand: T) => Promise<unknown>,
    private now: () => Date,
    private pauses: Pauses,
  ) {
    setInterval(() => void this.round(), pauses.pause / 2).unref()
    this.wake()
  }

  /** When the transaction that has asked for it is over: one that is undone asks for nothing. */
  wake() {
    this.woken ??= setImmediate(() => {
      this.woken = undefined
      void this.round()
    })
  }

  /** Runs what is due by now, and answers when each of these has come to an end or will be tried again. */
  async round() {
    const now = this.now().getTime()
    const due = this.records.find(this.waiting, { by: 'nextTry', limit: this.pauses.batch })
      .filter(({ id, nextTry = 0 }) => nextTry <= now && !this.underway.has(id))
    for (const { id, tries = 0 } of due) {
      const pause = Math.min(this.pauses.pause * 2 ** tries, this.pauses.longestPause)
      this.records.update(id, { tries: tries + 1, nextTry: now + pause } as Partial<T>)
    }
    await Promise.all(due.map(errand => this.run(errand)))
  }

  /** Whoever asks while it is underway waits for the same. Answers whether it has gone well. */
  run({ id }: T) {
    const run = this.underway.get(id) ?? this.work(this.records.get(id)!)
      .then(() => true, (fault: Error) => {
        console.warn(`To be tried again: ${fault.message} ${fault.cause ?? ''}`)
        return false
      })
      .finally(() => this.underway.delete(id))
    this.underway.set(id, run)
    return run
  }
}

import type { Stored } from '@domain/records'
import type { Records, Where } from '../store'

/** A record with a request to an external service, which is retried until it succeeds. */
export interface Retryable extends Stored {
  tries?: number
  /** Unix time in milliseconds. */
  nextTry?: number
}

interface Schedule { pause: number, longestPause: number, batch: number }

/**
 * Runs jobs in the background, and retries failed ones after ever longer pauses. The records say which jobs are open,
 * so the queue continues after a crash.
 */
export class RetryQueue<T extends Retryable> {
  private running = new Map<number, Promise<boolean>>()
  private scheduled?: NodeJS.Immediate

  constructor(
    private records: Records<T>,
    private waiting: Where<T>,
    private work: (job: T) => Promise<unknown>,
    private now: () => Date,
    private pauses: Schedule,
  ) {
    setInterval(() => void this.runDueJobs(), pauses.pause / 2).unref()
    this.wake()
  }

  /** Looks for due jobs after the current transaction. If the transaction is rolled back, its jobs don't exist. */
  wake() {
    this.scheduled ??= setImmediate(() => {
      this.scheduled = undefined
      void this.runDueJobs()
    })
  }

  /** Runs all due jobs. Resolves when each has succeeded or failed. */
  async runDueJobs() {
    const now = this.now().getTime()
    const due = this.records.find(this.waiting, { by: 'nextTry', limit: this.pauses.batch })
      .filter(({ id, nextTry = 0 }) => nextTry <= now && !this.running.has(id))
    for (const { id, tries = 0 } of due) {
      const pause = Math.min(this.pauses.pause * 2 ** tries, this.pauses.longestPause)
      this.records.update(id, { tries: tries + 1, nextTry: now + pause } as Partial<T>)
    }
    await Promise.all(due.map(job => this.run(job)))
  }

  /** Runs a job, or waits for it if it is already running. Returns whether it has succeeded. */
  run({ id }: T) {
    const run = this.running.get(id) ?? this.work(this.records.get(id)!)
      .then(() => true, (fault: Error) => {
        console.warn(`Failed, and will be retried: ${fault.message} ${fault.cause ?? ''}`)
        return false
      })
      .finally(() => this.running.delete(id))
    this.running.set(id, run)
    return run
  }
}

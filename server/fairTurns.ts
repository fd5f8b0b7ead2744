import { setImmediate } from 'node:timers/promises'
import { WorkQueue } from './services/workQueue'

/**
 * One after the other: whoever sends a thousand requests at once has them all answered, after everybody else's. Before
 * anybody's second turn, and every few milliseconds, a pause lets in what has arrived meanwhile.
 */
export class FairTurns {
  private door = new WorkQueue({ atOnce: 1, each: Infinity })
  private served = new Set<string>()
  private pause = 0

  async take<Result>(caller: string, work: () => Result): Promise<Awaited<Result>> {
    const begun = await this.door.run(caller, async () => {
      if (this.served.has(caller) || performance.now() - this.pause > 10) {
        await setImmediate()
        this.served.clear()
        this.pause = performance.now()
      }
      this.served.add(caller)
      // Wrapped, so that what must wait lets the next one begin.
      return { result: work() }
    })
    return await begun.result
  }
}

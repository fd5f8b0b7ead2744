import { setImmediate } from 'node:timers/promises'
import { WorkQueue } from '../services/workQueue'

/**
 * Starts requests one after the other, taking turns between callers: one that sends a thousand at once doesn't delay
 * the others. Before a caller's second turn, and every 10 ms, the event loop can receive new requests.
 */
export class FairScheduler {
  private queue = new WorkQueue({ concurrency: 1, maxPerCaller: Infinity })
  private hadTurn = new Set<string>()
  private lastPause = 0

  async run<Result>(caller: string, work: () => Result): Promise<Awaited<Result>> {
    const started = await this.queue.run(caller, async () => {
      if (this.hadTurn.has(caller) || performance.now() - this.lastPause > 10) {
        await setImmediate()
        this.hadTurn.clear()
        this.lastPause = performance.now()
      }
      this.hadTurn.add(caller)
      // Wrapped in an object, so that its promise isn't awaited here: the next request can start.
      return { result: work() }
    })
    return await started.result
  }
}

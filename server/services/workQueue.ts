import type { QueueLimits } from '../limits'
import { Refusal } from '../refusals'

/** A queue for costly jobs. Callers take turns, so that a caller with many jobs doesn't delay the others. */
export class WorkQueue {
  private running: string[] = []
  private waiting = new Map<string, (() => void)[]>()
  /** Callers who are served before the others. */
  private urgent = new Set<string>()

  constructor(private limits: QueueLimits) {}

  /** Jobs with `isUrgent` come first. The server's own jobs, whose `caller` is '', come last. */
  async run<Result>(caller: string, work: () => Result | Promise<Result>, isUrgent = false): Promise<Result> {
    const queued = this.waiting.get(caller) ?? []
    if (caller && queued.length + this.countRunning(caller) >= this.limits.maxPerCaller)
      throw new Refusal('操作太频繁了，请稍后再试', 429)
    this.waiting.set(caller, queued)
    if (isUrgent)
      this.urgent.add(caller)
    await new Promise<void>((start) => {
      queued.push(start)
      this.next()
    })
    try {
      return await work()
    }
    finally {
      this.running.splice(this.running.indexOf(caller), 1)
      this.next()
    }
  }

  private countRunning = (name: string) => this.running.filter(other => other === name).length

  private next() {
    const { concurrency, concurrencyPerCaller = concurrency } = this.limits
    if (this.running.length >= concurrency)
      return
    const names = [...this.waiting.keys()].filter(name => !name || this.countRunning(name) < concurrencyPerCaller)
    const name = names.find(name => this.urgent.has(name)) ?? names.find(Boolean) ?? names[0]
    if (name === undefined)
      return
    const queued = this.waiting.get(name)!
    const start = queued.shift()!
    // The caller moves to the end of the queue.
    this.waiting.delete(name)
    if (queued.length)
      this.waiting.set(name, queued)
    else this.urgent.delete(name)
    this.running.push(name)
    start()
  }
}

import type { QueueLimits } from '../limits'
import { Refusal } from '../refusals'

/** Where costly work waits (queue). Callers take turns: whoever asks for much waits for it, and nobody else does. */
export class WorkQueue {
  private underway: string[] = []
  private waiting = new Map<string, (() => void)[]>()
  /** Callers whose turn comes before that of others. */
  private urgent = new Set<string>()

  constructor(private limits: QueueLimits) {}

  /** The server's own work, which names no caller, waits for everybody else's, and that for what `isUrgent`. */
  async run<Result>(caller: string, work: () => Result | Promise<Result>, isUrgent = false): Promise<Result> {
    const before = this.waiting.get(caller) ?? []
    if (caller && before.length + this.running(caller) >= this.limits.each)
      throw new Refusal('操作太频繁了，请稍后再试', 429)
    this.waiting.set(caller, before)
    if (isUrgent)
      this.urgent.add(caller)
    await new Promise<void>((start) => {
      before.push(start)
      this.next()
    })
    try {
      return await work()
    }
    finally {
      this.underway.splice(this.underway.indexOf(caller), 1)
      this.next()
    }
  }

  private running = (name: string) => this.underway.filter(one => one === name).length

  private next() {
    const { atOnce, abreast = atOnce } = this.limits
    if (this.underway.length >= atOnce)
      return
    const names = [...this.waiting.keys()].filter(name => !name || this.running(name) < abreast)
    const name = names.find(name => this.urgent.has(name)) ?? names.find(Boolean) ?? names[0]
    if (name === undefined)
      return
    const own = this.waiting.get(name)!
    const start = own.shift()!
    // Whoever was served stands behind all others.
    this.waiting.delete(name)
    if (own.length)
      this.waiting.set(name, own)
    else this.urgent.delete(name)
    this.underway.push(name)
    start()
  }
}

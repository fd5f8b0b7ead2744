import { Refusal } from '../api'

interface Limits {
  /** How much is under way at the same time. */
  atOnce: number
  /** How much one caller may have under way and waiting. */
  each: number
}

type Start = () => void

/** Where costly work waits. Callers take turns: whoever asks for much waits for it, and nobody else does. */
export class Line {
  private underway = 0
  private asked = new Map<string, number>()
  private waiting = new Map<string, Start[]>()

  constructor(private limits: Limits) {}

  async run<Result>(caller: string, work: () => Result | Promise<Result>): Promise<Result> {
    const asked = this.asked.get(caller) ?? 0
    if (asked >= this.limits.each)
      throw new Refusal('操作太频繁了，请稍后再试', 429)
    this.asked.set(caller, asked + 1)
    if (this.underway >= this.limits.atOnce)
      await new Promise<void>(start => this.waiting.set(caller, [...this.waiting.get(caller) ?? [], start]))
    else
      this.underway++
    try {
      return await work()
    }
    finally {
      const left = this.asked.get(caller)! - 1
      left ? this.asked.set(caller, left) : this.asked.delete(caller)
      this.next()
    }
  }

  /** The place goes over to the caller whose turn it is, who then stands behind all others. */
  private next() {
    const [caller, [start, ...rest]] = this.waiting.entries().next().value ?? ['', []]
    this.waiting.delete(caller)
    if (rest.length)
      this.waiting.set(caller, rest)
    start ? start() : this.underway--
  }
}

import type { Provides } from '.'
import type { Rate } from '../limits'
import { Refusal } from '../refusals'

declare module '.' {
  interface Services { rateLimiter: RateLimiter }
}

export const provides: Provides = { rateLimiter: ({ now }) => new RateLimiter(now) }

interface Count { times: number, until: number }

const units: [name: string, length: number][] = [['小时', 3_600_000], ['分钟', 60_000], ['秒', 1000]]

/** "10分钟" */
function lasting(time: number) {
  const [name, length] = units.find(([, length]) => time > length) ?? units[2]
  return `${Math.ceil(time / length)}${name}`
}

/**
 * Counts how often somebody does something, and limits it (rate limiter). That lasts a day at most, so a restart may
 * forget it.
 */
export class RateLimiter {
  /** By the length of the time in which is counted: so the oldest count of each is the first to end. */
  private counts = new Map<number, Map<string, Count>>()

  constructor(private now: () => Date) {}

  /**
   * Counts once more under each name, or refuses when one of them has reached its rate. Answers how to take it back.
   * What is large counts several `times`.
   */
  count(rates: Record<string, Rate>, refusal = (wait: string) => `操作太频繁了，请${wait}后再试`, { code = 429, times = 1 } = {}) {
    const now = this.now().getTime()
    const counts = Object.entries(rates).flatMap(([name, rate]) => rate.map(([allowed, within]) => {
      const all = this.within(within, now)
      return { name, all, allowed, count: all.get(name) ?? { times: 0, until: now + within } }
    }))
    const ends = counts.filter(({ allowed, count }) => count.times >= allowed).map(({ count }) => count.until)
    if (ends.length)
      throw new Refusal(refusal(lasting(Math.max(...ends) - now)), code)
    counts.forEach(({ name, all, count }) => {
      all.set(name, count)
      count.times += times
    })
    return () => this.takeBack(rates, times)
  }

  /** As if it hadn't happened. */
  takeBack(rates: Record<string, Rate>, times = 1) {
    for (const [name, rate] of Object.entries(rates)) {
      for (const [, within] of rate) {
        const count = this.within(within, this.now().getTime()).get(name)
        if (count)
          count.times = Math.max(count.times - times, 0)
      }
    }
  }

  private within(length: number, now: number) {
    const all = this.counts.get(length) ?? new Map<string, Count>()
    this.counts.set(length, all)
    for (const [name, { until }] of all) {
      // A clock that has been set right since would let the oldest last for hours, and all others with it.
      if (until > now && until <= now + length)
        break
      all.delete(name)
    }
    return all
  }
}

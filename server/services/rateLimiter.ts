import type { Provides } from '.'
import type { Rate } from '../limits'
import { Refusal } from '../refusals'

declare module '.' {
  interface Services { rateLimiter: RateLimiter }
}

export const provides: Provides = { rateLimiter: ({ now }) => new RateLimiter(now) }

interface Count { times: number, until: number }

const units: [name: string, length: number][] = [['小时', 3_600_000], ['分钟', 60_000], ['秒', 1000]]

/** Formats milliseconds as a text such as "10分钟". */
function formatDuration(time: number) {
  const [name, length] = units.find(([, length]) => time > length) ?? units[2]
  return `${Math.ceil(time / length)}${name}`
}

/** Limits how often something may be done. Counts end after a day at most, so they are only kept in memory. */
export class RateLimiter {
  /** Counts by the length of their period. Within one length, the oldest count ends first. */
  private counts = new Map<number, Map<string, Count>>()

  constructor(private now: () => Date) {}

  /**
   * Adds one to the count of each name, or several `times` for something large. Throws if one of them has reached its
   * limit. Returns a function that undoes the count.
   */
  count(rates: Record<string, Rate>, refusal = (wait: string) => `操作太频繁了，请${wait}后再试`, { code = 429, times = 1 } = {}) {
    const now = this.now().getTime()
    const counts = Object.entries(rates).flatMap(([name, rate]) => rate.map(([allowed, within]) => {
      const period = this.countsOf(within, now)
      return { name, period, allowed, count: period.get(name) ?? { times: 0, until: now + within } }
    }))
    const blockedUntil = counts.filter(({ allowed, count }) => count.times >= allowed).map(({ count }) => count.until)
    if (blockedUntil.length)
      throw new Refusal(refusal(formatDuration(Math.max(...blockedUntil) - now)), code)
    counts.forEach(({ name, period, count }) => {
      period.set(name, count)
      count.times += times
    })
    return () => this.undo(rates, times)
  }

  /** Undoes a `count`. */
  undo(rates: Record<string, Rate>, times = 1) {
    for (const [name, rate] of Object.entries(rates)) {
      for (const [, within] of rate) {
        const count = this.countsOf(within, this.now().getTime()).get(name)
        if (count)
          count.times = Math.max(count.times - times, 0)
      }
    }
  }

  private countsOf(length: number, now: number) {
    const period = this.counts.get(length) ?? new Map<string, Count>()
    this.counts.set(length, period)
    for (const [name, { until }] of period) {
      // If the clock was set back, earlier counts would last for hours. They end now.
      if (until > now && until <= now + length)
        break
      period.delete(name)
    }
    return period
  }
}

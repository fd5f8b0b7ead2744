/*
 * Builds services from small hand-made provider files to check how they are wired: order doesn't
 * matter, each service is made once, and duplicates and circles fail at the start.
 */
import type { Provides } from '.'
import { expect, it } from 'vitest'
import { createServices } from '.'
import { Attempts } from './people/attempts'
import { RateLimiter } from './rateLimiter'

const start = (...files: Provides[]) =>
  createServices({}, Object.fromEntries(files.map((provides, index) => [index, { provides }])))

const attempts: Provides = { attempts: ({ rateLimiter }) => new Attempts(rateLimiter) }
const rateLimiter: Provides = { rateLimiter: ({ now }) => new RateLimiter(now) }

it('services can depend on each other in any order, and each is created once', () => {
  const made: RateLimiter[] = []
  // `push` returns the new length, so minus 1 gives the place of the limiter just made.
  const counted: Provides = { rateLimiter: ({ now }) => made[made.push(new RateLimiter(now)) - 1] }
  expect(start(attempts, counted, {}).rateLimiter).toBe(made[0])
  expect(made).toHaveLength(1)
})

it('circular and duplicate services are reported at the start', () => {
  expect(() => start(attempts, rateLimiter, rateLimiter)).toThrow('"rateLimiter" is provided twice')
  // Each provider takes the other from its argument, which closes the circle.
  expect(() => start(attempts, { rateLimiter: ({ attempts }) => attempts && new RateLimiter(() => new Date()) })).toThrow('attempts → rateLimiter → attempts')
})

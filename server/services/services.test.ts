import type { Provides } from '.'
import { expect, it } from 'vitest'
import { createServices } from '.'
import { Attempts } from './people/attempts'
import { Tally } from './tally'

const start = (...files: Provides[]) =>
  createServices({}, Object.fromEntries(files.map((provides, index) => [index, { provides }])))

const attempts: Provides = { attempts: ({ tally }) => new Attempts(tally) }
const tally: Provides = { tally: ({ now }) => new Tally(now) }

it('services are made from one another in any order, each once', () => {
  const made: Tally[] = []
  const counted: Provides = { tally: ({ now }) => made[made.push(new Tally(now)) - 1] }
  expect(start(attempts, counted, {}).tally).toBe(made[0])
  expect(made).toHaveLength(1)
})

it('services that can\'t be made stop the start', () => {
  expect(() => start(attempts, tally, tally)).toThrow('"tally" is provided twice')
  expect(() => start(attempts, { tally: ({ attempts }) => attempts && new Tally(() => new Date()) })).toThrow('attempts → tally → attempts')
})

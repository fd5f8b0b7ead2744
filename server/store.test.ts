// @vitest-environment node
import type { Stored } from '@domain/records'
import { expect, it } from 'vitest'
import { Store } from './store'

interface Thing extends Stored { name: string, done: boolean, count?: number }

it('records are found by their fields, changed in part, and kept whole or not at all', () => {
  const store = new Store()
  const things = store.records<Thing>('thing')
  const first = things.insert({ name: '简历', done: true, count: 10 })
  things.insert({ name: 'b', done: false, count: 9 })

  expect(things.find({ done: 1, id: String(first.id) })).toEqual([first])
  expect(things.find({}, { by: 'count' }).map(thing => thing.count)).toEqual([9, 10])
  expect(things.count({ name: ['简历', 'b', '\' or 1=1 --'] })).toBe(2)
  expect(() => things.find({ name: undefined })).toThrow('without a value')
  expect(things.update(first.id, { name: 'c' })).toMatchObject({ name: 'c', done: true })

  expect(() => store.transaction(() => {
    things.remove({ name: 'c' })
    throw new Error('full disk')
  })).toThrow('full disk')
  expect(things.get(first.id)).toMatchObject({ name: 'c' })
})

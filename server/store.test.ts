// @vitest-environment node
import type { Stored } from '@domain/records'
import { expect, it } from 'vitest'
import { notEmpty, Since, Store } from './store'

/**
 * Only adds types, so that `records('thing')` compiles. The tables are created when `records` is
 * first called for a kind.
 */
declare module './store' {
  interface Kinds { thing: Thing, late: Stored }
}

interface Thing extends Stored { name: string, done: boolean, count?: number }

it('records are found by fields and updated in part, and transactions are rolled back', () => {
  const store = new Store()
  const things = store.records('thing')
  const first = things.insert({ name: '简历', done: true, count: 10 })
  things.insert({ name: 'b', done: false, count: 9 })

  // SQLite's `->>` yields 1 for a JSON `true`, and the id column converts the text to a number.
  expect(things.find({ done: 1, id: String(first.id) })).toEqual([first])
  // Sorting uses the stored number; as text, "10" would come before "9".
  expect(things.find({}, { by: 'count' }).map(thing => thing.count)).toEqual([9, 10])
  expect(things.count({ name: ['简历', 'b', '\' or 1=1 --'] })).toBe(2)
  // 简历 sorts after Latin letters, so it matches here and below.
  expect(things.count({ name: new Since('b') })).toBe(2)
  expect(things.count({ name: new Since('c') })).toBe(1)
  things.insert({ name: '', done: true })
  // An empty text sorts before a space, so the third record isn't counted.
  expect(things.count({ name: notEmpty })).toBe(2)
  expect(() => things.find({ name: undefined })).toThrow('without a value')
  expect(things.update(first.id, { name: 'c' })).toMatchObject({ name: 'c', done: true })

  expect(() => store.transaction(() => {
    things.remove({ name: 'c' })
    throw new Error('full disk')
  })).toThrow('full disk')
  expect(things.get(first.id)).toMatchObject({ name: 'c' })

  // The table of a new kind survives a rollback.
  const late = () => store.records('late').insert({})
  // The `Records` object outlives the rollback and its constructor won't run again, so the store
  // itself must recreate the table. Ids start at 1 because the sequence was rolled back, too.
  expect(() => store.transaction(() => {
    late()
    throw new Error('refused')
  })).toThrow('refused')
  expect(late().id).toBe(1)

  // A new index survives a rollback, too.
  expect(() => store.transaction(() => {
    // Counting by two fields creates a combined index, whose name is then remembered and not
    // checked again.
    things.count({ name: 'c', done: true })
    throw new Error('refused')
  })).toThrow('refused')
  expect(store.prepared('select name from sqlite_master where name = ?').get('thing_name_done_by_id')).toBeTruthy()
})

it('a page is sorted and has the total count', () => {
  const things = new Store().records('thing')
  for (let count = 1; count <= 25; count++)
    things.insert({ name: count % 5 ? 'a' : 'b', done: true, count: 100 - count })
  // The 20 records named "a" run down from 99, without 95, 90, 85, 80 and 75. Page 1 ends at 91,
  // so page 2 starts at 89, and 20 / 8 rounds up to 3 pages.
  expect(
    things.page({ name: 'a' }, { page: '2', limit: '8' }, { by: 'count', show: thing => thing.count }),
  ).toMatchObject({ records: [89, 88, 87, 86, 84, 83, 82, 81], total: 20, pages: 3 })
  things.remove({ name: 'a', count: 99 })
  // The total of 20 was cached, so this also shows that removing a record clears the cache.
  expect(things.page({ name: 'a' }, {}).total).toBe(19)
  expect(things.ids({ name: 'b' }, 'count')).toEqual([5, 10, 15, 20, 25])
  expect(things.sum({ name: 'b' }, 'count')).toBe(95 + 90 + 85 + 80 + 75)
  expect(['a', 'b', 'c'].map(things.counts('name', ['a', 'b', 'c']))).toEqual([19, 5, 0])
})

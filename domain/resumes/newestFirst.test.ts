/*
 * Checks where an entry goes after its dates change, and when a whole list is turned around. Lists
 * are written as short words, so an expected order reads as a string of names.
 */
import { expect, it } from 'vitest'
import { indexByDate, reversedIfOldestFirst } from './newestFirst'

/**
 * The first character is the name and the rest is the end date, so "丙" alone makes an entry
 * without a date. `sort` counts from 1.
 */
const entryOf = (text: string, index: number) => ({ jobName: text[0], endTime: text.slice(1), sort: index + 1 })

it.each([
  ['a new entry is sorted by date', '甲2024 乙2020', '丙2022', '甲丙乙'],
  ['the oldest entry comes last', '甲2024 乙2020', '丙2018', '甲乙丙'],
  ['the user’s own order stays', '甲2020 乙2024', '丙2025', '甲乙丙'],
  ['the user’s own order stays when a date changes', '甲2020 乙2024', '乙2025', '甲乙'],
  ['a corrected date moves the entry', '甲2024 乙2020', '乙2025', '乙甲'],
  ['a date that is added later moves the entry', '甲2024 乙2020 丙', '丙2022', '甲丙乙'],
  ['entries without dates stay in place', '甲 乙2024 丙2020', '丁2022', '甲乙丁丙'],
  ['among entries without dates, a new one stays last', '甲 乙', '丙2022', '甲乙丙'],
  ['changes of other fields move nothing', '甲2024 乙2024', '甲2024', '甲乙'],
])('%s', (_, list, changed, expected) => {
  const entries = list.split(' ').map(entryOf)
  const before = entries.find(({ jobName }) => jobName === changed[0])
  // A changed entry keeps its `sort`; a new one comes after the last, so with two entries it gets
  // index 2 and `sort` 3.
  const entry = entryOf(changed, (before?.sort ?? entries.length + 1) - 1)
  const others = entries.filter(other => other !== before)
  // `undefined` means the entry stays: `sort` 3 becomes index 2.
  const index = indexByDate(entry, others, before) ?? entry.sort - 1
  expect(others.toSpliced(index, 0, entry).map(({ jobName }) => jobName).join('')).toBe(expected)
})

it.each([
  ['甲2018 乙2020 丙2024', '丙乙甲'],
  ['甲2018 乙2024 丙2020', '甲乙丙'],
  ['甲 乙2020 丙2024', '甲乙丙'],
])('only lists that are sorted oldest first are reversed: %s', (list, expected) => {
  expect(reversedIfOldestFirst(list.split(' ').map(entryOf)).map(({ jobName }) => jobName).join('')).toBe(expected)
})

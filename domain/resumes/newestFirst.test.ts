import { expect, it } from 'vitest'
import { latestAbove, placeByTime } from './newestFirst'

const entryOf = (text: string, index: number) => ({ jobName: text[0], endTime: text.slice(1), sort: index + 1 })

it.each([
  ['a new one stands by its time', '甲2024 乙2020', '丙2022', '甲丙乙'],
  ['the oldest stands last', '甲2024 乙2020', '丙2018', '甲乙丙'],
  ['an order of their owner’s own stays', '甲2020 乙2024', '丙2025', '甲乙丙'],
  ['also that of two, when one gets another date', '甲2020 乙2024', '乙2025', '甲乙'],
  ['a corrected date brings one to its place', '甲2024 乙2020', '乙2025', '乙甲'],
  ['a date that comes later, too', '甲2024 乙2020 丙', '丙2022', '甲丙乙'],
  ['what has no date stays', '甲 乙2024 丙2020', '丁2022', '甲乙丁丙'],
  ['among those without dates it stands where it was put', '甲 乙', '丙2022', '甲乙丙'],
  ['another word moves nothing', '甲2024 乙2024', '甲2024', '甲乙'],
])('%s', (_, standing, changed, expected) => {
  const stood = standing.split(' ').map(entryOf)
  const before = stood.find(({ jobName }) => jobName === changed[0])
  const entry = entryOf(changed, (before?.sort ?? stood.length + 1) - 1)
  const others = stood.filter(one => one !== before)
  const place = placeByTime(entry, others, before) ?? entry.sort - 1
  expect(others.toSpliced(place, 0, entry).map(({ jobName }) => jobName).join('')).toBe(expected)
})

it.each([
  ['甲2018 乙2020 丙2024', '丙乙甲'],
  ['甲2018 乙2024 丙2020', '甲乙丙'],
  ['甲 乙2020 丙2024', '甲乙丙'],
])('only what begins with the oldest is turned round: %s', (standing, expected) => {
  expect(latestAbove(standing.split(' ').map(entryOf)).map(({ jobName }) => jobName).join('')).toBe(expected)
})

/*
 * Guards the city table against edits that shift rows, since records store row numbers, and checks
 * that area codes lead to provinces.
 */
import { expect, it } from 'vitest'
import { cityTable } from './cities'
import { provinceOf } from './regions'

it('the city table has the expected rows, order and duplicates', () => {
  const names = cityTable.map(city => city.cityName)
  expect(cityTable).toHaveLength(1202)
  expect(names.indexOf('遵化')).toBe(952)
  expect([0, 3, 4, 54, 55, 336, 337, 952].map(row => names[row]).join()).toBe([names[0], '天津', '长春', '珠海', '阿坝', names[336], '阿城', names[952]].join())
  expect(cityTable[0]).toEqual({ label: '北京Beijing010', cityName: '北京', pinyin: 'Beijing', zip: '010' })
  // The filter keeps second and later occurrences, so this also proves that each of the six names
  // occurs exactly twice.
  expect(names.filter((name, row) => names.indexOf(name) !== row).sort()).toEqual(['上饶', '九江', '吉安', '绍兴', '芜湖', '铜陵'].sort())
  expect(new Set(cityTable.map(city => city.zip)).size).toBe(328)
  expect(cityTable.filter(city => city.zip.length === 3)).toHaveLength(63)
  expect(cityTable.every(({ pinyin, zip }) => /^[A-Z][a-z]+$/.test(pinyin) && /^0\d{2,3}$/.test(zip))).toBe(true)
  const pinyins = cityTable.map(city => city.pinyin)
  expect(new Set(pinyins.filter((pinyin, row) => pinyins.indexOf(pinyin) !== row)).size).toBe(52)
})

it('三明 and 大田 are in 福建, although 韩国 has a 大田 with a university', () => {
  // An area code gets its province from a school in that area or from `codesWithoutSchools`; a
  // city with neither would be listed here.
  expect(cityTable.filter(city => !provinceOf(city))).toEqual([])
  expect(['三明', '大田'].map(name => provinceOf(cityTable.find(({ cityName }) => cityName === name)!))).toEqual(['福建', '福建'])
})

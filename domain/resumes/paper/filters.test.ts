/*
 * Checks the resume filters with tables of inputs and expected results: dates in Chinese, English
 * and digits, phone numbers with and without 11 digits, and ages on a fixed day.
 */
import { expect, it } from 'vitest'
import { formatAge, formatDateEn, formatDateYear, formatDateZh, formatNumberDate, formatPhone } from './filters'

it.each([
  [formatDateZh, '2021-3', '2021年03月'],
  [formatDateZh, '2021-03-15 10:00:00', '2021年03月'],
  [formatNumberDate, '2021-11-20', '2021.11'],
  [formatDateEn, '2021-09', 'Sept. 2021'],
  [formatDateEn, '2021-05', 'May. 2021'],
  [formatDateYear, '2019-06', 2019],
  [formatDateYear, '', ''],
  [formatPhone, '13800000017', '138-0000-0017'],
  [formatPhone, '1380000001', '1380000001'],
] as const)('%o of "%s" is "%s"', (filter, text, expected) => {
  expect(filter(text)).toBe(expected)
})

it.each([
  ['2000-05-20', 24],
  ['2000-05-21', 23],
  ['2000-06-01', 23],
  ['2000-04-30', 24],
  ['2024-12-01', 0],
  ['2000-5-20', 24],
  ['2025-01-01', ''],
  ['2000-02-30', ''],
  ['2000-05', ''],
  ['', ''],
])('someone born on %s is %s on 20 May 2024', (birthday, age) => {
  // `Date` counts months from 0, so 4 is May. 30 February would roll over into March, which
  // `formatAge` notices and answers with ''.
  expect(formatAge(birthday, new Date(2024, 4, 20))).toBe(age)
})

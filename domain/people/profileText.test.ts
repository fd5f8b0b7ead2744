/*
 * Checks the texts for experience and availability at the edges where a user's status changes.
 */
import { expect, it } from 'vitest'
import { availability, experienceText } from './profileText'

const now = new Date('2026-12-22T10:00:00')

// With `now` fixed, 2020-06-30 is about 6.6 years of 360 days ago, which rounds to 7. A
// `toWorkDate` counts only for job type 1 and if it is over 360 days old.
it.each([
  ['2028-06-30', {}, '在校生'],
  ['2027-06-30', {}, '应届生'],
  ['2026-06-30', {}, '应届生'],
  ['2025-09-30', {}, '毕业1年'],
  ['2020-06-30', {}, '毕业7年'],
  ['2020-06', {}, '毕业7年'],
  ['2020-06-30', { jobType: 1, toWorkDate: '2023-06-30' }, '4年'],
  ['2020-06-30', { jobType: 1, toWorkDate: '2027-03' }, '毕业7年'],
  ['2020-06-30', { jobType: 1, toWorkDate: '2026-12' }, '毕业7年'],
  ['2020-06-30', { jobType: 2, toWorkDate: '2023-06-30' }, '毕业7年'],
] as const)('%s graduated, %o: %s', (graduationYear, jobInfo, text) => {
  expect(experienceText(graduationYear, jobInfo, now)).toBe(text)
})

// `availability` takes no date, so 2099 stands for a graduation still ahead.
it.each([
  ['', '在校-月内到岗'],
  ['2099-06', '在校-月内到岗'],
  ['2020-06-30', ''],
  ['2020', ''],
])('a student who is available and graduates in "%s" is shown as "%s"', (graduationYear, text) => {
  expect(availability({ graduationYear }, { jobType: 4, jobState: 1 })).toBe(text)
})

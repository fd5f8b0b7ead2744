/*
 * Checks how a resume's schools and jobs, together with what users say of themselves, decide who
 * counts as a student and which school is their latest. Schools and jobs come from one helper for
 * date ranges, as the code compares the same date fields in both. Days are passed in as fixed
 * strings, so the results don't change with the clock.
 */
import type { SectionItem } from '../records'
import { expect, it } from 'vitest'
import { hasLeftSchool, isStudent, latestSchool } from './besideWork'

/**
 * Without an end the entry is ongoing: `ifNow` is 1 and `endTime` is empty.
 */
const since = (startTime: string, endTime = '') => ({ schoolName: '南方大学', startTime, endTime, ifNow: endTime ? 0 : 1 })
const evening = since('2024-03', '2027-01')

// The third column is the user's own answer, '' if none. It can't outweigh a school that has
// ended: 2026-06 is before 2026-09, so even 1 gives false. A job counts against being a student
// only if it runs into a later year than the school's start: 2021-07 to 2025-10 doesn't for a
// school begun in 2025-09.
it.each<[string, boolean, 1 | 2 | '', object[], object[]?]>([
  ['whoever is at school', true, '', [since('2024-09', '2028-06')]],
  ['whoever earns something beside it', true, '', [since('2024-09')], [{ jobName: '兼职家教', ...since('2023-07') }]],
  ['whoever is an intern beside it', true, '', [since('2024-09')], [{ jobName: 'Marketing Intern', ...since('2024-07') }]],
  ['a technician with an evening degree', false, '', [evening], [{ jobName: '设备技术员', ...since('2015-07') }]],
  ['a technician who tells no months', false, '', [since('2024', '2027')], [{ jobName: '设备技术员', ...since('2015') }]],
  ['a soldier who has left since', false, '', [evening], [{ jobName: '班长', ...since('2018-09', '2026-08') }]],
  ['who gave up a job for it', true, '', [since('2025-09', '2028-06')], [{ jobName: '护士', ...since('2021-07', '2025-10') }]],
  ['a courier who tells no end of school', false, '', [{ schoolName: '第一中学', startTime: '2011-09' }], [{ jobName: '快递员', ...since('2019-03') }]],
  ['who has only begun to tell', true, '', [{ schoolName: '第一中学', startTime: '2024-09' }]],
  ['a mother who had no job to go on with', true, '', [evening], [{ jobName: '全职妈妈', ...since('2019-05') }]],
  ['who says that they work', false, 2, [since('2024-09', '2028-06')]],
  ['who says that they study', true, 1, [evening], [{ jobName: '设备技术员', ...since('2015-07') }]],
  ['who said so, and has graduated', false, 1, [since('2018-09', '2022-06'), since('2022-09', '2026-06')]],
  ['who said so, and studies on', true, 1, [since('2022-09', '2026-06'), since('2026-09')]],
  ['who said so, and has written nothing yet', true, 1, []],
])('%s: a student %s', (_, expected, said, education, practice = []) => {
  expect(isStudent(said, { education: education as SectionItem[], practice: practice as SectionItem[] }, '2026-09-21')).toBe(expected)
})

// A bare 2026 is read as 2026-06 and compared by month, so June 30 still counts and July 1
// doesn't.
it('whoever names only the year in which they leave school is a student until June', () => {
  const education = [since('2022', '2026') as object as SectionItem]
  const days = ['2026-06-30', '2026-07-01']
  expect(days.map(today => isStudent('', { education }, today))).toEqual([true, false])
  expect(days.map(today => hasLeftSchool({ graduationYear: '2026' }, today))).toEqual([false, true])
})

it.each([
  ['in their last year', '2022', '2026', '2026-01'],
  ['until they leave school', '2022-09', '2026-06', '2026-06'],
])('an exchange %s is nobody\'s own school', (_, startTime, endTime, end) => {
  // The exchange comes first, so list order can't produce the expected school. With equal ends and
  // no degree codes, the earlier start decides: 2022-09 before 2025-09.
  const education = [{ ...since('2025-09', end), schoolName: '东方大学' }, since(startTime, endTime)] as object[]
  expect(latestSchool(education as SectionItem[])).toMatchObject({ schoolName: '南方大学' })
})

// The earlier start alone would pick 2018-09, so the higher degree code, 5 over 4, must be
// compared first.
it('whoever has left 至今 behind their first degree studies for the next one', () => {
  const education = [{ ...since('2018-09'), educationBackground: 4 }, { ...since('2022-09'), educationBackground: 5 }] as object[]
  expect(latestSchool(education as SectionItem[])).toMatchObject({ startTime: '2022-09' })
})

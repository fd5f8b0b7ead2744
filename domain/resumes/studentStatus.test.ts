/*
 * Checks how schools, jobs and the identity from the profile together decide who is a student, and
 * which of several schools is the latest. `isStudent` first rules out people whose latest school
 * has ended, then follows the profile, and looks at jobs only if the profile says nothing. The
 * table has cases for each of these steps. Where the date matters, the tests pass it, so results
 * don't change with the clock.
 */
import type { SectionEntry } from '../records'
import { expect, it } from 'vitest'
import { hasLeftSchool, isStudent, latestSchool } from './studentStatus'

/**
 * Without an end, the entry counts as ongoing: `since('2024-09')` has an empty `endTime` and
 * `ifNow: 1`.
 */
const since = (startTime: string, endTime = '') => ({ schoolName: '南方大学', startTime, endTime, ifNow: endTime ? 0 : 1 })
const evening = since('2024-03', '2027-01')

// The soldier's job began before the school and lasted until 2026, a later year than 2024, so it
// counts although it is over. The nurse's job ended in 2025, the year in which the school began,
// so it doesn't.
it.each<[string, boolean, 1 | 2 | '', object[], object[]?]>([
  ['at school', true, '', [since('2024-09', '2028-06')]],
  ['at school with a part-time job', true, '', [since('2024-09')], [{ jobName: '兼职家教', ...since('2023-07') }]],
  ['at school with an internship', true, '', [since('2024-09')], [{ jobName: 'Marketing Intern', ...since('2024-07') }]],
  ['a technician with an evening degree', false, '', [evening], [{ jobName: '设备技术员', ...since('2015-07') }]],
  ['a technician whose dates have no months', false, '', [since('2024', '2027')], [{ jobName: '设备技术员', ...since('2015') }]],
  ['a soldier who has left the army since', false, '', [evening], [{ jobName: '班长', ...since('2018-09', '2026-08') }]],
  ['a nurse who has quit to study', true, '', [since('2025-09', '2028-06')], [{ jobName: '护士', ...since('2021-07', '2025-10') }]],
  ['a courier whose school has no end date', false, '', [{ schoolName: '第一中学', startTime: '2011-09' }], [{ jobName: '快递员', ...since('2019-03') }]],
  ['a resume with only a school and its start date', true, '', [{ schoolName: '第一中学', startTime: '2024-09' }]],
  ['a mother without a job, with an evening degree', true, '', [evening], [{ jobName: '全职妈妈', ...since('2019-05') }]],
  ['at school, but working according to the profile', false, 2, [since('2024-09', '2028-06')]],
  ['a technician, but a student according to the profile', true, 1, [evening], [{ jobName: '设备技术员', ...since('2015-07') }]],
  ['a student according to the profile, but graduated', false, 1, [since('2018-09', '2022-06'), since('2022-09', '2026-06')]],
  ['a student according to the profile who has started another degree', true, 1, [since('2022-09', '2026-06'), since('2026-09')]],
  ['a student according to the profile with an empty resume', true, 1, []],
])('%s: is a student: %s', (_, expected, identityType, education, practice = []) => {
  expect(isStudent(identityType, { education: education as SectionEntry[], practice: practice as SectionEntry[] }, '2026-09-21')).toBe(expected)
})

// '2026' is read as '2026-06', and whole months are compared, so 30 June still belongs to school.
it('without a month, the year of graduation ends in June', () => {
  const education = [since('2022', '2026') as object as SectionEntry]
  const days = ['2026-06-30', '2026-07-01']
  expect(days.map(today => isStudent('', { education }, today))).toEqual([true, false])
  expect(days.map(today => hasLeftSchool({ graduationYear: '2026' }, today))).toEqual([false, true])
})

it.each([
  ['in their last year', '2022', '2026', '2026-01'],
  ['until they leave school', '2022-09', '2026-06', '2026-06'],
])('an exchange %s doesn\'t count as the latest school', (_, startTime, endTime, end) => {
  // The exchange comes first in the list, so the result can't just be the input order. With equal
  // ends, the earlier start wins.
  const education = [{ ...since('2025-09', end), schoolName: '东方大学' }, since(startTime, endTime)] as object[]
  expect(latestSchool(education as SectionEntry[])).toMatchObject({ schoolName: '南方大学' })
})

// The ends are equal, so the degree decides: 5 outranks 4. By start time alone, the school from
// 2018 would win.
it('of two schools that last until 至今, the later one counts', () => {
  const education = [{ ...since('2018-09'), educationBackground: 4 }, { ...since('2022-09'), educationBackground: 5 }] as object[]
  expect(latestSchool(education as SectionEntry[])).toMatchObject({ startTime: '2022-09' })
})

/*
 * Pins down the date, number, input and request helpers that pages share. The clock stands still
 * at noon on 15 June 2026, so relative times have fixed texts. Tests that replace `fetch` or the
 * time zone must restore them, since later tests run in the same process.
 */
import { addMonths, formatDate, formatLongDate, parseLongDate } from '@domain/dates'
import { lastDay } from '@domain/projects/projectApplications'
import { meetingTime, timeLeft } from '@domain/tutors/items'
import { isEmail, isMobile, isValidPassword, keepDecimal, keepTwoDecimal } from '@domain/validators'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { dateUtil } from './dateUtil'
import { shortCount, timeAgo, timeAgoOfInvitation } from './filters'
import { httpNoToken, joinUrl } from './service'

beforeEach(() => void vi.useFakeTimers({ now: new Date(2026, 5, 15, 12) }))
afterEach(() => void vi.useRealTimers())

it.each([
  ['', ''],
  ['2026-06-15 12:01:00', '未来'],
  ['2026-06-15 12:00:05', '刚刚'],
  ['2026-06-15 11:59:30', '刚刚'],
  ['2026-06-15 11:00:30', ' 59分钟前'],
  ['2026-06-14 12:30:00', ' 23小时前'],
  ['2026-06-08 12:00:00', ' 7天前'],
  ['2026-06-07 11:00:00', '06-07'],
  ['2025-12-31 08:00:00', '2025-12-31'],
])('a post of %s reads "%s"', (time, text) => {
  expect(timeAgo(time)).toBe(text)
})

it('unanswered questions show a date after three days, and large counts are abbreviated', () => {
  expect(timeAgoOfInvitation('2026-06-11 11:00:00')).toBe('06-11')
  // The unit is chosen before rounding: 99,999,999 is below 亿, so it reads 10000.00万.
  expect([9999, 10_000, 12_345, 99_999_999, 150_000_000, 1e12, 'x'].map(shortCount))
    .toEqual([9999, '1.00万', '1.23万', '10000.00万', '1.50亿', '1.00万亿', 'x'])
})

it('validates phone numbers, passwords and email addresses, and rounds numbers', () => {
  expect(['13800000000', '1380000000', '+8613800000000', ' 13800000000'].map(isMobile)).toEqual([true, false, false, false])
  // Needs both letters and digits and nothing else. Twenty characters pass, 21 don't.
  expect(['a12345', '123456', 'abcdef', '!#$%^&', 'abc 12', 'abc@12', 'abc_12', 'a1'.repeat(10), `${'a1'.repeat(10)}b`].map(isValidPassword))
    .toEqual([true, false, false, false, false, false, false, true, false])
  expect(['li-hua+cv@mail.example.museum', 'a@b', 'a b@c.cn', '.a@c.cn', ''].map(isEmail)).toEqual([true, false, false, false, false])
  // Halves round up, towards zero if negative, and what is no number becomes 0.
  expect([2.5, -2.5, 'x'].map(keepDecimal)).toEqual([3, -2, 0])
  // 1.005 is stored as slightly less, so it rounds down to 1.
  expect([1.005, 19.999, undefined].map(keepTwoDecimal)).toEqual([1, 20, 0])
})

it('joins base and path by one slash, and keeps absolute URLs', () => {
  expect(joinUrl('http://a/halvorin/', '/app/x')).toBe('http://a/halvorin/app/x')
  expect(joinUrl('http://a/halvorin', '')).toBe('http://a/halvorin')
  expect(['HTTPS://b/c', '//b/c'].map(path => joinUrl('http://a', path))).toEqual(['HTTPS://b/c', '//b/c'])
})

it('times are Beijing time in every time zone', () => {
  vi.stubEnv('TZ', 'America/New_York')
  expect(parseLongDate('2026-03-01 08:30:00')).toBe(Date.UTC(2026, 2, 1, 0, 30))
  // Midnight in Beijing is 16:00 UTC on the day before; months count from 0 in `Date.UTC`.
  expect(parseLongDate('2026-3-1')).toBe(Date.UTC(2026, 1, 28, 16))
  expect(formatLongDate(new Date(Date.UTC(2026, 1, 28, 16)))).toBe('2026-03-01 00:00:00')
  expect(formatDate(addMonths(new Date('2026-01-31'), 1))).toBe('2026-02-28')
  // The first day counts: the 7th, 8th and 9th make three.
  expect(lastDay('2026-03-07', 3)).toBe('2026-03-09')
  expect(meetingTime({ gmtReservation: '2026-03-07', reservationStart: '19:30' })).toBe('3月7日 19:30（北京时间）')
  vi.unstubAllEnvs()
  expect(dateUtil.utc2beijing('2026-03-01T20:30:05.123Z')).toBe('2026-03-02 04:30:05')
  expect(dateUtil.getDateWeek(new Date(2026, 5, 15))).toBe('周一')
})

it('uses the server\'s time if the phone\'s clock is wrong', async () => {
  const receive = (date: number) => {
    vi.stubGlobal('fetch', async () => new Response('{}', { headers: { date: new Date(date).toUTCString() } }))
    return httpNoToken.get('app/article/articlecategory/select').finally(() => vi.unstubAllGlobals())
  }
  // The server is ten minutes ahead, so it is 12:10 there. 13:05 is then 55 minutes away, which is
  // 0 hours; by the phone's clock it would be 1.
  await receive(Date.now() + 600_000)
  const texts = [timeAgo('2026-06-15 12:10:00'), timeLeft('2026-06-15 13:05:00')]
  // Sets the clock right before the assertions, so that a failure doesn't leave the shift to later
  // tests.
  await receive(Date.now())
  expect(texts).toEqual(['刚刚', '还剩 0天0时'])
  expect(timeAgo('2026-06-15 12:10:00')).toBe('未来')
})

it('a file that a proxy refuses as too large isn\'t reported as a lost connection', async () => {
  // The body is HTML rather than JSON, so the status alone has to tell the reason.
  vi.stubGlobal('fetch', async () => new Response('<h1>Request Entity Too Large</h1>', { status: 413 }))
  await expect(httpNoToken.upload('app/upload/fileUploadImportCv', new File(['%PDF'], '简历.pdf'))).rejects.toThrow('文件太大')
  vi.unstubAllGlobals()
})

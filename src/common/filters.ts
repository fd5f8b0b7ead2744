import { currentTime, dottedDate, formatDate, parseLongDate, twoDigits, zoneNote } from '@domain/dates'

export { dottedDate, zoneNote }

const minute = 60_000
const hour = 60 * minute
const day = 24 * hour

function relativeTime(maxDays: number) {
  return (text: string) => {
    if (!text)
      return text
    const time = parseLongDate(text)
    const now = currentTime()
    const age = now.getTime() - time
    // Tolerates a phone whose clock is up to a minute slow.
    if (age <= -minute)
      return '未来'
    if (age >= day && age <= maxDays * day)
      return ` ${Math.floor(age / day)}天前`
    if (age >= hour && age < day)
      return ` ${Math.floor(age / hour)}小时前`
    if (age >= minute && age < hour)
      return ` ${Math.floor(age / minute)}分钟前`
    if (age < minute)
      return '刚刚'
    const date = formatDate(new Date(time))
    return date.startsWith(formatDate(now).slice(0, 5)) ? date.slice(5) : date
  }
}

/** A time as "3天前" (3 days ago), or as a date after seven days. */
export const timeAgo = relativeTime(7)
/** As `timeAgo`, but with the date after three days. Used for invitations to answer a question. */
export const timeAgoOfInvitation = relativeTime(3)

/** A period as "2026.03.01-03.14", with both years if they differ. */
export const dottedPeriod = (start: string, end: string) =>
  `${dottedDate(start)}-${dottedDate(end).slice(start.slice(0, 4) === end.slice(0, 4) ? 5 : 0)}`

/** Converts "2026-03-01 08:30:00" to "2026.03.01 08:30". */
export const dottedTime = (text: string) => `${dottedDate(text)} ${text.slice(11, 16)}`

const units = [[1e12, '万亿'], [1e8, '亿'], [1e4, '万']] as const

/** Abbreviates 12345 to "1.23万". */
export function shortCount(count: number | string) {
  const unit = units.find(([size]) => Number(count) >= size)
  return unit ? (Number(count) / unit[0]).toFixed(2) + unit[1] : count
}

/** Converts 3725 seconds to "01:02:05". */
export const formatDuration = (seconds: number) => [seconds / 3600, seconds / 60 % 60, seconds % 60].map(twoDigits).join(':')

/** How many users have taken and saved a course or a camp, for the text of a shared link. */
export const popularity = (learners: number, collectors: number) =>
  [learners && `${learners}人学过`, collectors && `${collectors}人收藏`].filter(Boolean).join('，')

import type { SectionKey } from '@domain/resumes/sections'
import type { Line } from '../document/line'
import { sections } from '@domain/resumes/sections'
import { withTabs } from '../document/line'
import { isPeriodWithin, periodIn } from '../words/dates'
import { assignFields } from './fields'
import { beginsByDate, datedTitle, factReaderFor, isTitle, labelledField } from './heading'
import { hasKnownName, namesJob } from './jobs'

/** Removes bullets that mark whole entries, and not their details: "• 麦田餐饮" above "厨师 2019-2022". */
export function withoutEntryBullets(lines: Line[]): Line[] {
  const isDated = (line?: Line) => !!line && !line.isPoint && !!datedTitle(line)
  const heads = lines.filter((_, index) => isDated(lines[index + 1]))
  return heads[0] === lines[0] && heads.every(({ isPoint }) => isPoint)
    ? lines.map(line => heads.includes(line) ? { ...line, isPoint: false } : line)
    : lines
}

/** Whether a line with dates has everything that an entry of this section needs. */
function isComplete(section: SectionKey, line: Line) {
  const { name, role } = sections[section]
  const { item } = assignFields(section, factReaderFor(section)(datedTitle(line)!.title))
  return section !== 'education' && !!item[name] && !!item[role!]
}

/**
 * The lines whose dates are those of an entry. Dates in another format belong to the entry above if they lie within its
 * period: "项目一：万家丽路（2013-2016）" or "2015年 升任组长" below a job.
 */
export function datedLines(section: SectionKey, lines: Line[]) {
  // If only list items have a period, each of them is an entry.
  const isList = !lines.some(line => !line.isPoint && datedTitle(line))
  const candidates = lines
    .filter(line => isList ? !line.depth : !line.isPoint)
    .flatMap((line) => {
      const { period, isDescribed } = datedTitle(line) ?? {}
      return period ? [{ line, period, format: isDescribed ? '' : `${beginsByDate(line)}${!!period.startTime}` }] : []
    })
  return candidates
    .filter(({ line, period, format }, index) => {
      const above = candidates.slice(0, index).findLast(({ format }) => format === candidates[0].format)
      // "2021.07 | 贵州支教团 | 志愿者" is complete, and so an entry: students do several things at the same time.
      return !above || format === above.format || !isPeriodWithin(period, above.period)
        || (isComplete(section, line) && !line.text.startsWith('其中')) || (section !== 'practice' && !!periodIn(withTabs(line)))
    })
    .map(({ line }) => line)
}

/** Whether a line names the entry by a label: "公司名称：麦田公司". */
const hasNameLabel = (line: Line) => labelledField(line) === 'name' && !periodIn(line.text)

/**
 * Where entries without dates begin: at each "项目名称：", or at each title above a list. Otherwise names can't be told
 * from descriptions, so that only a job, a school or a single line counts as an entry.
 */
export function undatedStarts(section: SectionKey, lines: Line[]): number[] {
  const startsAt = (isStart: (line: Line, index: number) => boolean) =>
    lines.flatMap((line, index) => isStart(line, index) ? [index] : [])
  const labelledStarts = startsAt(hasNameLabel)
  const titled = startsAt((line, index) => isTitle(line) && !!lines[index + 1]?.isPoint)
  const jobs = section === 'practice' ? startsAt(namesJob) : []
  const isJob = () => lines.some(({ text }) => hasKnownName(text))
  return [labelledStarts, titled, jobs].find(([first]) => first === 0)
    ?? (section === 'education' || (section === 'practice' ? isJob() : lines.length < 2) ? [0] : [])
}

/**
 * Where entries with dates begin: at the line with the dates, or at the titles above it. `dated` are the lines whose
 * dates are those of an entry.
 */
export function datedStarts(lines: Line[], dated: Line[]): number[] {
  const isDated = (line: Line) => dated.includes(line)
  const first = lines.findIndex(isDated)
  // All entries have as many titles above their dates as the first entry.
  const titleCount = first <= 3 ? first : 0
  const starts = lines.flatMap((line, index) => {
    if (!isDated(line))
      return []
    // "公司名称：" begins an entry, even if other lines separate it from the dates.
    const nameDistance = first && lines.slice(Math.max(index - 3, 0), index).toReversed().findIndex(hasNameLabel) + 1
    const titles = lines.slice(Math.max(index - Math.max(titleCount, nameDistance), 0), index)
    return [index - titles.length + titles.findLastIndex(title => !isTitle(title) || isDated(title)) + 1]
  })
  return starts[0] ? [0, ...starts] : starts
}

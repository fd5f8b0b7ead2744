import type { SectionItem } from '@domain/records'
import type { SectionKey } from '@domain/resumes/sections'
import type { Line } from '../document/line'
import type { Period } from '../words/dates'
import { endOf } from '@domain/resumes/newestFirst'
import { sections } from '@domain/resumes/sections'
import { escapeHtml } from '@domain/richText'
import { toLine, withTabs } from '../document/line'
import { dateBefore, duration, isLonePeriod, periodIn } from '../words/dates'
import { degreeIn } from '../words/degrees'
import { entryFieldFor, labelAndValue } from '../words/labels'
import { isChinese, looksLike } from '../words/looksLike'
import { canContinueHeading, factsIn, isGrade, maxHeadingLength, splitHeading } from './facts'
import { assignFields } from './fields'
import { describesWork, hasKnownName, isNarrative, jobFacts, namesJob } from './jobs'

/** Points become a list, even if an icon marks them, and all other lines become paragraphs. */
export function linesToHtml(lines: Line[]) {
  return lines
    .map(({ text, isPoint, depth }) => ({ text: text.replace(/^\p{Co}\s*/u, ''), isPoint: isPoint || /^\p{Co}/u.test(text), depth }))
    .map(({ text, isPoint, depth }) =>
      isPoint
        ? `<li${depth ? ` class="ql-indent-${Math.min(depth, 8)}"` : ''}>${escapeHtml(text)}</li>`
        : `<p>${escapeHtml(text)}</p>`,
    )
    .join('')
    .replace(/(?:<li\b[^<>]*>[^<>]*<\/li>)+/g, '<ul>$&</ul>')
}

/** A citation, whose commas don't separate facts: "Chen S., Li W. Quantum Transport. Phys. Rev. B, 2021". */
const isCitation = (text: string) => /^\p{Lu}[\p{L}-]+,? \p{Lu}\.?,/u.test(text) && text.includes('. ')

const isTitle = (line: Line) => !line.isPoint && canContinueHeading(withTabs(line))

const beginsByDate = ({ text }: Line) => /^[\d'（(自从]/.test(text)

/** The period, title and further text of a line that begins an entry. */
function datedTitle(line: Line) {
  // Labels before the dates: "地方工作：2017年3月-2024年8月 麦田餐饮 厨师", "工作经历二 | 2015.07-2018.02 永辉超市".
  const text = withTabs(line).replace(/^[\u4E00-\u9FFF]{0,4}(?:工作|经历|简历|情况)[一二三四五六七八九十]?[:：\t](?=\d)|^(?:小学|初中|高中|大学)[:：]/, '')
  const { period, rest } = isCitation(line.text) ? {} : periodIn(text) ?? dateBefore(text) ?? {}
  const parts = period && rest!.length < maxHeadingLength ? splitHeading(rest!) : undefined
  // A description in place of a title: "2021.1-2022.6 创业：开网店".
  const isDescribed = !parts && !!period?.startTime && (beginsByDate(line) || line.cells.slice(1).some(isLonePeriod))
  return parts || isDescribed ? { period: period!, ...parts ?? { title: rest!, more: '' }, isDescribed } : undefined
}

/** Whether a period lies within another one. */
const isWithin = (one: Period, other: Period) =>
  !!other.startTime && (one.startTime || endOf(one)) >= other.startTime && endOf(one) <= `${endOf(other)}~`

/**
 * The lines whose dates are those of an entry. A date in another format that lies within the entry above belongs to
 * that one: "项目一：万家丽路（2013-2016）" or "2015年 升任组长" below a job.
 */
function datedLines(section: SectionKey, lines: Line[]) {
  // If only points have a period, each of them is an entry.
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
      return !above || format === above.format || !isWithin(period, above.period)
        || (isComplete(section, line) && !line.text.startsWith('其中')) || (section !== 'practice' && !!periodIn(withTabs(line)))
    })
    .map(({ line }) => line)
}

const labelledField = ({ text }: Line) => entryFieldFor(labelAndValue(text)?.[0] ?? '')
const hasNameLabel = (line: Line) => labelledField(line) === 'name' && !periodIn(line.text)

/**
 * Where entries without dates begin: at each "项目名称：", or at each title above a list. Otherwise names can't be told
 * from descriptions, so that only a job, a school or a single line counts as an entry.
 */
function undatedStarts(section: SectionKey, lines: Line[]): number[] {
  const startsAt = (isStart: (line: Line, index: number) => boolean) =>
    lines.flatMap((line, index) => isStart(line, index) ? [index] : [])
  const labelledStarts = startsAt(hasNameLabel)
  const titled = startsAt((line, index) => isTitle(line) && !!lines[index + 1]?.isPoint)
  const jobs = section === 'practice' ? startsAt(namesJob) : []
  const isJob = () => lines.some(({ text }) => hasKnownName(text))
  return [labelledStarts, titled, jobs].find(([first]) => first === 0)
    ?? (section === 'education' || (section === 'practice' ? isJob() : lines.length < 2) ? [0] : [])
}

/** Removes bullets that mark whole entries, and not their details: "• 麦田餐饮" above "厨师 2019-2022". */
function withoutSigns(lines: Line[]): Line[] {
  const isDated = (line?: Line) => !!line && !line.isPoint && !!datedTitle(line)
  const heads = lines.filter((_, index) => isDated(lines[index + 1]))
  return heads[0] === lines[0] && heads.every(({ isPoint }) => isPoint)
    ? lines.map(line => heads.includes(line) ? { ...line, isPoint: false } : line)
    : lines
}

/** Adds the employer to the positions listed below it, if its own period covers theirs: "海尔集团 2012.07-至今". */
function withEmployers(jobs: Partial<SectionItem>[]) {
  const positions = jobs.filter(({ companyName, jobName }) => jobName && !companyName)
  const isEmployer = (job: Partial<SectionItem>) => !!job.companyName && !job.jobName && !job.jobDescription
    && positions.some(({ startTime }) => startTime === job.startTime)
    && positions.some(post => endOf(post) === endOf(job))
  const employers = jobs.map((job, index) => positions.includes(job)
    ? jobs.slice(0, index).findLast(above => isEmployer(above) && isWithin(job as Period, above as Period))
    : undefined)
  return jobs
    .map((job, index) => employers[index] ? { ...job, companyName: employers[index].companyName } : job)
    .filter(job => !employers.includes(job))
}

/** Reads the entries of a section. Each begins with the line that has its period, or with the title above that. */
export function readEntries(section: SectionKey, allLines: Line[]): Partial<SectionItem>[] {
  const lines = withoutSigns(allLines)
  const dated = datedLines(section, lines)
  if (!dated.length) {
    const starts = undatedStarts(section, lines)
    return starts.length
      ? starts.map((start, index) => entryOf(section, lines.slice(start, starts[index + 1]), -1))
      : [{ [sections[section].text]: linesToHtml(lines) }]
  }
  const isDated = (line: Line) => dated.includes(line)
  const first = lines.findIndex(isDated)
  // If the first period is below a title, the others are, too.
  const titleCount = first <= 3 ? first : 0
  const starts = lines.flatMap((line, index) => {
    if (!isDated(line))
      return []
    // "公司名称：" begins an entry, even if other lines separate it from the dates.
    const nameDistance = first && lines.slice(Math.max(index - 3, 0), index).toReversed().findIndex(hasNameLabel) + 1
    const titles = lines.slice(Math.max(index - Math.max(titleCount, nameDistance), 0), index)
    return [index - titles.length + titles.findLastIndex(title => !isTitle(title) || isDated(title)) + 1]
  })
  if (!starts.length || starts[0] > 0)
    starts.unshift(0)
  const entries = starts
    .map((start, index) => lines.slice(start, starts[index + 1]))
    .map(entryLines => entryOf(section, entryLines, entryLines.findIndex(isDated)))
    .filter(item => Object.values(item).some(Boolean))
  return section === 'practice' ? withEmployers(entries) : entries
}

const readerOf = (section: SectionKey) => section === 'practice' ? jobFacts : factsIn

/** Whether a line with dates has everything that an entry of this section needs. */
function isComplete(section: SectionKey, line: Line) {
  const { name, role } = sections[section]
  const { item } = assignFields(section, readerOf(section)(datedTitle(line)!.title))
  return section !== 'education' && !!item[name] && !!item[role!]
}

/** Removes a label such as "工作描述：", which a description doesn't need. */
function withoutLabel([first, ...others]: Line[]): Line[] {
  const [label = '', value = ''] = first ? labelAndValue(first.text) ?? [first.text] : []
  if (entryFieldFor(label) !== 'text')
    return first ? [first, ...others] : []
  return value ? [{ ...first, text: value }, ...others] : others
}

/**
 * What only concerns employers: reasons for leaving, salaries and references; and what job websites add about a
 * company: "纺织 | 企业性质：国企 | 规模：20-99人". "薪酬 1200 人月度核算" is work, unlike "月薪5000 公司注销".
 */
const irrelevant = new RegExp([
  '^(?:离[职开]原因|证明人.{0,4}|reason for leaving)[:：].*',
  '^(?:工资|[月年底]?薪[资酬金]?)[:：]? ?(?:\\d{4}[\\d.~-]*|\\d[\\d.~-]* ?[元k万千])[元+]*(?:左右|/月|提成)?'
  + '(?:[，,；;]\\s*|\\s(?<=[薪资]\\d+元?\\s)\\s*|$)',
  '^(?=.*\\|)(?:[^|:：]+\\| ?)?(?:公司|企业)性质[:：][^|]+(?:\\| ?(?:规模|行业)[:：][^|]+)*$',
].join('|'), 'i')
const withoutIrrelevant = (text: string) => text.replace(irrelevant, '')

/** Reads an entry. Its heading ends with the line at index `dated`, which has the period, or goes on below it. */
function entryOf(section: SectionKey, lines: Line[], dated: number): Partial<SectionItem> {
  const { name, place, role, text } = sections[section]
  const { period, title, more = '' } = lines[dated] ? datedTitle(lines[dated])! : {}
  const factsOf = readerOf(section)
  const titles = lines.slice(0, Math.max(dated, 0)).map(withTabs)
  if (title !== undefined)
    titles.push(title)
  else if (isTitle(lines[0]))
    titles.push(withTabs(lines[0]))

  let sentence = more
  let { item, left } = assignFields(section, titles.flatMap(factsOf))
  const isNamed = titles.some(text => text.trim())
  const looksLikeRole = looksLike[section === 'education' ? 'major' : 'role']
  /** Whether a line could be in the heading. Below a title, a longer text without known names describes the work. */
  const couldBeHeading = ({ text }: Line) => !isNarrative(text) && (!isNamed || section !== 'practice' || !isChinese(text)
    || /^[^\s\d，、《]{2,12}$/.test(text) || hasKnownName(text))
  /** Whether a line has a missing fact. It is often below the heading, and further down if the dates stand alone. */
  const isMissing = (line: Line, isNext: boolean) => (!item[name] && couldBeHeading(line))
    || (!!place && !item[place] && labelledField(line) !== 'name' && looksLike[section === 'education' ? 'college' : 'department'](line.text))
    || (!item[role!] && ((isNext && section !== 'project') || !isNamed || labelledField(line) === 'role') && couldBeHeading(line))
    || (!looksLikeRole(item[role!] ?? '') && looksLikeRole(line.text))
    || (section === 'education' && item.educationBackground === undefined && degreeIn(labelAndValue(line.text)?.[1] ?? line.text) !== undefined)
  // No heading has more lines, but strange documents may have thousands that look like one.
  for (const [index, line] of lines.slice(titles.length, titles.length + 8).entries()) {
    const isWork = isNamed && section !== 'education' && describesWork(withTabs(line).slice(0, maxHeadingLength))
    if (isWork || isCitation(line.text) || isGrade(factsIn(line.text)[0]?.text ?? ''))
      break
    const goesOn = isTitle(line) || (!line.isPoint && !sentence)
    const continuation = goesOn && isMissing(line, !index) ? splitHeading(withTabs(line)) : undefined
    if (!continuation)
      break
    titles.push(continuation.title)
    sentence += continuation.more
    ;({ item, left } = assignFields(section, titles.flatMap(factsOf)))
  }
  const below = lines.slice(titles.length)
    .map(line => ({ ...line, text: withoutIrrelevant(line.text) }))
    .filter(({ text }) => text)
  // The role may also follow labels that have no field: "所属行业：自动化", "职位：工程师".
  const end = below.findIndex(line => line.isPoint || !labelAndValue(line.text) || labelledField(line) === 'text')
  const roleLine = below.slice(0, end < 0 ? undefined : end).find(line => labelledField(line) === 'role')
  if (roleLine && !item[role!]) {
    titles.push(roleLine.text)
    below.splice(below.indexOf(roleLine), 1)
    ;({ item, left } = assignFields(section, titles.flatMap(factsOf)))
  }
  if (!item.city && below.length && !below[0].isPoint && looksLike.city(below[0].text))
    item.city = below.shift()!.text
  const degree = section === 'education' && item.educationBackground === undefined ? degreeIn(sentence) : undefined
  const labelledTexts = titles.flatMap(factsOf).filter(({ field }) => field === 'text' || field === 'more').map(({ text }) => text)
  // The heading may end with the first point of a list: "2015.07-2018.02 永辉超市 厨师 1.切配".
  const unplaced = [left.join(' '), ...labelledTexts, sentence]
    .map(withoutIrrelevant)
    .filter(text => text.trim())
    .map(text => toLine([text]))
  return {
    ...item,
    // The dates already say how long it was: "麦田公司（5年9个月）".
    ...period && { [name]: item[name]?.replace(duration, '') },
    ...degree !== undefined && { educationBackground: degree },
    ...period,
    [text]: linesToHtml([...unplaced, ...withoutLabel(below)]),
  }
}

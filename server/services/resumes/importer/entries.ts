import type { SectionItem } from '@domain/records'
import type { SectionKey } from '@domain/resumes/sections'
import type { Period } from './dates'
import type { Line } from './line'
import { endOf } from '@domain/resumes/newestFirst'
import { sections } from '@domain/resumes/sections'
import { escapeHtml } from '@domain/richText'
import { dateBefore, isLonePeriod, length, periodIn } from './dates'
import { degreeIn } from './degrees'
import { canGoOn, factsIn, isNote, longestTitle, nameAndMore } from './facts'
import { named } from './fields'
import { jobFacts, namesAny, namesJob, tellsHow, tellsWork } from './jobs'
import { factNamed, labelled } from './labels'
import { line } from './line'
import { isChinese, looks } from './looks'

/** Points as a list, also those that a small picture marks, and everything else as paragraphs. */
export function htmlOf(lines: Line[]) {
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

export const tabbed = ({ cells }: Line) => cells.join('\t')

/** Commas part no facts in "Chen S., Li W. Quantum Transport. Phys. Rev. B, 2021". */
const isCitation = (text: string) => /^\p{Lu}[\p{L}-]+,? \p{Lu}\.?,/u.test(text) && text.includes('. ')

const isTitle = (line: Line) => !line.isPoint && canGoOn(tabbed(line))

const beginsByDate = ({ text }: Line) => /^[\d'（(自从]/.test(text)

/** The period of a line that names something, and what else it says. */
function datedTitle(line: Line) {
  // "地方工作：2017年3月-2024年8月 麦田餐饮 厨师", "工作经历二 | 2015.07-2018.02 永辉超市"
  const text = tabbed(line).replace(/^[\u4E00-\u9FFF]{0,4}(?:工作|经历|简历|情况)[一二三四五六七八九十]?[:：\t](?=\d)|^(?:小学|初中|高中|大学)[:：]/, '')
  const { period, rest } = isCitation(line.text) ? {} : periodIn(text) ?? dateBefore(text) ?? {}
  const named = period && rest!.length < longestTitle ? nameAndMore(rest!) : undefined
  // "2021.1-2022.6 创业：开网店"
  const isTold = !named && !!period?.startTime && (beginsByDate(line) || line.cells.slice(1).some(isLonePeriod))
  return named || isTold ? { period: period!, ...named ?? { title: rest!, more: '' }, isTold } : undefined
}

/** Whether something took place while the other did. */
const isWithin = (one: Period, other: Period) =>
  !!other.startTime && (one.startTime || endOf(one)) >= other.startTime && endOf(one) <= `${endOf(other)}~`

/**
 * The lines whose dates are those of an entry. What took place while the entry above did, and is dated in another way,
 * tells of that one: "项目一：万家丽路（2013-2016）" and "2015年 升任组长" below a job.
 */
function datedLines(section: SectionKey, lines: Line[]) {
  // Where nothing but points has a period, each of them is an entry.
  const isList = !lines.some(line => !line.isPoint && datedTitle(line))
  const found = lines
    .filter(line => isList ? !line.depth : !line.isPoint)
    .flatMap((line) => {
      const { period, isTold } = datedTitle(line) ?? {}
      return period ? [{ line, period, rank: isTold ? '' : `${beginsByDate(line)}${!!period.startTime}` }] : []
    })
  return found
    .filter(({ line, period, rank }, index) => {
      const above = found.slice(0, index).findLast(({ rank }) => rank === found[0].rank)
      // Students do much at once: "2021.07 | 贵州支教团 | 志愿者" is an entry, whatever took place at that time.
      return !above || rank === above.rank || !isWithin(period, above.period)
        || (isWhole(section, line) && !line.text.startsWith('其中')) || (section !== 'practice' && !!periodIn(tabbed(line)))
    })
    .map(({ line }) => line)
}

const labelOf = ({ text }: Line) => factNamed(labelled(text)?.[0] ?? '')
const namesItself = (line: Line) => labelOf(line) === 'name' && !periodIn(line.text)

/**
 * Where entries without dates begin: at each "项目名称：", or at each title above a list. Nothing else tells a name from
 * what is said of it, but in a job or a school, or where there is nothing more.
 */
function undatedStarts(section: SectionKey, lines: Line[]): number[] {
  const startsAt = (isStart: (line: Line, index: number) => boolean) =>
    lines.flatMap((line, index) => isStart(line, index) ? [index] : [])
  const named = startsAt(namesItself)
  const titled = startsAt((line, index) => isTitle(line) && !!lines[index + 1]?.isPoint)
  const jobs = section === 'practice' ? startsAt(namesJob) : []
  const isJob = () => lines.some(({ text }) => namesAny(text))
  return [named, titled, jobs].find(([first]) => first === 0)
    ?? (section === 'education' || (section === 'practice' ? isJob() : lines.length < 2) ? [0] : [])
}

/** A sign may mark each entry instead of what it tells: "• 麦田餐饮" above "厨师 2019-2022". */
function withoutSigns(lines: Line[]): Line[] {
  const isDated = (line?: Line) => !!line && !line.isPoint && !!datedTitle(line)
  const heads = lines.filter((_, index) => isDated(lines[index + 1]))
  return heads[0] === lines[0] && heads.every(({ isPoint }) => isPoint)
    ? lines.map(line => heads.includes(line) ? { ...line, isPoint: false } : line)
    : lines
}

/** "海尔集团 2012.07-至今" may stand above the posts that somebody had there, from the first day to the last. */
function withEmployers(jobs: Partial<SectionItem>[]) {
  const posts = jobs.filter(({ companyName, jobName }) => jobName && !companyName)
  const isEmployer = (job: Partial<SectionItem>) => !!job.companyName && !job.jobName && !job.jobDescription
    && posts.some(({ startTime }) => startTime === job.startTime)
    && posts.some(post => endOf(post) === endOf(job))
  const found = jobs.map((job, index) => posts.includes(job)
    ? jobs.slice(0, index).findLast(above => isEmployer(above) && isWithin(job as Period, above as Period))
    : undefined)
  return jobs
    .map((job, index) => found[index] ? { ...job, companyName: found[index].companyName } : job)
    .filter(job => !found.includes(job))
}

/**
 * The entries of a section with dates. Each begins with the line that holds its period, or with the title above that.
 */
export function entriesOf(section: SectionKey, marked: Line[]): Partial<SectionItem>[] {
  const lines = withoutSigns(marked)
  const dated = datedLines(section, lines)
  if (!dated.length) {
    const begun = undatedStarts(section, lines)
    return begun.length
      ? begun.map((start, index) => entryOf(section, lines.slice(start, begun[index + 1]), -1))
      : [{ [sections[section].text]: htmlOf(lines) }]
  }
  const isDated = (line: Line) => dated.includes(line)
  const first = lines.findIndex(isDated)
  // Where the first period stands below a title, others do, too.
  const above = first <= 3 ? first : 0
  const starts = lines.flatMap((line, index) => {
    if (!isDated(line))
      return []
    // "公司名称：" begins an entry, however much stands between it and the dates, if it does so in the first one.
    const named = first && lines.slice(Math.max(index - 3, 0), index).toReversed().findIndex(namesItself) + 1
    const titles = lines.slice(Math.max(index - Math.max(above, named), 0), index)
    return [index - titles.length + titles.findLastIndex(title => !isTitle(title) || isDated(title)) + 1]
  })
  if (!starts.length || starts[0] > 0)
    starts.unshift(0)
  const entries = starts
    .map((start, index) => lines.slice(start, starts[index + 1]))
    .map(own => entryOf(section, own, own.findIndex(isDated)))
    .filter(item => Object.values(item).some(Boolean))
  return section === 'practice' ? withEmployers(entries) : entries
}

const readerOf = (section: SectionKey) => section === 'practice' ? jobFacts : factsIn

/** Whether a line names all that such an entry has, beside its dates. */
function isWhole(section: SectionKey, line: Line) {
  const { name, role } = sections[section]
  const { item } = named(section, readerOf(section)(datedTitle(line)!.title))
  return section !== 'education' && !!item[name] && !!item[role!]
}

/** "工作描述：" says nothing that its place doesn't. */
function withoutLabel([first, ...others]: Line[]): Line[] {
  const [label = '', value = ''] = first ? labelled(first.text) ?? [first.text] : []
  if (factNamed(label) !== 'text')
    return first ? [first, ...others] : []
  return value ? [{ ...first, text: value }, ...others] : others
}

/**
 * Why somebody left, what they earned and who can tell so is for an employer that asks. Job websites add what they know
 * of the last one: "纺织 | 企业性质：国企 | 规模：20-99人". "薪酬 1200 人月度核算" is work, unlike "月薪5000 公司注销".
 */
const unasked = new RegExp([
  '^(?:离[职开]原因|证明人.{0,4}|reason for leaving)[:：].*',
  '^(?:工资|[月年底]?薪[资酬金]?)[:：]? ?(?:\\d{4}[\\d.~-]*|\\d[\\d.~-]* ?[元k万千])[元+]*(?:左右|/月|提成)?'
  + '(?:[，,；;]\\s*|\\s(?<=[薪资]\\d+元?\\s)\\s*|$)',
  '^(?=.*\\|)(?:[^|:：]+\\| ?)?(?:公司|企业)性质[:：][^|]+(?:\\| ?(?:规模|行业)[:：][^|]+)*$',
].join('|'), 'i')
const withoutUnasked = (text: string) => text.replace(unasked, '')

/** The entry of some lines, whose heading goes at least as far as the line with the period. */
function entryOf(section: SectionKey, lines: Line[], dated: number): Partial<SectionItem> {
  const { name, place, role, text } = sections[section]
  const { period, title, more = '' } = lines[dated] ? datedTitle(lines[dated])! : {}
  const read = readerOf(section)
  const titles = lines.slice(0, Math.max(dated, 0)).map(tabbed)
  if (title !== undefined)
    titles.push(title)
  else if (isTitle(lines[0]))
    titles.push(tabbed(lines[0]))

  let sentence = more
  let { item, left } = named(section, titles.flatMap(read))
  const isNamed = titles.some(text => text.trim())
  const looksLikeRole = looks[section === 'education' ? 'major' : 'role']
  /** Below a title, a longer text that names nobody known is work: 为12本童书绘制插图. */
  const canFill = ({ text }: Line) => !tellsHow(text) && (!isNamed || section !== 'practice' || !isChinese(text)
    || /^[^\s\d，、《]{2,12}$/.test(text) || namesAny(text))
  /** What is still missing often stands on the next line, or on the next ones where the dates stand alone. */
  const isMissing = (line: Line, isNext: boolean) => (!item[name] && canFill(line))
    || (!!place && !item[place] && labelOf(line) !== 'name' && looks[section === 'education' ? 'college' : 'department'](line.text))
    || (!item[role!] && ((isNext && section !== 'project') || !isNamed || labelOf(line) === 'role') && canFill(line))
    || (!looksLikeRole(item[role!] ?? '') && looksLikeRole(line.text))
    || (section === 'education' && item.educationBackground === undefined && degreeIn(labelled(line.text)?.[1] ?? line.text) !== undefined)
  // No heading has more lines, while a strange document may have thousands that look like one.
  for (const [index, line] of lines.slice(titles.length, titles.length + 8).entries()) {
    const isWork = isNamed && section !== 'education' && tellsWork(tabbed(line).slice(0, longestTitle))
    if (isWork || isCitation(line.text) || isNote(factsIn(line.text)[0]?.text ?? ''))
      break
    const goesOn = isTitle(line) || (!line.isPoint && !sentence)
    const found = goesOn && isMissing(line, !index) ? nameAndMore(tabbed(line)) : undefined
    if (!found)
      break
    titles.push(found.title)
    sentence += found.more
    ;({ item, left } = named(section, titles.flatMap(read)))
  }
  const below = lines.slice(titles.length)
    .map(line => ({ ...line, text: withoutUnasked(line.text) }))
    .filter(({ text }) => text)
  // A label tells what somebody was also below others that no field takes: "所属行业：自动化", "职位：工程师".
  const end = below.findIndex(line => line.isPoint || !labelled(line.text) || labelOf(line) === 'text')
  const late = below.slice(0, end < 0 ? undefined : end).find(line => labelOf(line) === 'role')
  if (late && !item[role!]) {
    titles.push(late.text)
    below.splice(below.indexOf(late), 1)
    ;({ item, left } = named(section, titles.flatMap(read)))
  }
  if (!item.city && below.length && !below[0].isPoint && looks.city(below[0].text))
    item.city = below.shift()!.text
  const degree = section === 'education' && item.educationBackground === undefined ? degreeIn(sentence) : undefined
  const told = titles.flatMap(read).filter(({ is }) => is === 'text' || is === 'more').map(({ text }) => text)
  // "2015.07-2018.02 永辉超市 厨师 1.切配" begins a list.
  const unplaced = [left.join(' '), ...told, sentence]
    .map(withoutUnasked)
    .filter(text => text.trim())
    .map(text => line([text]))
  return {
    ...item,
    // "麦田公司（5年9个月）" says what its dates do.
    ...period && { [name]: item[name]?.replace(length, '') },
    ...degree !== undefined && { educationBackground: degree },
    ...period,
    [text]: htmlOf([...unplaced, ...withoutLabel(below)]),
  }
}

import type { SectionEntry } from '@domain/records'
import type { SectionKey } from '@domain/resumes/sections'
import type { Line } from '../document/line'
import { sections } from '@domain/resumes/sections'
import { toLine, withTabs } from '../document/line'
import { duration } from '../words/dates'
import { degreeIn } from '../words/degrees'
import { entryFieldFor, labelAndValue } from '../words/labels'
import { isChinese, looksLike } from '../words/looksLike'
import { factsIn, isGrade, maxHeadingLength, splitHeading } from './facts'
import { assignFields } from './fields'
import { datedTitle, factReaderFor, isCitation, isTitle, labelledField } from './heading'
import { linesToHtml } from './html'
import { describesWork, hasKnownName, isNarrative } from './jobs'

/** Removes a label such as "工作描述：", which a description doesn't need. */
function withoutLabel([first, ...others]: Line[]): Line[] {
  const [label = '', value = ''] = first ? labelAndValue(first.text) ?? [first.text] : []
  if (entryFieldFor(label) !== 'text')
    return first ? [first, ...others] : []
  return value ? [{ ...first, text: value }, ...others] : others
}

/**
 * Texts that don't belong in a resume: reasons for leaving, salaries and references; and what job websites add about a
 * company: "纺织 | 企业性质：国企 | 规模：20-99人". "薪酬 1200 人月度核算" is work, unlike "月薪5000 公司注销".
 */
const irrelevant = new RegExp([
  '^(?:离[职开]原因|证明人.{0,4}|reason for leaving)[:：].*',
  '^(?:工资|[月年底]?薪[资酬金]?)[:：]? ?(?:\\d{4}[\\d.~-]*|\\d[\\d.~-]* ?[元k万千])[元+]*(?:左右|/月|提成)?'
  + '(?:[，,；;]\\s*|\\s(?<=[薪资]\\d+元?\\s)\\s*|$)',
  '^(?=.*\\|)(?:[^|:：]+\\| ?)?(?:公司|企业)性质[:：][^|]+(?:\\| ?(?:规模|行业)[:：][^|]+)*$',
].join('|'), 'i')
const withoutIrrelevant = (text: string) => text.replace(irrelevant, '')

/** The heading of an entry. Further lines join the heading if they have facts that the heading lacks. */
interface Heading {
  /** The lines of the heading, without dates. */
  titles: string[]
  /** The text that follows the last title in the same line: 负责报税 in "麦田公司 会计，负责报税". */
  sentence: string
  item: Partial<SectionEntry>
  /** Facts that fit no field. */
  left: string[]
}

const headingOf = (section: SectionKey, titles: string[], sentence: string): Heading =>
  ({ titles, sentence, ...assignFields(section, titles.flatMap(factReaderFor(section))) })

/**
 * Whether a line could be in an entry's heading. Below a title, a longer text without known names describes the work.
 */
const couldBeHeading = (section: SectionKey, { text }: Line, isNamed: boolean) => !isNarrative(text)
  && (!isNamed || section !== 'practice' || !isChinese(text) || /^[^\s\d，、《]{2,12}$/.test(text) || hasKnownName(text))

/**
 * Whether a line has a fact that the heading lacks, such as the role. The role is often in the next line, and further
 * down if the dates have a line of their own.
 */
function hasMissingFact(section: SectionKey, { item }: Heading, line: Line, isNamed: boolean, isNext: boolean) {
  const { name, department, role } = sections[section]
  const isEducation = section === 'education'
  const looksLikeDepartment = looksLike[isEducation ? 'college' : 'department']
  const looksLikeRole = looksLike[isEducation ? 'major' : 'role']
  const mayHaveRole = (isNext && section !== 'project') || !isNamed || labelledField(line) === 'role'
  return (!item[name] && couldBeHeading(section, line, isNamed))
    || (!!department && !item[department] && labelledField(line) !== 'name' && looksLikeDepartment(line.text))
    || (!item[role!] && mayHaveRole && couldBeHeading(section, line, isNamed))
    || (!looksLikeRole(item[role!] ?? '') && looksLikeRole(line.text))
    || (isEducation && item.educationBackground === undefined
      && degreeIn(labelAndValue(line.text)?.[1] ?? line.text) !== undefined)
}

/** Adds the lines below a heading that belong to it: 会计 below "2019-2022 麦田公司". */
function withLinesBelow(section: SectionKey, first: Heading, lines: Line[]): Heading {
  const isNamed = first.titles.some(text => text.trim())
  let heading = first
  // Limited, because strange documents may have thousands of lines that look like a heading.
  for (const [index, line] of lines.slice(0, 8).entries()) {
    const isWork = isNamed && section !== 'education' && describesWork(withTabs(line).slice(0, maxHeadingLength))
    if (isWork || isCitation(line.text) || isGrade(factsIn(line.text)[0]?.text ?? ''))
      break
    const goesOn = isTitle(line) || (!line.isPoint && !heading.sentence)
    const continuation = goesOn && hasMissingFact(section, heading, line, isNamed, !index)
      ? splitHeading(withTabs(line))
      : undefined
    if (!continuation)
      break
    heading = headingOf(section, [...heading.titles, continuation.title], heading.sentence + continuation.more)
  }
  return heading
}

/** Finds the line with the role ("职位：工程师"). Lines with other labels may come first ("所属行业：自动化"). */
function labelledRole(lines: Line[]) {
  const end = lines.findIndex(line => line.isPoint || !labelAndValue(line.text) || labelledField(line) === 'text')
  return lines.slice(0, end < 0 ? undefined : end).find(line => labelledField(line) === 'role')
}

/**
 * Reads an entry: its heading, and the description below. `dated` is the index of the line with the period, or -1. The
 * heading ends in that line or below it.
 */
export function readEntry(section: SectionKey, lines: Line[], dated: number): Partial<SectionEntry> {
  const { name, role, text } = sections[section]
  const { period, title, more = '' } = lines[dated] ? datedTitle(lines[dated])! : {}
  const titles = lines.slice(0, Math.max(dated, 0)).map(withTabs)
  if (title !== undefined)
    titles.push(title)
  else if (isTitle(lines[0]))
    titles.push(withTabs(lines[0]))

  let heading = withLinesBelow(section, headingOf(section, titles, more), lines.slice(titles.length))
  const below = lines.slice(heading.titles.length)
    .map(line => ({ ...line, text: withoutIrrelevant(line.text) }))
    .filter(({ text }) => text)
  const roleLine = labelledRole(below)
  if (roleLine && !heading.item[role!]) {
    below.splice(below.indexOf(roleLine), 1)
    heading = headingOf(section, [...heading.titles, roleLine.text], heading.sentence)
  }
  const { item, left, sentence } = heading
  if (!item.city && below.length && !below[0].isPoint && looksLike.city(below[0].text))
    item.city = below.shift()!.text
  const degree = section === 'education' && item.educationBackground === undefined ? degreeIn(sentence) : undefined
  const labelledTexts = heading.titles
    .flatMap(factReaderFor(section))
    .filter(({ field }) => field === 'text' || field === 'more')
    .map(({ text }) => text)
  // The heading may end with the first point of a list: "2015.07-2018.02 永辉超市 厨师 1.切配".
  const unplaced = [left.join(' '), ...labelledTexts, sentence]
    .map(withoutIrrelevant)
    .filter(text => text.trim())
    .map(text => toLine([text]))
  return {
    ...item,
    // A duration is dropped, as the dates already show it: "麦田公司（5年9个月）".
    ...period && { [name]: item[name]?.replace(duration, '') },
    ...degree !== undefined && { educationBackground: degree },
    ...period,
    [text]: linesToHtml([...unplaced, ...withoutLabel(below)]),
  }
}

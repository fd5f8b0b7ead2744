import type { Line } from '../document/line'
import type { Topic } from '../words/headings'
import type { Part } from './part'
import { sections } from '@domain/resumes/sections'
import { withTabs } from '../document/line'
import { beginsWithTitle } from '../document/tableRows'
import { areCertificates } from '../entries/certificates'
import { isGrade } from '../entries/facts'
import { isLoneDate, isLonePeriod, periodIn } from '../words/dates'
import { degreeIn } from '../words/degrees'
import { isSection, topicOf } from '../words/headings'
import { entryFieldFor, labelAndValue, personFieldFor, personLabelAndValue } from '../words/labels'
import { isChinese, looksLikeAny } from '../words/looksLike'
import { hasDegreeLabel, isPersonalRemark, namesBesideDates, splitBySubject } from './subjects'

/** A section that shares a line with its title: 教育背景 | 2019.09-2023.06 | 江南大学, or 教育背景：2019.09-2023.06 江南大学. */
function besideTitle({ cells: [first, ...others], ...line }: Line): Part | undefined {
  const [label = '', value = ''] = (!line.isPoint && labelAndValue(first)) || []
  // "项目：弹幕网关（2019.10-2020.12）" belongs to a job.
  const isTitle = !/^(?:项目|projects?)$/i.test(label) && !!periodIn(value)?.period.startTime
  const [title, cells] = isTitle ? [label, [value, ...others]] : [first, others]
  return cells.length && beginsWithTitle([title, ...cells])
    ? { topic: topicOf(title)!, title, lines: [{ ...line, cells, text: cells.join(' ') }] }
    : undefined
}

/** Sections that a line such as "证书：低压电工证" can follow. Without headings, all jobs are part of `basic`. */
const beforeLineSections: Topic[] = ['practice', 'schoolyard', 'basic']

/** Titles of what a school has awarded. "Certificates and Awards" are more than that. */
const schoolAwards = /奖|荣|研究|^(?!.*certif).*(?:award|hono|scholar|research)/i

/**
 * A section of a single line, such as "证书：低压电工证" after the last job, and "特长：面点" after that. In other sections,
 * such a line belongs to an entry: the tools of a project, or the awards of a school.
 */
function lineSection(line: Line, { topic: last, isOneLine }: Pick<Part, 'topic' | 'isOneLine'>): Part | undefined {
  // Without a colon, as in "特长 面点". But "英语教育 本科" is a school.
  const withSpace = degreeIn(line.text) === undefined ? /^(?:(证[件书])有 ?|([\u4E00-\u9FFF]{2,4}) )([^|].+)$/.exec(line.text)?.slice(1).filter(Boolean) : undefined
  const [title = '', value = ''] = areCertificates(line.text) ? ['证书', line.text] : labelAndValue(line.text) ?? withSpace ?? []
  const isOfEntry = !isOneLine && (last === 'education'
    ? schoolAwards.test(title)
    : last !== 'cert' && !beforeLineSections.includes(last))
  const topic = line.isPoint || value.length < 2 || isOfEntry ? undefined : topicOf(title)
  return topic && ['cert', 'skill', 'personal'].includes(topic)
    ? { topic, title, lines: [{ ...line, cells: [value], text: value }], isOneLine: true }
    : undefined
}

/** Finds the school that a line still belongs to: "主修课程：审计学", even after "证书：初级会计师". */
function schoolAbove(line: Line, parts: Part[]) {
  const school = parts.findLast(({ isOneLine }) => !isOneLine)
  const { isOneLine, topic } = parts.at(-1)!
  const isOfSchool = /课|[主辅选必]修|专业方向|论文|导师|course|thesis|major|minor/i.test(labelAndValue(line.text)?.[0] ?? '') || isGrade(line.text)
  return isOneLine && topic !== 'personal' && school?.topic === 'education' && isOfSchool ? school : undefined
}

/** Whether a line after certificates is about the person: "到岗时间：随时", "人老实，不喝酒，能加班". */
const isPersonalDetail = ({ text }: Line, { isOneLine }: Part) =>
  (isOneLine || /^[\u4E00-\u9FFF]{2,6}(?:[:：]|，.+，)./.test(text)) && !/[证奖级称誉]|资[格质]|比赛/.test(text)

/** Whether a line is the label of the next one, as "学历" above "大专" in a form whose cells have a line each. */
const isLabelAbove = ({ text }: Line, next?: Line) => personFieldFor(text) === 'educationBackground'
  && !!next && next.text.length < 8 && degreeIn(next.text) !== undefined

/** Whether a short line could be the title of a section: it has no person, school, job or date. */
const couldBeTitle = ({ text, cells, isPoint, sign }: Line) => cells.length === 1 && (!isPoint || !!sign)
  && text.length <= (isChinese(text) ? 12 : 40) && !/[\d，。；,;:：@]/.test(text)
  && !looksLikeAny(text, 'person', 'school', 'role', 'major', 'company', 'city')
  && degreeIn(text) === undefined && !personLabelAndValue(text)?.[1] && !labelAndValue(text)?.[1]

/** Whether an unknown title begins a section: 注册情况, 主要工程业绩. But 主要业绩 belongs to a job. */
const isOwnTitle = (text: string) => /^[\u4E00-\u9FFF]{2,6}(?:经历|情况|业绩|成果)$/.test(text) && !entryFieldFor(text)

/** Whether a line is a title above a job, as "Kitchen Experience". Within a job, "Customer Experience" isn't one. */
const namesWork = ([{ text }, ...below]: Line[]) =>
  /^(?:[a-z&]+ ){1,3}experience$/i.test(text) && below.some(line => periodIn(withTabs(line)))

/** The format of a line: its font, and the sign before it. Icons don't count, as each title may have its own. */
const formatOf = ({ format = '', sign = '' }: Line) => format + sign.replace(/\p{Co}/u, '')

/** The formats of section titles, learned from known titles. Any other line in such a format is a title, too. */
function titleFormats(lines: Line[]) {
  const counts = new Map<string, number>()
  // The lines above the first title are about the person, and have formats of their own.
  const below = lines.slice(Math.max(lines.findIndex(({ text }, index) => index && topicOf(text)), 1))
  for (const line of below) {
    if (formatOf(line) && topicOf(line.text))
      counts.set(formatOf(line), (counts.get(formatOf(line)) ?? 0) + 1)
  }
  const most = Math.max(...counts.values())
  // The names of entries may have the same format.
  const isForTitles = (format: string) => {
    const sameFormat = below.filter(line => formatOf(line) === format)
    return sameFormat.length < lines.length / 2
      && sameFormat.filter(line => topicOf(line.text) || couldBeTitle(line)).length > sameFormat.length * 0.7
  }
  const isFrequent = (format: string) => counts.get(format)! >= Math.max(most / 2, 2)
  return new Set([...counts.keys()].filter(format => isFrequent(format) && isForTitles(format)))
}

/** Whether an entry is called like its section, as 毕业设计 among projects: its dates follow, as in other entries. */
const isNameOfEntry = ({ topic, lines }: Part, { text }: Line, next?: Line) => isSection(topic) && sections[topic].form === 'dated'
  && topicOf(text) === topic && !text.includes('经历') && !!next && isLonePeriod(withTabs(next))
  && lines.slice(1).some(line => isLonePeriod(withTabs(line))) && !isLoneDate(withTabs(lines[0]))

/** Whether an entry has just begun, with its dates beside its title or above it. */
const hasBegun = ({ lines }: Part) => lines.slice(-1).some(line => periodIn(withTabs(line)))
  || lines.slice(-2, -1).some(line => isLonePeriod(withTabs(line)))

const withoutSigns = (title: string) => title
  .replace(/(?<=[\u4E00-\u9FFF]{2})[（(][^（()）]*[）)]$/, '')
  .replace(/(?<=[\u4E00-\u9FFF]) (?=[\u4E00-\u9FFF])/g, '')
  .replace(/^[^\p{L}\d]*(?:[一二三四五六七八九十]+[、.．]\s*)?|(?<![\s\p{Pe}\p{Pd}:：])[\s\p{Pe}\p{Pd}:：]+$/gu, '')

/** The parts of a document that marks its titles itself. */
function markedParts(lines: Line[]): Part[] {
  const parts: Part[] = [{ topic: 'basic', title: '', lines: [] }]
  for (const line of lines) {
    const topic = line.markedAs === 'section' ? topicOf(line.text) : undefined
    if (line.markedAs === 'section')
      parts.push({ topic: topic ?? 'custom', title: withoutSigns(line.text), lines: [], hasUnknownTitle: !topic, isMarked: true })
    else
      parts.at(-1)!.lines.push(line)
  }
  return parts
}

/** Whether work or education begins without a heading: with dates, or with the employer above them. */
const beginsUntitled = ([line, next, other]: Line[]) => namesBesideDates(line, next).length > 0
  || (!!next && /^(?:工作单位|公司名称)/.test(line.text) && namesBesideDates(next, other).length > 0)

/** Whether a line that could be a heading belongs to the part above. */
function isPlainText(line: Line, next: Line | undefined, isFirst: boolean, last: Part, titles: Set<string>) {
  // "个人履历" above the name is the title of the whole document.
  const isDocumentTitle = isFirst && !!next && personFieldFor(labelAndValue(next.text)?.[0] ?? '') === 'name'
  if (isDocumentTitle || (last.topic === 'basic' && isLabelAbove(line, next)))
    return true
  if (titles.has(formatOf(line)))
    return false
  return isNameOfEntry(last, line, next) || (last.topic === 'skill' && (
    // "软件" may be the title of some skills only.
    (titles.size > 0 && topicOf(line.text) === 'skill')
    // 活动组织 is a skill here.
    || (last.lines.length > 0 && line.text.endsWith('组织') && !!topicOf(next?.text ?? ''))
  ))
}

/** The topic that a line begins as a heading. Unknown titles count if they look like one. */
function headingAt(lines: Line[], index: number, last: Part, titles: Set<string>): Pick<Part, 'topic' | 'hasUnknownTitle'> | undefined {
  const [line, next] = [lines[index], lines[index + 1]]
  if (isPlainText(line, next, !index, last, titles))
    return
  const hasTitleFormat = titles.has(formatOf(line))
  const topic = topicOf(line.text, hasTitleFormat) ?? (namesWork(lines.slice(index, index + 3)) ? 'practice' : undefined)
  // "毕业设计" between a project's title and its points says what kind of project it was.
  const isKind = topic === last.topic && hasBegun(last) && !last.lines.at(-1)!.isPoint && next?.isPoint
  if (topic && !isKind)
    return { topic, hasUnknownTitle: false }
  // If titles have a format of their own, "经营情况" in another format is the end of a sentence.
  const looksLikeTitle = hasTitleFormat || (!titles.size && isOwnTitle(line.text))
  return index > 0 && looksLikeTitle && couldBeTitle(line) ? { topic: 'custom', hasUnknownTitle: true } : undefined
}

/** Splits a document at its headings. The lines above the first one are about the person. */
export function splitAtHeadings(lines: Line[]): Part[] {
  if (lines.some(({ markedAs }) => markedAs === 'section'))
    return markedParts(lines)
  const parts: Part[] = [{ topic: 'basic', title: '', lines: [] }]
  const titles = titleFormats(lines)
  const lastDated = lines.findLastIndex(line => periodIn(withTabs(line)))
  for (const [index, line] of lines.entries()) {
    const last = parts.at(-1)!
    // Family details, such as "家庭情况：妻子务农".
    const [label = '', value] = labelAndValue(line.text) ?? []
    if (value && topicOf(label) === 'none')
      continue
    const heading = headingAt(lines, index, last, titles)
    const isAfterDates = index > lastDated
    const isPersonal = isAfterDates && last.topic === 'cert' && isPersonalDetail(line, last) && !schoolAbove(line, parts)
    const ownSection = besideTitle(line) ?? (isAfterDates ? lineSection(line, last) : undefined)
    const isUntitled = parts.length === 1 && (!heading || heading.hasUnknownTitle) && !ownSection
      && beginsUntitled(lines.slice(index, index + 3))
    if (isUntitled)
      parts.push({ topic: 'practice', title: sections.practice.titles[0][0], lines: [line], isUntitled })
    else if (heading)
      parts.push({ ...heading, title: withoutSigns(line.text), lines: [] })
    else if (isAfterDates && last.topic !== 'education' && hasDegreeLabel(line))
      parts[0].lines.push(line)
    else if (ownSection && ownSection.topic !== last.topic)
      parts.push(ownSection)
    // A line in the same section as the one before: "服役情况：2013年…" and "工作情况：2018年…".
    else if (ownSection && !ownSection.isOneLine)
      last.lines.push(...ownSection.lines)
    else if (isAfterDates && (isPersonalRemark(line, last) || (isPersonal && line.text.includes('，'))))
      parts.push({ topic: 'personal', title: sections.personal.titles[0][0], lines: [line], isOneLine: true })
    else if (isPersonal)
      parts[0].lines.push(line)
    else
      (schoolAbove(line, parts) ?? last).lines.push(line)
  }
  return parts.flatMap(splitBySubject)
}

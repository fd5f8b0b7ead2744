import type { Line } from '../document/line'
import type { Part } from './part'
import { sections } from '@domain/resumes/sections'
import { withTabs } from '../document/line'
import { isGrade } from '../entries/facts'
import { periodIn } from '../words/dates'
import { topicOf } from '../words/headings'
import { labelAndValue } from '../words/labels'
import { headingAt } from './headingAt'
import { hasDegreeLabel, isPersonalDetail, isPersonalRemark } from './linesAboutPerson'
import { oneLineSection, sectionBesideTitle } from './linesWithTitle'
import { namesBesideDates, separateSchoolsFromWork } from './schoolOrWork'
import { titleFormats } from './titleFormats'

/** The words of a title: 工作经历 for "二、工 作 经 历：". */
const withoutSigns = (title: string) => title
  .replace(/(?<=[\u4E00-\u9FFF]{2})[（(][^（()）]*[）)]$/, '')
  .replace(/(?<=[\u4E00-\u9FFF]) (?=[\u4E00-\u9FFF])/g, '')
  .replace(/^[^\p{L}\d]*(?:[一二三四五六七八九十]+[、.．]\s*)?|(?<![\s\p{Pe}\p{Pd}:：])[\s\p{Pe}\p{Pd}:：]+$/gu, '')

/** The parts of a document whose file marks the section titles, as this app's own files do. */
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

/** Whether a line is about the family, and so doesn't belong in a resume: "家庭情况：妻子务农". */
function isAboutFamily({ text }: Line) {
  const [label = '', value] = labelAndValue(text) ?? []
  return !!value && topicOf(label) === 'none'
}

/** Labels of courses, majors and theses: "主修课程：审计学". */
const studies = /课|[主辅选必]修|专业方向|论文|导师|course|thesis|major|minor/i

/** Finds the school that a line still belongs to: "主修课程：审计学", even after "证书：初级会计师". */
function schoolAbove({ text }: Line, parts: Part[]) {
  const school = parts.findLast(({ isOneLine }) => !isOneLine)
  const { isOneLine, topic } = parts.at(-1)!
  const isOfSchool = studies.test(labelAndValue(text)?.[0] ?? '') || isGrade(text)
  return isOneLine && topic !== 'personal' && school?.topic === 'education' && isOfSchool ? school : undefined
}

/** Adds a line that isn't a heading to the part that it belongs to. */
function addText(line: Line, parts: Part[], isAfterDates: boolean) {
  const [person, last] = [parts[0], parts.at(-1)!]
  const school = schoolAbove(line, parts)
  const isPersonal = isAfterDates && last.topic === 'cert' && !school && isPersonalDetail(line, last)
  if (isAfterDates && (isPersonalRemark(line, last) || (isPersonal && line.text.includes('，'))))
    parts.push({ topic: 'personal', title: sections.personal.titles[0][0], lines: [line], isOneLine: true })
  else if (isPersonal)
    person.lines.push(line)
  else
    (school ?? last).lines.push(line)
}

/**
 * Splits a document into its sections. The lines above the first heading are about the person. Sections may also begin
 * without a heading, or have it in the same line.
 */
export function splitAtHeadings(lines: Line[]): Part[] {
  if (lines.some(({ markedAs }) => markedAs === 'section'))
    return markedParts(lines)
  const parts: Part[] = [{ topic: 'basic', title: '', lines: [] }]
  const formats = titleFormats(lines)
  const lastDated = lines.findLastIndex(line => periodIn(withTabs(line)))
  for (const [index, line] of lines.entries()) {
    if (isAboutFamily(line))
      continue
    const last = parts.at(-1)!
    const isAfterDates = index > lastDated
    const heading = headingAt(lines, index, last, formats)
    const section = sectionBesideTitle(line) ?? (isAfterDates ? oneLineSection(line, last) : undefined)
    const isUntitled = parts.length === 1 && (!heading || heading.hasUnknownTitle) && !section
      && beginsUntitled(lines.slice(index, index + 3))
    if (isUntitled)
      parts.push({ topic: 'practice', title: sections.practice.titles[0][0], lines: [line], isUntitled })
    else if (heading)
      parts.push({ ...heading, title: withoutSigns(line.text), lines: [] })
    else if (isAfterDates && last.topic !== 'education' && hasDegreeLabel(line))
      parts[0].lines.push(line)
    else if (section && section.topic !== last.topic)
      parts.push(section)
    // Two lines with titles of the same section: "服役情况：2013年…" and "工作情况：2018年…".
    else if (section && !section.isOneLine)
      last.lines.push(...section.lines)
    else
      addText(line, parts, isAfterDates)
  }
  return parts.flatMap(separateSchoolsFromWork)
}

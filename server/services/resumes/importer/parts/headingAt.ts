import type { Line } from '../document/line'
import type { Part } from './part'
import { sections } from '@domain/resumes/sections'
import { withTabs } from '../document/line'
import { isLoneDate, isLonePeriod, periodIn } from '../words/dates'
import { degreeIn } from '../words/degrees'
import { isSection, topicOf } from '../words/headings'
import { entryFieldFor, labelAndValue, personFieldFor } from '../words/labels'
import { couldBeTitle, formatOf } from './titleFormats'

/** Whether a line is the label of the next line, as "学历" above "大专" in a form whose cells have a line each. */
const isLabelAbove = ({ text }: Line, next?: Line) => personFieldFor(text) === 'educationBackground'
  && !!next && next.text.length < 8 && degreeIn(next.text) !== undefined

/** Whether an unknown text ends like a title: 注册情况, 主要工程业绩. But 主要业绩 is a label within a job. */
const isUnknownTitle = (text: string) => /^[\u4E00-\u9FFF]{2,6}(?:经历|情况|业绩|成果)$/.test(text) && !entryFieldFor(text)

/**
 * Whether a line is a title above a job, as "Kitchen Experience". Within a job, "Customer Experience" isn't a title.
 */
const namesWork = ([{ text }, ...below]: Line[]) =>
  /^(?:[a-z&]+ ){1,3}experience$/i.test(text) && below.some(line => periodIn(withTabs(line)))

/**
 * Whether a line isn't the heading of a section, but the name of an entry, such as 毕业设计 among projects. The name of an
 * entry is followed by dates, as in the other entries.
 */
const isNameOfEntry = ({ topic, lines }: Part, { text }: Line, next?: Line) => isSection(topic) && sections[topic].form === 'dated'
  && topicOf(text) === topic && !text.includes('经历') && !!next && isLonePeriod(withTabs(next))
  && lines.slice(1).some(line => isLonePeriod(withTabs(line))) && !isLoneDate(withTabs(lines[0]))

/** Whether an entry has just begun, with its dates beside its title or above it. */
const hasBegun = ({ lines }: Part) => lines.slice(-1).some(line => periodIn(withTabs(line)))
  || lines.slice(-2, -1).some(line => isLonePeriod(withTabs(line)))

/** Whether a line that could be a heading belongs to the part above. `formats` are those of this document's titles. */
function isPlainText(line: Line, next: Line | undefined, isFirst: boolean, above: Part, formats: Set<string>) {
  // "个人履历" above the name is the title of the whole document.
  const isDocumentTitle = isFirst && !!next && personFieldFor(labelAndValue(next.text)?.[0] ?? '') === 'name'
  if (isDocumentTitle || (above.topic === 'basic' && isLabelAbove(line, next)))
    return true
  if (formats.has(formatOf(line)))
    return false
  return isNameOfEntry(above, line, next) || (above.topic === 'skill' && (
    // In the format of other lines, "软件" is only a subheading within the skills.
    (formats.size > 0 && topicOf(line.text) === 'skill')
    // "活动组织" at the end of the skills is a skill, and not a title.
    || (above.lines.length > 0 && line.text.endsWith('组织') && !!topicOf(next?.text ?? ''))
  ))
}

/**
 * The topic of the section that begins with this line, or undefined if the line is no heading. Unknown titles count if
 * they look like titles. `formats` are those of this document's titles.
 */
export function headingAt(
  lines: Line[],
  index: number,
  above: Part,
  formats: Set<string>,
): Pick<Part, 'topic' | 'hasUnknownTitle'> | undefined {
  const [line, next] = [lines[index], lines[index + 1]]
  if (isPlainText(line, next, !index, above, formats))
    return
  const hasTitleFormat = formats.has(formatOf(line))
  const topic = topicOf(line.text, hasTitleFormat) ?? (namesWork(lines.slice(index, index + 3)) ? 'practice' : undefined)
  // "毕业设计" between a project's title and its list of tasks says what kind of project it was.
  const isKind = topic === above.topic && hasBegun(above) && !above.lines.at(-1)!.isPoint && next?.isPoint
  if (topic && !isKind)
    return { topic, hasUnknownTitle: false }
  // If titles have a format of their own, "经营情况" in another format is the end of a sentence.
  const looksLikeTitle = hasTitleFormat || (!formats.size && isUnknownTitle(line.text))
  return index > 0 && looksLikeTitle && couldBeTitle(line) ? { topic: 'custom', hasUnknownTitle: true } : undefined
}

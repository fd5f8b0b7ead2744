import type { SectionKey } from '@domain/resumes/sections'
import type { Topic } from './headings'
import type { Line } from './line'
import { sections } from '@domain/resumes/sections'
import { isLonePeriod, periodIn } from './dates'
import { degreeIn } from './degrees'
import { tabbed } from './entries'
import { factNamed, fieldNamed, fieldTold } from './labels'
import { looks } from './looks'

/** A piece of a document below one heading. */
export interface Part {
  topic: Topic
  title: string
  lines: Line[]
  /** The title is of its owner's making. */
  isOwn?: boolean
  /** The document itself says that it is a title. */
  isMarked?: boolean
  /** Title and text share a line. */
  isLine?: boolean
}

/** "学历：高中" below somebody's last job tells of the person. */
export function tellsDegree({ text }: Line) {
  const [label = '', value = ''] = fieldTold(text) ?? []
  return fieldNamed(label) === 'educationBackground' && !!value && !periodIn(value)
}

/** "会做川菜，有健康证" below jobs of one line each says more of the person, not of the last job. */
export const tellsPerson = (line: Line, { topic, lines }: Part) => (topic === 'education' || (topic === 'practice' && lines.length > 1))
  && (/^(?:[我想找]|本人|希望|要求|擅长|身体|性格|退[伍役]|驾照|自有)/.test(line.text) || (topic === 'practice' && /^[会能有]|^(?:现在|以后)?想|想找/.test(line.text)))
  && lines.every(line => periodIn(tabbed(line)))

/** What a line names beside its dates. */
const namedIn = (line: Line) => (periodIn(tabbed(line))?.rest ?? '')
  .split(/[\s，,|｜·/]+/)
  .filter(text => /\D/.test(text) && (!/[:：]$/.test(text) || !!factNamed(text)))
const isDated = (line: Line) => !!periodIn(tabbed(line))?.period.startTime && namedIn(line).length > 0

/** 服装设计 is studied, too. */
const isPost = (name: string) => looks.role(name) && !looks.major(name) && !looks.school(name)

/** Some tell of schools and work below one heading. What surely is the other one gets a section of its own. */
export function bySubject(part: Part): Part[] {
  const dated = part.lines.filter(line => periodIn(tabbed(line))?.period.startTime)
  if ((part.topic !== 'practice' && part.topic !== 'education') || !dated.every(isDated))
    return [part]
  let left = ''
  const topicOfEntry = (line: Line): Topic => {
    const names = namedIn(line)
    const isJob = names.some(isPost)
    // "荆门市工业学校 | 学生" and "抚顺煤炭工业学校学习"
    const isPupil = names.some(name => /(?:^|[:：])学生$|(?:[校学院中]|专业)(?:学习|读书|就读)$/.test(name))
    const isSchool = isPupil || names.some(looks.school)
    const isStudied = isPupil || names.some(name => degreeIn(name) !== undefined || looks.major(name))
    const { startTime, endTime } = periodIn(tabbed(line))!.period
    // Who was 学生会主席 before they left a school still was there.
    const isWork = isJob && !isSchool && !isStudied && startTime >= left
    left = isSchool ? endTime : left
    if (part.topic === 'education')
      return isWork ? 'practice' : 'education'
    return isSchool && isStudied && !isJob ? 'education' : 'practice'
  }
  const made: Part[] = [{ ...part, lines: [] }]
  for (const line of part.lines) {
    const last = made.at(-1)!
    const topic = dated.includes(line) ? topicOfEntry(line) : last.topic
    const title = topic === part.topic ? part.title : sections[topic as SectionKey].titles[0][0]
    if (topic === last.topic)
      last.lines.push(line)
    else
      made.push({ topic, title, lines: [line] })
  }
  return made.filter(({ lines }) => lines.length || !part.lines.length)
}

/** Dated lines above all headings tell of schools and work: some write no headings at all. */
export function withoutHeadings([head, ...others]: Part[]): Part[] {
  // Where a period stands alone, the next line says of whom it tells.
  const namedAt = (line: Line) => {
    const { text = '' } = (isLonePeriod(tabbed(line)) && head.lines[head.lines.indexOf(line) + 1]) || {}
    return [looks.company, looks.school].some(look => look(text)) ? [text] : isDated(line) ? namedIn(line) : []
  }
  const dated = head.lines.findIndex(line => namedAt(line).length)
  if (dated < 0)
    return [head, ...others]
  const first = /^(?:工作单位|公司名称)/.test(head.lines[dated - 1]?.text) ? dated - 1 : dated
  const made: Part[] = []
  const above = head.lines.slice(0, first)
  for (const line of head.lines.slice(first)) {
    if (made.at(-1)?.topic === 'practice' && tellsDegree(line)) {
      above.push(line)
      continue
    }
    if (made.length && tellsPerson(line, made.at(-1)!)) {
      made.push({ topic: 'personal', title: sections.personal.titles[0][0], lines: [line], isLine: true })
      continue
    }
    const names = namedAt(line)
    const isSchool = names.some(name => looks.school(name) || /专业(?:学习)?$/.test(name)) && !names.some(isPost)
    const topic: SectionKey = isSchool ? 'education' : 'practice'
    if ((!made.length || names.length) && made.at(-1)?.topic !== topic)
      made.push({ topic, title: sections[topic].titles[0][0], lines: [line] })
    else
      made.at(-1)!.lines.push(line)
  }
  return [{ ...head, lines: above }, ...made, ...others]
}

import type { SectionKey } from '@domain/resumes/sections'
import type { Topic } from './headings'
import type { Line } from './line'
import { sections } from '@domain/resumes/sections'
import { periodIn } from './dates'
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
  /** It begins with work or a school, without a title. */
  isUntitled?: boolean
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

/** 服装设计 is studied, too. */
const isPost = (name: string) => looks.role(name) && !looks.major(name) && !looks.school(name)

/** What a line names beside its dates. Where they stand alone, the next line may do so. */
export function namedAt(line: Line, next?: Line): string[] {
  const { period, rest = '' } = periodIn(tabbed(line)) ?? {}
  if (!period?.startTime)
    return []
  if (!rest.trim() && next && (looks.company(next.text) || looks.school(next.text)))
    return [next.text]
  return rest.split(/[\s，,|｜·/]+/).filter(text => /\D/.test(text) && (!/[:：]$/.test(text) || !!factNamed(text)))
}

/** Some tell of schools and work below one heading, or none. What surely is the other one gets a section of its own. */
export function bySubject(part: Part): Part[] {
  const { topic: own, title, lines, isUntitled } = part
  if (own !== 'practice' && own !== 'education')
    return [part]
  let left = ''
  const topicOfEntry = (line: Line, next?: Line): SectionKey | undefined => {
    const names = namedAt(line, next)
    // "2016.11 国家奖学金"
    if (!names.length)
      return isUntitled && /^\d.*奖学金$/.test(line.text) ? 'cert' : undefined
    const isJob = names.some(isPost)
    // "荆门市工业学校 | 学生" and "抚顺煤炭工业学校学习"
    const isPupil = names.some(name => /(?:^|[:：])学生$|(?:[校学院中]|专业)(?:学习|读书|就读)$/.test(name))
    const isSchool = isPupil || names.some(looks.school)
    const isStudied = isPupil || names.some(name => degreeIn(name) !== undefined || looks.major(name))
    const { startTime, endTime } = periodIn(tabbed(line))!.period
    // Who was 学生会主席 before they left a school still was there.
    const isWork = isJob && !isSchool && !isStudied && startTime >= left
    left = isSchool ? endTime : left
    if (own === 'education')
      return isWork ? 'practice' : 'education'
    return isSchool && (isStudied || isUntitled) && !isJob ? 'education' : 'practice'
  }
  const made: Part[] = [{ ...part, lines: [] }]
  for (const [index, line] of lines.entries()) {
    const last = made.at(-1)!
    const topic = topicOfEntry(line, lines[index + 1]) ?? last.topic
    if (topic === last.topic)
      last.lines.push(line)
    else
      made.push({ topic, title: topic === own ? title : sections[topic as SectionKey].titles[0][0], lines: [line] })
  }
  return made.filter(part => part.lines.length || !lines.length)
}

import type { SectionKey } from '@domain/resumes/sections'
import type { Line } from '../document/line'
import type { Part } from './part'
import { sections } from '@domain/resumes/sections'
import { withTabs } from '../document/line'
import { periodIn } from '../words/dates'
import { degreeIn } from '../words/degrees'
import { entryFieldFor } from '../words/labels'
import { looksLike } from '../words/looksLike'

/** Whether a name can only mean a job. 服装设计 could also be a major. */
const isJobOnly = (name: string) => looksLike.role(name) && !looksLike.major(name) && !looksLike.school(name)

/**
 * The names in a line that has a period: 麦田公司 and 会计 in "2019-2022 麦田公司 会计". If the period stands alone, the name
 * may be in the next line. Lines without a period have none.
 */
export function namesBesideDates(line: Line, next?: Line): string[] {
  const { period, rest = '' } = periodIn(withTabs(line)) ?? {}
  if (!period?.startTime)
    return []
  if (!rest.trim() && next && (looksLike.company(next.text) || looksLike.school(next.text)))
    return [next.text]
  return rest.split(/[\s，,|｜·/]+/).filter(text => /\D/.test(text) && (!/[:：]$/.test(text) || !!entryFieldFor(text)))
}

/** Separates schools from jobs, if both are below the same heading, or below no heading. */
export function separateSchoolsFromWork(part: Part): Part[] {
  const { topic: partTopic, title, lines, isUntitled } = part
  if (partTopic !== 'practice' && partTopic !== 'education')
    return [part]
  let schoolEnd = ''
  const topicOfEntry = (line: Line, next?: Line): SectionKey | undefined => {
    const names = namesBesideDates(line, next)
    // A scholarship without a title: "2016.11 国家奖学金".
    if (!names.length)
      return isUntitled && /^\d.*奖学金$/.test(line.text) ? 'cert' : undefined
    const isJob = names.some(isJobOnly)
    // "荆门市工业学校 | 学生" and "抚顺煤炭工业学校学习" are schools.
    const isStudent = names.some(name => /(?:^|[:：])学生$|(?:[校学院中]|专业)(?:学习|读书|就读)$/.test(name))
    const isSchool = isStudent || names.some(looksLike.school)
    const isStudied = isStudent || names.some(name => degreeIn(name) !== undefined || looksLike.major(name))
    const { startTime, endTime } = periodIn(withTabs(line))!.period
    // Before the end of the time at a school, a role such as 学生会主席 belongs to that school.
    const isWork = isJob && !isSchool && !isStudied && startTime >= schoolEnd
    schoolEnd = isSchool ? endTime : schoolEnd
    if (partTopic === 'education')
      return isWork ? 'practice' : 'education'
    return isSchool && (isStudied || isUntitled) && !isJob ? 'education' : 'practice'
  }
  const parts: Part[] = [{ ...part, lines: [] }]
  for (const [index, line] of lines.entries()) {
    const last = parts.at(-1)!
    const topic = topicOfEntry(line, lines[index + 1]) ?? last.topic
    if (topic === last.topic) {
      last.lines.push(line)
    }
    else {
      parts.push({
        topic,
        title: topic === partTopic ? title : sections[topic as SectionKey].titles[0][0],
        lines: [line],
      })
    }
  }
  return parts.filter(part => part.lines.length || !lines.length)
}

import type { SectionKey } from '@domain/resumes/sections'
import type { Topic } from './headings'
import type { Line } from './line'
import { sections } from '@domain/resumes/sections'
import { periodIn } from './dates'
import { degreeIn, tabbed } from './entries'
import { isSection, topicOf } from './headings'
import { labelled } from './labels'
import { looks } from './looks'
import { tellsOfPerson } from './person'

/** A piece of a document below one heading. */
export interface Part { topic: Topic, title: string, lines: Line[] }

/** A section that begins beside its title: 教育背景 | 2019.09-2023.06 | 江南大学. */
function besideTitle({ cells: [title, ...cells], ...line }: Line): Part | undefined {
  const topic = cells.length && title.length <= 8 && !/学历|程度/.test(title) && !/^\d{1,2} ?年/.test(cells[0]) ? topicOf(title) : undefined
  return isSection(topic) ? { topic, title, lines: [{ ...line, cells, text: cells.join(' ') }] } : undefined
}

const isLonePeriod = (line?: Line) => !!line && periodIn(tabbed(line))?.rest.trim() === ''

/**
 * The looks that only headings have. A line with one of them is a heading, too, whatever its words.
 */
function looksOfHeadings(lines: Line[]) {
  const known = new Map<string, { headings: number, others: number }>()
  lines.forEach((line, index) => {
    if (!line.look)
      return
    const count = known.get(line.look) ?? { headings: 0, others: 0 }
    const isHeading = !line.isPoint && topicOf(line.text)
    known.set(line.look, { headings: count.headings + Number(!!isHeading), others: count.others + Number(!isHeading && (index > 3)) })
  })
  return new Set([...known].filter(([, { headings, others }]) => headings > 1 && others <= headings).map(([look]) => look))
}

/** A short line that looks like the headings and names neither a school, a job nor a time. */
const couldBeHeading = ({ text, cells, isPoint }: Line) => cells.length === 1 && !isPoint && text.length <= (/[\u4E00-\u9FFF]/.test(text) ? 12 : 40)
  && !/[\d，。；,;:：]/.test(text) && !looks.person(text) && !looks.school(text) && !looks.role(text) && !looks.major(text) && !looks.company(text) && degreeIn(text) === undefined

/** The document cut at its headings. What stands above the first one tells of the person. */
export function partsOf(lines: Line[], isMarked: boolean): Part[] {
  const parts: Part[] = [{ topic: 'basic', title: '', lines: [] }]
  const headings = isMarked ? new Set() : looksOfHeadings(lines)
  lines.forEach((line, index) => {
    const last = parts.at(-1)!
    const isText = isMarked ? line.part !== 'section' : line.isPoint && line.text.length > 12
    // Between its dates and its text, an entry may be called like a section.
    const isEntry = !isMarked && isSection(last.topic) && sections[last.topic].form === 'dated' && last.lines.length > 0 && !headings.has(line.look) && isLonePeriod(lines[index + 1])
    const isUnknown = isMarked || (headings.has(line.look) && parts.length > 1 && couldBeHeading(line))
    const topic = isText || isEntry ? undefined : topicOf(line.text) ?? (isUnknown ? 'custom' : undefined)
    const beside = isMarked || topic ? undefined : besideTitle(line)
    if (beside && beside.topic !== last.topic)
      parts.push(beside)
    else if (topic)
      parts.push({ topic, title: line.text.replace(/^[^\p{L}\d]*(?:[一二三四五六七八九十]+[、.．]\s*)?|(?<![\s】\]）):：])[\s】\]）):：]+$/gu, ''), lines: [] })
    else
      last.lines.push(line)
  })
  return isMarked ? parts : withoutHeadings(parts)
}

/** Dated lines above all headings tell of schools and work: some write no headings at all. */
function withoutHeadings([head, ...others]: Part[]): Part[] {
  const isDated = (line: Line) => {
    const period = periodIn(tabbed(line))
    return !!period?.period.startTime && /[^\s\d]/.test(period.rest) && !labelled(line.text)?.[0].match(/出生|生日/)
  }
  const first = head.lines.findIndex(isDated)
  if (first < 0)
    return [head, ...others]
  const made: Part[] = []
  for (const line of head.lines.slice(first)) {
    const topic: SectionKey = looks.school(tabbed(line)) && !looks.role(periodIn(tabbed(line))?.rest.trim() ?? '') ? 'education' : 'practice'
    if (isDated(line) && made.at(-1)?.topic !== topic)
      made.push({ topic, title: sections[topic].titles[0][0], lines: [line] })
    else
      made.at(-1)!.lines.push(line)
  }
  return [{ ...head, lines: head.lines.slice(0, first) }, ...made, ...others]
}

/** What tells how to reach somebody, and nothing else. */
const contacts = [
  /^(?:(?:联系)?(?:电话|手机号?码?|方式)|phone|mobile|tel)?\s*(?:[:：]\s*)?\+?[\d\s()-]{8,18}$/i,
  /^(?:电子)?(?:邮[箱件]|e-?mail)?(?:地址)?\s*(?:[:：]\s*)?[\w.+-]+@[\w-]+(?:\.[\w-]+)+$/i,
]
const tellsContact = (text: string) => contacts.some(contact => contact.test(text)) || tellsOfPerson(text)

/** Contacts stand anywhere: those below the last section are looked for, too. */
export function gatherContacts([head, ...others]: Part[]) {
  for (const part of others.filter(({ topic }) => isSection(topic))) {
    const found = part.lines.filter(({ cells }) => cells.length && cells.every(cell => cell.split(/ ?[|｜] ?/).every(tellsContact)))
    head.lines.push(...found)
    part.lines = part.lines.filter(line => !found.includes(line))
  }
}

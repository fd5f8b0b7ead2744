import type { SectionKey } from '@domain/resumes/sections'
import type { Topic } from './headings'
import type { Line } from './line'
import { sections } from '@domain/resumes/sections'
import { isLoneDate, isLonePeriod, periodIn } from './dates'
import { degreeIn } from './degrees'
import { tabbed } from './entries'
import { isNote } from './facts'
import { isSection, topicOf } from './headings'
import { factNamed, fieldNamed, fieldTold, labelled } from './labels'
import { looks } from './looks'
import { beginsByTitle } from './rows'

/** A piece of a document below one heading. */
export interface Part {
  topic: Topic
  title: string
  lines: Line[]
  /** The title is of its owner's making. */
  isOwn?: boolean
  /** Title and text share a line. */
  isLine?: boolean
}

/** A section that begins beside its title: 教育背景 | 2019.09-2023.06 | 江南大学, or 教育背景：2019.09-2023.06 江南大学. */
function besideTitle({ cells: [first, ...others], ...line }: Line): Part | undefined {
  const [label = '', value = ''] = (!line.isPoint && labelled(first)) || []
  // "项目：弹幕网关（2019.10-2020.12）" stands within a job.
  const isTitle = !/^(?:项目|projects?)$/i.test(label) && !!periodIn(value)?.period.startTime
  const [title, cells] = isTitle ? [label, [value, ...others]] : [first, others]
  return cells.length && beginsByTitle([title, ...cells])
    ? { topic: topicOf(title)!, title, lines: [{ ...line, cells, text: cells.join(' ') }] }
    : undefined
}

/** Without any headings, all that somebody did stands below what tells of them. */
const endsInLines: Topic[] = ['practice', 'schoolyard', 'basic']

/** "Certificates and Awards" are more than what a school has awarded. */
const ofSchool = /奖|荣|研究|^(?!.*certif).*(?:award|hono|scholar|research)/i

/**
 * "证书：低压电工证" below what somebody did last, and "特长：面点" below that. In other sections such a line tells of an
 * entry: which tools a project took, what was awarded at a school.
 */
function behindTitle(line: Line, { topic: last, isLine }: Pick<Part, 'topic' | 'isLine'>): Part | undefined {
  // "特长 面点", but not "英语教育 本科"
  const parted = degreeIn(line.text) === undefined ? /^([\u4E00-\u9FFF]{2,4}) ([^|].+)$/.exec(line.text)?.slice(1) : undefined
  const [title = '', value = ''] = labelled(line.text) ?? parted ?? []
  const isOfEntry = !isLine && (last === 'education'
    ? ofSchool.test(title)
    : last !== 'cert' && !endsInLines.includes(last))
  const topic = line.isPoint || value.length < 2 || isOfEntry ? undefined : topicOf(title)
  return topic && ['cert', 'skill', 'personal'].includes(topic)
    ? { topic, title, lines: [{ ...line, cells: [value], text: value }], isLine: true }
    : undefined
}

/** "主修课程：审计学" below "证书：初级会计师" still tells of the school above both. */
function schoolAbove(line: Line, parts: Part[]) {
  const above = parts.findLast(({ isLine }) => !isLine)
  const { isLine, topic } = parts.at(-1)!
  const isOfSchool = /课|[主辅选必]修|专业方向|论文|导师|course|thesis|major|minor/i.test(labelled(line.text)?.[0] ?? '') || isNote(line.text)
  return isLine && topic !== 'personal' && above?.topic === 'education' && isOfSchool ? above : undefined
}

/** "学历：高中" below somebody's last job tells of the person. */
function tellsDegree({ text }: Line) {
  const [label = '', value = ''] = fieldTold(text) ?? []
  return fieldNamed(label) === 'educationBackground' && !!value && !periodIn(value)
}

/** Whether a line below certificates tells of the person: "到岗时间：随时", and "性格开朗" below "证书：健康证". */
const isOther = ({ text }: Line, { isLine }: Part) =>
  (isLine || /^[\u4E00-\u9FFF]{2,6}[:：]./.test(text)) && !/[证奖级称誉]|资[格质]|比赛/.test(text)

/** "学历" above "大专", where each cell of a form has a line of its own. */
const isLabelAbove = ({ text }: Line, next?: Line) => fieldNamed(text) === 'educationBackground'
  && !!next && next.text.length < 8 && degreeIn(next.text) !== undefined

/** A short line that could be the title of a section: it names no person, school, job or time. */
const couldBeTitle = ({ text, cells, isPoint, sign }: Line) => cells.length === 1 && (!isPoint || !!sign)
  && text.length <= (/[\u4E00-\u9FFF]/.test(text) ? 12 : 40) && !/[\d，。；,;:：@]/.test(text)
  && ![looks.person, looks.school, looks.role, looks.major, looks.company, looks.city].some(look => look(text))
  && degreeIn(text) === undefined && !fieldTold(text)?.[1] && !labelled(text)?.[1]

/** 注册情况, 主要工程业绩, but not the 主要业绩 of a job */
const isOwnTitle = (text: string) => /^[\u4E00-\u9FFF]{2,6}(?:经历|情况|业绩|成果)$/.test(text) && !factNamed(text)

/** How a line looks, with the sign before it. */
const lookOf = ({ look = '', sign = '' }: Line) => look + sign

/** The looks that only titles have. What looks like one is one, too, whatever its words. */
function looksOfTitles(lines: Line[]) {
  const byLook = new Map<string, Line[]>()
  // The first line tells who it is about, in letters of its own.
  for (const line of lines.slice(1)) {
    if (lookOf(line))
      byLook.set(lookOf(line), [...byLook.get(lookOf(line)) ?? [], line])
  }
  return new Set([...byLook]
    .filter(([, own]) => own.length > 1 && own.length < lines.length / 2 && own.some(({ text }) => topicOf(text)))
    .filter(([, own]) => own.filter(line => topicOf(line.text) || couldBeTitle(line)).length > own.length * 0.7)
    .map(([look]) => look))
}

/** "会做川菜，有健康证" below jobs of one line each says more of the person, not of the last job. */
const tellsPerson = (line: Line, { topic, lines }: Part) => topic === 'practice' && lines.length > 1
  && /^(?:[我会能有想找]|本人|希望|要求|擅长|身体|性格|退[伍役])/.test(line.text)
  && lines.every(line => periodIn(tabbed(line)))

/** Where each entry begins with a title above its dates, a title may be called like a section. */
const namesEntry = ({ topic, lines }: Part, next?: Line) => isSection(topic) && sections[topic].form === 'dated'
  && !!next && isLonePeriod(tabbed(next))
  && lines.slice(1).some(line => isLonePeriod(tabbed(line))) && !isLoneDate(tabbed(lines[0]))

/** Whether an entry has just begun, with its dates beside its title or above it. */
const endsInTitle = ({ lines }: Part) => lines.slice(-1).some(line => periodIn(tabbed(line)))
  || lines.slice(-2, -1).some(line => isLonePeriod(tabbed(line)))

const withoutSigns = (title: string) => title
  .replace(/(?<=[\u4E00-\u9FFF]{2})[（(][^（()）]*[）)]$/, '')
  .replace(/(?<=[\u4E00-\u9FFF]) (?=[\u4E00-\u9FFF])/g, '')
  .replace(/^[^\p{L}\d]*(?:[一二三四五六七八九十]+[、.．]\s*)?|(?<![\s\p{Pe}\p{Pd}:：])[\s\p{Pe}\p{Pd}:：]+$/gu, '')

/** The parts of a document that says which lines are titles. */
function markedParts(lines: Line[]): Part[] {
  const parts: Part[] = [{ topic: 'basic', title: '', lines: [] }]
  for (const line of lines) {
    const topic = line.part === 'section' ? topicOf(line.text) : undefined
    if (line.part === 'section')
      parts.push({ topic: topic ?? 'custom', title: withoutSigns(line.text), lines: [], isOwn: !topic })
    else
      parts.at(-1)!.lines.push(line)
  }
  return parts
}

/** The document cut at its headings. What stands above the first one tells of the person. */
export function partsOf(lines: Line[]): Part[] {
  if (lines.some(({ part }) => part === 'section'))
    return markedParts(lines)
  const parts: Part[] = [{ topic: 'basic', title: '', lines: [] }]
  const titles = looksOfTitles(lines)
  const lastDated = lines.findLastIndex(line => periodIn(tabbed(line)) && !behindTitle(line, { topic: 'practice' }) && !besideTitle(line))
  for (const [index, line] of lines.entries()) {
    const last = parts.at(-1)!
    const isLike = titles.has(lookOf(line))
    // "个人履历" above the name stands for the whole document.
    const isTitle = !index && !!lines[1] && fieldNamed(labelled(lines[1].text)?.[0] ?? '') === 'name'
    const isText = isTitle || (last.topic === 'basic' && isLabelAbove(line, lines[index + 1]))
      || (line.isPoint && line.text.length > 12) || (!isLike && namesEntry(last, lines[index + 1]))
    const named = isText ? undefined : topicOf(line.text, isLike)
    // "毕业设计" between the title of a project and its points tells what it was.
    const isKind = named === last.topic && endsInTitle(last) && !last.lines.at(-1)!.isPoint && lines[index + 1]?.isPoint
    const topic = isKind ? undefined : named
    const isOwn = !isText && !topic && index > 0 && (isLike || isOwnTitle(line.text)) && couldBeTitle(line)
    const isBelow = index > lastDated && (last.topic !== 'basic' || lastDated > 0)
    const beside = besideTitle(line) ?? (isBelow ? behindTitle(line, last) : undefined)
    if (topic || isOwn)
      parts.push({ topic: topic ?? 'custom', title: withoutSigns(line.text), lines: [], isOwn })
    else if (isBelow && last.topic !== 'education' && tellsDegree(line))
      parts[0].lines.push(line)
    else if (beside && beside.topic !== last.topic)
      parts.push(beside)
    // "服役情况：2013年…" and below that "工作情况：2018年…"
    else if (beside && !beside.isLine)
      last.lines.push(...beside.lines)
    else if (isBelow && tellsPerson(line, last))
      parts.push({ topic: 'personal', title: sections.personal.titles[0][0], lines: [line], isLine: true })
    else if (isBelow && last.topic === 'cert' && isOther(line, last) && !schoolAbove(line, parts))
      parts[0].lines.push(line)
    else
      (schoolAbove(line, parts) ?? last).lines.push(line)
  }
  return withoutHeadings(parts).flatMap(bySubject)
}

/** What a line names beside its dates. */
const namedIn = (line: Line) => (periodIn(tabbed(line))?.rest ?? '')
  .split(/[\s，,|｜·/]+/)
  .filter(text => /\D/.test(text) && (!/[:：]$/.test(text) || !!factNamed(text)))
const isDated = (line: Line) => !!periodIn(tabbed(line))?.period.startTime && namedIn(line).length > 0

/** 服装设计 is studied, too. */
const isPost = (name: string) => looks.role(name) && !looks.major(name)

/** Some tell of schools and work below one heading. What surely is the other one gets a section of its own. */
function bySubject(part: Part): Part[] {
  const dated = part.lines.filter(line => periodIn(tabbed(line))?.period.startTime)
  if ((part.topic !== 'practice' && part.topic !== 'education') || !dated.every(isDated))
    return [part]
  let left = ''
  const topicOfEntry = (line: Line): Topic => {
    const names = namedIn(line)
    const isJob = names.some(isPost)
    // "荆门市工业学校 | 学生" and "抚顺煤炭工业学校学习"
    const isPupil = names.some(name => /^学生$|[校学院中](?:学习|读书|就读)$/.test(name))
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
function withoutHeadings([head, ...others]: Part[]): Part[] {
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

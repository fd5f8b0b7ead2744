import type { Topic } from './headings'
import type { Line } from './line'
import type { Part } from './subjects'
import { sections } from '@domain/resumes/sections'
import { areCertificates } from './certificates'
import { isLoneDate, isLonePeriod, periodIn } from './dates'
import { degreeIn } from './degrees'
import { tabbed } from './entries'
import { isNote } from './facts'
import { isSection, topicOf } from './headings'
import { factNamed, fieldNamed, fieldTold, labelled } from './labels'
import { isChinese, looks } from './looks'
import { beginsByTitle } from './rows'
import { bySubject, namedAt, tellsDegree, tellsPerson } from './subjects'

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
  const parted = degreeIn(line.text) === undefined ? /^(?:(证[件书])有 ?|([\u4E00-\u9FFF]{2,4}) )([^|].+)$/.exec(line.text)?.slice(1).filter(Boolean) : undefined
  const [title = '', value = ''] = areCertificates(line.text) ? ['证书', line.text] : labelled(line.text) ?? parted ?? []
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

/** Whether a line below certificates tells of the person: "到岗时间：随时", and "人老实，不喝酒，能加班". */
const isOther = ({ text }: Line, { isLine }: Part) =>
  (isLine || /^[\u4E00-\u9FFF]{2,6}(?:[:：]|，.+，)./.test(text)) && !/[证奖级称誉]|资[格质]|比赛/.test(text)

/** "学历" above "大专", where each cell of a form has a line of its own. */
const isLabelAbove = ({ text }: Line, next?: Line) => fieldNamed(text) === 'educationBackground'
  && !!next && next.text.length < 8 && degreeIn(next.text) !== undefined

/** A short line that could be the title of a section: it names no person, school, job or time. */
const couldBeTitle = ({ text, cells, isPoint, sign }: Line) => cells.length === 1 && (!isPoint || !!sign)
  && text.length <= (isChinese(text) ? 12 : 40) && !/[\d，。；,;:：@]/.test(text)
  && ![looks.person, looks.school, looks.role, looks.major, looks.company, looks.city].some(look => look(text))
  && degreeIn(text) === undefined && !fieldTold(text)?.[1] && !labelled(text)?.[1]

/** 注册情况, 主要工程业绩, but not the 主要业绩 of a job */
const isOwnTitle = (text: string) => /^[\u4E00-\u9FFF]{2,6}(?:经历|情况|业绩|成果)$/.test(text) && !factNamed(text)

/** "Kitchen Experience" above a job, not what a job says of "Customer Experience" */
const namesWork = ([{ text }, ...below]: Line[]) =>
  /^(?:[a-z&]+ ){1,3}experience$/i.test(text) && below.some(line => periodIn(tabbed(line)))

/** How a line looks, with the sign before it. Each title may have a picture of its own. */
const lookOf = ({ look = '', sign = '' }: Line) => look + sign.replace(/\p{Co}/u, '')

/** The looks of titles, by those that are known. What looks like one is one, too, whatever its words. */
function looksOfTitles(lines: Line[]) {
  const known = new Map<string, number>()
  // What stands above the first title tells who it is about, in letters of its own.
  const below = lines.slice(Math.max(lines.findIndex(({ text }, index) => index && topicOf(text)), 1))
  for (const line of below) {
    if (lookOf(line) && topicOf(line.text))
      known.set(lookOf(line), (known.get(lookOf(line)) ?? 0) + 1)
  }
  const most = Math.max(...known.values())
  // Names of entries may look the same.
  const isOfTitles = (look: string) => {
    const own = below.filter(line => lookOf(line) === look)
    return own.length < lines.length / 2
      && own.filter(line => topicOf(line.text) || couldBeTitle(line)).length > own.length * 0.7
  }
  return new Set([...known.keys()].filter(look => known.get(look)! >= Math.max(most / 2, 2) && isOfTitles(look)))
}

/** Where each entry begins with a title above its dates, one may be called like its section: 毕业设计 among projects. */
const namesEntry = ({ topic, lines }: Part, { text }: Line, next?: Line) => isSection(topic) && sections[topic].form === 'dated'
  && topicOf(text) === topic && !text.includes('经历') && !!next && isLonePeriod(tabbed(next))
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
      parts.push({ topic: topic ?? 'custom', title: withoutSigns(line.text), lines: [], isOwn: !topic, isMarked: true })
    else
      parts.at(-1)!.lines.push(line)
  }
  return parts
}

/** Whether work or a school begins without a title: with dates, or with the employer's name above them. */
const beginsUntitled = ([line, next, other]: Line[]) => namedAt(line, next).length > 0
  || (!!next && /^(?:工作单位|公司名称)/.test(line.text) && namedAt(next, other).length > 0)

/** The document cut at its headings. What stands above the first one tells of the person. */
export function partsOf(lines: Line[]): Part[] {
  if (lines.some(({ part }) => part === 'section'))
    return markedParts(lines)
  const parts: Part[] = [{ topic: 'basic', title: '', lines: [] }]
  const titles = looksOfTitles(lines)
  const lastDated = lines.findLastIndex(line => periodIn(tabbed(line)))
  for (const [index, line] of lines.entries()) {
    const last = parts.at(-1)!
    // "家庭情况：妻子务农"
    const [label = '', value] = labelled(line.text) ?? []
    if (value && topicOf(label) === 'none')
      continue
    const isLike = titles.has(lookOf(line))
    // "个人履历" above the name stands for the whole document.
    const isTitle = !index && !!lines[1] && fieldNamed(labelled(lines[1].text)?.[0] ?? '') === 'name'
    const isText = isTitle || (last.topic === 'basic' && isLabelAbove(line, lines[index + 1]))
      // "软件" may stand above some of the skills.
      || (titles.size && !isLike && last.topic === 'skill' && topicOf(line.text) === 'skill')
      // 活动组织 is a skill, too.
      || (!isLike && last.topic === 'skill' && !!last.lines.length && line.text.endsWith('组织')
        && !!topicOf(lines[index + 1]?.text ?? ''))
      || (!isLike && namesEntry(last, line, lines[index + 1]))
    const named = isText ? undefined : topicOf(line.text, isLike) ?? (namesWork(lines.slice(index, index + 3)) ? 'practice' : undefined)
    // "毕业设计" between the title of a project and its points tells what it was.
    const isKind = named === last.topic && endsInTitle(last) && !last.lines.at(-1)!.isPoint && lines[index + 1]?.isPoint
    const topic = isKind ? undefined : named
    // Where titles have looks of their own, "经营情况" is the end of a sentence.
    const looksOwn = isLike || (!titles.size && isOwnTitle(line.text))
    const isOwn = !isText && !topic && index > 0 && looksOwn && couldBeTitle(line)
    const isBelow = index > lastDated
    const isAbout = isBelow && last.topic === 'cert' && isOther(line, last) && !schoolAbove(line, parts)
    const beside = besideTitle(line) ?? (isBelow ? behindTitle(line, last) : undefined)
    const isUntitled = parts.length === 1 && !topic && !beside && beginsUntitled(lines.slice(index, index + 3))
    if (isUntitled)
      parts.push({ topic: 'practice', title: sections.practice.titles[0][0], lines: [line], isUntitled })
    else if (topic || isOwn)
      parts.push({ topic: topic ?? 'custom', title: withoutSigns(line.text), lines: [], isOwn })
    else if (isBelow && last.topic !== 'education' && tellsDegree(line))
      parts[0].lines.push(line)
    else if (beside && beside.topic !== last.topic)
      parts.push(beside)
    // "服役情况：2013年…" and below that "工作情况：2018年…"
    else if (beside && !beside.isLine)
      last.lines.push(...beside.lines)
    else if (isBelow && (tellsPerson(line, last) || (isAbout && line.text.includes('，'))))
      parts.push({ topic: 'personal', title: sections.personal.titles[0][0], lines: [line], isLine: true })
    else if (isAbout)
      parts[0].lines.push(line)
    else
      (schoolAbove(line, parts) ?? last).lines.push(line)
  }
  return parts.flatMap(bySubject)
}

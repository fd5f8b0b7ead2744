import type { Line } from '../document/line'
import type { PartTopic } from '../words/headings'
import type { Part } from './part'
import { beginsWithTitle } from '../document/tableRows'
import { areCertificates } from '../entries/certificates'
import { periodIn } from '../words/dates'
import { degreeIn } from '../words/degrees'
import { topicOf } from '../words/headings'
import { labelAndValue } from '../words/labels'

/** A section that begins beside its title: 教育背景 | 2019.09-2023.06 | 江南大学, or 教育背景：2019.09-2023.06 江南大学. */
export function sectionBesideTitle({ cells: [first, ...others], ...line }: Line): Part | undefined {
  const [label = '', value = ''] = (!line.isPoint && labelAndValue(first)) || []
  // "项目：弹幕网关（2019.10-2020.12）" belongs to a job.
  const isTitle = !/^(?:项目|projects?)$/i.test(label) && !!periodIn(value)?.period.startTime
  const [title, cells] = isTitle ? [label, [value, ...others]] : [first, others]
  return cells.length && beginsWithTitle([title, ...cells])
    ? { topic: topicOf(title)!, title, lines: [{ ...line, cells, text: cells.join(' ') }] }
    : undefined
}

/** Sections that a line such as "证书：低压电工证" can follow. Without headings, all jobs are part of `basic`. */
const beforeOneLineSections: PartTopic[] = ['practice', 'schoolyard', 'basic']

/** Titles that belong to the school above them, such as "Awards". "Certificates and Awards" is a section of its own. */
const schoolAwards = /奖|荣|研究|^(?!.*certif).*(?:award|hono|scholar|research)/i

/** Splits a title from its text at a space: "特长 面点", "证书 电工证". But "英语教育 本科" is a school. */
const splitAtSpace = (text: string) => degreeIn(text) === undefined
  ? /^(?:(证[件书])有 ?|([\u4E00-\u9FFF]{2,4}) )([^|].+)$/.exec(text)?.slice(1).filter(Boolean)
  : undefined

/**
 * A section of a single line, such as "证书：低压电工证" after the last job, and "特长：面点" after that. In other sections,
 * such a line belongs to an entry: the tools of a project, or the awards of a school.
 */
export function oneLineSection(line: Line, previous: Part): Part | undefined {
  const [title = '', value = ''] = areCertificates(line.text)
    ? ['证书', line.text]
    : labelAndValue(line.text) ?? splitAtSpace(line.text) ?? []
  const isOfEntry = !previous.isOneLine && (previous.topic === 'education'
    ? schoolAwards.test(title)
    : previous.topic !== 'cert' && !beforeOneLineSections.includes(previous.topic))
  const topic = line.isPoint || value.length < 2 || isOfEntry ? undefined : topicOf(title)
  return topic && ['cert', 'skill', 'personal'].includes(topic)
    ? { topic, title, lines: [{ ...line, cells: [value], text: value }], isOneLine: true }
    : undefined
}

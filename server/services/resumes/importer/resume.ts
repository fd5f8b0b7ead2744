import type { Lang, SectionItem } from '@domain/records'
import type { SectionKey } from '@domain/resumes/sections'
import type { Source } from '../resumes'
import type { Topic } from './headings'
import type { Line } from './line'
import { extname } from 'node:path'
import { sectionKeys, sections, titleLimit } from '@domain/resumes/sections'
import { Refusal } from '../../../refusals'
import { certificatesOf, entriesOf, richText } from './entries'
import { guessTopic, topicOf } from './headings'
import { linesOf } from './lines'
import { markedEntries } from './marked'
import { personalFacts, personIn, schoolIn } from './person'
import { checkSize } from './size'

interface Part { topic: Topic, title: string, lines: Line[] }

/** A section that begins beside its title: 教育背景 | 2019.09-2023.06 | 江南大学. */
function besideTitle({ cells: [title, ...cells], ...line }: Line): Part | undefined {
  const topic = cells.length && title.length <= 8 && !/学历|程度/.test(title) ? topicOf(title) : undefined
  return topic && topic !== 'basic' ? { topic, title, lines: [{ ...line, cells, text: cells.join(' ') }] } : undefined
}

/** The document cut at its headings. What stands above the first one tells of the person. */
function partsOf(lines: Line[], isMarked: boolean): Part[] {
  const parts: Part[] = [{ topic: 'basic', title: '', lines: [] }]
  for (const line of lines) {
    const isText = isMarked ? line.part !== 'section' : line.isPoint && line.text.length > 12
    const topic = isText ? undefined : topicOf(line.text) ?? (isMarked ? 'custom' : undefined)
    const beside = isMarked || topic ? undefined : besideTitle(line)
    if (beside && beside.topic !== parts.at(-1)!.topic)
      parts.push(beside)
    else if (topic)
      parts.push({ topic, title: line.text.replace(/^[^\p{L}\d]*(?:[一二三四五六七八九十]+[、.．]\s*)?|(?<![\s】\]）):：])[\s】\]）):：]+$/gu, ''), lines: [] })
    else
      parts.at(-1)!.lines.push(line)
  }
  return parts
}

/** What tells how to reach somebody, or where they live, and nothing else. */
const contacts = [
  /^(?:(?:联系)?(?:电话|手机号?码?|方式)|phone|mobile|tel)?\s*(?:[:：]\s*)?\+?[\d\s()-]{8,18}$/i,
  /^(?:电子)?(?:邮[箱件]|e-?mail)?(?:地址)?\s*(?:[:：]\s*)?[\w.+-]+@[\w-]+(?:\.[\w-]+)+$/i,
  ...personalFacts,
]

/** Contacts stand anywhere: those that the head lacks are looked for below the last section, too. */
function gatherContacts([head, ...others]: Part[]) {
  const isMissing = (contact: RegExp) => !head.lines.some(({ cells }) => cells.some(cell => contact.test(cell)))
  for (const part of others.filter(({ topic }) => topic !== 'basic')) {
    const found = part.lines.filter(({ cells }) => cells.length && cells.every(cell => cell.split(/ ?[|｜] ?/).every(text => contacts.some(contact => contact.test(text) && isMissing(contact)))))
    head.lines.push(...found)
    part.lines = part.lines.filter(line => !found.includes(line))
  }
}

function itemsOf(section: SectionKey, lines: Line[]): Partial<SectionItem>[] {
  const marked = markedEntries(section, lines)
  if (marked)
    return marked
  if (section === 'cert')
    return certificatesOf(lines)
  return sections[section].form === 'dated' ? entriesOf(section, lines) : [{ description: richText(lines) }]
}

/** Reads a resume out of a Word document, a PDF or a plain text. */
export async function readResume(bytes: Buffer, name: string): Promise<Source & { lang: Lang }> {
  const type = extname(name).toLowerCase()
  await checkSize(bytes, type)
  const lines = await linesOf(bytes, type)
  const isMarked = lines.some(({ part }) => part === 'section')
  const parts = partsOf(lines, isMarked)
  gatherContacts(parts)
  const text = lines.map(line => line.text).join('')
  const lang: Lang = (text.match(/[\u4E00-\u9FFF]/g) ?? []).length < text.length * 0.05 ? 1 : 0

  const info: Source['info'] = {}
  const shown: Source['sort'] = []
  for (const { topic: found, title, lines } of parts) {
    if (found === 'basic' || !lines.length)
      continue
    const meant = isMarked && found === 'custom' ? guessTopic(title, lines) : found
    // A document that names its sections keeps them apart.
    const topic = isMarked && info[meant as SectionKey] ? 'custom' : meant as SectionKey
    const items = itemsOf(topic, lines)
    if (topic === 'custom') {
      // Each of them has entries of its own.
      const id = shown.length + 1
      shown.push({ id, resumeModule: topic, customModuleName: title.slice(0, titleLimit(lang)), delFlag: 1 })
      info.custom = [...info.custom ?? [], ...items.map(item => ({ ...item, customModuleId: id }))]
      continue
    }
    // The same section may be told in two places.
    if (!info[topic])
      shown.push({ resumeModule: topic, customModuleName: title.slice(0, titleLimit(lang)), delFlag: 1 })
    info[topic] = sections[topic].form === 'text' && info[topic]
      ? [{ description: `${info[topic][0].description}${items[0].description}` }]
      : [...info[topic] ?? [], ...items]
  }

  const top = parts.filter(({ topic }) => topic === 'basic').flatMap(part => part.lines)
  const basic = personIn(top, name.replace(/\.\w+$/, ''))
  const school = schoolIn(top)
  if (school && !info.education) {
    info.education = [school]
    shown.unshift({ resumeModule: 'education', customModuleName: sections.education.titles[lang][0], delFlag: 1 })
  }
  // Sentences without a heading are a summary, or a whole resume without any.
  const sentences = top.filter(({ text, isPoint }) => (isPoint || text.length > 30) && !/^.{1,8}[:：]|@|\d{11}/.test(text))
  if (sentences.length && !info.personal) {
    info.personal = [{ description: richText(sentences) }]
    shown.push({ resumeModule: 'personal', customModuleName: sections.personal.titles[lang][0], delFlag: 1 })
  }
  if (!shown.length && !basic.phone && !basic.email)
    throw new Refusal('简历解析出错,请上传其他简历稍后再试!')
  const others = sectionKeys
    .filter(key => !info[key])
    .map(key => ({ resumeModule: key, customModuleName: sections[key].titles[lang][0], delFlag: 0 as const }))
  return { lang, basic, info, sort: [...shown, ...others] }
}

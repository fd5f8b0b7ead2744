import type { Lang, SectionItem } from '@domain/records'
import type { SectionKey } from '@domain/resumes/sections'
import type { Source } from '../resumes'
import type { Line } from './line'
import { extname } from 'node:path'
import { sectionKeys, sections, titleLimit } from '@domain/resumes/sections'
import { Refusal } from '../../../refusals'
import { certificatesOf } from './certificates'
import { gatherContacts } from './contacts'
import { entriesOf, richText } from './entries'
import { guessTopic, isSection } from './headings'
import { line } from './line'
import { linesOf } from './lines'
import { looks } from './looks'
import { markedEntries } from './marked'
import { partsOf } from './parts'
import { personIn } from './person'
import { checkSize } from './size'

function itemsOf(section: SectionKey, lines: Line[]): Partial<SectionItem>[] {
  const marked = markedEntries(section, lines)
  if (marked)
    return marked
  if (section === 'cert')
    return certificatesOf(lines)
  return sections[section].form === 'dated' ? entriesOf(section, lines) : [{ description: richText(lines) }]
}

/** "工作经历 WORK EXPERIENCE" would lose its end. */
function titleOf(written: string, lang: Lang) {
  const title = written.replace(/^[^\p{L}\p{N}]+/u, '')
  const [chinese] = title.split(/[\w|/·]/)
  return ((title.length > titleLimit(lang) && chinese.trim()) || title).slice(0, titleLimit(lang))
}

const bare = (text: string) => text.replace(/<[^<>]+>|[^\p{L}\p{N}]/gu, '').toLowerCase()

/** Reads a resume out of a Word document, a PDF or a plain text. */
export async function readResume(bytes: Buffer, name: string): Promise<Source & { lang: Lang }> {
  const type = extname(name).toLowerCase()
  await checkSize(bytes, type)
  const lines = await linesOf(bytes, type)
  const isMarked = lines.some(({ part }) => part === 'section')
  const parts = partsOf(lines)
  gatherContacts(parts)
  const text = lines.map(line => line.text).join('')
  const lang: Lang = (text.match(/[\u4E00-\u9FFF]/g) ?? []).length < text.length * 0.05 ? 1 : 0

  const info: Source['info'] = {}
  const shown: Source['sort'] = []
  for (const { topic: found, title, lines, isOwn } of parts) {
    if (!isSection(found) || !lines.length)
      continue
    const meant = isOwn || (isMarked && found === 'custom') ? guessTopic(title, lines) : found
    // Whoever names their sections themselves keeps them apart.
    const first = (isMarked || isOwn) && info[meant] ? 'custom' : meant
    const read = itemsOf(first, lines)
    // 教学成绩 below 工作经历 names no other job.
    const isText = first === 'practice' && !!info.practice && read.every(({ companyName, jobName }) => !companyName && !jobName)
    const topic = isText ? 'custom' : first
    const items = isText ? itemsOf(topic, lines) : read
    if (topic === 'custom') {
      // Each of them has entries of its own.
      const id = shown.length + 1
      shown.push({ id, resumeModule: topic, customModuleName: titleOf(title, lang), delFlag: 1 })
      info.custom = [...info.custom ?? [], ...items.map(item => ({ ...item, customModuleId: id }))]
      continue
    }
    // The same section may be told in two places, and bears both their titles.
    const above = shown.find(({ resumeModule }) => resumeModule === topic)
    const own = titleOf(title, lang)
    if (!above)
      shown.push({ resumeModule: topic, customModuleName: own, delFlag: 1 })
    else if (!above.customModuleName.includes(own))
      above.customModuleName = titleOf(`${above.customModuleName}${lang ? ' / ' : '、'}${own}`, lang)
    info[topic] = sections[topic].form === 'text' && info[topic]
      ? [{ description: `${info[topic][0].description}${items[0].description}` }]
      : [...info[topic] ?? [], ...items]
  }

  const linesAbout = (about: 'basic' | 'wish') => parts.filter(({ topic }) => topic === about).flatMap(part => part.lines)
  const { basic, school, schoolTexts, left } = personIn(linesAbout('basic'), linesAbout('wish'), name.replace(/\.\w+$/, ''))
  // "卢宇航，男，…" begins what stands below 个人简介.
  const [first] = parts[1]?.lines[0]?.text.split(/[，,]/) ?? []
  if (!basic.name && first && looks.person(first))
    basic.name = first
  const isOnlySchool = school && !info.education
  // 在职教育 at another school than those told below
  const isOther = !!school?.schoolName && !!info.education?.length
    && !info.education.some(({ schoolName: name = '' }) => !name || name.includes(school.schoolName!) || school.schoolName!.includes(name))
  if (isOther)
    info.education = [...info.education!, school]
  const degree = school?.educationBackground
  // "最高学历：大专" among the personal details, and below them a school without it.
  if (degree && info.education?.every(({ educationBackground }) => educationBackground === undefined)) {
    const endOf = ({ endTime = '', ifNow }: Partial<SectionItem>) => ifNow ? '9999' : endTime
    const [latest] = info.education.toSorted((a, b) => endOf(b).localeCompare(endOf(a)))
    const isCollege = /大学|学院/.test(latest.schoolName ?? '')
    if (isCollege === (Number(degree) > 2))
      latest.educationBackground = degree
  }
  if (school?.specialtyName && info.education?.length === 1 && [undefined, '', info.education[0].schoolName].includes(school.schoolName))
    info.education[0].specialtyName ||= school.specialtyName
  if (isOnlySchool) {
    info.education = [school]
    shown.unshift({ resumeModule: 'education', customModuleName: sections.education.titles[lang][0], delFlag: 1 })
  }
  // "职称：工程师"
  const isRank = (text: string) => /^(?:[专技职执]业?技?术?(?:职称|职务|资格)|职称|技术等级)[:：]/.test(text)
  const ranks = left.filter(isRank).map(text => text.replace(/^.*?[:：]/, '')).filter(text => !JSON.stringify(info.cert ?? '').includes(text))
  if (ranks.length) {
    if (!info.cert)
      shown.push({ resumeModule: 'cert', customModuleName: sections.cert.titles[lang][0], delFlag: 1 })
    info.cert = [...info.cert ?? [], ...certificatesOf(ranks.map(text => line([text])))]
  }
  // What no field takes is part of the summary, unless it stands elsewhere already.
  const written = JSON.stringify([basic, info])
  const words = new Set(written.replace(/<[^<>]+>/g, ' ').split(/[^\p{L}\p{N}]+/u).map(bare))
  // 安检 isn't told by a job as 安检员.
  const isTold = (text: string) => text.length < 6 ? words.has(text) : bare(written).includes(text)
  const empty = parts.filter(({ isOwn, lines }) => isOwn && !lines.length).map(({ title }) => title)
  const schools = isOnlySchool || isOther ? [] : schoolTexts
  const summary = [...new Set([...schools, ...left.filter(text => !isRank(text)), ...empty])]
    .filter(text => !isTold(bare(text.replace(/^[^:：]{1,12}[:：]/, ''))))
  if (summary.length) {
    if (!info.personal)
      shown.push({ resumeModule: 'personal', customModuleName: sections.personal.titles[lang][0], delFlag: 1 })
    const description = richText(summary.map(text => ({ text, cells: [text], isPoint: false })))
    info.personal = [{ description: `${info.personal?.[0].description ?? ''}${description}` }]
  }
  if (!shown.length && !basic.phone && !basic.email)
    throw new Refusal('简历解析出错,请上传其他简历稍后再试!')
  const others = sectionKeys
    .filter(key => !info[key])
    .map(key => ({ resumeModule: key, customModuleName: sections[key].titles[lang][0], delFlag: 0 as const }))
  return { lang, basic, info, sort: [...shown, ...others] }
}

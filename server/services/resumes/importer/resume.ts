import type { Lang, SectionItem } from '@domain/records'
import type { SectionKey } from '@domain/resumes/sections'
import type { Source } from '../resumes'
import type { Line } from './line'
import type { Person } from './person'
import type { Part } from './subjects'
import { extname } from 'node:path'
import { isSideJob } from '@domain/resumes/besideWork'
import { endOf } from '@domain/resumes/newestFirst'
import { sectionKeys, sections, titleLimit } from '@domain/resumes/sections'
import { Refusal } from '../../../refusals'
import { placeHidden } from '../resumes'
import { certificatesOf } from './certificates'
import { gatherContacts } from './contacts'
import { entriesOf, htmlOf } from './entries'
import { guessTopic, isSection } from './headings'
import { line } from './line'
import { linesOf } from './lines'
import { looks } from './looks'
import { markedEntries } from './marked'
import { partsOf } from './parts'
import { personIn } from './person'
import { checkSize } from './size'

type Resume = Source & { lang: Lang }

/** A section under the name that the app gives it. */
const titled = (key: SectionKey, lang: Lang, delFlag: 0 | 1 = 1) =>
  ({ resumeModule: key, customModuleName: sections[key].titles[lang][0], delFlag })

/**
 * Reads a resume out of a Word document, a PDF or a plain text: first its lines as a reader sees them (`lines`), then
 * which of them stand below one heading (`parts`). Each part tells of the person (`person`) or has the entries of a
 * section (`entries`, or `marked` where the document itself says what is what). The tables beside this file hold the
 * words by which all that is known. A file that was read wrongly is kept in `samples`, so that it stays mended.
 */
export async function readResume(bytes: Buffer, name: string): Promise<Resume> {
  const type = extname(name).toLowerCase()
  await checkSize(bytes, type)
  const lines = await linesOf(bytes, type)
  const parts = partsOf(lines)
  gatherContacts(parts)

  const resume: Resume = { lang: langOf(lines), basic: {}, info: {}, sort: [] }
  parts.forEach(part => addSection(resume, part))
  const person = personOf(parts, name.replace(/\.\w+$/, ''))
  resume.basic = person.basic
  const schoolTexts = addSchool(resume, person)
  const others = addRanks(resume, person.left)
  const emptyTitles = parts.filter(({ isOwn, lines }) => isOwn && !lines.length).map(({ title }) => title)
  addToSummary(resume, [...schoolTexts, ...others, ...emptyTitles])

  if (!resume.sort.length && !resume.basic.phone && !resume.basic.email)
    throw new Refusal('简历解析出错,请上传其他简历稍后再试!')
  nameWork(resume, lines)
  const hidden = sectionKeys.filter(key => !resume.info[key]).map(key => titled(key, resume.lang, 0))
  resume.sort = placeHidden([...resume.sort, ...hidden])
  return resume
}

/** Jobs without a heading may be anybody's, but whoever has worked for more than five years is no intern. */
function nameWork({ info: { practice = [] }, sort }: Resume, lines: Line[]) {
  const [given, ofWork] = sections.practice.titles[0]
  const row = sort.find(({ customModuleName }) => customModuleName === given)
  const hasWorked = practice.some(({ startTime, jobName }) =>
    Number.parseInt(startTime ?? '') < new Date().getFullYear() - 5 && !isSideJob(jobName))
  if (row && hasWorked && !lines.some(({ text }) => text.includes(given)))
    row.customModuleName = ofWork
}

function langOf(lines: Line[]): Lang {
  const text = lines.map(line => line.text).join('')
  return (text.match(/[\u4E00-\u9FFF]/g) ?? []).length < text.length * 0.05 ? 1 : 0
}

function itemsOf(section: SectionKey, lines: Line[]): Partial<SectionItem>[] {
  const marked = markedEntries(section, lines)
  if (marked)
    return marked
  if (section === 'cert')
    return certificatesOf(lines)
  return sections[section].form === 'dated' ? entriesOf(section, lines) : [{ description: htmlOf(lines) }]
}

/** "工作经历 WORK EXPERIENCE" would lose its end. */
function titleOf(written: string, lang: Lang) {
  const title = written.replace(/^[^\p{L}\p{N}]+/u, '')
  const [chinese] = title.split(/[\w|/·]/)
  return ((title.length > titleLimit(lang) && chinese.trim()) || title).slice(0, titleLimit(lang))
}

/** Takes what stands below a heading into its section. */
function addSection({ lang, info, sort }: Resume, { topic: found, title, lines, isOwn, isMarked }: Part) {
  if (!isSection(found) || !lines.length)
    return
  const meant = isOwn || (isMarked && found === 'custom') ? guessTopic(title, lines) : found
  const { name, role, form } = sections[meant]
  const read = itemsOf(meant, lines)
  // 教学成绩 below 工作经历 names no other job, and 论文与专利 below 科研经历 no other project.
  const isText = form === 'dated' && read.every(item => ![name, role].some(field => item[field as keyof SectionItem]))
  // Whoever names their sections themselves keeps them apart.
  const topic = info[meant] && (isMarked || isOwn || isText) ? 'custom' : meant
  const items = topic === meant ? read : itemsOf(topic, lines)
  const own = titleOf(title, lang)
  const above = sort.find(({ resumeModule }) => resumeModule === topic)
  if (topic === 'custom') {
    // Each of them has entries of its own.
    const id = sort.length + 1
    sort.push({ id, resumeModule: topic, customModuleName: own, delFlag: 1 })
    items.forEach(item => Object.assign(item, { customModuleId: id }))
  }
  // The same section may be told in two places, and bears both their titles.
  else if (!above) {
    sort.push({ resumeModule: topic, customModuleName: own, delFlag: 1 })
  }
  else if (!above.customModuleName.includes(own)) {
    above.customModuleName = titleOf(`${above.customModuleName}${lang ? ' / ' : '、'}${own}`, lang)
  }
  info[topic] = sections[topic].form === 'text' && info[topic]
    ? [{ description: `${info[topic][0].description}${items[0].description}` }]
    : [...info[topic] ?? [], ...items]
}

function personOf(parts: Part[], fileName: string): Person {
  const linesAbout = (about: 'basic' | 'wish') => parts.filter(({ topic }) => topic === about).flatMap(({ lines }) => lines)
  const person = personIn(linesAbout('basic'), linesAbout('wish'), fileName)
  // "卢宇航，男，…" begins what stands below 个人简介.
  const [first] = parts[1]?.lines[0]?.text.split(/[，,]/) ?? []
  if (!person.basic.name && first && looks.person(first))
    person.basic.name = first
  return person
}

/**
 * The school among the personal details may be the only one, one more, or tell what those below lack. Gives what has
 * no place there.
 */
function addSchool({ lang, info, sort }: Resume, { school, schoolTexts }: Person): string[] {
  const schools = info.education
  if (!school)
    return schoolTexts
  if (!schools) {
    info.education = [school]
    sort.unshift(titled('education', lang))
    return []
  }
  const { schoolName: own = '', specialtyName, educationBackground: degree } = school
  // 在职教育, but not where somebody works
  const told = [...schools, ...info.practice ?? []].map(({ schoolName, companyName }) => schoolName || companyName)
  if (own && degree !== 0 && !told.some(name => name && (name.includes(own) || own.includes(name)))) {
    schools.push(school)
    return []
  }
  // "最高学历：大专", and below it a school without any, or none but 高中
  if (Number(degree) > Math.max(...schools.map(({ educationBackground = 0 }) => Number(educationBackground)))) {
    const [latest] = schools.toSorted((a, b) => endOf(b).localeCompare(endOf(a)))
    const { schoolName: name = '', educationBackground } = latest
    // 帝国理工 and the University of Leeds grant a 硕士, 绵阳中学 none; 技师学院 lead to either kind of degree.
    const canGrant = Number(degree) > 2
      ? !/高中|(?:中学?|中专|教育中心|(?<!专科学|党)校)$/.test(name)
      : !/大学|(?<!技师)学院/.test(name)
    if (educationBackground === undefined && canGrant)
      latest.educationBackground = degree
    // "历史学博士 | 江南大学 讲师" names no school that made somebody a doctor.
    else if (Number(degree) > 2)
      schools.push({ ...school, schoolName: '' })
  }
  if (specialtyName && schools.length === 1 && ['', schools[0].schoolName].includes(own))
    schools[0].specialtyName ||= specialtyName
  return schoolTexts
}

/** "职称：工程师" stands beside certificates. Gives all other texts. */
function addRanks({ lang, info, sort }: Resume, texts: string[]): string[] {
  const isRank = (text: string) => /^(?:[专技职执]业?技?术?(?:职称|职务|资格)|职称|技术等级)[:：]/.test(text)
  const told = JSON.stringify(info.cert ?? '')
  const ranks = texts.filter(isRank).map(text => text.replace(/^.*?[:：]/, '')).filter(text => !told.includes(text))
  if (ranks.length) {
    if (!info.cert)
      sort.push(titled('cert', lang))
    info.cert = [...info.cert ?? [], ...certificatesOf(ranks.map(text => line([text])))]
  }
  return texts.filter(text => !isRank(text))
}

const bare = (text: string) => text.replace(/<[^<>]+>|[^\p{L}\p{N}]/gu, '').toLowerCase()

/** What no field takes is part of the summary, unless it stands elsewhere already. */
function addToSummary({ lang, basic, info, sort }: Resume, texts: string[]) {
  const written = JSON.stringify([basic, info])
  const words = new Set(written.replace(/<[^<>]+>/g, ' ').split(/[^\p{L}\p{N}]+/u).map(bare))
  // 安检 isn't told by a job as 安检员.
  const isTold = (text: string) => text.length < 6 ? words.has(text) : bare(written).includes(text)
  const left = [...new Set(texts)].filter(text => !isTold(bare(text.replace(/^[^:：]{1,12}[:：]/, ''))))
  if (!left.length)
    return
  if (!info.personal)
    sort.push(titled('personal', lang))
  const description = htmlOf(left.map(text => ({ text, cells: [text], isPoint: false })))
  info.personal = [{ description: `${info.personal?.[0].description ?? ''}${description}` }]
}

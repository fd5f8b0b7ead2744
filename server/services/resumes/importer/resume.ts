import type { Lang, SectionItem } from '@domain/records'
import type { SectionKey } from '@domain/resumes/sections'
import type { Source } from '../resumes'
import type { Line } from './document/line'
import type { Part } from './parts/subjects'
import type { Person } from './person/person'
import { extname } from 'node:path'
import { endOf } from '@domain/resumes/newestFirst'
import { degrees } from '@domain/resumes/resumeCodes'
import { sectionKeys, sections, sectionStates, titleLimit } from '@domain/resumes/sections'
import { isSideJob } from '@domain/resumes/studentStatus'
import { Refusal } from '../../../refusals'
import { placeHidden } from '../resumes'
import { line } from './document/line'
import { linesOf } from './document/lines'
import { checkSize } from './document/size'
import { certificatesOf } from './entries/certificates'
import { entriesOf, htmlOf } from './entries/entries'
import { markedEntries } from './entries/markedEntries'
import { gatherContacts } from './parts/contacts'
import { guessTopic } from './parts/guessTopic'
import { partsOf } from './parts/parts'
import { personIn } from './person/person'
import { isSection } from './words/headings'
import { looksLike } from './words/looksLike'

type Resume = Source & { lang: Lang }

/** The row of a section, with its usual title. */
const usualRow = (key: SectionKey, lang: Lang, delFlag: 0 | 1 = sectionStates.shown) =>
  ({ resumeModule: key, customModuleName: sections[key].titles[lang][0], delFlag })

/**
 * Reads a resume from a Word document, a PDF or a plain text. First it gets the lines as a reader sees them (`lines`),
 * and splits them at the headings (`parts`). Each part is about the person (`person`), or has the entries of a section
 * (`entries`, or `marked` where the document itself says what is what). The words to recognize all this by are in the
 * tables beside this file. A file that was read wrongly becomes a test case in `samples`.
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
  const otherTexts = addRanks(resume, person.unusedTexts)
  const emptyTitles = parts.filter(({ isOwn, lines }) => isOwn && !lines.length).map(({ title }) => title)
  addToSummary(resume, [...schoolTexts, ...otherTexts, ...emptyTitles])

  if (!resume.sort.length && !resume.basic.phone && !resume.basic.email)
    throw new Refusal('简历解析出错,请上传其他简历稍后再试!')
  chooseWorkTitle(resume, lines)
  const hidden = sectionKeys
    .filter(key => !resume.info[key])
    .map(key => usualRow(key, resume.lang, sectionStates.hidden))
  resume.sort = placeHidden([...resume.sort, ...hidden])
  return resume
}

/** Jobs without a heading are called 实习工作经历. After more than five years of work, this becomes 工作经历. */
function chooseWorkTitle({ info: { practice = [] }, sort }: Resume, lines: Line[]) {
  const [usualTitle, workTitle] = sections.practice.titles[0]
  const row = sort.find(({ customModuleName }) => customModuleName === usualTitle)
  const hasWorked = practice.some(({ startTime, jobName }) =>
    Number.parseInt(startTime ?? '') < new Date().getFullYear() - 5 && !isSideJob(jobName))
  if (row && hasWorked && !lines.some(({ text }) => text.includes(usualTitle)))
    row.customModuleName = workTitle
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

/** The title without signs. If "工作经历 WORK EXPERIENCE" is too long, only its Chinese part is kept. */
function titleOf(text: string, lang: Lang) {
  const title = text.replace(/^[^\p{L}\p{N}]+/u, '')
  const [chinese] = title.split(/[\w|/·]/)
  return ((title.length > titleLimit(lang) && chinese.trim()) || title).slice(0, titleLimit(lang))
}

/** Adds the lines below a heading to their section. */
function addSection({ lang, info, sort }: Resume, { topic: partTopic, title, lines, isOwn, isMarked }: Part) {
  if (!isSection(partTopic) || !lines.length)
    return
  const likely = isOwn || (isMarked && partTopic === 'custom') ? guessTopic(title, lines) : partTopic
  const { name, role, form } = sections[likely]
  const likelyItems = itemsOf(likely, lines)
  // A text without names and roles is no further entry: 教学成绩 after 工作经历, or 论文与专利 after 科研经历.
  const isText = form === 'dated' && likelyItems.every(item => ![name, role].some(field => item[field as keyof SectionItem]))
  // Sections with their owner's own titles aren't merged with others.
  const topic = info[likely] && (isMarked || isOwn || isText) ? 'custom' : likely
  const items = topic === likely ? likelyItems : itemsOf(topic, lines)
  const ownTitle = titleOf(title, lang)
  const existing = sort.find(({ resumeModule }) => resumeModule === topic)
  if (topic === 'custom') {
    // Each custom section has its own entries.
    const id = sort.length + 1
    sort.push({ id, resumeModule: topic, customModuleName: ownTitle, delFlag: sectionStates.shown })
    items.forEach(item => Object.assign(item, { customModuleId: id }))
  }
  // If two parts belong to the same section, it gets both titles.
  else if (!existing) {
    sort.push({ resumeModule: topic, customModuleName: ownTitle, delFlag: sectionStates.shown })
  }
  else if (!existing.customModuleName.includes(ownTitle)) {
    existing.customModuleName = titleOf(`${existing.customModuleName}${lang ? ' / ' : '、'}${ownTitle}`, lang)
  }
  info[topic] = sections[topic].form === 'text' && info[topic]
    ? [{ description: `${info[topic][0].description}${items[0].description}` }]
    : [...info[topic] ?? [], ...items]
}

function personOf(parts: Part[], fileName: string): Person {
  const linesAbout = (about: 'basic' | 'wish') => parts.filter(({ topic }) => topic === about).flatMap(({ lines }) => lines)
  const person = personIn(linesAbout('basic'), linesAbout('wish'), fileName)
  // The name may only be in the text below 个人简介: "卢宇航，男，…".
  const [first] = parts[1]?.lines[0]?.text.split(/[，,]/) ?? []
  if (!person.basic.name && first && looksLike.person(first))
    person.basic.name = first
  return person
}

/**
 * Adds the school among the personal details: it may be the only one, another one, or complete those below. Returns the
 * texts that have no place there.
 */
function addSchool({ lang, info, sort }: Resume, { school, schoolTexts }: Person): string[] {
  const schools = info.education
  if (!school)
    return schoolTexts
  if (!schools) {
    info.education = [school]
    sort.unshift(usualRow('education', lang))
    return []
  }
  const { schoolName: ownName = '', specialtyName, educationBackground: degree } = school
  // Another school, such as 在职教育, but not a school where the applicant works.
  const names = [...schools, ...info.practice ?? []].map(({ schoolName, companyName }) => schoolName || companyName)
  const isListed = names.some(name => name && (name.includes(ownName) || ownName.includes(name)))
  if (ownName && degree !== degrees.juniorHighSchool && !isListed) {
    schools.push(school)
    return []
  }
  // "最高学历：大专" above schools that have no degree, or only 高中.
  if (Number(degree) > Math.max(...schools.map(({ educationBackground = 0 }) => Number(educationBackground)))) {
    const [latest] = schools.toSorted((a, b) => endOf(b).localeCompare(endOf(a)))
    const { schoolName: name = '', educationBackground } = latest
    // 帝国理工 and the University of Leeds can grant a 硕士, 绵阳中学 can't. A 技师学院 may lead to either kind of degree.
    const canGrant = Number(degree) > degrees.highSchool
      ? !/高中|(?:中学?|中专|教育中心|(?<!专科学|党)校)$/.test(name)
      : !/大学|(?<!技师)学院/.test(name)
    if (educationBackground === undefined && canGrant)
      latest.educationBackground = degree
    // "历史学博士 | 江南大学 讲师" doesn't say which school granted the degree.
    else if (Number(degree) > degrees.highSchool)
      schools.push({ ...school, schoolName: '' })
  }
  if (specialtyName && schools.length === 1 && ['', schools[0].schoolName].includes(ownName))
    schools[0].specialtyName ||= specialtyName
  return schoolTexts
}

/** Adds professional titles such as "职称：工程师" to the certificates. Returns all other texts. */
function addRanks({ lang, info, sort }: Resume, texts: string[]): string[] {
  const isRank = (text: string) => /^(?:[专技职执]业?技?术?(?:职称|职务|资格)|职称|技术等级)[:：]/.test(text)
  const certificates = JSON.stringify(info.cert ?? '')
  const ranks = texts.filter(isRank).map(text => text.replace(/^.*?[:：]/, '')).filter(text => !certificates.includes(text))
  if (ranks.length) {
    if (!info.cert)
      sort.push(usualRow('cert', lang))
    info.cert = [...info.cert ?? [], ...certificatesOf(ranks.map(text => line([text])))]
  }
  return texts.filter(text => !isRank(text))
}

const lettersOf = (text: string) => text.replace(/<[^<>]+>|[^\p{L}\p{N}]/gu, '').toLowerCase()

/** Adds texts that fit no field to the summary, unless they appear elsewhere. */
function addToSummary({ lang, basic, info, sort }: Resume, texts: string[]) {
  const existingText = JSON.stringify([basic, info])
  const words = new Set(existingText.replace(/<[^<>]+>/g, ' ').split(/[^\p{L}\p{N}]+/u).map(lettersOf))
  // A short text must be a whole word: 安检员 doesn't mention 安检.
  const isMentioned = (text: string) => text.length < 6 ? words.has(text) : lettersOf(existingText).includes(text)
  const missing = [...new Set(texts)].filter(text => !isMentioned(lettersOf(text.replace(/^[^:：]{1,12}[:：]/, ''))))
  if (!missing.length)
    return
  if (!info.personal)
    sort.push(usualRow('personal', lang))
  const description = htmlOf(missing.map(text => ({ text, cells: [text], isPoint: false })))
  info.personal = [{ description: `${info.personal?.[0].description ?? ''}${description}` }]
}

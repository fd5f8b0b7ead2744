import type { Lang, SectionEntry } from '@domain/records'
import type { SectionKey } from '@domain/resumes/sections'
import type { Source } from '../resumes'
import type { Line } from './document/line'
import type { Part } from './parts/part'
import { sections, sectionStates, titleLimit } from '@domain/resumes/sections'
import { isSideJob } from '@domain/resumes/studentStatus'
import { readCertificates } from './entries/certificates'
import { readEntries } from './entries/entries'
import { linesToHtml } from './entries/html'
import { readMarkedEntries } from './entries/markedEntries'
import { guessTopic } from './parts/guessTopic'
import { isSection } from './words/headings'

/** A resume that is being read. Each step of the import adds to the resume. */
export type ImportedResume = Source & { lang: Lang }

/** The row of a section, with its usual title. */
export const usualRow = (key: SectionKey, lang: Lang, delFlag: 0 | 1 = sectionStates.shown) =>
  ({ resumeModule: key, customModuleName: sections[key].titles[lang][0], delFlag })

/** Reads the lines below a heading into the entries of this section. */
function entriesOf(section: SectionKey, lines: Line[]): Partial<SectionEntry>[] {
  const marked = readMarkedEntries(section, lines)
  if (marked)
    return marked
  if (section === 'cert')
    return readCertificates(lines)
  return sections[section].form === 'dated' ? readEntries(section, lines) : [{ description: linesToHtml(lines) }]
}

/** The title without the signs before it. Of a bilingual title that is too long, only the Chinese part is kept. */
function titleOf(text: string, lang: Lang) {
  const title = text.replace(/^[^\p{L}\p{N}]+/u, '')
  const [chinese] = title.split(/[\w|/·]/)
  return ((title.length > titleLimit(lang) && chinese.trim()) || title).slice(0, titleLimit(lang))
}

/** Finds the section that a part of the document belongs to, and reads its entries. */
function readSection({ info }: ImportedResume, topic: SectionKey, { title, lines, hasUnknownTitle, isMarked }: Part) {
  const likely = hasUnknownTitle || (isMarked && topic === 'custom') ? guessTopic(title, lines) : topic
  const { name, role, form } = sections[likely]
  const entries = entriesOf(likely, lines)
  // A section without names and roles is only a text: 教学成绩 after 工作经历, or 论文与专利 after 科研经历.
  const isText = form === 'dated' && entries.every(entry => ![name, role].some(field => entry[field as keyof SectionEntry]))
  // A section whose title the owner has made up isn't merged with another one.
  const isSeparate = !!info[likely] && (isMarked || hasUnknownTitle || isText)
  return isSeparate && likely !== 'custom'
    ? { section: 'custom' as const, entries: entriesOf('custom', lines) }
    : { section: likely, entries }
}

/** Adds a part of the document to the section that its heading means. */
export function addSection(resume: ImportedResume, part: Part) {
  if (!isSection(part.topic) || !part.lines.length)
    return
  const { lang, info, sort } = resume
  const { section, entries } = readSection(resume, part.topic, part)
  const title = titleOf(part.title, lang)
  const existing = sort.find(({ resumeModule }) => resumeModule === section)
  if (section === 'custom') {
    // Each custom section has its own entries.
    const id = sort.length + 1
    sort.push({ id, resumeModule: section, customModuleName: title, delFlag: sectionStates.shown })
    entries.forEach(entry => Object.assign(entry, { customModuleId: id }))
  }
  else if (!existing) {
    sort.push({ resumeModule: section, customModuleName: title, delFlag: sectionStates.shown })
  }
  // If two parts belong to the same section, the section gets both titles: 荣誉、证书.
  else if (!existing.customModuleName.includes(title)) {
    existing.customModuleName = titleOf(`${existing.customModuleName}${lang ? ' / ' : '、'}${title}`, lang)
  }
  info[section] = sections[section].form === 'text' && info[section]
    ? [{ description: `${info[section][0].description}${entries[0].description}` }]
    : [...info[section] ?? [], ...entries]
}

/**
 * Changes the default title 实习工作经历 to 工作经历 if the person began to work more than five years ago. If the imported
 * file itself contains 实习工作经历, the title stays.
 */
export function renameWorkSection({ info: { practice = [] }, sort }: ImportedResume, lines: Line[]) {
  const [usualTitle, workTitle] = sections.practice.titles[0]
  const row = sort.find(({ customModuleName }) => customModuleName === usualTitle)
  const hasWorked = practice.some(({ startTime, jobName }) =>
    Number.parseInt(startTime ?? '') < new Date().getFullYear() - 5 && !isSideJob(jobName))
  if (row && hasWorked && !lines.some(({ text }) => text.includes(usualTitle)))
    row.customModuleName = workTitle
}

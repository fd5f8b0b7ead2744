import type { Lang } from '@domain/records'
import type { Line } from './document/line'
import type { Part } from './parts/part'
import type { Person } from './person/person'
import type { ImportedResume } from './sections'
import { extname } from 'node:path'
import { sectionKeys, sectionStates } from '@domain/resumes/sections'
import { Refusal } from '../../../refusals'
import { placeHidden } from '../resumes'
import { readLines } from './document/lines'
import { checkSize } from './document/size'
import { moveContactsToTop } from './parts/contacts'
import { splitAtHeadings } from './parts/splitAtHeadings'
import { readPerson } from './person/person'
import { addCertificates, addSchool, addToSummary } from './personInSections'
import { addSection, renameWorkSection, usualRow } from './sections'
import { looksLike } from './words/looksLike'

/**
 * Reads a resume from a Word document, a PDF or a plain text. Each step has a folder of its own:
 *
 * 1. `document` turns the file into lines, as a reader sees them: "2019-2022 | 麦田公司 | 会计" has three cells.
 * 2. `parts` splits the lines at the headings, and finds out which section each heading means.
 * 3. `entries` reads the lines of a section into entries: jobs, schools, projects, certificates.
 * 4. `person` reads the remaining lines into personal details.
 *
 * The words to recognize all this by are in the tables of `words`. To teach the importer
 *
 * - a heading, such as 自荐信: headings.tsv
 * - a label of a personal detail, such as 手机号: personLabels.tsv
 * - a label within an entry, such as 项目职责: entryLabels.tsv
 * - how to recognize names of companies, jobs or schools: looksLike.tsv
 *
 * A file that was read wrongly becomes a test case in `samples`.
 */
export async function readResume(bytes: Buffer, fileName: string): Promise<ImportedResume> {
  const type = extname(fileName).toLowerCase()
  await checkSize(bytes, type)
  const lines = await readLines(bytes, type)
  const parts = splitAtHeadings(lines)
  moveContactsToTop(parts)

  const resume: ImportedResume = { lang: languageOf(lines), basic: {}, info: {}, sort: [] }
  parts.forEach(part => addSection(resume, part))
  const person = personOf(parts, fileName.replace(/\.\w+$/, ''))
  resume.basic = person.basic
  const schoolTexts = addSchool(resume, person)
  const otherTexts = addCertificates(resume, person.unusedTexts)
  const emptyTitles = parts
    .filter(({ hasUnknownTitle, lines }) => hasUnknownTitle && !lines.length)
    .map(({ title }) => title)
  addToSummary(resume, [...schoolTexts, ...otherTexts, ...emptyTitles])

  if (!resume.sort.length && !resume.basic.phone && !resume.basic.email)
    throw new Refusal('简历解析出错,请上传其他简历稍后再试!')
  renameWorkSection(resume, lines)
  const hidden = sectionKeys
    .filter(key => !resume.info[key])
    .map(key => usualRow(key, resume.lang, sectionStates.hidden))
  resume.sort = placeHidden([...resume.sort, ...hidden])
  return resume
}

/** The language of a resume. English ones may contain a few Chinese names. */
function languageOf(lines: Line[]): Lang {
  const text = lines.map(line => line.text).join('')
  return (text.match(/[\u4E00-\u9FFF]/g) ?? []).length < text.length * 0.05 ? 1 : 0
}

function personOf(parts: Part[], fileName: string): Person {
  const linesAbout = (about: 'basic' | 'wish') => parts.filter(({ topic }) => topic === about).flatMap(({ lines }) => lines)
  const person = readPerson(linesAbout('basic'), linesAbout('wish'), fileName)
  // The name may only be in the text below 个人简介: "卢宇航，男，…".
  const [first] = parts[1]?.lines[0]?.text.split(/[，,]/) ?? []
  if (!person.basic.name && first && looksLike.person(first))
    person.basic.name = first
  return person
}

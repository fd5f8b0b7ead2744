import type { Lang } from '../../records'
import { sentences } from '../borrowed'
import { honorHints } from '../honorHints'
import fixed from './fixed.json'
import practice from './practice.json'
import project from './project.json'
import research from './research.json'
import schoolyard from './schoolyard.json'
import skill from './skill.json'
import tips from './tips.json'

/** An example text as the library keeps it: who wrote it, in up to three words, and the text. */
interface Example { title: string[], html: string }
type Examples = Record<'zh' | 'en', Example[]>
interface Class extends Partial<Examples> {
  name: string
  /** Fixed for the classes that editors open with. */
  moduleId?: number
  /** The only ones whom it is for. Where none are named, the examples tell whose class it is. */
  jobs?: string[]
  list?: (Examples & { name: string, moduleId?: number, jobs?: string[] })[]
}

export interface CaseClass { name: string, moduleId: number, list: CaseClass[] }

export interface Case {
  id: number
  moduleId: number
  caseTitleOne: string
  caseTitleTwo: string
  caseTitleThree: string
  caseContent: string
}

export interface FillTip { id: number, title: string, content: string }

const spoken = (lang: Lang) => lang ? 'en' : 'zh'
const classes = new Map<number, CaseClass[]>()
const jobsOfClasses = new Map<number, string[]>()
const examples = new Map<number, Examples>(Object.entries(fixed).map(([id, texts]) => [Number(id), texts]))
// In no list, but as little its owner's words.
examples.set(0, { zh: [{ title: [], html: honorHints }], en: [] })

// Ids follow from the places in the files, so that likes stay with their texts: new ones go to the end of a list.
for (const { parentId, classes: list } of [practice, project, research, schoolyard, skill] as {
  parentId: number
  classes: Class[]
}[]) {
  const add = ({ name, moduleId, jobs, zh, en, list = [] }: Class, id: number): CaseClass => {
    const own = moduleId ?? id
    if (jobs)
      jobsOfClasses.set(own, jobs)
    if (zh && en)
      examples.set(own, { zh, en })
    return { name, moduleId: own, list: list.map((entry, index) => add(entry, id + index + 1)) }
  }
  classes.set(
    parentId,
    list.map((entry, index) => add(entry, parentId * 1000 + index * 20)),
  )
}

/** The classes that the examples of a section are sorted into. */
export const caseClasses = (parentId: number) => classes.get(parentId) ?? []

/** The jobs that a class is made for. Most are for whoever does what their examples tell of. */
export const jobsOfClass = (classId: number) => jobsOfClasses.get(classId)

/** The examples of a class, or of a list that stands alone. */
export function casesOf(classId: number, lang: Lang): Case[] {
  return (examples.get(classId)?.[spoken(lang)] ?? []).map(({ title: [caseTitleOne, caseTitleTwo = '', caseTitleThree = ''], html }, index) => {
    const id = classId * 100 + lang * 50 + index + 1
    return { id, moduleId: id, caseTitleOne, caseTitleTwo, caseTitleThree, caseContent: html }
  })
}

let told: { lines: Set<string>, fewest: number }[] | undefined

/** The sentences of a text that stand so in an example; of skills two or more, as one alone is said alike by many. */
export function quotedIn(html: unknown) {
  const skills = caseClasses(skill.parentId).flatMap(({ moduleId, list }) => [
    moduleId,
    ...list.map(one => one.moduleId),
  ])
  told ??= [...examples].flatMap(([id, { zh, en }]) =>
    [...zh, ...en].map(({ html }) => ({ lines: new Set(sentences(html)), fewest: skills.includes(id) ? 2 : 1 })))
  const said = sentences(html)
  return [...new Set(told.flatMap(({ lines, fewest }) => {
    const quoted = said.filter(sentence => lines.has(sentence))
    return quoted.length < fewest ? [] : quoted
  }))]
}

/** How to fill in a section. */
export function fillTips(parentId: number, lang: Lang): FillTip[] {
  const list = (tips as Record<string, Partial<Record<'zh' | 'en', { title: string, html: string }[]>>>)[parentId]?.[spoken(lang)] ?? []
  return list.map(({ title, html }, index) => ({ id: parentId * 100 + index + 1, title, content: html }))
}

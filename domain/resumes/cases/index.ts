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

/**
 * An example text for resumes, from the JSON files in this folder. `title` has up to three parts and describes the
 * author.
 */
interface Example { title: string[], html: string }
type Examples = Record<'zh' | 'en', Example[]>
interface ExampleCategory extends Partial<Examples> {
  name: string
  /** A fixed id, for categories of examples that the resume editor opens by default. */
  moduleId?: number
  /** The jobs for which these examples are suitable. If missing, the server derives the jobs from the examples. */
  jobs?: string[]
  list?: (Examples & { name: string, moduleId?: number, jobs?: string[] })[]
}

export interface CaseCategory { name: string, moduleId: number, list: CaseCategory[] }

export interface Case {
  id: number
  moduleId: number
  caseTitleOne: string
  caseTitleTwo: string
  caseTitleThree: string
  caseContent: string
}

export interface FillTip { id: number, title: string, content: string }

const languageKey = (lang: Lang) => lang ? 'en' : 'zh'
const categories = new Map<number, CaseCategory[]>()
const jobsOfCategories = new Map<number, string[]>()
const examples = new Map<number, Examples>(Object.entries(fixed).map(([id, texts]) => [Number(id), texts]))
// `honorHints` are never offered as an example, but `sentencesFromExamples` must recognize their sentences.
examples.set(0, { zh: [{ title: [], html: honorHints }], en: [] })

// The ids of examples are derived from their positions in the JSON files, and users' likes are stored by id. Always add
// new examples to the end of a list.
for (const { parentId, categories: list } of [practice, project, research, schoolyard, skill] as {
  parentId: number
  categories: ExampleCategory[]
}[]) {
  const add = ({ name, moduleId, jobs, zh, en, list = [] }: ExampleCategory, id: number): CaseCategory => {
    const categoryId = moduleId ?? id
    if (jobs)
      jobsOfCategories.set(categoryId, jobs)
    if (zh && en)
      examples.set(categoryId, { zh, en })
    return { name, moduleId: categoryId, list: list.map((entry, index) => add(entry, id + index + 1)) }
  }
  categories.set(
    parentId,
    list.map((entry, index) => add(entry, parentId * 1000 + index * 20)),
  )
}

/** The categories of examples for a section of the resume. */
export const caseCategories = (parentId: number) => categories.get(parentId) ?? []

/** The jobs for which a category of examples is suitable; undefined if its JSON file names none. */
export const jobsOfCategory = (categoryId: number) => jobsOfCategories.get(categoryId)

/** The examples of a category, or of a list in `fixed.json`. */
export function casesOf(categoryId: number, lang: Lang): Case[] {
  return (examples.get(categoryId)?.[languageKey(lang)] ?? []).map(({ title: [caseTitleOne, caseTitleTwo = '', caseTitleThree = ''], html }, index) => {
    const id = categoryId * 100 + lang * 50 + index + 1
    return { id, moduleId: id, caseTitleOne, caseTitleTwo, caseTitleThree, caseContent: html }
  })
}

/** The sentences of each example, and how many of them a text must contain to count as copied from it. */
let exampleTexts: { lines: Set<string>, minimum: number }[] | undefined

/**
 * The sentences of a text that are copied from examples. A single sentence from an example for skills doesn't count, as
 * many users describe a skill in the same words.
 */
export function sentencesFromExamples(html: unknown) {
  const skills = caseCategories(skill.parentId).flatMap(({ moduleId, list }) => [
    moduleId,
    ...list.map(subclass => subclass.moduleId),
  ])
  exampleTexts ??= [...examples].flatMap(([id, { zh, en }]) =>
    [...zh, ...en].map(({ html }) => ({ lines: new Set(sentences(html)), minimum: skills.includes(id) ? 2 : 1 })))
  const written = sentences(html)
  return [...new Set(exampleTexts.flatMap(({ lines, minimum }) => {
    const quoted = written.filter(sentence => lines.has(sentence))
    return quoted.length < minimum ? [] : quoted
  }))]
}

/** Tips for filling in a section of the resume. */
export function fillTips(parentId: number, lang: Lang): FillTip[] {
  const list = (tips as Record<string, Partial<Record<'zh' | 'en', { title: string, html: string }[]>>>)[parentId]?.[languageKey(lang)] ?? []
  return list.map(({ title, html }, index) => ({ id: parentId * 100 + index + 1, title, content: html }))
}

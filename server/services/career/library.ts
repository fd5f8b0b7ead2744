import type { Marked } from '@domain/marked'
import type { SectionItem, SubjectKind } from '@domain/records'
import type { Job } from '@domain/tables/jobs'
import { marked } from '@domain/marked'
import reportTexts from '@domain/personality/content/reportTexts.json'
import { industries, industryTree } from '@domain/tables/industries'
import { jobs } from '@domain/tables/jobs'
import { bareMajor, majors } from '@domain/tables/majors'
import { grouped } from '@domain/tables/rows'
import { lazy } from '../../lazy'
import { isKindOf, jobAt, jobMeant, jobsMeant, nearJobs, professionOf } from '../professions/professions'
import { closestMajor, kin } from './kinship'
import bookTexts from './texts/books.md?raw'
import industryTexts from './texts/industries.md?raw'
import jobTexts from './texts/jobs.md?raw'
import majorTexts from './texts/majors.md?raw'

/** A major, an industry or a job of the tables, and what it belongs to, from the widest to the closest. */
export interface Subject { kind: SubjectKind, id: number, name: string, parents: string[] }

export interface JobEntry {
  name: string
  /** Its interests, the strongest first: "ICR". */
  letters: string
  /** To begin with, in large, middle and small cities; '' where there are hardly any such jobs. */
  pay: string[]
  day: string
  needs: string
  entry: string
  after3: string
  after10: string
  drawback: string
  majors: string[]
}
export interface MajorEntry {
  name: string
  letters: string
  learns: string
  courses: string[]
  further: string
  hard: string
  jobs: string[]
  industries: string[]
}
export interface IndustryEntry {
  name: string
  lives: string
  employers: string
  changes: string
  advice: string
  jobs: string[]
}

const names = (text = '') => text.split('、').filter(Boolean)
const line = (entry: Marked, mark: string) => entry.below(mark).map(({ fields }) => fields.join(' | ')).join('')
const byName = <Entry extends { name: string }>(entries: Entry[]) => new Map(entries.map(entry => [entry.name, entry]))

const jobBook = lazy(() => marked(jobTexts, '# *', '- + > 3 10 ! ='))
/** Stands beside any pay. */
export const payRemark = /^\? (.+)/.exec(jobTexts)![1]

export const jobEntries = lazy(() => byName(jobBook().flatMap(group => group.below('*')).map((entry): JobEntry => {
  const [name, letters, ...pay] = entry.fields
  return {
    name,
    letters,
    pay: pay.map(amount => amount === '-' ? '' : amount),
    day: line(entry, '-'),
    needs: line(entry, '+'),
    entry: line(entry, '>'),
    after3: line(entry, '3'),
    after10: line(entry, '10'),
    drawback: line(entry, '!'),
    majors: names(line(entry, '=')),
  }
})))

export const majorEntries = lazy(() => byName(marked(majorTexts, '# *', '- + > ! =').flatMap(group => group.below('*')).map((entry): MajorEntry => {
  const [jobs, industries] = line(entry, '=').split(' | ')
  return {
    name: entry.fields[0],
    letters: entry.fields[1],
    learns: line(entry, '-'),
    courses: names(line(entry, '+')),
    further: line(entry, '>'),
    hard: line(entry, '!'),
    jobs: names(jobs),
    industries: names(industries),
  }
})))

export const industryEntries = lazy(() =>
  byName(
    marked(industryTexts, '# *', '- + > ! =')
      .flatMap(main => [main, ...main.below('*')])
      .map((entry): IndustryEntry => ({
        name: entry.fields[0],
        lives: line(entry, '-'),
        employers: line(entry, '+'),
        changes: line(entry, '>'),
        advice: line(entry, '!'),
        jobs: names(line(entry, '=')),
      })),
  ),
)

/** A search knows who sells and who lends a book, wherever its reader is. */
export const bookSearch = (title: string, author: string) =>
  `https://cn.bing.com/search?q=${encodeURIComponent(`《${title}》 ${author}`)}`

/** Books worth reading for a first-level category of jobs. */
export const booksFor = (nameOne: string) =>
  marked(bookTexts, '# *').find(({ fields }) => fields[0] === nameOne)?.below('*').map(({ fields: [title, author, why] }) => ({ title, author, why })) ?? []

/** A major fits a job when either names the other. */
export const fits = (major: string, job: string) =>
  !!jobEntries().get(job)?.majors.includes(major) || !!majorEntries().get(major)?.jobs.includes(job)

/** Of the jobs that a name can mean, the one that somebody has studied for. */
const studiedFor = (jobName: string, majors: string[]) =>
  jobsMeant(jobName).find(({ nameThree }) => majors.some(major => fits(major, nameThree)))

/**
 * What somebody's work can be called, by its place and by its title: a hotel's 前台 is a 酒店前台, too. Who has read maths
 * and calls themselves 老师 teaches maths.
 */
export function workedAs({ companyName = '', jobName = '' }: Partial<SectionItem>, majors: string[]) {
  const [there, meant] = [jobAt(companyName, jobName), jobMeant(jobName)]
  return [there === meant ? undefined : there, studiedFor(jobName, majors) ?? meant].filter(job => !!job)
}

/** Of the jobs that a wish can mean, 研发工程师 or 老师, the one that somebody has had, or else has studied for. */
export function ownAim(wish: string, had: Job[], majors: string[]) {
  const meant = jobsMeant(wish)
  return had.map(own => meant.find(job => isKindOf(own, job))).find(job => !!job) ?? studiedFor(wish, majors)
}

// The subjects, under the ids by which pages know them. Wider ones count on from where the closest ones end.

/** Majors of graduate schools share their categories' names with those before them. */
const categoryOf = ({ category, level }: typeof majors[number]) => level === '研究生' ? `${category}（研究生）` : category

interface Branch { id: number, name: string, parentId: number }

/** The tree of majors: categories below 0, their classes, their majors. */
export const majorTree = lazy((): Branch[] => {
  const rows = majors.map((major, index) => ({
    id: index + 1,
    name: major.name,
    category: categoryOf(major),
    class: major.class,
  }))
  const categories = grouped(rows, 'category')
  const classes = categories.flatMap(([category, below]) => grouped(below, 'class').map(([name, entries]) => ({ category, name, entries })))
  return [
    ...categories.map(([name], index) => ({ id: 9001 + index, name, parentId: 0 })),
    ...classes.map(({ category, name }, index) => ({
      id: 5001 + index,
      name,
      parentId: 9001 + categories.findIndex(([known]) => known === category),
    })),
    ...classes.flatMap(({ entries }, index) => entries.map(({ id, name }) => ({ id, name, parentId: 5001 + index }))),
  ]
})

/** Main industries are subjects, too, which no plan tests. */
export const mainIndustries = industryTree.map(({ id, label }) => ({ id: 1000 + id, name: label }))

const subjectRows: Record<SubjectKind, () => Subject[]> = {
  1: lazy(() =>
    majors.map((major, index) => ({
      kind: 1,
      id: index + 1,
      name: major.name,
      parents: [categoryOf(major), major.class],
    })),
  ),
  2: lazy(() => [
    ...industries.map(({ id, name, main }): Subject => ({ kind: 2, id, name, parents: [main] })),
    ...mainIndustries.map((main): Subject => ({ kind: 2, ...main, parents: [] })),
  ]),
  3: lazy(() =>
    jobs.map(({ id, nameThree, nameOne, nameTwo }) => ({ kind: 3, id, name: nameThree, parents: [nameOne, nameTwo] })),
  ),
}
export const subjectsOf = (kind: SubjectKind) => subjectRows[kind]()
export const subjectOf = (kind: SubjectKind, id: number) => subjectsOf(kind).find(subject => subject.id === id)
/** "汉语言文学（师范）" is known as "汉语言文学". */
export function subjectNamed(kind: SubjectKind, name: string) {
  const named = (text: string) => subjectsOf(kind).find(subject => subject.name === text.trim())
  return named(name) ?? named(bareMajor(name))
}
/** A major by the name that all schools have for it. */
export const commonMajor = (name: string) => subjectNamed(1, name)?.name ?? name

/** Whole main industries are too wide to be tested, or aimed at. */
export const isTestable = ({ parents }: Subject) => parents.length > 0

/** Subjects near one, the closest first. */
export function nearby({ kind, id, name, parents }: Subject): Subject[] {
  if (kind === 3)
    return nearJobs(jobs[id - 1]).flat().map(job => subjectOf(3, job.id)!)
  if (!parents.length)
    return subjectsOf(2).filter(other => other.parents[0] === name)
  const sameGroup = subjectsOf(kind).filter(other => other.parents[0] === parents[0])
  const closest = sameGroup.filter(other => other.parents[1] === parents[1])
  return [...new Set([...closest, ...sameGroup])].filter(other => other.id !== id && other.name !== name)
}

const entriesOf = { 1: majorEntries, 2: industryEntries, 3: jobEntries }
export const isWritten = ({ kind, name }: Subject) => entriesOf[kind]().has(name)

/** What many names have says nothing about the subject. */
const common = /工程|技术|科学|设计|管理|应用|[与学类]/g

/** The subject itself where it has an entry, as every industry has, or else the closest that has one. */
export function nearestWritten(subject: Subject): Subject {
  const { kind, name, parents: [category] } = subject
  if (isWritten(subject))
    return subject
  const shared = (other: Subject) => [...new Set(name.replace(common, ''))].filter(letter => other.name.includes(letter)).length
  const alike = (subjects: Subject[]) => subjects.filter(isWritten).sort((a, b) => shared(b) - shared(a))[0]
  if (kind === 3) {
    return (
      nearby(subject).find(isWritten)
      ?? alike(subjectsOf(3).filter(({ parents }) => parents[0] === category))
      ?? alike(subjectsOf(3))
    )
  }
  const plain = category.replace('（研究生）', '')
  const inCategory = (name: string) => alike(subjectsOf(1).filter(({ parents }) => parents[0] === name))
  const known = (name: string) => subjectNamed(1, closestMajor[name] ?? '')
  return (
    known(name)
    ?? alike(nearby(subject).filter(({ parents }) => parents[1] === subject.parents[1]))
    ?? known(subject.parents[1])
    ?? inCategory(plain)
    ?? inCategory(kin[plain])
    ?? alike(subjectsOf(1))
  )
}

/**
 * The interests that a job asks for, the strongest first. Without an entry its category tells them, and the major that
 * leads to it: who teaches physics is no teacher of music. Those whom no major leads there do what their neighbours do.
 */
export function lettersOfJob(wanted: Job) {
  const { nameOne, nameTwo, nameThree } = professionOf(wanted)
  const [first, second] = reportTexts.categories.find(({ name }) => name === nameOne)?.interests ?? ''
  const major = [...majorEntries().values()].find(({ jobs }) => jobs.includes(nameThree))
  const near = nearestWritten(subjectNamed(3, nameThree)!)
  return (jobEntries().get(wanted.nameThree) ?? jobEntries().get(nameThree))?.letters
    // Who mends phones shares a category with shop managers, and works with their hands. 美工 draw.
    ?? (/(?<!美)工$|维修/.test(nameThree) ? 'RC' : undefined)
    ?? (!major && near.parents[1] === nameTwo
      ? jobEntries().get(near.name)!.letters
      : [...new Set([first, ...major?.letters.slice(0, 2) ?? '', second])].slice(0, 2).join(''))
}

import type { OutlineEntry } from '@domain/outline'
import type { SectionEntry, SubjectKind } from '@domain/records'
import type { Job } from '@domain/tables/jobs'
import { subjectKinds } from '@domain/career/subjects'
import { parseOutline } from '@domain/outline'
import reportTexts from '@domain/personality/content/reportTexts.json'
import { industries, industryTree } from '@domain/tables/industries'
import { jobs } from '@domain/tables/jobs'
import { majors, plainMajorName } from '@domain/tables/majors'
import { groupBy } from '@domain/tables/rows'
import { lazy } from '../../utils/lazy'
import { professionOf } from '../professions/internships'
import { jobAt, jobMeant, jobsMeant } from '../professions/jobsMeant'
import { splitList } from '../professions/names'
import { isKindOf, similarJobs } from '../professions/similarJobs'
import { similarCategory, similarMajor } from './similarMajors'
import bookTexts from './texts/books.md?raw'
import industryTexts from './texts/industries.md?raw'
import jobTexts from './texts/jobs.md?raw'
import majorTexts from './texts/majors.md?raw'

/** A major, an industry or a job. `parents` are its categories, the broadest first. */
export interface CareerSubject { kind: SubjectKind, id: number, name: string, parents: string[] }

export interface JobEntry {
  name: string
  /** The interests that suit the job, as letters of the Holland code, the most important first: "ICR". */
  letters: string
  /**
   * Starting salaries in the largest cities, in other large cities, and elsewhere. '' means that such jobs are rare
   * there.
   */
  pay: string[]
  /** A typical day. */
  day: string
  needs: string
  /** How to get into the job, and where it leads after three and ten years. */
  entry: string
  after3: string
  after10: string
  drawback: string
  majors: string[]
}
export interface MajorEntry {
  name: string
  letters: string
  /** What students learn, what they can study afterwards, and what is difficult. */
  learns: string
  further: string
  hard: string
  courses: string[]
  jobs: string[]
  industries: string[]
}
export interface IndustryEntry {
  name: string
  /** How the industry makes money. */
  business: string
  employers: string
  changes: string
  advice: string
  jobs: string[]
}

const textOf = (entry: OutlineEntry, mark: string) => entry.below(mark).map(({ fields }) => fields.join(' | ')).join('')
const byName = <Entry extends { name: string }>(entries: Entry[]) => new Map(entries.map(entry => [entry.name, entry]))

const parsedJobs = lazy(() => parseOutline(jobTexts, '# *', '- + > 3 10 ! ='))
/** A note on salaries, shown on each page that mentions salaries. */
export const payRemark = /^\? (.+)/.exec(jobTexts)![1]

export const jobEntries = lazy(() => byName(parsedJobs().flatMap(group => group.below('*')).map((entry): JobEntry => {
  const [name, letters, ...pay] = entry.fields
  return {
    name,
    letters,
    pay: pay.map(amount => amount === '-' ? '' : amount),
    day: textOf(entry, '-'),
    needs: textOf(entry, '+'),
    entry: textOf(entry, '>'),
    after3: textOf(entry, '3'),
    after10: textOf(entry, '10'),
    drawback: textOf(entry, '!'),
    majors: splitList(textOf(entry, '=')),
  }
})))

export const majorEntries = lazy(() => byName(parseOutline(majorTexts, '# *', '- + > ! =').flatMap(group => group.below('*')).map((entry): MajorEntry => {
  const [jobs, industries] = textOf(entry, '=').split(' | ')
  return {
    name: entry.fields[0],
    letters: entry.fields[1],
    learns: textOf(entry, '-'),
    courses: splitList(textOf(entry, '+')),
    further: textOf(entry, '>'),
    hard: textOf(entry, '!'),
    jobs: splitList(jobs),
    industries: splitList(industries),
  }
})))

export const industryEntries = lazy(() =>
  byName(
    parseOutline(industryTexts, '# *', '- + > ! =')
      .flatMap(main => [main, ...main.below('*')])
      .map((entry): IndustryEntry => ({
        name: entry.fields[0],
        business: textOf(entry, '-'),
        employers: textOf(entry, '+'),
        changes: textOf(entry, '>'),
        advice: textOf(entry, '!'),
        jobs: splitList(textOf(entry, '=')),
      })),
  ),
)

/** Links to a web search instead of a shop, so that users can also borrow the book. */
export const bookSearch = (title: string, author: string) =>
  `https://cn.bing.com/search?q=${encodeURIComponent(`《${title}》 ${author}`)}`

/** Books worth reading for a first-level category of jobs. */
export const booksFor = (nameOne: string) =>
  parseOutline(bookTexts, '# *')
    .find(({ fields }) => fields[0] === nameOne)
    ?.below('*')
    .map(({ fields: [title, author, why] }) => ({ title, author, why })) ?? []

/** Whether a major suits a job: one of their entries has to name the other. */
export const isSuitableMajor = (major: string, job: string) =>
  !!jobEntries().get(job)?.majors.includes(major) || !!majorEntries().get(major)?.jobs.includes(job)

/** If a name can mean several jobs, finds the one that the user's majors prepare for. */
const studiedFor = (jobName: string, majors: string[]) =>
  jobsMeant(jobName).find(({ nameThree }) => majors.some(major => isSuitableMajor(major, nameThree)))

/**
 * The jobs that an entry of a resume can mean. The company matters: a 前台 at a hotel is also a 酒店前台. So does the
 * major: a 老师 who has studied maths teaches maths.
 */
export function jobsWorkedAs({ companyName = '', jobName = '' }: Partial<SectionEntry>, majors: string[]) {
  const [there, meant] = [jobAt(companyName, jobName), jobMeant(jobName)]
  return [there === meant ? undefined : there, studiedFor(jobName, majors) ?? meant].filter(job => !!job)
}

/** If a name such as 研发工程师 or 老师 can mean several jobs, finds the one that the user has had or studied for. */
export function resolveJob(jobName: string, formerJobs: Job[], majors: string[]) {
  const meant = jobsMeant(jobName)
  return formerJobs.map(own => meant.find(job => isKindOf(own, job))).find(job => !!job) ?? studiedFor(jobName, majors)
}

// Majors, industries and jobs with the ids that pages use. The ids of categories (学科门类) and classes (专业类) are higher
// than those of majors.

/** Categories of graduate majors get a suffix, because categories of undergraduate majors have the same names. */
const categoryOf = ({ category, level }: typeof majors[number]) => level === '研究生' ? `${category}（研究生）` : category

interface Branch { id: number, name: string, parentId: number }

/** All majors as a tree: categories (学科门类), their classes (专业类), and the majors. The categories have the parent 0. */
export const majorTree = lazy((): Branch[] => {
  const rows = majors.map((major, index) => ({
    id: index + 1,
    name: major.name,
    category: categoryOf(major),
    class: major.class,
  }))
  const categories = groupBy(rows, 'category')
  const classes = categories.flatMap(([category, below]) => groupBy(below, 'class').map(([name, entries]) => ({ category, name, entries })))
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

/** Main industries have pages, too, but no tests. */
export const mainIndustries = industryTree.map(({ id, label }) => ({ id: 1000 + id, name: label }))

const subjectRows: Record<SubjectKind, () => CareerSubject[]> = {
  1: lazy(() =>
    majors.map((major, index) => ({
      kind: subjectKinds.major,
      id: index + 1,
      name: major.name,
      parents: [categoryOf(major), major.class],
    })),
  ),
  2: lazy(() => [
    ...industries.map(({ id, name, main }): CareerSubject =>
      ({ kind: subjectKinds.industry, id, name, parents: [main] })),
    ...mainIndustries.map((main): CareerSubject => ({ kind: subjectKinds.industry, ...main, parents: [] })),
  ]),
  3: lazy(() =>
    jobs.map(({ id, nameThree, nameOne, nameTwo }) =>
      ({ kind: subjectKinds.job, id, name: nameThree, parents: [nameOne, nameTwo] })),
  ),
}
export const subjectsOf = (kind: SubjectKind) => subjectRows[kind]()
export const subjectOf = (kind: SubjectKind, id: number) => subjectsOf(kind).find(subject => subject.id === id)
/** Finds a major, an industry or a job by its name. Also finds "汉语言文学（师范）", which the table has as "汉语言文学". */
export function subjectNamed(kind: SubjectKind, name: string) {
  const named = (text: string) => subjectsOf(kind).find(subject => subject.name === text.trim())
  return named(name) ?? named(plainMajorName(name))
}
/** The name of a major as it is written in the table of majors. Unknown names stay as they are. */
export const standardMajorName = (name: string) => subjectNamed(subjectKinds.major, name)?.name ?? name

/** Main industries are too broad for a test, and for a goal. */
export const isTestable = ({ parents }: CareerSubject) => parents.length > 0

/** Similar majors, industries or jobs, the closest first. */
export function similarSubjects({ kind, id, name, parents }: CareerSubject): CareerSubject[] {
  if (kind === subjectKinds.job)
    return similarJobs(jobs[id - 1]).flat().map(job => subjectOf(subjectKinds.job, job.id)!)
  if (!parents.length)
    return subjectsOf(subjectKinds.industry).filter(other => other.parents[0] === name)
  const sameGroup = subjectsOf(kind).filter(other => other.parents[0] === parents[0])
  const closest = sameGroup.filter(other => other.parents[1] === parents[1])
  return [...new Set([...closest, ...sameGroup])].filter(other => other.id !== id && other.name !== name)
}

const entriesOf = { 1: majorEntries, 2: industryEntries, 3: jobEntries }
export const hasEntry = ({ kind, name }: CareerSubject) => entriesOf[kind]().has(name)

/** Parts of names that are too common to make two subjects similar. */
const commonParts = /工程|技术|科学|设计|管理|应用|[与学类]/g

/**
 * Returns the subject itself if it has an encyclopedia entry, or else the most similar subject with an entry. Every
 * industry has one.
 */
export function closestWithEntry(subject: CareerSubject): CareerSubject {
  const { kind, name, parents: [category] } = subject
  if (hasEntry(subject))
    return subject
  const shared = (other: CareerSubject) => [...new Set(name.replace(commonParts, ''))].filter(letter => other.name.includes(letter)).length
  const alike = (subjects: CareerSubject[]) => subjects.filter(hasEntry).sort((a, b) => shared(b) - shared(a))[0]
  if (kind === subjectKinds.job) {
    return (
      similarSubjects(subject).find(hasEntry)
      ?? alike(subjectsOf(subjectKinds.job).filter(({ parents }) => parents[0] === category))
      ?? alike(subjectsOf(subjectKinds.job))
    )
  }
  const plain = category.replace('（研究生）', '')
  const inCategory = (name: string) =>
    alike(subjectsOf(subjectKinds.major).filter(({ parents }) => parents[0] === name))
  const known = (name: string) => subjectNamed(subjectKinds.major, similarMajor[name] ?? '')
  return (
    known(name)
    ?? alike(similarSubjects(subject).filter(({ parents }) => parents[1] === subject.parents[1]))
    ?? known(subject.parents[1])
    ?? inCategory(plain)
    ?? inCategory(similarCategory[plain])
    ?? alike(subjectsOf(subjectKinds.major))
  )
}

/**
 * The interests that suit a job, the most important first. A job without an encyclopedia entry gets the interests of a
 * similar job, or of its category and major: a physics teacher has other interests than a music teacher.
 */
export function interestsOfJob(wanted: Job) {
  const { nameOne, nameTwo, nameThree } = professionOf(wanted)
  const [first, second] = reportTexts.categories.find(({ name }) => name === nameOne)?.interests ?? ''
  const major = [...majorEntries().values()].find(({ jobs }) => jobs.includes(nameThree))
  const near = closestWithEntry(subjectNamed(subjectKinds.job, nameThree)!)
  return (jobEntries().get(wanted.nameThree) ?? jobEntries().get(nameThree))?.letters
    // Manual workers may share a category with managers. 美工 are designers.
    ?? (/(?<!美)工$|维修/.test(nameThree) ? 'RC' : undefined)
    ?? (!major && near.parents[1] === nameTwo
      ? jobEntries().get(near.name)!.letters
      : [...new Set([first, ...major?.letters.slice(0, 2) ?? '', second])].slice(0, 2).join(''))
}

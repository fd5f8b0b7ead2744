import type { Job } from '@domain/tables/jobs'
import { marked } from '@domain/marked'
import { once } from '../../../once'
import factTexts from '../texts/reportFacts.md?raw'
import planTexts from '../texts/reportPlans.md?raw'
import { levels } from './facts'

const names = (text = '') => text.split('、').filter(Boolean)

const facts = once(() => new Map(marked(factTexts, '# *').map(section => [section.fields[0], section.below('*').map(({ fields }) => fields)])))
const table = (name: string) => facts().get(name)!

/** The points that something gives on an axis, and how many it can give at most. */
export function pointsFor(axis: string, what: string, times = 1) {
  const [, , points = '0', most] = table('points').find(([one, name]) => one === axis && name === what) ?? []
  return Math.min(Number(points) * times, Number(most ?? Infinity))
}

interface Kind { nameOne: string, nameTwo: string, nameThree: string }

/** The row of a table that speaks of a job, or else of its group or category. */
const closest = (rows: string[][], { nameThree, nameTwo, nameOne }: Kind) =>
  [nameThree, nameTwo, nameOne].map(name => rows.find(([one]) => one === name)).find(Boolean)

/** Words that the titles of such jobs have. */
export const roleWords = (job: Kind) => names(closest(table('role'), job)?.[1])

/** Whether jobs of one kind here all take the same majors; elsewhere each has its own. */
export const sharesMajors = ({ nameOne }: Kind) => names(table('kindred')[0][0]).includes(nameOne)

/** What the places are called where one sees such jobs at work, whatever one's own is. */
export const workplaces = (job: Kind) => names(closest(table('places'), job)?.[1])

/** The same for whoever is there to learn: others clean or guard a hospital, but its learners look after patients. */
export const schoolsOf = (job: Kind) => names(closest(table('learners'), job)?.[1])

/**
 * Words in the names of majors that lead to a job, where the encyclopedia doesn't tell them. Behind a minus stands the
 * name of a major that has such a word and doesn't lead there.
 */
export const majorWords = (job: Kind) => names(closest(table('majors'), job)?.[1])

/** The degree that such jobs usually ask for; none where it doesn't count. */
export function degreeFor({ nameOne, nameTwo, nameThree }: Job) {
  const rowOf = (one: string) => table('degree').find(([, groups]) => names(groups).includes(one))
  const row = rowOf(nameThree) ?? rowOf(nameTwo) ?? rowOf(nameOne)
  return row ? row[0].replace('不限', '') : '大专'
}

/** Whether it is enough for such a job. */
export function isEnoughFor(job: Job, degree: string) {
  const needed = degreeFor(job)
  return !needed || levels.indexOf(degree) >= levels.indexOf(needed)
}

/** 0 the largest cities, 1 large ones, 2 all others. */
export function sizeOf(city: string) {
  const size = table('city').findIndex(([, cities]) => names(cities).some(name => city.startsWith(name)))
  return size < 0 ? 2 : size
}

/** `fitting`: other studies have to work for some years first. */
export interface Exam { register: number[], exam: number[], from: string, rule: string, fitting: boolean }
/** When a certificate can be taken, by months. */
export function examOf(certificate: string): Exam | undefined {
  const [, register, exam, from, rule, fitting] = table('exam').find(([name]) => name === certificate) ?? []
  const months = (text: string) => names(text).map(Number)
  return from ? { register: months(register), exam: months(exam), from, rule, fitting: !!fitting } : undefined
}

/** How a skill is learned: as a student, or beside one's work. */
export function learning(skill: string, isStudent: boolean) {
  const [, text = '', atWork = text] = table('learn').find(([name]) => name === skill) ?? []
  return isStudent ? text : atWork
}

/** What the places are called that spare somebody what they are afraid of. */
export const waysTitle = (worry: string) => table('ways').find(([name]) => name === worry)?.[1] ?? '还有这些去处'

/** What resumes call a certificate. */
export const callings = (certificate: string) =>
  names(table('certificate names').find(([name]) => name === certificate)?.[1] ?? certificate.replace(/(?:资格)?证书?$|资格$|职称$/, ''))

interface Certificate { name: string, jobs: string[], when: string, isClosed: boolean }

/** What jobs ask for, and the way there. */
export interface Plan {
  skills: { name: string, words: string[] }[]
  /** Whether they are those of the trade, and not of all that is like it. */
  isOfTrade: boolean
  neighbours: { name: string, text: string }[]
  required: Certificate[]
  useful: string[]
  /** What students do this term, in one year and in three, and others now; by how far somebody is. */
  stages: { stage: string, steps: string[] }[]
}

/** Plans and the categories, groups or jobs that each was written for, the closest first. */
const plans = once(() => marked(planTexts, '#', '+ ^ ! ? *').reverse().map(({ fields: [heading, more], below }) => ({
  about: [heading, ...names(more)],
  skills: below('+').map(({ fields: [name, words] }) => ({ name, words: words.split(',') })),
  neighbours: below('^').map(({ fields: [name, text] }) => ({ name, text })),
  required: below('!').map(({ fields: [name, jobs, when, only] }) => ({ name, jobs: names(jobs), when, isClosed: only === '限专业' })),
  useful: below('?').map(({ fields: [name] }) => name),
  stages: below('*').map(({ fields: [stage, ...steps] }) => ({ stage, steps })),
})))

/** What is known of a job or its group. Of its category only the demands hold: no way is better than another's. */
export function planFor({ nameOne, nameTwo, nameThree }: Kind): Plan {
  const about = (name: string) => plans().filter(plan => plan.about.includes(name))
  const own = [nameThree, nameTwo].flatMap(about)
  const all = [...own, ...about(nameOne)]
  return {
    skills: all.find(({ skills }) => skills.length)!.skills,
    isOfTrade: own.some(({ skills }) => skills.length),
    required: all.flatMap(({ required }) => required),
    neighbours: own.find(({ neighbours }) => neighbours.length)?.neighbours ?? [],
    useful: own.find(({ useful }) => useful.length)?.useful ?? [],
    stages: own.find(({ stages }) => stages.length)?.stages ?? [],
  }
}

import type { Job } from '@domain/tables/jobs'
import type { IndustryEntry, JobEntry, MajorEntry } from './library'
import { industries } from '@domain/tables/industries'
import { jobs } from '@domain/tables/jobs'
import { lazy } from '../../lazy'
import { nearJobs, professionOf } from '../professions/professions'
import { fits, industryEntries, jobEntries, majorEntries, subjectsOf } from './library'

/**
 * Wrong answers that can be taken for the right one: what holds of a neighbour, and surely not of the subject itself.
 * All lists begin with the nearest.
 */

const jobsByName = lazy(() => new Map(jobs.map(job => [job.nameThree, job])))
const jobNamed = (name: string) => jobsByName().get(name)

const pairs = (text: string) => [...text].slice(1).map((letter, index) => text[index] + letter)
/** Endings that half of all courses and majors share say nothing. */
const core = (name: string) => name.replace(/学$|与|及其|基础|概论|原理|技术|工程|管理|设计|应用|系统/g, ' ')
const isBare = (pair: string) => /\s/.test(pair)
const knownPairs = new Map<string, Set<string>>()
function pairsOf(text: string) {
  const known = knownPairs.get(text) ?? new Set(pairs(core(text)).filter(pair => !isBare(pair)))
  knownPairs.set(text, known)
  return known
}
/** Whether two texts have a word in common, and so may mean the same. */
export function isAlike(one: string, others: string[]) {
  const own = pairsOf(one)
  return others.some(other => [...pairsOf(other)].some(pair => own.has(pair)))
}

/** Enough to choose a few wrong answers from. */
function nearest<Entry>(entries: Entry[], distance: (entry: Entry) => number) {
  const distances = new Map(entries.map(entry => [entry, distance(entry)]))
  return entries.toSorted((a, b) => distances.get(a)! - distances.get(b)!).slice(0, 50)
}

/** How many of three interests two subjects don't share. */
const differing = (one: string, other: string) => [...one].filter(letter => !other.includes(letter)).length

/** So many of the next best could do the same work, at least now and then. */
const sharedRings = 2

export function jobsBeside(job: Job, among: readonly Job[]): Job[] {
  const rings = nearJobs(job)
  const shared = new Set(rings.slice(0, sharedRings).flat())
  const wider = new Set(rings.slice(sharedRings).flat())
  const rank = (other: Job) => other.nameOne === job.nameOne ? 0 : wider.has(other) ? 1 : 2
  const others = among.filter(other => other.nameTwo !== job.nameTwo && !shared.has(professionOf(other)))
  return [0, 1, 2].flatMap(place => others.filter(other => rank(other) === place))
}

const writtenJobs = lazy(() => jobs.filter(({ nameThree }) => jobEntries().has(nameThree)))
const entriesOf = (jobs: Job[]) => jobs.map(({ nameThree }) => jobEntries().get(nameThree)!)

export function entriesBeside(entry: JobEntry): JobEntry[] {
  const job = jobNamed(entry.name)!
  const wider = new Set(nearJobs(job).slice(sharedRings).flat())
  const apart = (other: Job) => other.nameOne === job.nameOne ? 0 : wider.has(other) ? 1 : 4
  const distance = (other: JobEntry) => apart(jobNamed(other.name)!) + differing(entry.letters, other.letters)
  return nearest(entriesOf(jobsBeside(job, writtenJobs())), distance)
}

/** Of the same group, and yet with work of their own: a teacher of history beside one of physics. */
export function entriesOfKind({ name }: JobEntry): JobEntry[] {
  const job = jobNamed(name)!
  const isNear = (one: Job, other: Job) => nearJobs(one).slice(0, sharedRings).flat().includes(other)
  return entriesOf(writtenJobs().filter(other =>
    other.nameTwo === job.nameTwo && other !== job && !isNear(job, other) && !isNear(other, job)))
}

/** Categories of majors whose students could change places, behind the widest among them. */
const fields = Object.entries({
  医学: ['医药卫生大类'],
  管理学: ['经济学', '财经商贸大类', '交通运输大类', '旅游大类'],
  工学: ['理学', '农学', '农林牧渔大类', '装备制造大类', '电子与信息大类', '土木建筑大类'],
  文学: ['法学', '历史学', '教育学', '艺术学'],
})
const places = lazy(() => new Map(subjectsOf(1).toReversed().map(({ name, parents }) => [name, parents])))
const placeOf = (major: string) => places().get(major) ?? ['', major]
const fieldOf = (major: string) => {
  const [category] = placeOf(major)
  return fields.find(([, others]) => others.includes(category))?.[0] ?? category
}

export function majorsBeside({ name, letters, courses, jobs }: MajorEntry): MajorEntry[] {
  const [category, group] = placeOf(name)
  const apart = (other: string) => placeOf(other)[0] === category ? 0 : fieldOf(other) === fieldOf(name) ? 4 : 8
  const distance = (other: MajorEntry) => apart(other.name) + differing(letters, other.letters)
  const others = [...majorEntries().values()]
    .filter(other => placeOf(other.name)[1] !== group)
    .filter(other => !other.courses.some(course => courses.includes(course)))
    .filter(other => !other.jobs.some(job => jobs.includes(job)))
  return nearest(others, distance)
}

/** What others learn as well, maybe under a longer name: 统计学 is a part of 社会统计学. */
const taughtElsewhere = lazy(() => {
  const courses = [...majorEntries().values()].flatMap(({ courses }) => courses)
  return new Set(courses.filter((course, index) =>
    courses.some((other, place) => place !== index && other.includes(course))))
})
/** The later courses of other majors: what comes first, and each introduction, many learn. */
export const coursesNotIn = (entry: MajorEntry, others: MajorEntry[]) =>
  others
    .flatMap(({ courses }) => courses.slice(3))
    .filter(course =>
      !taughtElsewhere().has(course) && !/概论|导论|基础$/.test(course) && !isAlike(course, entry.courses))

const doesAlike = (names: string[]) => {
  const own = names.flatMap(name => jobNamed(name) ?? [])
  const near = new Set(own.flatMap(job => [job, ...nearJobs(job).slice(0, sharedRings).flat()]))
  return (name: string) => near.has(jobNamed(name)!)
}

/** Every industry has somebody who buys, sells and counts, and they come from all majors. */
const open = ['产品', '运营', '市场', '销售', '人力行政', '财务审计', '采购供应链', '实习与管培']
const isOpen = (job: string, more: string[]) => [...open, ...more].includes(jobNamed(job)?.nameOne ?? '')

/** Jobs that neither this major nor one of its class leads to. */
export function jobsNotAfter(entry: MajorEntry, others: MajorEntry[]) {
  const isNear = doesAlike(entry.jobs)
  const kin = [...majorEntries().keys()].filter(name => placeOf(name)[1] === placeOf(entry.name)[1])
  return others
    .flatMap(({ jobs }) => jobs)
    .filter(job => !isNear(job) && !isOpen(job, ['公共事业']) && !kin.some(major => fits(major, job)))
}

/** Majors that hardly anybody in this job has studied. */
export function majorsNotFor(job: Job, own: string[]) {
  const beside = entriesOf(jobsBeside(job, writtenJobs())).flatMap(({ majors }) => majors)
  const classes = own.map(name => placeOf(name)[1])
  return beside.filter(name => !fits(name, job.nameThree) && !isAlike(name, own) && !classes.includes(placeOf(name)[1]))
}

/** Groups of industries that border on each other. */
const borders: Record<string, string> = {
  互联网与软件: '电子与通信、文化传媒、专业服务',
  电子与通信: '互联网与软件、汽车与机械制造、能源与环保',
  金融: '专业服务、房地产与建筑、互联网与软件',
  房地产与建筑: '化工与材料、专业服务、能源与环保',
  教育与科研: '文化传媒、政府与公益、专业服务',
  医疗健康: '生活服务与旅游、化工与材料、教育与科研',
  消费品: '零售与贸易、化工与材料、农林牧渔',
  零售与贸易: '消费品、交通与物流、生活服务与旅游',
  汽车与机械制造: '电子与通信、能源与环保、交通与物流',
  能源与环保: '化工与材料、汽车与机械制造、房地产与建筑',
  化工与材料: '能源与环保、消费品、汽车与机械制造',
  交通与物流: '零售与贸易、汽车与机械制造、生活服务与旅游',
  文化传媒: '互联网与软件、教育与科研、生活服务与旅游',
  专业服务: '金融、政府与公益、互联网与软件',
  生活服务与旅游: '零售与贸易、文化传媒、交通与物流',
  农林牧渔: '消费品、能源与环保、政府与公益',
  政府与公益: '教育与科研、专业服务、农林牧渔',
}
export const mainBeside = (main: string) => borders[main].split('、')
const mainOf = (industry: string) => industries.find(({ name }) => name === industry)?.main ?? industry

/** Its own group's other industries, unless it is the whole group. */
export const industriesOfKind = (name: string): IndustryEntry[] =>
  [...industryEntries().values()].filter(other =>
    mainOf(name) !== name && mainOf(other.name) === mainOf(name) && ![name, mainOf(name)].includes(other.name))

export function industriesBeside(name: string): IndustryEntry[] {
  const near = mainBeside(mainOf(name))
  const rank = (other: IndustryEntry) => near.includes(mainOf(other.name)) ? 0 : 1
  const others = [...industryEntries().values()].filter(other => mainOf(other.name) !== mainOf(name))
  return nearest(others, rank)
}

/** Whom three industries name, a fourth can have as well: cashiers, those who repair machines. */
const widespread = lazy(() => {
  const named = [...industryEntries().values()].flatMap(({ jobs }) => jobs).toSorted()
  return new Set(named.filter((job, index) => job === named[index + 2]))
})

/** Jobs that one would look for in the other industries. */
export function jobsElsewhere({ jobs }: IndustryEntry, others: IndustryEntry[]) {
  const isNear = doesAlike(jobs)
  return others
    .flatMap(({ jobs }) => jobs)
    .filter(job => !widespread().has(job) && !isNear(job) && !isOpen(job, ['技术', '设计']))
}

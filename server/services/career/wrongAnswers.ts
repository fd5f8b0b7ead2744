import type { Job } from '@domain/tables/jobs'
import type { IndustryEntry, JobEntry, MajorEntry } from './library'
import { subjectKinds } from '@domain/career/subjects'
import { industries } from '@domain/tables/industries'
import { jobs } from '@domain/tables/jobs'
import { lazy } from '../../utils/lazy'
import { professionOf } from '../professions/internships'
import { similarJobs } from '../professions/similarJobs'
import { industryEntries, isSuitableMajor, jobEntries, majorEntries, subjectsOf } from './library'

/*
 * Finds plausible wrong answers for tests: facts about similar subjects that aren't true of the tested one. All lists
 * begin with the most similar.
 */

const jobsByName = lazy(() => new Map(jobs.map(job => [job.nameThree, job])))
const jobNamed = (name: string) => jobsByName().get(name)

const pairs = (text: string) => [...text].slice(1).map((letter, index) => text[index] + letter)
/** Leaves out parts that are too common in the names of courses and majors. */
const withoutCommonParts = (name: string) => name.replace(/学$|与|及其|基础|概论|原理|技术|工程|管理|设计|应用|系统/g, ' ')
const hasSpace = (pair: string) => /\s/.test(pair)
const knownPairs = new Map<string, Set<string>>()
function pairsOf(text: string) {
  const known = knownPairs.get(text) ?? new Set(pairs(withoutCommonParts(text)).filter(pair => !hasSpace(pair)))
  knownPairs.set(text, known)
  return known
}
/** Whether a text shares two consecutive characters with one of the `others`, so that both may mean the same. */
export function isSimilar(text: string, others: string[]) {
  const ownPairs = pairsOf(text)
  return others.some(other => [...pairsOf(other)].some(pair => ownPairs.has(pair)))
}

/** The 50 closest entries. More aren't needed to choose wrong answers from. */
function nearest<Entry>(entries: Entry[], distance: (entry: Entry) => number) {
  const distances = new Map(entries.map(entry => [entry, distance(entry)]))
  return entries.toSorted((a, b) => distances.get(a)! - distances.get(b)!).slice(0, 50)
}

/** How many letters of one text are missing in the other. */
const countDifferent = (one: string, other: string) => [...one].filter(letter => !other.includes(letter)).length

/** How many of the first groups in `similarJobs` are so similar to the job that their duties may be the same. */
const tooSimilarGroups = 2

/** Jobs whose duties differ from those of `job`, the most similar jobs first. */
export function differentJobs(job: Job, among: readonly Job[]): Job[] {
  const groups = similarJobs(job)
  const excluded = new Set(groups.slice(0, tooSimilarGroups).flat())
  const wider = new Set(groups.slice(tooSimilarGroups).flat())
  const rank = (other: Job) => other.nameOne === job.nameOne ? 0 : wider.has(other) ? 1 : 2
  const others = among.filter(other => other.nameTwo !== job.nameTwo && !excluded.has(professionOf(other)))
  return [0, 1, 2].flatMap(place => others.filter(other => rank(other) === place))
}

const jobsWithEntry = lazy(() => jobs.filter(({ nameThree }) => jobEntries().has(nameThree)))
const entriesOf = (jobs: Job[]) => jobs.map(({ nameThree }) => jobEntries().get(nameThree)!)

export function differentJobEntries(entry: JobEntry): JobEntry[] {
  const job = jobNamed(entry.name)!
  const wider = new Set(similarJobs(job).slice(tooSimilarGroups).flat())
  const apart = (other: Job) => other.nameOne === job.nameOne ? 0 : wider.has(other) ? 1 : 4
  const distance = (other: JobEntry) => apart(jobNamed(other.name)!) + countDifferent(entry.letters, other.letters)
  return nearest(entriesOf(differentJobs(job, jobsWithEntry())), distance)
}

/** Entries of the same group with other duties: a history teacher for a physics teacher. */
export function jobEntriesInGroup({ name }: JobEntry): JobEntry[] {
  const job = jobNamed(name)!
  const isNear = (one: Job, other: Job) => similarJobs(one).slice(0, tooSimilarGroups).flat().includes(other)
  return entriesOf(jobsWithEntry().filter(other =>
    other.nameTwo === job.nameTwo && other !== job && !isNear(job, other) && !isNear(other, job)))
}

/** Categories of majors, each with other categories that count as the same field of study. */
const similarCategories = Object.entries({
  医学: ['医药卫生大类'],
  管理学: ['经济学', '财经商贸大类', '交通运输大类', '旅游大类'],
  工学: ['理学', '农学', '农林牧渔大类', '装备制造大类', '电子与信息大类', '土木建筑大类'],
  文学: ['法学', '历史学', '教育学', '艺术学'],
})
const parentsByMajor = lazy(() =>
  new Map(subjectsOf(subjectKinds.major).toReversed().map(({ name, parents }) => [name, parents])))
const parentsOf = (major: string) => parentsByMajor().get(major) ?? ['', major]
const broadCategoryOf = (major: string) => {
  const [category] = parentsOf(major)
  return similarCategories.find(([, others]) => others.includes(category))?.[0] ?? category
}

export function differentMajors({ name, letters, courses, jobs }: MajorEntry): MajorEntry[] {
  const [category, group] = parentsOf(name)
  const apart = (other: string) =>
    parentsOf(other)[0] === category ? 0 : broadCategoryOf(other) === broadCategoryOf(name) ? 4 : 8
  const distance = (other: MajorEntry) => apart(other.name) + countDifferent(letters, other.letters)
  const others = [...majorEntries().values()]
    .filter(other => parentsOf(other.name)[1] !== group)
    .filter(other => !other.courses.some(course => courses.includes(course)))
    .filter(other => !other.jobs.some(job => jobs.includes(job)))
  return nearest(others, distance)
}

/** Courses of several majors, maybe under a longer name: 统计学 is part of 社会统计学. */
const sharedCourses = lazy(() => {
  const courses = [...majorEntries().values()].flatMap(({ courses }) => courses)
  return new Set(courses.filter((course, index) =>
    courses.some((other, place) => place !== index && other.includes(course))))
})
/** Courses of other majors. Introductions and the first three courses are left out, because many majors share them. */
export const coursesOfOthers = (entry: MajorEntry, others: MajorEntry[]) =>
  others
    .flatMap(({ courses }) => courses.slice(3))
    .filter(course =>
      !sharedCourses().has(course) && !/概论|导论|基础$/.test(course) && !isSimilar(course, entry.courses))

const isSimilarTo = (names: string[]) => {
  const namedJobs = names.flatMap(name => jobNamed(name) ?? [])
  const near = new Set(namedJobs.flatMap(job => [job, ...similarJobs(job).slice(0, tooSimilarGroups).flat()]))
  return (name: string) => near.has(jobNamed(name)!)
}

/** Categories of jobs that exist in every industry and are open to every major. */
const openCategories = ['产品', '运营', '市场', '销售', '人力行政', '财务审计', '采购供应链', '实习与管培']
const isOpenToAll = (job: string, more: string[]) => [...openCategories, ...more].includes(jobNamed(job)?.nameOne ?? '')

/** Jobs for which neither this major nor another major of the same class (专业类) is suitable. */
export function unsuitableJobs(entry: MajorEntry, others: MajorEntry[]) {
  const isNear = isSimilarTo(entry.jobs)
  const sameClass = [...majorEntries().keys()].filter(name => parentsOf(name)[1] === parentsOf(entry.name)[1])
  return others
    .flatMap(({ jobs }) => jobs)
    .filter(job => !isNear(job) && !isOpenToAll(job, ['公共事业']) && !sameClass.some(major => isSuitableMajor(major, job)))
}

/** Majors that are unusual in this job. */
export function unsuitableMajors(job: Job, suitable: string[]) {
  const majorsOfOthers = entriesOf(differentJobs(job, jobsWithEntry())).flatMap(({ majors }) => majors)
  const classes = suitable.map(name => parentsOf(name)[1])
  return majorsOfOthers.filter(name =>
    !isSuitableMajor(name, job.nameThree) && !isSimilar(name, suitable) && !classes.includes(parentsOf(name)[1]))
}

/** For each main industry, the main industries that are most similar to it. */
const similarIndustries: Record<string, string> = {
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
export const similarMainIndustries = (main: string) => similarIndustries[main].split('、')
const mainIndustryOf = (industry: string) => industries.find(({ name }) => name === industry)?.main ?? industry

/** Other industries of the same main industry; none for a main industry itself. */
export function industriesInGroup(name: string): IndustryEntry[] {
  const main = mainIndustryOf(name)
  return [...industryEntries().values()].filter(other =>
    main !== name && mainIndustryOf(other.name) === main && ![name, main].includes(other.name))
}

export function differentIndustries(name: string): IndustryEntry[] {
  const near = similarMainIndustries(mainIndustryOf(name))
  const rank = (other: IndustryEntry) => near.includes(mainIndustryOf(other.name)) ? 0 : 1
  const others = [...industryEntries().values()].filter(other => mainIndustryOf(other.name) !== mainIndustryOf(name))
  return nearest(others, rank)
}

/** Jobs in three or more industries probably exist in others, too. */
const widespreadJobs = lazy(() => {
  const named = [...industryEntries().values()].flatMap(({ jobs }) => jobs).toSorted()
  return new Set(named.filter((job, index) => job === named[index + 2]))
})

/** Jobs that belong to other industries. */
export function jobsOfOthers({ jobs }: IndustryEntry, others: IndustryEntry[]) {
  const isNear = isSimilarTo(jobs)
  return others
    .flatMap(({ jobs }) => jobs)
    .filter(job => !widespreadJobs().has(job) && !isNear(job) && !isOpenToAll(job, ['技术', '设计']))
}

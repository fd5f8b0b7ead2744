import type { PositionFacts } from '@domain/jobs/positionSearch'
import { searchWords } from '@domain/searchWords'
import { jobs } from '@domain/tables/jobs'
import { industriesMeant } from '../professions/industries'
import { callsAJob, holdsWord, isKindOf, isVague, jobsMeant, searchJobs } from '../professions/professions'
import { inGrades, stepsFrom } from './match'
import { placeIn } from './places'

const kinds: [word: RegExp, jobType: number][] = [
  [/(?:暑期|暑假|寒假|日常)?实习生?/, 2],
  [/(?:大?学生)?(?:长期|短期|暑期|暑假|寒假)?兼职|[暑寒]假工|小时工|钟点工|临时工|零工/, 3],
  [/校园招聘|校招|(?:应届)?毕业生$|应届生?$/, 4],
  [/全职/, 1],
]
/** What people write around what they look for. */
const around = /^(?:急招|诚聘|招聘|招工|招|[我想在](?=..)|找(?:一?[个份])?|(?:附近|周边)的?)|(?:招聘(?:信息|网)?|招工|招人|工作|岗位|职位|的活儿?|的|吗)$/

/** What somebody says around it isn't it. 技术招聘 is a job. */
function bare(text: string) {
  while (!callsAJob(text) && around.test(text))
    text = text.replace(around, '')
  return text
}

/** One word of a search: 成都兼职会计 names a place, a kind of work and the work itself. */
function wantedBy(word: string) {
  const [kind, jobType] = kinds.find(([kind]) => kind.test(word)) ?? [/$/, 0]
  const { cities, rest } = placeIn(bare(word.replace(kind, '')))
  // 三明治 isn't in 三明.
  return rest.length === 1 ? { word, cities: [], jobType: 0, work: word } : { word, cities, jobType, work: bare(rest) }
}

/** The work in a text that may also name a place and a kind: 护士 in 成都护士. Empty where it names none. */
export const workIn = (text: string) => callsAJob(text) ? text : wantedBy(text).work

type GradeOf = (position: PositionFacts) => number

/** Who is called so, in whose text it stands, who does a kind of it, and how many steps their work is from it. */
const grades = { called: 2, mentioned: 1, kind: 0.5, steps: [1.25, 0.2, 0.05, 0.03] }
/** What is elsewhere, say, stays below a tenth of what is here. */
const missed = 0.025

const named = (text: string): GradeOf => ({ name, words }) =>
  holdsWord(name, text) ? grades.called : holdsWord(words, text) ? grades.mentioned : 0
const met = (isMet: (position: PositionFacts) => boolean): GradeOf => position => isMet(position) ? 1 : missed

function doing(work: string): GradeOf {
  const industries = new Set(industriesMeant(work).map(({ name }) => name))
  // 工程主管 lead some 工程.
  const field = work.replace(/(?:总经理|主管|总监|经理|助理|专员)$/, '')
  const known = [work, field].find(text => jobsMeant(text).length) ?? ''
  const meant = jobsMeant(known)
  // Or somebody has begun to type: 电梯 for 电梯维修.
  const steps = stepsFrom(known || industries.size ? [known] : searchJobs(field).map(({ nameThree }) => nameThree))
  const further = known === work && !isVague(work) ? 0 : 1
  const kinds = new Set(jobs.filter(job => meant.some(one => isKindOf(job, one))).map(({ nameThree }) => nameThree))
  const isNamed = named(work)
  return (position) => {
    const near = grades.steps[steps(position.jobThree) + further] ?? 0
    // Whoever wants to be a 主播 doesn't want any work for the same employer.
    const isOfTrade = industries.has(position.industryName) && (near || !meant.length)
    const other = isOfTrade ? grades.mentioned : kinds.has(position.jobThree) ? grades.kind : 0
    return Math.max(isNamed(position), other) + near || (meant.length ? 0 : missed)
  }
}

/** How well a position answers what somebody has typed: below 1, something of it is missing. */
function answering(keyWord: string): GradeOf {
  const wanted = searchWords(keyWord).flatMap(word => word.split(/(?<=.)的(?=[^士])/)).map(wantedBy)
  const parts = [
    // 广州 深圳: either will do.
    wanted.flatMap(({ word, cities }) =>
      cities.length ? [named(word), met(({ workCity }) => cities.includes(workCity))] : []),
    ...wanted.map(({ word, jobType }) =>
      jobType ? [named(word), met(position => position.jobType === jobType)] : []),
    ...wanted.map(({ word, work }) => {
      const either = callsAJob(work) ? [work] : work.split(/[/、,，]|或者?/).filter(Boolean)
      return either.length ? [named(word), ...either.map(doing)] : []
    }),
  ].filter(({ length }) => length)
  if (!parts.length)
    return () => 1
  return (position) => {
    const each = parts.map(part => part.reduce((best, gradeOf) => Math.max(best, gradeOf(position)), 0))
    const lacking = each.reduce((all, grade) => all * Math.min(grade, 1), 1)
    const worth = each.reduce((sum, grade) => sum + Math.max(grade, 1), 0) / each.length
    return each.every(grade => grade === missed) ? 0 : lacking * worth
  }
}

/** The best answers first. With fewer than three what is near follows; without any, whatever comes closest. */
export function found(keyWord: string, positions: PositionFacts[]) {
  const all = inGrades(positions, answering(keyWord))
  const [best = 0, , third = 0] = all.map(({ grade }) => grade)
  const ifNear = best > 0 && best < 1
  const least = ifNear ? best / 30 : third > 1 / 3 ? 1 / 3 : 1 / 10
  return { positions: all.filter(({ grade }) => grade > least).map(({ position }) => position), ifNear }
}

import type { PositionFacts } from '@domain/jobs/positionSearch'
import { searchWords } from '@domain/searchWords'
import { industriesMeant } from '../professions/industries'
import { alsoCalled, callsAJob, holdsWord, isVague, jobsMeant, searchJobs } from '../professions/professions'
import { inGrades, nearestSteps, stepsFrom } from './match'
import { placeIn } from './places'

const kinds: [word: RegExp, jobType: number][] = [
  [/(?:暑期|暑假|寒假|日常)?实习生?|\bintern(?:ship)?\b/, 2],
  [/(?:大?学生)?(?:长期|短期|暑期|暑假|寒假)?兼职|[暑寒]假工|(?:[暑寒]假|周末)打工|小时工|钟点工|临时工|零工/, 3],
  [/校园招聘|校招|(?:应届)?毕业生$|应届生?$/, 4],
  [/全职/, 1],
]
const around = /^(?:急招|诚聘|招聘|招工|我?想在?|周末(?=双休)|找(?:一?[个份])?|(?:附近|周边)的?)|(?:招聘(?:信息|网)?|招工|招人|工作|岗位|职位|(?:^|的)活儿?|的|吗)$/

/** Without what people write around what they look for. 技术招聘 is a job. */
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

/**
 * From 0 on a position answers what was typed, in hundredths the better. Below, each whole one is a step away: what is
 * also called so, work near by, then a place, a kind or a promise that isn't met, and last any other work.
 */
const grades = { called: 0.03, meant: 0.02, mentioned: 0.01, also: -0.5, missed: -2, otherWork: -9 }

const named = (text: string): GradeOf => ({ name, words }) =>
  holdsWord(name, text) ? grades.called : holdsWord(words, text) ? grades.mentioned : -Infinity
const met = (isMet: (position: PositionFacts) => boolean): GradeOf => position => isMet(position) ? 0 : grades.missed

function doing(work: string): GradeOf {
  const trades = industriesMeant(work).map(({ name }) => name)
  // 工程主管 lead some 工程.
  const field = work.replace(/(?:总经理|主管|总监|经理|助理|专员)$/, '')
  const known = [work, field].find(text => jobsMeant(text).length && (callsAJob(text) || !trades.length))
  // What is done in a trade, or what somebody has begun to type: 电梯 for 电梯维修.
  const begun = trades.length ? jobsMeant(work) : searchJobs(field)
  const wanted = known ? [known] : begun.map(({ nameThree }) => nameThree)
  const steps = stepsFrom(wanted)
  const further = known === work && !isVague(work) ? 0 : 1
  const also = further ? [] : alsoCalled(work).map(({ nameThree }) => nameThree)
  const isWork = wanted.length + trades.length > 0
  return (position) => {
    const away = steps(position.jobThree) + further
    const near = away <= nearestSteps ? -away : isWork ? grades.otherWork : grades.missed
    const name = Math.max(named(work)(position), trades.includes(position.industryName) ? grades.mentioned : -Infinity)
    if (!away)
      return Math.max(name, 0) + grades.meant
    // A bank's programmer comes after those who do a bank's work.
    if (name > 0)
      return known && name < grades.called && near === grades.otherWork ? grades.also : name
    return !isWork && position.text.includes(work) ? 0 : also.includes(position.jobThree) ? grades.also : near
  }
}

/** How well a position answers what somebody has typed. */
function answering(keyWord: string): GradeOf {
  // "Research Assistant" is one name, also of an intern.
  const text = keyWord.trim().toLowerCase()
  const isEnglish = callsAJob(workIn(text)) && !/[\u4E00-\u9FFF]/.test(text)
  const words = isEnglish ? [text] : searchWords(keyWord)
  const wanted = words.flatMap(word => word.split(/(?<=.)的(?=[^士])/)).map(wantedBy)
  const parts = [
    // 广州 深圳: either will do.
    wanted.flatMap(({ word, cities }) =>
      cities.length ? [named(word), met(({ workCity }) => cities.includes(workCity))] : []),
    ...wanted.map(({ word, jobType }) => jobType ? [named(word), met(position => position.jobType === jobType)] : []),
    ...wanted.map(({ work }) =>
      (callsAJob(work) ? [work] : work.split(/[/、,，]|或者?/).filter(Boolean)).map(doing)),
  ].filter(({ length }) => length)
  return position => parts.reduce((sum, part) => sum + Math.max(...part.map(gradeOf => gradeOf(position))), 0)
}

const nothing = { name: '', words: '', text: '', jobThree: '', workCity: '' } as PositionFacts

/** The best answers first. Behind a single one follows what is near; without any, whatever is closer than nothing. */
export function found(keyWord: string, positions: PositionFacts[]) {
  if (!keyWord.trim())
    return { positions, ifNear: false }
  const gradeOf = answering(keyWord)
  const worst = Math.min(gradeOf(nothing), -1)
  const all = inGrades(positions, gradeOf).filter(({ grade }) => grade > worst)
  const [best = 0, second = 0] = all.map(({ grade }) => grade)
  const least = best < 0 ? best - 3 : second < grades.also ? -1 : grades.also
  return { positions: all.filter(({ grade }) => grade >= least).map(({ position }) => position), ifNear: best < 0 }
}

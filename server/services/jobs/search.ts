import type { PositionFacts } from '@domain/jobs/positionSearch'
import type { Wishes } from './match'
import { searchWords } from '@domain/searchWords'
import { industriesMeant } from '../professions/industries'
import { alsoCalled, callsAJob, holdsWord, isVague, jobsMeant, searchJobs } from '../professions/professions'
import { stepsFrom } from './match'
import { placeIn } from './places'

const kinds: [word: RegExp, jobType: number][] = [
  [/(?:暑期|暑假|寒假|日常)?实习生?/, 2],
  [/(?:周末|长期|短期|暑期|暑假|寒假)?兼职|小时工|钟点工|日结|临时工|零工/, 3],
  [/校园招聘|校招|(?:应届)?毕业生$|应届生?$/, 4],
  [/全职/, 1],
]
/** What people write around what they look for. */
const around = /^(?:急招|诚聘|招聘|招|想?找(?:一?[个份])?|(?:附近|周边)的?)|(?:招聘|招工|招人|工作|岗位|职位|的活儿?|的)$/

interface Wanted { word: string, cities: string[], jobType: number, work: string }

/** One word of a search: 成都兼职会计 names a place, a kind of work and the work itself. */
function wantedBy(word: string): Wanted {
  const [kind, jobType] = kinds.find(([kind]) => kind.test(word)) ?? [/$/, 0]
  const { cities, rest } = placeIn(word.replace(kind, ''))
  let work = rest
  // 技术招聘 is a job.
  while (!callsAJob(work) && around.test(work))
    work = work.replace(around, '')
  return { word, cities, jobType, work }
}

/** The work in a text that may also name a place and a kind: 护士 in 成都护士. Empty where it names none. */
export const workIn = (text: string) => callsAJob(text) ? text : wantedBy(text).work

/** Who fits in two ways comes first. What is only called so, too, is no answer of its own. */
const grades = { called: 2, meant: 1.5, mentioned: 1, calledToo: 0.01 }

function gradesOf({ word, cities, jobType, work }: Wanted) {
  const steps = stepsFrom([work])
  const isClear = !isVague(work)
  const others = new Set(alsoCalled(work).map(({ nameThree }) => nameThree))
  const industries = new Set(industriesMeant(work).map(({ name }) => name))
  const named = (text: string, { name, words }: PositionFacts) =>
    holdsWord(name, text) ? grades.called : holdsWord(words, text) ? grades.mentioned : 0
  const meant = ({ jobThree }: PositionFacts) =>
    isClear && !steps(jobThree) ? grades.meant : others.has(jobThree) ? grades.calledToo : 0
  const ofIndustry = ({ industryName }: PositionFacts) => industries.has(industryName) ? grades.mentioned : 0
  return (position: PositionFacts) => {
    const isThere = (!cities.length || cities.includes(position.workCity)) && (!jobType || position.jobType === jobType)
    const ofWork = () => Math.max(named(work, position), ofIndustry(position)) + meant(position)
    const asSplit = !isThere ? 0 : work ? ofWork() : grades.mentioned
    return Math.max(named(word, position), asSplit)
  }
}

/**
 * How well a position answers what somebody has typed; 0 where one of the words has nothing to do with it, and less
 * than 1 where one of them only calls it in a wider sense.
 */
export function answering(keyWord: string) {
  const wanted = searchWords(keyWord).map(wantedBy)
  // 广州 深圳: either will do.
  const places = wanted.filter(({ cities, jobType, work }) => cities.length && !jobType && !work)
  const others = wanted.filter(one => !places.includes(one))
  const groups = [places, ...others.map(one => [one])].filter(({ length }) => length).map(group => group.map(gradesOf))
  return (position: PositionFacts) => {
    const each = groups.map(group => group.reduce((sum, gradeOf) => sum + gradeOf(position), 0))
    const least = Math.min(...each)
    return least < 1 ? least : each.reduce((sum, grade) => sum + grade)
  }
}

/** These are in every trade, and near to none. */
const ranks = /(?:总经理|主管|总监|经理|助理|专员)$/

/**
 * The work that a word means, or that somebody leads whose title means none: 工程 of 工程主管. Or else what somebody may
 * have begun to type: 电梯 for 电梯维修.
 */
function begunBy(work: string) {
  const field = work.replace(ranks, '')
  // 治 of 三明治 begins nothing.
  if (field.length < 2)
    return []
  const known = [work, field].find(text => jobsMeant(text).length)
  if (known)
    return [known]
  return industriesMeant(work).length ? [] : searchJobs(field).map(({ nameThree }) => nameThree)
}

/** The same as the wishes of somebody who looks for it, for when there is none. Nothing where neither is meant. */
export function wishesIn(keyWord: string): Wishes | undefined {
  const wanted = searchWords(keyWord).map(wantedBy)
  const preferenceJob = wanted.flatMap(({ work }) => begunBy(work)).join()
  const preferenceIndustry = wanted.flatMap(({ work }) => industriesMeant(work).map(({ name }) => name)).join()
  const jobType = wanted.find(({ jobType }) => jobType)?.jobType ?? ''
  return preferenceJob || preferenceIndustry || jobType
    ? { preferenceJob, preferenceCity: wanted.flatMap(({ cities }) => cities).join(), jobType, preferenceIndustry }
    : undefined
}

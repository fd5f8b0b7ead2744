import type { PositionFacts } from '@domain/jobs/positionSearch'
import { jobTypeCodes } from '@domain/jobs/states'
import { searchWords } from '@domain/searchWords'
import { industriesMeant } from '../professions/industries'
import { isAmbiguousJob, isJobName, jobsMeant } from '../professions/jobsMeant'
import { containsWord, searchJobs } from '../professions/searchJobs'
import { jobsWithSameName } from '../professions/similarJobs'
import { maxRelatedSteps, sortedByGrade, stepsFrom } from './match'
import { placeIn } from './places'

const kinds: [word: RegExp, jobType: number][] = [
  [/(?:暑期|暑假|寒假|日常)?实习生?|\bintern(?:ship)?\b/, jobTypeCodes.internship],
  [/(?:大?学生)?(?:长期|短期|暑期|暑假|寒假)?兼职|[暑寒]假工|(?:[暑寒]假|周末)打工|小时工|钟点工|临时工|零工/, jobTypeCodes.partTime],
  [/校园招聘|校招|(?:应届)?毕业生$|应届生?$/, jobTypeCodes.campus],
  [/全职/, jobTypeCodes.fullTime],
]
const filler = /^(?:急招|诚聘|招聘|招工|我?想在?|周末(?=双休)|找(?:一?[个份])?|(?:附近|周边)的?)|(?:招聘(?:信息|网)?|招工|招人|工作|岗位|职位|(?:^|的)活儿?|的|吗)$/

/** Removes words that people write around a job, such as 招聘 and 附近的, but not from names of jobs such as 技术招聘. */
function withoutFiller(text: string) {
  while (!isJobName(text) && filler.test(text))
    text = text.replace(filler, '')
  return text
}

/** Splits a word of a search into city, type and job, for example 成都兼职会计. */
function parseWord(word: string) {
  const [kind, jobType] = kinds.find(([kind]) => kind.test(word)) ?? [/$/, 0]
  const { cities, rest } = placeIn(withoutFiller(word.replace(kind, '')))
  // If only one character is left, it belongs to the word: 三明治 isn't a 治 in 三明.
  return rest.length === 1
    ? { word, cities: [], jobType: 0, work: word }
    : { word, cities, jobType, work: withoutFiller(rest) }
}

/** The job in a text that may also name a city or a type: 护士 in 成都护士. Empty if it names none. */
export const workIn = (text: string) => isJobName(text) ? text : parseWord(text).work

type GradeOf = (position: PositionFacts) => number

/**
 * The grades of search results. From 0 on a position matches. Below that, each whole point is a step away from the
 * search: related work, or another city or type. `alternative` is for jobs that are sometimes called by that name.
 */
const grades = { inName: 0.03, sameJob: 0.02, inText: 0.01, alternative: -0.5, mismatch: -2, unrelated: -9 }

const gradeByName = (text: string): GradeOf => ({ name, words }) =>
  containsWord(name, text) ? grades.inName : containsWord(words, text) ? grades.inText : -Infinity
const gradeByCondition = (isMet: (position: PositionFacts) => boolean): GradeOf => position =>
  isMet(position) ? 0 : grades.mismatch

function gradeByWork(work: string): GradeOf {
  const trades = industriesMeant(work).map(({ name }) => name)
  // A 工程主管 may work in any job of the field 工程.
  const field = work.replace(/(?:总经理|主管|总监|经理|助理|专员)$/, '')
  const jobName = [work, field].find(text => jobsMeant(text).length && (isJobName(text) || !trades.length))
  // The text may be an industry, or the beginning of a job's name: 电梯 for 电梯维修.
  const possibleJobs = trades.length ? jobsMeant(work) : searchJobs(field)
  const jobNames = jobName ? [jobName] : possibleJobs.map(({ nameThree }) => nameThree)
  const steps = stepsFrom(jobNames)
  const extraDistance = jobName === work && !isAmbiguousJob(work) ? 0 : 1
  const alternatives = extraDistance ? [] : jobsWithSameName(work).map(({ nameThree }) => nameThree)
  const isWork = jobNames.length + trades.length > 0
  return (position) => {
    const distance = steps(position.jobThree) + extraDistance
    const byDistance = distance <= maxRelatedSteps ? -distance : isWork ? grades.unrelated : grades.mismatch
    const byIndustry = trades.includes(position.industryName) ? grades.inText : -Infinity
    const byText = Math.max(gradeByName(work)(position), byIndustry)
    if (!distance)
      return Math.max(byText, 0) + grades.sameJob
    // In a search for banks, a programmer at a bank comes after the jobs that are typical of banks.
    if (byText > 0)
      return jobName && byText < grades.inName && byDistance === grades.unrelated ? grades.alternative : byText
    if (!isWork && position.text.includes(work))
      return 0
    return alternatives.includes(position.jobThree) ? grades.alternative : byDistance
  }
}

/** Returns a function that grades how well a position matches a search. */
function grading(keyWord: string): GradeOf {
  // "Research Assistant" isn't split into words.
  const text = keyWord.trim().toLowerCase()
  const isEnglish = isJobName(workIn(text)) && !/[\u4E00-\u9FFF]/.test(text)
  const words = isEnglish ? [text] : searchWords(keyWord)
  const wanted = words.flatMap(word => word.split(/(?<=.)的(?=[^士])/)).map(parseWord)
  const parts = [
    // If the search names several cities, a position in one of them matches.
    wanted.flatMap(({ word, cities }) =>
      cities.length ? [gradeByName(word), gradeByCondition(({ workCity }) => cities.includes(workCity))] : []),
    ...wanted.map(({ word, jobType }) =>
      jobType ? [gradeByName(word), gradeByCondition(position => position.jobType === jobType)] : []),
    ...wanted.map(({ work }) =>
      (isJobName(work) ? [work] : work.split(/[/、,，]|或者?/).filter(Boolean)).map(gradeByWork)),
  ].filter(({ length }) => length)
  return position => parts.reduce((sum, part) => sum + Math.max(...part.map(gradeOf => gradeOf(position))), 0)
}

const emptyPosition = { name: '', words: '', text: '', jobThree: '', workCity: '' } as PositionFacts

/**
 * The matching positions, best first. A single match is followed by similar positions. If none matches, `ifNear` is
 * true and the result has the most similar positions.
 */
export function searchPositions(keyWord: string, positions: PositionFacts[]) {
  if (!keyWord.trim())
    return { positions, ifNear: false }
  const gradeOf = grading(keyWord)
  const worst = Math.min(gradeOf(emptyPosition), -1)
  const results = sortedByGrade(positions, gradeOf).filter(({ grade }) => grade > worst)
  const [best = 0, second = 0] = results.map(({ grade }) => grade)
  const least = best < 0 ? best - 3 : second < grades.alternative ? -1 : grades.alternative
  return { positions: results.filter(({ grade }) => grade >= least).map(({ position }) => position), ifNear: best < 0 }
}

import type { Analyses, Suggested } from '@domain/records'
import type { Job } from '@domain/tables/jobs'
import type { Facts } from './chapters'
import holland from '@domain/personality/content/hollandTypes.json'
import mbtiTypes from '@domain/personality/content/mbtiTypes.json'
import texts from '@domain/personality/content/reportTexts.json'
import pageTexts from '@domain/personality/content/texts.json'
import { filledIn, workYears } from '@domain/personality/tests'
import { escapeHtml } from '@domain/richText'
import { lettersOfJob, ownAim, workedAs } from '../career/library'
import { isKindOf, jobMeant, jobsMeant, nearJobs, professionOf, titleMeant, workOf } from '../professions/professions'
import { chapters, isDetailed, list, paragraph } from './chapters'

declare module '../aiTasks' {
  interface AiTaskTypes {
    personalityReport: { facts: Facts, text: Analyses }
  }
}

export const mbtiTypeOf = (result: string) => mbtiTypes.find(({ personalityType }) => personalityType === result)!
export const interestOf = (id: string) => holland.types.find(type => type.id === id)!
/** What the two strongest interests mean together, in either order. */
export const pairOf = (result: string) =>
  holland.combinations.find(({ id }) => id.includes(result[0]) && id.includes(result[1]))!

/** A type's own view of things, whichever test it comes from. */
function character({ linkId, result, workYear, resume }: Facts) {
  if (linkId === 1) {
    const { advice, weaknesses, closing, jobs, majors } = mbtiTypeOf(result)
    return {
      advice,
      weaknesses,
      closing,
      jobs: jobs.map(({ jobName }) => jobName),
      majors,
      has: (letter: string) => result.includes(letter),
    }
  }
  const { advice, adviceAtWork, weaknesses, closing, jobDesc } = interestOf(result[0])
  const hasWorked = workYears.indexOf(workYear) > 0 || !!resume?.work
  return {
    advice: hasWorked ? adviceAtWork : advice,
    weaknesses,
    closing,
    jobs: jobDesc.split('、'),
    majors: pairOf(result).majors,
    has: (letter: string) => result.slice(0, 3).includes(letter),
  }
}

/** What somebody works as, or has worked as last. */
const ownJobs = ({ resume }: Facts) =>
  workedAs({ companyName: resume?.work?.place, jobName: resume?.work?.role }, resume?.majors ?? [])

/** The wished job. Of several that its name can mean it is the one that somebody has or has studied for. */
const aimOf = (facts: Facts) =>
  ownAim(facts.jobName, ownJobs(facts), facts.resume?.majors ?? []) ?? jobsMeant(facts.jobName)[0]

/** Whether somebody works as that or has, whenever that was. Waiters don't know what it is to head a restaurant. */
const hasDone = (facts: Facts, job: Job) =>
  [...ownJobs(facts), ...(facts.resume?.work?.earlier ?? []).flatMap(role => jobMeant(role) ?? [])]
    .some(one => isKindOf(one, job))

/** Whom the next steps are for. Years of work say little of the wished job, unless it is the one that somebody has. */
function stageOf(facts: Facts, job?: Job) {
  const { workYear, jobName, resume } = facts
  const own = ownJobs(facts)
  const [student] = workYears
  if (workYear === student)
    return !resume ? 'anyStudent' : resume.isPupil ? 'pupil' : resume.isLastYear ? 'lastYear' : student
  if (resume?.work?.isOver)
    return 'between'
  if (!jobName)
    return 'unknown'
  if (job && own.some(one => isKindOf(one, job)) && workYear)
    return workYear
  // Whoever goes back to a trade of theirs needn't ask how one begins.
  return job && hasDone(facts, job) ? 'between' : 'toward'
}

type Character = ReturnType<typeof character>
type Category = typeof texts.categories[number]

/** The trade whose texts speak of a job. Drivers stand among the office jobs of the table, and keep nobody's files. */
const tradeOf = (job: Job) => job.nameThree === '司机' ? '生活服务' : professionOf(job).nameOne

/** Whether such a person suits the wished job: what it asks for, and how far that is their own already. */
function feasibility(facts: Facts, own: Character, job?: Job, category?: Category) {
  const { linkId, jobName } = facts
  const { opening, several, nearest, suggested, demands, closing, done, typedJob, noJob } = texts.feasibility
  if (!job || !category) {
    return paragraph(jobName
      ? filledIn(typedJob, { jobName: escapeHtml(jobName) })
      : filledIn(noJob, { jobs: own.jobs.slice(0, 3).join('、') }))
  }
  const wanted = linkId === 1
    ? [...category.letters].map(id => texts.letters.find(letter => letter.id === id)!)
    : [...lettersOfJob(job).slice(0, 2)].map(id => texts.interests.find(interest => interest.id === id)!)
  const asked = wanted.map(({ id, demand, match, train }, index) =>
    paragraph(filledIn(demands[index], { demand }), own.has(id) ? match : train))
  const daily = workOf(job).duties.slice(0, 4).join('、')
  const named = { jobName: escapeHtml(jobName), example: job.nameThree, category: category.name, daily }
  // 挖掘机司机 are 司机 by their name, and take no guests to the station.
  const text = jobsMeant(jobName).length > 1 ? several : job.nameThree.includes(jobName) ? opening : nearest
  return paragraph(filledIn(text, named), own.jobs.includes(job.nameThree) ? suggested : '')
    + asked.join('')
    + paragraph(hasDone(facts, job) ? done : closing)
}

function careerPlan(facts: Facts, job?: Job, category?: Category) {
  const steps = (texts.plan as Record<string, string[]>)[stageOf(facts, job)] ?? texts.plan.unknown
  const jobName = escapeHtml(facts.jobName || texts.defaults.jobName)
  return list(steps.map(step => filledIn(step, { jobName, proof: category?.proof ?? texts.defaults.proof })))
}

/** What to make of one's strengths, and what to mind. */
function development(facts: Facts, { advice, weaknesses, closing }: Character) {
  const { opening, care, closing: end } = texts.development
  const isEncouraging = facts.largeModelId === 3
  return paragraph(opening)
    + list(advice)
    + paragraph(filledIn(care, { weaknesses: weaknesses.slice(0, isDetailed(facts) ? undefined : 1).join('；') }))
    + paragraph(end)
    + (isEncouraging ? paragraph(closing) : '')
}

const headed = (heading: string, html: string) => `<h2>${heading}</h2>${html}`

/** The three analyses of a report, over what the test has shown and what its user is after. */
export function analysed(told: Facts): Analyses {
  const facts = { ...told, jobName: titleMeant(told.jobName) }
  const { linkId, result } = facts
  const own = character(facts)
  const job = aimOf(facts)
  const category = job && texts.categories.find(({ name }) => name === tradeOf(job))
  const majorReason
    = linkId === 1 ? '和你的性格相近' : `兼顾${interestOf(result[0]).name}和${interestOf(result[1]).name}的兴趣`
  const { analyses } = pageTexts.report
  return {
    feasibility: headed(analyses.feasibility, feasibility(facts, own, job, category)),
    careerPlan: headed(analyses.plan, careerPlan(facts, job, category)),
    development: headed(analyses.development, development(facts, own)),
    chapters: chapters(facts),
    jobs: job ? nearby(job, own.jobs) : [],
    majors: own.majors.map((name): Suggested => ({ name, reason: majorReason })),
  }
}

/** Jobs next to the one that is aimed at. Those that suit the type, too, come first. */
function nearby(aim: Job, suitable: string[]): Suggested[] {
  const isSuitable = ({ nameThree }: Job) => suitable.includes(nameThree)
  return nearJobs(aim)
    .slice(0, 2)
    .flat()
    .toSorted((a, b) => Number(isSuitable(b)) - Number(isSuitable(a)))
    .slice(0, 6)
    .map(job => ({ name: job.nameThree, reason: isSuitable(job) ? '方向相近，也适合你的类型' : `和${aim.nameThree}方向相近` }))
}

import type { Analyses, Suggested } from '@domain/records'
import type { Job } from '@domain/tables/jobs'
import type { Facts } from './chapters'
import holland from '@domain/personality/content/hollandTypes.json'
import mbtiTypes from '@domain/personality/content/mbtiTypes.json'
import texts from '@domain/personality/content/reportTexts.json'
import pageTexts from '@domain/personality/content/texts.json'
import { filledIn, workYears } from '@domain/personality/tests'
import { escapeHtml } from '@domain/richText'
import { jobs } from '@domain/tables/jobs'
import { lettersOfJob } from '../career/library'
import { jobMeant, nearJobs, professionOf, titleMeant, workOf } from '../professions/professions'
import { chapters, isDetailed, list, paragraph } from './chapters'

declare module '../making' {
  interface Works {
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
  return { advice: hasWorked ? adviceAtWork : advice, weaknesses, closing, jobs: jobDesc.split('、'), majors: pairOf(result).majors, has: (letter: string) => result.slice(0, 3).includes(letter) }
}

/** Whom the next steps are for. Years of work say little of the wished job, unless it is the one that somebody has. */
function stageOf({ workYear, jobName, resume }: Facts, job?: Job) {
  const [student] = workYears
  if (workYear === student)
    return !resume ? 'anyStudent' : resume.isPupil ? 'pupil' : resume.isLastYear ? 'lastYear' : student
  if (resume?.work?.isOver)
    return 'between'
  if (!jobName)
    return 'unknown'
  return job && resume?.work && jobMeant(resume.work.role) === job && workYear ? workYear : 'toward'
}

/** The three analyses of a report, over what the test has shown and what its user is after. */
export function analysed(told: Facts): Analyses {
  const facts = { ...told, jobName: titleMeant(told.jobName) }
  const { linkId, largeModelId } = facts
  const isEncouraging = largeModelId === 3
  const own = character(facts)
  const job = jobs.find(({ id }) => id === facts.jobId) ?? jobMeant(facts.jobName)
  const category = job && texts.categories.find(({ name }) => name === professionOf(job).nameOne)
  const jobName = escapeHtml(facts.jobName || texts.defaults.jobName)
  const { analyses } = pageTexts.report

  const { opening, suggested, demands, closing, typedJob, noJob } = texts.feasibility
  const wanted
    = category
      && (linkId === 1
        ? [...category.letters].map(id => texts.letters.find(letter => letter.id === id)!)
        : [...lettersOfJob(job).slice(0, 2)].map(id => texts.interests.find(interest => interest.id === id)!))
  const feasibility = wanted
    ? paragraph(filledIn(opening, { jobName, category: category.name, daily: workOf(job).duties.slice(0, 4).join('、') }), own.jobs.includes(job.nameThree) ? suggested : '')
    + wanted.map(({ id, demand, match, train }, index) => paragraph(filledIn(demands[index], { demand }), own.has(id) ? match : train)).join('')
    + paragraph(closing)
    : paragraph(facts.jobName ? filledIn(typedJob, { jobName }) : filledIn(noJob, { jobs: own.jobs.slice(0, 3).join('、') }))

  const steps = (texts.plan as Record<string, string[]>)[stageOf(facts, job)] ?? texts.plan.unknown
  const careerPlan = list(
    steps.map(step => filledIn(step, { jobName, proof: category?.proof ?? texts.defaults.proof })),
  )

  const care = (isDetailed(facts) ? own.weaknesses : own.weaknesses.slice(0, 1)).map(weakness =>
    filledIn(texts.development.care, { weakness }),
  )
  const development = paragraph(texts.development.opening) + list(own.advice) + care.map(text => paragraph(text)).join('')
    + paragraph(texts.development.closing) + (isEncouraging ? paragraph(own.closing) : '')

  const headed = (heading: string, html: string) => `<h2>${heading}</h2>${html}`
  return {
    feasibility: headed(analyses.feasibility, feasibility),
    careerPlan: headed(analyses.plan, careerPlan),
    development: headed(analyses.development, development),
    chapters: chapters(facts, job),
    jobs: job ? nearby(job, own.jobs) : [],
    majors: own.majors.map((name): Suggested => ({ name, reason: linkId === 1 ? '和你的性格相近' : `兼顾${interestOf(facts.result[0]).name}和${interestOf(facts.result[1]).name}的兴趣` })),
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

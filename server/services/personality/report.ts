import type { Analyses, SuitableCareer } from '@domain/records'
import type { Job } from '@domain/tables/jobs'
import type { TestFacts } from './chapters'
import { workExperiences } from '@domain/people/workExperience'
import holland from '@domain/personality/content/hollandTypes.json'
import mbtiTypes from '@domain/personality/content/mbtiTypes.json'
import texts from '@domain/personality/content/reportTexts.json'
import pageTexts from '@domain/personality/content/texts.json'
import { fillPlaceholders, reportVersionIds, testKinds } from '@domain/personality/tests'
import { escapeHtml } from '@domain/richText'
import { interestsOfJob, jobsWorkedAs, resolveJob } from '../career/library'
import { professionOf } from '../professions/internships'
import { jobDataOf } from '../professions/jobData'
import { jobMeant, jobsMeant } from '../professions/jobsMeant'
import { jobTitleFor } from '../professions/jobTitles'
import { isKindOf, similarJobs } from '../professions/similarJobs'
import { chapters, htmlList, htmlParagraph, isDetailed } from './chapters'

declare module '../aiTasks' {
  interface AiTaskTypes {
    personalityReport: { facts: TestFacts, text: Analyses }
  }
}

export const mbtiTypeOf = (result: string) => mbtiTypes.find(({ personalityType }) => personalityType === result)!
export const interestOf = (id: string) => holland.types.find(type => type.id === id)!
/** The texts about the combination of the two strongest interests, in either order. */
export const pairOf = (result: string) =>
  holland.combinations.find(({ id }) => id.includes(result[0]) && id.includes(result[1]))!

/** The texts about the user's type, in the same form for both tests. */
function character({ linkId, result, workYear, resume }: TestFacts) {
  if (linkId === testKinds.mbti) {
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
  const hasWorked = workExperiences.indexOf(workYear) > 0 || !!resume?.work
  return {
    advice: hasWorked ? adviceAtWork : advice,
    weaknesses,
    closing,
    jobs: jobDesc.split('、'),
    majors: pairOf(result).majors,
    has: (letter: string) => result.slice(0, 3).includes(letter),
  }
}

/** What the user's latest job is called in the table of jobs. */
const ownJobs = ({ resume }: TestFacts) =>
  jobsWorkedAs({ companyName: resume?.work?.place, jobName: resume?.work?.role }, resume?.majors ?? [])

/** The job that the user wants. If its name can mean several jobs, the one that the user has had or studied for. */
const wantedJob = (facts: TestFacts) =>
  resolveJob(facts.jobName, ownJobs(facts), facts.resume?.majors ?? []) ?? jobsMeant(facts.jobName)[0]

/** Whether the user has ever had this job. A similar job isn't enough: waiters haven't managed a restaurant. */
const hasDone = (facts: TestFacts, job: Job) =>
  [...ownJobs(facts), ...(facts.resume?.work?.earlier ?? []).flatMap(role => jobMeant(role) ?? [])]
    .some(known => isKindOf(known, job))

/** The key of the advice in `texts.plan`. Years of work only matter if they were in the wanted job. */
function stageOf(facts: TestFacts, job?: Job) {
  const { workYear, jobName, resume } = facts
  const pastJobs = ownJobs(facts)
  const [student] = workExperiences
  if (workYear === student)
    return !resume ? 'anyStudent' : resume.isPupil ? 'pupil' : resume.isLastYear ? 'lastYear' : student
  if (resume?.work?.isOver)
    return 'between'
  if (!jobName)
    return 'unknown'
  if (job && pastJobs.some(known => isKindOf(known, job)) && workYear)
    return workYear
  // Users who return to an earlier job don't need advice for beginners.
  return job && hasDone(facts, job) ? 'between' : 'toward'
}

type Character = ReturnType<typeof character>
type Category = typeof texts.categories[number]

/** The category whose texts suit a job. The table has 司机 in a category of office jobs. */
const categoryFor = (job: Job) => job.nameThree === '司机' ? '生活服务' : professionOf(job).nameOne

/** How well the user's type suits the wanted job. */
function feasibility(facts: TestFacts, type: Character, job?: Job, category?: Category) {
  const { linkId, jobName } = facts
  const { opening, several, nearest, suggested, demands, closing, done, typedJob, noJob } = texts.feasibility
  if (!job || !category) {
    return htmlParagraph(jobName
      ? fillPlaceholders(typedJob, { jobName: escapeHtml(jobName) })
      : fillPlaceholders(noJob, { jobs: type.jobs.slice(0, 3).join('、') }))
  }
  const demanded = linkId === testKinds.mbti
    ? [...category.letters].map(id => texts.letters.find(letter => letter.id === id)!)
    : [...interestsOfJob(job).slice(0, 2)].map(id => texts.interests.find(interest => interest.id === id)!)
  const requirements = demanded.map(({ id, demand, match, train }, index) =>
    htmlParagraph(fillPlaceholders(demands[index], { demand }), type.has(id) ? match : train))
  const daily = jobDataOf(job).duties.slice(0, 4).join('、')
  const named = { jobName: escapeHtml(jobName), example: job.nameThree, category: category.name, daily }
  // A job that isn't in the table is described by a similar one: 挖掘机司机 by 司机.
  const text = jobsMeant(jobName).length > 1 ? several : job.nameThree.includes(jobName) ? opening : nearest
  return htmlParagraph(fillPlaceholders(text, named), type.jobs.includes(job.nameThree) ? suggested : '')
    + requirements.join('')
    + htmlParagraph(hasDone(facts, job) ? done : closing)
}

function careerPlan(facts: TestFacts, job?: Job, category?: Category) {
  const steps = (texts.plan as Record<string, string[]>)[stageOf(facts, job)] ?? texts.plan.unknown
  const jobName = escapeHtml(facts.jobName || texts.defaults.jobName)
  const { proof } = category ?? texts.defaults
  return htmlList(steps.map(step => fillPlaceholders(step, { jobName, proof })))
}

/** Advice on the user's strengths and weaknesses. */
function development(facts: TestFacts, { advice, weaknesses, closing }: Character) {
  const { opening, care, closing: end } = texts.development
  const isEncouraging = facts.largeModelId === reportVersionIds.encouraging
  return htmlParagraph(opening)
    + htmlList(advice)
    + htmlParagraph(fillPlaceholders(care, { weaknesses: weaknesses.slice(0, isDetailed(facts) ? undefined : 1).join('；') }))
    + htmlParagraph(end)
    + (isEncouraging ? htmlParagraph(closing) : '')
}

const withHeading = (heading: string, html: string) => `<h2>${heading}</h2>${html}`

/** Writes a report about the result of the test and the wanted job. */
export function writeAnalyses(given: TestFacts): Analyses {
  const facts = { ...given, jobName: jobTitleFor(given.jobName) }
  const { linkId, result } = facts
  const type = character(facts)
  const job = wantedJob(facts)
  const category = job && texts.categories.find(({ name }) => name === categoryFor(job))
  const majorReason
    = linkId === testKinds.mbti ? '和你的性格相近' : `兼顾${interestOf(result[0]).name}和${interestOf(result[1]).name}的兴趣`
  const { analyses } = pageTexts.report
  return {
    feasibility: withHeading(analyses.feasibility, feasibility(facts, type, job, category)),
    careerPlan: withHeading(analyses.plan, careerPlan(facts, job, category)),
    development: withHeading(analyses.development, development(facts, type)),
    chapters: chapters(facts),
    jobs: job ? suggestSimilarJobs(job, type.jobs) : [],
    majors: type.majors.map((name): SuitableCareer => ({ name, reason: majorReason })),
  }
}

/** Jobs similar to the wanted one. Those that suit the user's type come first. */
function suggestSimilarJobs(wanted: Job, suitable: string[]): SuitableCareer[] {
  const isSuitable = ({ nameThree }: Job) => suitable.includes(nameThree)
  return similarJobs(wanted)
    .slice(0, 2)
    .flat()
    .toSorted((a, b) => Number(isSuitable(b)) - Number(isSuitable(a)))
    .slice(0, 6)
    .map(job => ({ name: job.nameThree, reason: isSuitable(job) ? '方向相近，也适合你的类型' : `和${wanted.nameThree}方向相近` }))
}

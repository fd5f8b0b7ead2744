import type { Case } from '@domain/resumes/cases'
import type { Area } from '../../api'
import type { Mark } from '../../services/community/marks'
import { caseCategories, casesOf, fillTips, jobsOfCategory } from '@domain/resumes/cases'
import { Marks } from '../../services/community/marks'
import { professionOf } from '../../services/professions/internships'
import { jobMeant } from '../../services/professions/jobsMeant'
import { similarJobs } from '../../services/professions/similarJobs'

/** How many example texts of each category are free. Members see all of them. */
const casesForAll = 3

declare module '../../store' {
  interface Kinds {
    caseLike: Mark
  }
}

/**
 * The first known job in `titles`, where former jobs come before the wanted one. Owners of a shop count as its manager.
 */
function jobNamed(titles = '') {
  const jobs = titles.split(',').map(title => jobMeant(title) ?? (/店/.test(title) ? jobMeant('店长') : undefined))
  return jobs.find(Boolean) ?? (titles.includes('老板') ? jobMeant('店长') : undefined)
}

/** Sorts example texts by job: the user's own job first, then the most similar jobs, then jobs of the same trade. */
function sortByJob(cases: Case[], titles?: string) {
  const job = jobNamed(titles)
  if (!job)
    return cases
  const wanted = professionOf(job)
  const [nearest] = similarJobs(job)
  const similarity = ({ caseTitleOne, caseTitleTwo }: Case) =>
    Math.max(...[caseTitleOne, caseTitleTwo].map((title) => {
      const titleJob = jobMeant(title)
      if (!titleJob)
        return 0
      const profession = professionOf(titleJob)
      const matches = [profession.nameTwo === wanted.nameTwo, nearest.includes(profession), profession === wanted]
      return matches.lastIndexOf(true) + 1
    }))
  return cases.toSorted((a, b) => similarity(b) - similarity(a))
}

const jobsByCategory = new Map<number, ReturnType<typeof professionOf>[]>()
/** The jobs to which the example texts of a category belong. Cached, because finding them takes a while. */
function jobsIn(categoryId: number) {
  const jobs = jobsByCategory.get(categoryId) ?? casesOf(categoryId, 0).flatMap(({ caseTitleTwo }) => {
    const job = jobMeant(caseTitleTwo)
    return job ? [professionOf(job)] : []
  })
  jobsByCategory.set(categoryId, jobs)
  return jobs
}

/**
 * The category of example texts that fits a job best: the category for that job, or else the one with the most texts
 * from the same trade, from similar jobs, or from the same field.
 */
function categoryFor(parentId: number, titles: string) {
  const job = jobNamed(titles)
  if (!job)
    return
  const wanted = professionOf(job)
  const categories = caseCategories(parentId).flatMap(({ name, list }) =>
    list.map(({ moduleId: id, name: categoryName }) => ({ id, name: `${name}-${categoryName}` })))
  const ownCategory = categories.find(({ id }) => jobsOfCategory(id)?.includes(wanted.nameThree))
  if (ownCategory)
    return ownCategory
  const others = categories.filter(({ id }) => !jobsOfCategory(id)).map(one => ({ ...one, jobs: jobsIn(one.id) }))
  const allJobs = others.flatMap(({ jobs }) => jobs)
  const sameTrade = allJobs.filter(({ nameTwo }) => nameTwo === wanted.nameTwo)
  const sameField = allJobs.filter(({ nameOne }) => nameOne === wanted.nameOne)
  for (const group of [sameTrade, ...similarJobs(job), sameField]) {
    const [best] = others
      .map(({ id, name, jobs }) => ({ id, name, count: jobs.filter(profession => group.includes(profession)).length }))
      .sort((a, b) => b.count - a.count)
    if (best?.count)
      return best
  }
}

/** Example texts and tips for the editors of a resume. */
export const cases: Area = ({ get, post, guest }, { store }) => {
  const likes = new Marks(store, 'caseLike', 'moduleId')

  guest.get('app/common/getCvFillTipsByParentId', ({ query }) => ({ cvFillTipsEntityList: fillTips(query.id, query.lang) }))

  guest.get('app/common/getCvModuleCasesClass', ({ query: { id, job = '' } }) =>
    ({ cvModuleCasesEntityList: caseCategories(id), fitting: categoryFor(id, job) }))

  /** `total` includes the examples that only members see. */
  get('app/common/getCvModuleCasesByParentId', ({ user, query }) => {
    const sorted = sortByJob(casesOf(query.id, query.lang), query.job)
    const shown = sorted.slice(0, user.ifMember ? undefined : casesForAll)
    return {
      total: sorted.length,
      cvModuleCasesEntityList: shown.map(example => ({
        ...example,
        allAgree: likes.count(example.moduleId),
        agree: likes.has(user, example.moduleId) ? 1 : 0,
      })),
    }
  })

  post('app/common/giveLike', ({ user, body }) => likes.add(user, body.moduleId))
  post('app/common/cancelLike', ({ user, body }) => likes.remove(user, body.moduleId))
}

import type { Case } from '@domain/resumes/cases'
import type { Area } from '../../api'
import type { Mark } from '../../services/community/marks'
import { caseClasses, casesOf, fillTips, jobsOfClass } from '@domain/resumes/cases'
import { Marks } from '../../services/community/marks'
import { jobMeant, nearJobs, professionOf } from '../../services/professions/professions'

/** How many examples of a class are open to everyone. */
const casesForAll = 3

declare module '../../store' {
  interface Kinds {
    caseLike: Mark
  }
}

/**
 * The first job that the titles name, what somebody did before what they look for. Whoever has a shop does what its
 * manager does.
 */
function jobNamed(titles = '') {
  const named = titles.split(',').map(title => jobMeant(title) ?? (/店/.test(title) ? jobMeant('店长') : undefined))
  return named.find(Boolean) ?? (titles.includes('老板') ? jobMeant('店长') : undefined)
}

/** The examples of people who do this very job come first, then those of the nearest jobs, then of its trade. */
function alikeFirst(cases: Case[], titles?: string) {
  const job = jobNamed(titles)
  if (!job)
    return cases
  const wanted = professionOf(job)
  const [nearest] = nearJobs(job)
  const likeness = ({ caseTitleOne, caseTitleTwo }: Case) =>
    Math.max(...[caseTitleOne, caseTitleTwo].map((title) => {
      const own = jobMeant(title)
      if (!own)
        return 0
      const profession = professionOf(own)
      const alike = [profession.nameTwo === wanted.nameTwo, nearest.includes(profession), profession === wanted]
      return alike.lastIndexOf(true) + 1
    }))
  return cases.toSorted((a, b) => likeness(b) - likeness(a))
}

const knownJobs = new Map<number, ReturnType<typeof professionOf>[]>()
/** Whose texts a class holds. They are the same each time, and take a while to read. */
function jobsIn(classId: number) {
  const found = knownJobs.get(classId) ?? casesOf(classId, 0).flatMap(({ caseTitleTwo }) => {
    const job = jobMeant(caseTitleTwo)
    return job ? [professionOf(job)] : []
  })
  knownJobs.set(classId, found)
  return found
}

/**
 * Where classes are kinds of work, the one that is made for this job. Else the one with most examples of its trade, or
 * of the jobs nearest to it, or of its whole field.
 */
function classFor(parentId: number, titles: string) {
  const job = jobNamed(titles)
  if (!job)
    return
  const wanted = professionOf(job)
  const classes = caseClasses(parentId).flatMap(({ name, list }) =>
    list.map(({ moduleId: id, name: own }) => ({ id, name: `${name}-${own}` })))
  const made = classes.find(({ id }) => jobsOfClass(id)?.includes(wanted.nameThree))
  if (made)
    return made
  const others = classes.filter(({ id }) => !jobsOfClass(id)).map(one => ({ ...one, jobs: jobsIn(one.id) }))
  const shown = others.flatMap(({ jobs }) => jobs)
  const ofTrade = shown.filter(({ nameTwo }) => nameTwo === wanted.nameTwo)
  const ofField = shown.filter(({ nameOne }) => nameOne === wanted.nameOne)
  for (const ring of [ofTrade, ...nearJobs(job), ofField]) {
    const [best] = others
      .map(({ id, name, jobs }) => ({ id, name, count: jobs.filter(one => ring.includes(one)).length }))
      .sort((a, b) => b.count - a.count)
    if (best?.count)
      return best
  }
}

/** Example texts and tips that stand beside the editors of a resume. */
export const cases: Area = ({ get, post, guest }, { store }) => {
  const likes = new Marks(store, 'caseLike', 'moduleId')

  guest.get('app/common/getCvFillTipsByParentId', ({ query }) => ({ cvFillTipsEntityList: fillTips(query.id, query.lang) }))

  guest.get('app/common/getCvModuleCasesClass', ({ query: { id, job = '' } }) =>
    ({ cvModuleCasesEntityList: caseClasses(id), fitting: classFor(id, job) }))

  /** `total` tells what a membership would open. */
  get('app/common/getCvModuleCasesByParentId', ({ user, query }) => {
    const all = alikeFirst(casesOf(query.id, query.lang), query.job)
    const shown = all.slice(0, user.ifMember ? undefined : casesForAll)
    return {
      total: all.length,
      cvModuleCasesEntityList: shown.map(one => ({
        ...one,
        allAgree: likes.count(one.moduleId),
        agree: likes.has(user, one.moduleId) ? 1 : 0,
      })),
    }
  })

  post('app/common/giveLike', ({ user, body }) => likes.add(user, body.moduleId))
  post('app/common/cancelLike', ({ user, body }) => likes.remove(user, body.moduleId))
}

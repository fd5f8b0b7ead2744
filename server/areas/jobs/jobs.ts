/*
 * Answers the calls for lists of positions, their details and the user's collection, all from the
 * `jobs` service. Two generations of list calls end in the same `jobs.find`: one passes its
 * filters nearly as they come, the other first translates its codes through `levels` and `years`.
 * What is found is cut into pages and turned into what the app shows.
 */
import type { JobCollection } from '@domain/records'
import type { Area, Call, GuestCall } from '../../api'
import { industryTree } from '@domain/tables/industries'
import { paged } from '../../listPage'
import { textOf } from '../../reading'

/** The older filters have scales of their own: each entry names the codes of positions that it takes in. */
const levels = [[], [1, 2], [3], [4], [5], [6]]
/**
 * The place in the list is the older code: `jobYear` 2 becomes 4. Codes beyond 5 have no entry and
 * become 0 where this is used.
 */
const years = [0, 3, 4, 5, 6, 7]

/** Positions, and what users collect of them. */
export const positions: Area = ({ get, put, guest }, { jobs }) => {
  // Missing filters and text that isn't a number both become 0, since `Number` gives NaN for them.
  const found = ({ user, query: { keyWord, city, jobType, jobExperience, educationBackground, industry, companyId } }: GuestCall) => jobs.find({
    keyWord: textOf(keyWord, 50),
    city,
    jobType: Number(jobType) || 0,
    jobExperience: Number(jobExperience) || 0,
    educationBackground: Number(educationBackground) || 0,
    industry,
    companyId: Number(companyId) || 0,
  }, user)

  guest.get('app/recruitment/companyjobs/queryJobListByParams', call => ({
    cityList: jobs.cities(),
    page: paged(found(call), call.query, position => jobs.shown(position, call.user)),
  }))
  // A missing company becomes -1 rather than the 0 that `found` passes when no company is asked
  // for. The limit of 100 yields to one in the query.
  guest.get('app/recruitment/companyjobs/jobPageByCompanyId', ({ user, query }) => ({
    list: paged(jobs.find({ companyId: Number(query.companyId) || -1 }, user), { limit: 100, ...query }, position => jobs.shown(position, user)),
  }))
  // 全国 means the whole country, so it is passed on as no city. An unknown `industryId` leaves the
  // industry undefined.
  guest.get('app/job/getJobListNew', ({ user, query: { keyWord, city = '', jobType, jobYear, educationBackground, industryId, ...asked } }) => ({
    jobInfoList: paged(jobs.find({
      keyWord: textOf(keyWord, 50),
      city: city === '全国' ? '' : city,
      jobType: Number(jobType) || 0,
      jobExperience: years[Number(jobYear)] ?? 0,
      educationBackground: levels[Number(educationBackground)] ?? [],
      industry: industryTree.find(({ id }) => id === Number(industryId))?.label,
    }, user), { limit: 20, ...asked }, position => jobs.shown(position, user)),
  }))

  /** Like a given position; without one, what many read. */
  const similar = ({ user, query: { jobId } }: GuestCall) => ({ list: jobId ? jobs.similar(jobId, user) : jobs.find({}, user).slice(0, 10).map(position => jobs.shown(position, user)) })
  guest.get('app/recruitment/companyjobs/querySimilarJob', similar)
  guest.get('app/job/querySimilarJobNew', similar)
  guest.get('app/recruitment/companyjobs/querySimilarJobByExpect', ({ user, query }) => ({ list: jobs.expected(textOf(query.jobcategorys, 200).split('、').filter(Boolean), user) }))

  // The view is counted under the id of the position that was found, and the answer is fetched
  // after that.
  const detail = ({ user, query }: GuestCall) => {
    const { id } = jobs.get(query.id)
    jobs.read(id)
    return { jobInfo: jobs.get(id, user) }
  }
  guest.get('app/recruitment/companyjobs/queryJobInfoById', detail)
  get('app/recruitment/companyjobs/queryJobInfoByIdLogin', detail)
  // Doesn't go through `detail`, so this call counts no view.
  guest.get('app/job/getJobInfoByIdNew', ({ query }) => ({ jobInfo: jobs.get(query.id) }))

  /** A collection is named by its position: one user collects each once. */
  const collected = ({ user, query }: Call) => ({
    list: paged(jobs.collected.of(user), query, (id): JobCollection => ({ collectId: id, companyJobsId: id, jobsEntity: jobs.get(id, user) })),
  })
  get('app/recruitment/jobscollect/myJobCollect', collected)
  put('app/recruitment/jobscollect/myJobCollect', collected)
  put('app/recruitment/jobscollect/jobsCollect', ({ user, body }) => jobs.collected.add(user, jobs.get(body.companyJobsId).id))
  get('app/recruitment/jobscollect/cancelCollection/:id', ({ user, params }) => jobs.collected.remove(user, params.id))
}

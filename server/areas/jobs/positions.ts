/*
 * Answers the calls for lists of positions, their details and the user's collection. The service's
 * searches give ids, from which the positions of a page are built for the user who asks. Older
 * calls share these searches: their filters are converted on the way in, and `withOlderFields`
 * adds the fields they expect on the way out.
 */
import type { JobCollection, JobInfo, OlderJobInfo } from '@domain/records'
import type { Area, Call, GuestCall } from '../../api'
import { industryTree } from '@domain/tables/industries'
import { paginate } from '../../utils/pagination'

/** Converts the `jobYear` filter of older calls into `jobExperience`. */
const experienceOf = [0, 3, 4, 5, 6, 7]

/** A position with the fields of older calls. `jobYear` 2 stands for students and graduates. */
const withOlderFields = (job: JobInfo): OlderJobInfo => ({
  ...job,
  jobYear: [1, 8].includes(job.jobExperience) ? 2 : job.jobExperience,
  shortName: job.companyEntity?.companyNickName ?? '',
  logoImageName: job.companyLogo,
  salaryType: job.salaryMoneyLowest > 0 ? ({ 4: 1, 2: 3 } as Record<number, number>)[job.compensationUnit] ?? 0 : 0,
})

/** Positions, and the user's collection of them. */
export const positionsArea: Area = ({ get, put, guest }, { positions }) => {
  guest.get('app/recruitment/companyjobs/queryJobListByParams', ({ user, query }) => {
    // The filters are taken from the query as they are, and `ifNear` goes along to the app beside
    // the page.
    const { ids, ifNear } = positions.search(query.keyWord ?? '', query, user)
    return {
      cityList: positions.cities(),
      ...positions.hasWanted(user),
      ifNear,
      page: paginate(ids, query, id => positions.get(id, user)),
    }
  })
  // Without a company the filter is -1 instead of being absent. A limit in the query replaces the
  // 100, as it is spread later.
  guest.get('app/recruitment/companyjobs/jobPageByCompanyId', ({ user, query }) => ({
    list: paginate(positions.find({ companyId: query.companyId || -1 }, user), { limit: 100, ...query }, id =>
      positions.get(id, user)),
  }))
  // `jobYear` 2 becomes 4 through `experienceOf`, and a missing or unlisted one becomes 0. The
  // rest of the query, `asked`, only serves the paging, where its limit goes before the default of
  // 20.
  guest.get('app/job/getJobListNew', ({ user, query: { keyWord, city, jobType, jobYear, educationBackground, industryId, ...asked } }) => ({
    jobInfoList: paginate(positions.search(keyWord ?? '', {
      city: city === '全国' ? '' : city,
      jobType,
      jobExperience: experienceOf[jobYear ?? 0] ?? 0,
      educationBackground,
      industry: industryTree.find(({ id }) => id === industryId)?.label,
    }, user).ids, { limit: 20, ...asked }, id => withOlderFields(positions.get(id, user))),
  }))

  const similar = ({ user, query }: GuestCall<'app/recruitment/companyjobs/querySimilarJob'>) => ({ list: positions.similar(query.jobId, user) })
  guest.get('app/recruitment/companyjobs/querySimilarJob', similar)
  // Takes the same list as the newer call and only adds the older fields.
  guest.get('app/job/querySimilarJobNew', call => ({ list: similar(call).list.map(withOlderFields) }))
  guest.get('app/recruitment/companyjobs/querySimilarJobByExpect', ({ user, query }) => {
    // 护士、 splits into 护士 and an empty name, which the filter drops.
    const names = query.jobcategorys.split('、').filter(Boolean)
    // Counts the matches of the names, which needn't be the length of the list. Without names it
    // is 0, though the list is still asked for.
    const fittingNum = names.length ? positions.matchingIds(names, user).length : 0
    return { list: positions.recommended(names, user), fittingNum }
  })

  // The view is counted before the position is fetched for the answer, and under the id of the
  // position that was found.
  const detail = ({ user, query }: GuestCall<'app/recruitment/companyjobs/queryJobInfoById'>) => {
    const { id } = positions.get(query.id)
    positions.countView(id)
    return { jobInfo: positions.get(id, user) }
  }
  guest.get('app/recruitment/companyjobs/queryJobInfoById', detail)
  get('app/recruitment/companyjobs/queryJobInfoByIdLogin', detail)
  // Fetches the position without a user and counts no view, unlike `detail`.
  guest.get('app/job/getJobInfoByIdNew', ({ query }) => ({ jobInfo: withOlderFields(positions.get(query.id)) }))

  /** The positions that the user has collected. As each can be collected once, an entry has the id of its position. */
  const collected = ({ user, query }: Call<'app/recruitment/jobscollect/myJobCollect'>) => ({
    list: paginate(positions.collected.of(user), query, (id): JobCollection => ({
      collectId: id,
      companyJobsId: id,
      jobsEntity: positions.getOrPlaceholder(id, user),
    })),
  })
  get('app/recruitment/jobscollect/myJobCollect', collected)
  // This call returns the whole list by default.
  put('app/recruitment/jobscollect/myJobCollect', ({ query, ...call }) =>
    collected({ ...call, query: { limit: positions.collected.numberOf(call.user), ...query } }))
  // Looks the position up first and collects it under its own id, not the one in the body.
  put('app/recruitment/jobscollect/jobsCollect', ({ user, body }) => positions.collected.add(user, positions.get(body.companyJobsId).id))
  // The id in the path is that of the position, which is also the `collectId` of its entry.
  get('app/recruitment/jobscollect/cancelCollection/:id', ({ user, params }) => positions.collected.remove(user, params.id))
}

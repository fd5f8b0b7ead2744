import type { JobCollection } from '@domain/records'
import type { Area, GuestCall } from '../../api'
import { paged, textOf } from '../../api'

/** Positions and companies, and what users collect of them. */
export const positions: Area = ({ get, put, guest }, { jobs }) => {
  guest.get('app/recruitment/companyjobs/queryJobListByParams', ({ user, query }) => {
    const { keyWord, city, jobType, jobExperience, companyId } = query
    return {
      cityList: jobs.cities(),
      page: paged(jobs.find({
        keyWord: textOf(keyWord, 50),
        city,
        jobType: Number(jobType) || 0,
        jobExperience: Number(jobExperience) || 0,
        companyId: Number(companyId) || 0,
      }, user), query, position => jobs.shown(position, user)),
    }
  })
  guest.get('app/job/querySimilarJobNew', () => ({ list: jobs.find().slice(0, 10).map(position => jobs.shown(position)) }))
  guest.get('app/job/getJobInfoByIdNew', ({ query }) => ({ jobInfo: jobs.get(query.id) }))
  guest.get('app/recruitment/recruitmentcompany/getCompanyDetailAd/:id', ({ params }) => ({ companyEntity: jobs.company(params.id) }))

  const detail = ({ user, query }: GuestCall) => {
    const { id } = jobs.get(query.id)
    jobs.read(id)
    return { jobInfo: jobs.get(id, user) }
  }
  guest.get('app/recruitment/companyjobs/queryJobInfoById', detail)
  get('app/recruitment/companyjobs/queryJobInfoByIdLogin', detail)

  /** A collection is named by its position: one user collects each once. */
  get('app/recruitment/jobscollect/myJobCollect', ({ user, query }) => ({
    list: paged(jobs.collected.of(user), query, (id): JobCollection => ({ collectId: id, companyJobsId: id, jobsEntity: jobs.get(id, user) })),
  }))
  put('app/recruitment/jobscollect/jobsCollect', ({ user, body }) => jobs.collected.add(user, jobs.get(body.companyJobsId).id))
  get('app/recruitment/jobscollect/cancelCollection/:id', ({ user, params }) => jobs.collected.remove(user, params.id))
}

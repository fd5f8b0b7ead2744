import type { ListPage } from '.'
import type { CompanyEntity, JobCollection, JobDelivery, JobInfo } from '../records'

export interface JobsAnswers {
  'app/email/sendemail/sendAndDeliverySimple': void
  'app/recruitment/jobsdelivery/myJobDelivery': { list: ListPage<JobDelivery> }
  'app/recruitment/jobsdelivery/getDeliveryNum': { deliveredNum: number, deliveredViewNum: number }
  'app/user/setIdentityType': void
  'app/user/setPostPreference': void
  'app/recruitment/companyjobs/queryJobListByParams': { cityList: string[], page: ListPage<JobInfo> }
  'app/job/querySimilarJobNew': { list: JobInfo[] }
  'app/job/getJobInfoByIdNew': { jobInfo: JobInfo }
  'app/recruitment/recruitmentcompany/getCompanyDetailAd/:id': { companyEntity: CompanyEntity }
  'app/recruitment/companyjobs/queryJobInfoById': { jobInfo: JobInfo }
  'app/recruitment/companyjobs/queryJobInfoByIdLogin': { jobInfo: JobInfo }
  'app/recruitment/jobscollect/myJobCollect': { list: ListPage<JobCollection> }
  'app/recruitment/jobscollect/jobsCollect': void
  'app/recruitment/jobscollect/cancelCollection/:id': void
}

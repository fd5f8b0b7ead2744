/*
 * Gives the reply shape of the calls for finding a job and applying for it: applications and
 * interviews, the letters and files sent along, preferences, positions, companies and campus
 * recruitments. An interview is read as a `JobDelivery`, the same record as an application, so a
 * change to that record reaches both groups of calls. Calls that fetch one position agree on a
 * `jobInfo` field, whichever path they use. The comments between the entries divide them by
 * purpose; the compiler sees one flat set of paths.
 */
import type { ListPage } from '.'
import type { CampusRecruitment, CompanyEntity, EmailBody, EmailSendInfo, FileCollection, JobCollection, JobDelivery, JobEmail, JobInfo, ListedCampus, OfferInfo } from '../records'

/**
 * Two differences between entries are easy to miss. First, `list` may be a page or a plain array:
 * `jobPageByCompanyId` gives a `ListPage<JobInfo>`, while `querySimilarJob` gives `JobInfo[]`, and
 * other calls name their page `page` or `jobInfoList`. Second, saving a letter or a file returns
 * the stored record, but updating one returns nothing, so the caller has to keep what it sent or
 * fetch the record again.
 */
export interface JobsAnswers {
  // Applying
  'app/email/sendemail/sendAndDeliverySimple': void
  'app/email/sendemail/sendAndDeliverySimpleBatch': { deliveredNum: number, closedNum: number }
  'app/recruitment/jobsdelivery/myJobDelivery': { list: ListPage<JobDelivery> }
  'app/recruitment/jobsdelivery/getDeliveryNum': { deliveredNum: number, deliveredViewNum: number, interviewNum: number }
  'app/recruitment/jobsdelivery/todayDeliveryList': { size: number, insert: boolean }
  'app/recruitment/jobsdelivery/jobDeliveryDetail/:id': { deliveryEntity: JobDelivery }
  'app/recruitment/jobsdeliveryinterview/getInterviewListByUserId': { page: ListPage<JobDelivery> }
  'app/recruitment/jobsdeliveryinterview/getInterviewDetailById/:id': { deliveryEntity: JobDelivery }
  'app/recruitment/jobsdeliveryinterview/update': void
  'app/recruitment/jobsdeliveryinterview/cancelInterview': void

  // Letters and files that go with applications
  'app/email/jobemailinfo/getMyJobEmailList': { list: JobEmail[], defaultJobEmailInfo: JobEmail | null, langChn: number, langEng: number }
  'app/email/jobemailinfo/getJobEmailInfoById/:id': { jobEmailInfo: JobEmail }
  'app/email/jobemailinfo/save': { jobEmailInfo: JobEmail }
  'app/email/jobemailinfo/update': void
  'app/email/jobemailinfo/copyEmail/:id': void
  'app/email/jobemailinfo/delete/:id': void
  'app/email/jobemailinfo/setDefaultEmail': void
  'app/email/jobemailinfo/cancelDefaultEmail': void
  'app/email/emailbody/select': { myEmailBodyList: EmailBody[], systemEmailBodyList: EmailBody[] }
  'app/common/cvfilltips/getEmailFillTipsByUseScope/:id': { fillTips: { id: number, title: string, content: string }[] }
  'app/email/sendemail/send': void
  'app/email/emailsendinfo/list': { list: ListPage<EmailSendInfo> }
  'app/email/emailsendinfo/getSendEmailInfoById/:id': { emailSendInfoEntity: EmailSendInfo }
  'app/filecollection/getMyAllFileList': { list: FileCollection[], defaultList: FileCollection[] }
  'app/filecollection/getMyFileList/:type': { list: FileCollection[], defaultList: FileCollection[] }
  'app/filecollection/save': { fileCollection: FileCollection }
  'app/filecollection/update': void
  'app/filecollection/delete/:id': void
  'app/filecollection/setDefaultFileList': void

  // What users look for
  'app/user/setIdentityType': void
  'app/user/setPostPreference': void
  'app/user/setPostPreferenceNoToken': void
  'app/job/getInvitationDeliveryInfo': { companyJobs: JobInfo, companyJobsList: JobInfo[], months: number, noticeType: number, userName: string, onlineCvId: number }

  // Positions
  'app/recruitment/companyjobs/queryJobListByParams': { cityList: string[], page: ListPage<JobInfo> }
  'app/job/getJobListNew': { jobInfoList: ListPage<JobInfo> }
  'app/recruitment/companyjobs/querySimilarJob': { list: JobInfo[] }
  'app/recruitment/companyjobs/querySimilarJobByExpect': { list: JobInfo[] }
  'app/job/querySimilarJobNew': { list: JobInfo[] }
  'app/job/getJobInfoByIdNew': { jobInfo: JobInfo }
  'app/recruitment/companyjobs/queryJobInfoById': { jobInfo: JobInfo }
  'app/recruitment/companyjobs/queryJobInfoByIdLogin': { jobInfo: JobInfo }
  'app/recruitment/companyjobs/jobPageByCompanyId': { list: ListPage<JobInfo> }
  'app/recruitment/jobscollect/myJobCollect': { list: ListPage<JobCollection> }
  'app/recruitment/jobscollect/jobsCollect': void
  'app/recruitment/jobscollect/cancelCollection/:id': void

  // Companies and their campus recruitments
  'app/recruitment/recruitmentcompany/getCompanyDetailAd/:id': { companyEntity: CompanyEntity }
  'app/recruitment/recruitmentcompany/getCompanyDetail/:id': { companyEntity: CompanyEntity }
  'app/recruitment/recruitmentcompany/queryCampusRecruitmentByPage': { page: ListPage<ListedCampus> }
  'app/recruitment/recruitmentcompany/getCampusDetail': { campusRecruitment: CampusRecruitment }
  'app/recruitment/recruitmentcompany/addCampusViewNum': void
  'app/recruitment/recruitmentcompany/addCampusDeliverNum': void
  'app/recruitment/recruitmentcompany/checkCampusDeliverNum': { isItOperable: boolean }
  'app/common/createCompanyCoverimg': { shareCoverImg: string }
  'recruitment/offermanage/getOfferInfoByIdAndManage': { offerInfo: OfferInfo, offerInfoList: OfferInfo[], wechatImg: string, sumOffer: number }
}

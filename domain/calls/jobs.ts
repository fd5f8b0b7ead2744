import type { All, ListPage } from '.'
import type {
  CampusRecruitment,
  CompanyEntity,
  CoverLetter,
  EmailBody,
  EmailSendInfo,
  FileCollection,
  JobApplication,
  JobCollection,
  JobInfo,
  ListedCampus,
  OfferInfo,
  OlderJobInfo,
  SentEmail,
} from '../records'
import {
  aliases,
  bool,
  flag,
  get,
  id,
  idempotencyKey,
  list,
  longText,
  number,
  numberOrEmpty,
  object,
  optional,
  paging,
  post,
  put,
  severalMethods,
  text,
  textUpTo,
} from '.'

/** The fields of a cover letter. The server only stores `emailStyle` and `ifUseCard`, for the pages that send them. */
const letter = {
  emailTitle: textUpTo(100),
  emailBody: optional(longText),
  emailStyle: optional(number),
  ifUseCard: optional(number),
}

/** An attachment: an uploaded file or a resume. */
const attachment = {
  id: optional(numberOrEmpty),
  cvId: optional(number),
  url: optional(text),
  name: optional(text),
}

/** A mail to an employer. Without `attachmentList`, the mail has the user's default attachments. */
const mail = {
  emailTitle: textUpTo(200),
  emailBody: longText,
  attachmentList: optional(list(attachment)),
}

/**
 * An invitation to an interview, with the time that the user has seen, as the employer may have changed the time since.
 */
const invitation = { deliveryInterviewId: id, interviewDate: optional(text), interviewTime: optional(text) }

/**
 * An application for a position. The server takes subject and text from the letter `jobEmailInfoEntity`, not from these
 * fields.
 */
const application = {
  sendBy: optional(text),
  emailTitle: optional(text),
  emailBody: optional(text),
  type: optional(number),
  jobEmailInfoEntity: optional(object({ id })),
  attachmentList: optional(list(attachment)),
}

/** The user's job preferences. Each page only sends the fields that it changes. */
const jobGoals = {
  jobType: optional(numberOrEmpty),
  sex: optional(numberOrEmpty),
  step: optional(numberOrEmpty),
  schoolName: optional(text),
  preferenceCity: optional(text),
  preferenceCityId: optional(text),
  preferenceIndustry: optional(text),
  preferenceIndustryId: optional(text),
  preferenceJob: optional(text),
  preferenceJobId: optional(text),
  jobState: optional(numberOrEmpty),
  toWorkDate: optional(text),
  minSalary: optional(text),
  maxSalary: optional(text),
  onceAWeek: optional(numberOrEmpty),
  internshipStart: optional(text),
  internshipEnd: optional(text),
  ifPushByEmail: optional(bool),
  ifPushByWechat: optional(bool),
  ifCampusPush: optional(flag),
  ifCampusPushEmail: optional(flag),
  followIndustry: optional(text),
}

const jobsCalls = {
  // Applications
  'app/email/sendemail/sendAndDeliverySimple': put({ companyJobsId: id, receivedBy: optional(text), ...application }),
  'app/email/sendemail/sendAndDeliverySimpleBatch': put({
    companyJobsEntityList: list({ companyJobId: id, resumeEmail: optional(text), ifChecked: bool }),
    ...application,
  }).gives<{ deliveredNum: number, closedNum: number }>(),
  'app/recruitment/jobsdelivery/myJobDelivery': get({ ...paging, deliveryStatus: optional(number) }).gives<{ list: ListPage<JobApplication> }>(),
  'app/recruitment/jobsdelivery/getDeliveryNum': get().gives<{ deliveredNum: number, deliveredViewNum: number, interviewNum: number }>(),
  'app/recruitment/jobsdelivery/jobDeliveryDetail/:id': get().gives<{ deliveryEntity: JobApplication }>(),
  'app/recruitment/jobsdeliveryinterview/getInterviewListByUserId': get({
    ...paging,
    interviewState: optional(number),
  }).gives<{ page: ListPage<JobApplication> }>(),
  'app/recruitment/jobsdeliveryinterview/getInterviewDetailById/:id': get().gives<{ deliveryEntity: JobApplication }>(),
  'app/recruitment/jobsdeliveryinterview/update': put({ ...invitation, ifRead: optional(flag), ifAccept: optional(flag) }),
  'app/recruitment/jobsdeliveryinterview/cancelInterview': put({ ...invitation, cancelType: optional(number), cancelAddedReason: text }),

  // Cover letters and attachments
  'app/email/jobemailinfo/getMyJobEmailList': get().gives<{ list: CoverLetter[], defaultJobEmailInfo: CoverLetter | null, langChn: number, langEng: number }>(),
  'app/email/jobemailinfo/getJobEmailInfoById/:id': get().gives<{ jobEmailInfo: CoverLetter }>(),
  'app/email/jobemailinfo/save': post({ lang: optional(number), begun: idempotencyKey, ...letter }).gives<{ jobEmailInfo: CoverLetter }>(),
  'app/email/jobemailinfo/update': severalMethods({
    id,
    lang: optional(number),
    ...letter,
  }),
  'app/email/jobemailinfo/copyEmail/:id': put(),
  'app/email/jobemailinfo/delete/:id': severalMethods(),
  'app/email/jobemailinfo/setDefaultEmail': put({ id }),
  'app/email/jobemailinfo/cancelDefaultEmail': put({ id }),
  'app/email/emailbody/select': get({ jobName: optional(text) }).gives<{
    myEmailBodyList: EmailBody[]
    systemEmailBodyList: EmailBody[]
    senderName: string
    /** The address to which employers reply, or ''. */
    senderEmail: string
  }>(),
  /** Returns one problem that the user should correct before sending the mail, or ''. */
  'app/email/sendemail/checkContacts': post(mail).gives<{ fault: string }>(),
  'app/email/sendemail/send': post({ receivedBy: text, begun: idempotencyKey, ...mail }),
  'app/email/emailsendinfo/list': get(paging).gives<{ list: ListPage<SentEmail> }>(),
  'app/email/emailsendinfo/getSendEmailInfoById/:id': get().gives<{ emailSendInfoEntity: EmailSendInfo }>(),
  /**
   * `ifCorrected`: the resume from which the online resume was made has changed since, and the user hasn't decided yet
   * whether to update it. `lost`: what an update would remove from the online resume.
   */
  ...aliases(
    ['app/filecollection/getMyAllFileList', 'app/filecollection/getMyFileList/:type'],
    severalMethods().gives<Record<'list' | 'defaultList', FileCollection[]> & { ifCorrected: boolean, lost: string[] }>(),
  ),
  'app/filecollection/save': put({ url: text, name: text }).gives<{ fileCollection: FileCollection }>(),
  'app/filecollection/update': put({ id, name: text }),
  'app/filecollection/delete/:id': post(),
  'app/filecollection/setDefaultFileList': put({ fileCollectionList: list(attachment) }),

  // Job preferences
  'app/user/setIdentityType': post({ identityType: optional(number) }),
  'app/user/setPostPreference': post(jobGoals),
  'app/user/setPostPreferenceNoToken': post({ ifPushByWechat: bool }),
  'app/job/getInvitationDeliveryInfo': get({ jobId: id }).gives<{
    companyJobs: JobInfo
    companyJobsList: JobInfo[]
    months: number
    noticeType: number
    userName: string
    onlineCvId: number
  }>(),

  // Positions
  'app/recruitment/companyjobs/queryJobListByParams': get({
    ...paging,
    keyWord: optional(textUpTo(50)),
    city: optional(textUpTo(50)),
    jobType: optional(number),
    jobExperience: optional(number),
    educationBackground: optional(number),
    industry: optional(text),
    companyId: optional(number),
  }).gives<{
    cityList: string[]
    /** Whether there are positions that match the user's preferences. */
    hasWanted: boolean
    /** If there are none (`hasWanted` is false): whether there are positions with the same work in other cities. */
    hasElsewhere: boolean
    /** Whether nothing matches the search, so that the list has the closest positions. */
    ifNear: boolean
    page: ListPage<JobInfo>
  }>(),
  'app/recruitment/companyjobs/querySimilarJob': get({ jobId: optional(number) }).gives<{ list: JobInfo[] }>(),
  /** The first `fittingNum` positions match the user's preferences, the others are similar. */
  'app/recruitment/companyjobs/querySimilarJobByExpect': get({ jobcategorys: textUpTo(200) }).gives<{ list: JobInfo[], fittingNum: number }>(),
  'app/job/querySimilarJobNew': get({ jobId: optional(number) }).gives<{ list: OlderJobInfo[] }>(),
  'app/job/getJobInfoByIdNew': get({ id }).gives<{ jobInfo: OlderJobInfo }>(),
  'app/recruitment/companyjobs/queryJobInfoById': get({ id }).gives<{ jobInfo: JobInfo }>(),
  'app/recruitment/companyjobs/queryJobInfoByIdLogin': get({ id }).gives<{ jobInfo: JobInfo }>(),
  'app/recruitment/companyjobs/jobPageByCompanyId': get({ ...paging, companyId: id }).gives<{ list: ListPage<JobInfo> }>(),
  'app/recruitment/jobscollect/myJobCollect': severalMethods(paging).gives<{ list: ListPage<JobCollection> }>(),
  'app/recruitment/jobscollect/jobsCollect': put({ companyJobsId: id }),
  'app/recruitment/jobscollect/cancelCollection/:id': get(),

  // Companies and their campus recruitments
  'app/recruitment/recruitmentcompany/getCompanyDetailAd/:id': get().gives<{ companyEntity: CompanyEntity }>(),
  'app/recruitment/recruitmentcompany/getCompanyDetail/:id': get().gives<{ companyEntity: CompanyEntity }>(),
  'app/recruitment/recruitmentcompany/queryCampusRecruitmentByPage': get({
    ...paging,
    ifDeadline: optional(number),
    industryId: optional(numberOrEmpty),
    companyTypeId: optional(numberOrEmpty),
    workCity: optional(text),
    companyId: optional(number),
  }).gives<{ page: ListPage<ListedCampus> }>(),
  'app/recruitment/recruitmentcompany/getCampusDetail': get({ id }).gives<{ campusRecruitment: CampusRecruitment }>(),
  'app/recruitment/recruitmentcompany/addCampusViewNum': get({ id }),
  'app/recruitment/recruitmentcompany/addCampusDeliverNum': get({ id }),
  'app/recruitment/recruitmentcompany/checkCampusDeliverNum': get({ id }).gives<{ isItOperable: boolean }>(),
  'recruitment/offermanage/getOfferInfoByIdAndManage': get({ offerId: id, manageId: id }).gives<{
    offerInfo: OfferInfo | null
    offerInfoList: OfferInfo[]
    wechatImg: string
    sumOffer: number
  }>(),

  // These calls are only used by clients outside this app.
  'app/recruitment/jobsdelivery/todayDeliveryList': get().gives<{ size: number, insert: boolean }>(),
  'app/common/cvfilltips/getEmailFillTipsByUseScope/:id': get().gives<{ fillTips: { id: number, title: string, content: string }[] }>(),
  'app/job/getJobListNew': get({
    ...paging,
    keyWord: optional(textUpTo(50)),
    city: optional(textUpTo(50)),
    jobType: optional(number),
    jobYear: optional(number),
    educationBackground: optional(number),
    industryId: optional(number),
  }).gives<{ jobInfoList: ListPage<OlderJobInfo> }>(),
  'app/common/createCompanyCoverimg': get({ id }).gives<{ shareCoverImg: string }>(),
}
export default jobsCalls

declare module '.' {
  interface Calls extends All<typeof jobsCalls> {}
}

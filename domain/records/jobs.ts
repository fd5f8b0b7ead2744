import type { Flag } from './people'
import type { Lang } from './resumes'
import type { Stored } from './stored'

export interface CompanyEntity extends Stored {
  companyName: string
  /** The short name, shown in place of the full one. */
  companyNickName: string
  /** Path below `FILE_URL`. */
  companyLogo: string
  photoEntities?: { photoUrl: string }[]
  companyIntroduction: string
  /** As in the table of industries. */
  industryName: string
  city: string
  /** 1 to 6 and 1 to 8, see `domain/positions`. */
  companySize: number
  financingStage: number
  /** A place in `companyTypes`. */
  companyType?: number
}

/** A position as its employer publishes it. The codes are put into words by `domain/positions`. */
export interface Position extends Stored {
  companyId: number
  jobName: string
  /** What kind of work it is, as in the table of jobs. */
  jobThree: string
  workCity: string
  /** 1 full time, 2 internship, 3 part time, 4 campus recruitment. */
  jobType: 1 | 2 | 3 | 4
  /** 0 to 8. */
  jobExperience: number
  /** 0 to 6. */
  educationBackground: number
  /** The pay is meant per 1 hour, 2 day, 3 week, 4 month in thousands. */
  compensationUnit: 1 | 2 | 3 | 4
  /** A monthly 0 means more than 100 thousand, -1 that the pay is a matter of talks. */
  salaryMoneyLowest: number
  salaryMoneyLimit: number
  monthSalary: number | ''
  /** Joined by ",". */
  keywords: string
  /** Rich text: what one does, what one brings, what one gets. */
  jobDescription: string
  /** Where applications go. */
  resumeEmail: string
  /** 1 open, 0 closed. */
  jobStatus: Flag
  /** One of the house's own examples: nobody is hired, and every page says so. */
  ifSample: Flag
  views: number
}

/** A position as the app gets it. */
export interface JobInfo extends Position {
  companyJobId: number
  companyName: string
  companyLogo: string
  /** Stands beside links where there is no logo. */
  shareCoverImg: string
  companyEntity?: CompanyEntity
  gmtPublish: string
  /** How many have collected it, and how many have applied. */
  collectNum: number
  deliveryNum: number
  /** The caller has applied, has collected it. */
  ifDelivery: boolean
  ifCollect: boolean
}

/** The same as the older lists have it. */
export interface OlderJobInfo extends JobInfo {
  jobYear: number
  shortName: string
  logoImageName: string
  /** 1 thousands a month, 3 a day, 0 a matter of talks. */
  salaryType: number
}

/** What somebody has collected, as the list of collections holds it. */
export interface JobCollection { collectId: number, companyJobsId: number, jobsEntity: JobInfo }

/** An application as it is stored. What was sent stands in the outbox. */
export interface StoredDelivery extends Stored {
  userId: number
  companyJobsId: number
  /** 0 not looked at yet, 1 looked at, 2 declined. */
  deliveryStatus: 0 | 1 | 2
  /** Invited to an interview that the applicant hasn't called off: the next step isn't the employer's. */
  ifInvited?: 1
  /** When the employer looked at it. */
  gmtView: string
  messageId: number
  feedbackInfoEntity: Feedback | null
}

/** Why an application was declined: a reason of `feedbackTypes`, and the employer's own words. */
export interface Feedback { feedbackType: number, reason: string, gmtCreate: string }

/** An application of the user's. */
export interface JobDelivery extends Omit<StoredDelivery, 'id' | 'userId' | 'messageId' | 'ifInvited'> {
  jobsDeliveryId: number
  jobsEntity: JobInfo
  companyEntity?: CompanyEntity
  deliveryInterviewEntity: DeliveryInterview | null
  /** That the letter hasn't come to the employer, or nothing. */
  undelivered: string
}

/** An employer's invitation to an interview, one for each application. */
export interface StoredInterview extends Stored {
  userId: number
  deliveryId: number
  /** "2026-03-01" and "14:30". */
  interviewDate: string
  interviewTime: string
  /** Where, and whom to call. */
  note: string
  ifRead: Flag
  ifAccept: Flag
  /** When the user called it off, with a place in `cancelReasons` and their own words. */
  gmtCancel: string
  cancelType: number
  cancelAddedReason: string
}

export interface DeliveryInterview extends Omit<StoredInterview, 'id' | 'userId' | 'deliveryId' | 'gmtCancel'> {
  deliveryInterviewId: number
  /** 0 to come, 1 over, 2 called off: then `gmtModify` says when. */
  interviewState: 0 | 1 | 2
}

/** A letter to employers. Its title is the subject of the mail. */
export interface JobEmail extends Stored {
  userId: number
  emailTitle: string
  /** Rich text. */
  emailBody: string
  lang: Lang
  ifDefault: Flag
  emailStyle?: number
  ifUseCard?: number
  /** The id of the page that wrote it last: however often that sends it, it is one. */
  begun?: string
}

/** A ready letter to begin with. */
export interface EmailBody { id: number, lang: Lang, title: string, content: string, ifDefault?: Flag }

/** What can go with an application: an uploaded file (0), or a resume (33) that is printed when it leaves. */
export interface FileCollection {
  /** Empty for a resume. */
  id: number | ''
  /** Without its ending, which is the `suffix`. */
  name: string
  suffix: string
  size: number
  url: string
  fileType: 0 | 33
  ifDefault: Flag
  cvId?: number
  gmtCreate: string
  gmtModify: string
}

export interface SentFile {
  attachmentName: string
  attachmentSuffix: string
  attachmentUrl: string
  attachmentType: 0 | 1
  /** The resume that was printed, for whoever sends the mail again. */
  cvId?: number
}

/** A mail that the user wrote. */
export interface EmailSendInfo extends Stored {
  userId: number
  receivedBy: string
  emailTitle: string
  emailBody: string
  emailAttachmentEntityList: SentFile[]
  /** The id of the page that sent it. */
  begun?: string
  /** The mail in the outbox. */
  messageId?: number
}

/** A mail as its sender sees it. `undelivered` says that it hasn't come, or is empty. */
export interface SentEmail extends Omit<EmailSendInfo, 'begun' | 'messageId'> { undelivered: string }

/** What a company offers to those who finish their studies. Lists are joined by ",". */
export interface StoredCampus extends Stored {
  companyId: number
  campusTitle: string
  jobs: string
  workCity: string
  /** Who may apply. */
  audience: string
  /** Days on which applications are taken, as "2026-03-01"; no end is "". */
  gmtStart: string
  gmtEnd: string
  /** 1 by mail, 2 on a web page. */
  applyType: 1 | 2
  applyWebsite: string
  /** Rich text. */
  description: string
  steps: string
  materials: string
  ifSample: Flag
  views: number
}

export interface ListedCampus extends Pick<StoredCampus, 'id' | 'companyId' | 'campusTitle' | 'jobs' | 'workCity' | 'gmtStart' | 'gmtEnd' | 'ifSample'> {
  /** 1 closes soon, -1 has ended, 2 is yet to begin, 0 open. */
  deadlineType: 1 | 0 | -1 | 2
  companyInfo?: CompanyEntity
}

export interface CampusRecruitment extends ListedCampus, Omit<StoredCampus, keyof ListedCampus> { companyName: string }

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
  /** From the table of industries. */
  industryName: string
  city: string
  /** The number of employees, as an index of `companySizes` (1 to 6). */
  companySize: number
  /** The stage of financing, as an index of `financingStages` (1 to 8). */
  financingStage: number
  /** The `type` of an entry of `companyTypes`. */
  companyType?: number
}

/** A position as its employer publishes it. `domain/jobs/positions` has the names of the codes. */
export interface Position extends Stored {
  companyId: number
  jobName: string
  /** The kind of work, from the table of jobs. */
  jobThree: string
  workCity: string
  /** 1 full time, 2 internship, 3 part time, 4 campus recruitment. See `jobTypeCodes`. */
  jobType: 1 | 2 | 3 | 4
  /** The required work experience: an index of `experiences`, from 0 to 8. */
  jobExperience: number
  /** The required education: an index of `educations`, from 0 to 6. */
  educationBackground: number
  /** The pay is per 1 hour, 2 day, 3 week, 4 month; per month it is in thousands. */
  compensationUnit: 1 | 2 | 3 | 4
  /** For monthly pay, 0 means more than 100 thousand, -1 negotiable. */
  salaryMoneyLowest: number
  salaryMoneyLimit: number
  /** How many monthly salaries are paid a year, such as 14. */
  monthSalary: number | ''
  /** Separated by ",". */
  keywords: string
  /** Rich text: tasks, requirements and benefits. */
  jobDescription: string
  /** The address for applications. */
  resumeEmail: string
  /** One of `positionStates`. */
  jobStatus: Flag
  /** Made-up sample data, which every page labels as such. */
  ifSample: Flag
  views: number
}

/** A position as the app gets it. */
export interface JobInfo extends Position {
  /** A copy of `id`. */
  companyJobId: number
  companyName: string
  companyLogo: string
  /** The picture for shared links if the company has no logo. */
  shareCoverImg: string
  companyEntity?: CompanyEntity
  gmtPublish: string
  /** How many users have collected the position. */
  collectNum: number
  /** How many users have applied for the position. */
  deliveryNum: number
  /** Whether the caller has applied for the position. */
  ifDelivery: boolean
  /** Whether the caller has collected the position. */
  ifCollect: boolean
}

/** A position with the additional fields of older calls. */
export interface OlderJobInfo extends JobInfo {
  jobYear: number
  shortName: string
  logoImageName: string
  /** The unit of the salary. 1: thousands per month, 3: per day, 0: negotiable. */
  salaryType: number
}

/** An entry of the user's collected positions. */
export interface JobCollection { collectId: number, companyJobsId: number, jobsEntity: JobInfo }

/** An application as it is stored. The mail to the employer is in the outbox. */
export interface StoredJobApplication extends Stored {
  userId: number
  companyJobsId: number
  /** 0 not viewed yet, 1 viewed, 2 declined. See `jobApplicationStates`. */
  deliveryStatus: 0 | 1 | 2
  /**
   * 1 while the applicant is invited to an interview that they haven't cancelled. The employer then has nothing to
   * decide.
   */
  ifInvited?: 1
  /** When the employer viewed the application. */
  gmtView: string
  messageId: number
  feedbackInfoEntity: Feedback | null
}

/** Why an application was declined: an index of `declineReasons`, and a remark of the employer. */
export interface Feedback { feedbackType: number, reason: string, gmtCreate: string }

/** One of the user's applications. */
export interface JobApplication extends Omit<StoredJobApplication, 'id' | 'userId' | 'messageId' | 'ifInvited'> {
  jobsDeliveryId: number
  jobsEntity: JobInfo
  companyEntity?: CompanyEntity
  deliveryInterviewEntity: JobInterview | null
  /** Why the mail with the application didn't reach the employer, or ''. */
  undelivered: string
}

/** An employer's invitation to an interview, at most one per application. */
export interface StoredJobInterview extends Stored {
  userId: number
  deliveryId: number
  /** The date of the interview, such as "2026-03-01". */
  interviewDate: string
  /** The time of the interview, such as "14:30". */
  interviewTime: string
  /** The place of the interview, and a contact. */
  note: string
  ifRead: Flag
  ifAccept: Flag
  /** When the interview was cancelled; '' if it wasn't. */
  gmtCancel: string
  /** The reason for the cancellation, as an index of `cancelReasons`. Always 0 if the employer cancelled. */
  cancelType: number
  /** Why the interview was cancelled, in words. */
  cancelAddedReason: string
}

export interface JobInterview extends Omit<StoredJobInterview, 'id' | 'userId' | 'deliveryId' | 'gmtCancel'> {
  deliveryInterviewId: number
  /** 0 upcoming, 1 over, 2 cancelled at `gmtModify`. See `interviewStates`. */
  interviewState: 0 | 1 | 2
}

/** A cover letter. Its title becomes the subject of the mail. */
export interface CoverLetter extends Stored {
  userId: number
  emailTitle: string
  /** Rich text. */
  emailBody: string
  lang: Lang
  ifDefault: Flag
  emailStyle?: number
  ifUseCard?: number
  /**
   * Idempotency key: the id of the page that creates the letter. Repeated requests with this key create no second
   * letter.
   */
  begun?: string
}

/** A cover letter as the starting point for a mail: one of the user's own, or one that the app offers. */
export interface EmailBody { id: number, lang: Lang, title: string, content: string, ifDefault?: Flag }

/** A file or resume that can be attached. Its `fileType` is one of `attachmentTypes`. */
export interface FileCollection {
  /** The id of the uploaded file; '' for a resume. */
  id: number | ''
  /** Without the file extension, which is in `suffix`. */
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
  /** 0: a file, 1: a resume. */
  attachmentType: 0 | 1
  /** The id of the resume from which this file was printed. Sending the mail again needs the id. */
  cvId?: number
}

/** A mail that the user wrote. */
export interface EmailSendInfo extends Stored {
  userId: number
  /** The recipient's mail address. */
  receivedBy: string
  emailTitle: string
  emailBody: string
  emailAttachmentEntityList: SentFile[]
  /** Idempotency key: the id of the page that sent the mail. */
  begun?: string
  /** The id of the mail in the outbox. */
  messageId?: number
}

/** A mail as its sender sees it. `undelivered` is the reason why the mail didn't arrive, or ''. */
export interface SentEmail extends Omit<EmailSendInfo, 'begun' | 'messageId'> { undelivered: string }

/** The campus recruitment of a company. Lists are separated by ",". */
export interface StoredCampus extends Stored {
  companyId: number
  campusTitle: string
  jobs: string
  workCity: string
  /** Who may apply for the campus recruitment. */
  audience: string
  /** The first day for applications, such as "2026-03-01". */
  gmtStart: string
  /** The last day for applications, such as "2026-03-31", or "" if there is none. */
  gmtEnd: string
  /** One of `applyTypes`. */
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
  /** 0 open, 1 closes soon, 2 not open yet, -1 closed. See `campusStates`. */
  deadlineType: 1 | 0 | -1 | 2
  companyInfo?: CompanyEntity
}

export interface CampusRecruitment extends ListedCampus, Omit<StoredCampus, keyof ListedCampus> { companyName: string }

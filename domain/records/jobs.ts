import type { Flag, Stored } from '.'

export interface CompanyEntity extends Stored {
  companyName: string
  /** The short name, shown in place of the full one. */
  companyNickName: string
  /** Path below `FILE_URL`. */
  companyLogo: string
  companyIntroduction: string
  /** As in the table of industries. */
  industryName: string
  city: string
  /** 1 to 6 and 1 to 8, see `domain/positions`. */
  companySize: number
  financingStage: number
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
  companyEntity?: CompanyEntity
  gmtPublish: string
  /** How many have collected it, and how many have applied. */
  collectNum: number
  deliveryNum: number
  /** The caller has applied, has collected it. */
  ifDelivery: boolean
  ifCollect: boolean
}

/** What somebody has collected, as the list of collections holds it. */
export interface JobCollection { collectId: number, companyJobsId: number, jobsEntity: JobInfo }

export interface StoredDelivery extends Stored {
  userId: number
  companyJobsId: number
  /** 0 not looked at yet, 1 looked at, 2 declined. */
  deliveryStatus: 0 | 1 | 2
  /** Why it was declined, where the employer says so. */
  reason: string
}

/** An application of the user's. */
export interface JobDelivery extends Omit<StoredDelivery, 'id' | 'userId'> { jobsDeliveryId: number, jobsEntity: JobInfo }

import type { Stored } from '.'

/** A picture of a carousel. */
export interface Banner extends Stored {
  /** Which carousel: 101 the home tab's. */
  location: number
  /** The advertising rule that it belongs to. */
  ruleId: number
  imgUrl: string
  /** 1 a page of the app, anything else a web address. */
  jumpUrlType: number
  jumpUrl: string
  title: string
}

/** What is shown over the home tab while the rule runs. */
export interface AdRule extends Stored {
  location: number
  /** 0 a plain advertisement, 1 a position, 2 a company. */
  from: 0 | 1 | 2
  positionId: number
  companyId: number
  title: string
  imgUrl: string
  jumpUrlType: number
  jumpUrl: string
  gmtStart: string
  gmtEnd: string
}

export interface CompanyEntity extends Stored {
  companyName: string
  companyNickName: string
  companyLogo: string
  industryName: string
  city: string
  introduce: string
}

/** An open position. Codes as on the pages of positions. */
export interface JobInfo extends Stored {
  companyJobId: number
  jobName: string
  companyName: string
  companyEntity?: CompanyEntity
  workCity: string
  /** 1 full time, 2 internship, 3 part time, 4 campus recruitment. */
  jobType: 1 | 2 | 3 | 4
  /** The pay is meant per 1 hour, 2 day, 3 week, 4 month in thousands. */
  compensationUnit: 1 | 2 | 3 | 4
  salaryMoneyLowest: number
  salaryMoneyLimit: number
  monthSalary: number | ''
  keywords: string
}

export interface OfferInfo extends Stored { studentName: string, offerCompany: string }

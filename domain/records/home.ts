import type { Flag } from './people'
import type { Stored } from './stored'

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
  /** From then until `gmtEnd`: dates, or days such as "02-20" for each year. */
  gmtStart: string
  gmtEnd: string
}

/** A job that a student was offered. */
export interface OfferInfo extends Stored {
  studentName: string
  graduationSchool: string
  offerCompany: string
  jobName: string
  city: string
  salary: string
  /** Nobody has got it: an example, and shown as one. */
  ifSample: Flag
}

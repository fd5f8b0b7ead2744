import type { Flag } from './people'
import type { Stored } from './stored'

/** A picture of a carousel. */
export interface Banner extends Stored {
  /** The carousel that shows the picture: one of `adLocations`. */
  location: number
  /** The id of the `AdRule` to which the picture belongs. */
  ruleId: number
  imgUrl: string
  /** What `jumpUrl` is. 1: a page of the app, any other number: a web address. */
  jumpUrlType: number
  jumpUrl: string
  title: string
}

/** An advertisement that is shown over the home tab. */
export interface AdRule extends Stored {
  location: number
  /** One of `adSubjects`. */
  from: 0 | 1 | 2
  positionId: number
  companyId: number
  title: string
  imgUrl: string
  jumpUrlType: number
  jumpUrl: string
  /** The advertisement is shown from `gmtStart` to `gmtEnd`. Both are dates, or days such as "02-20" for every year. */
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
  /** An invented example, which is marked as such. */
  ifSample: Flag
}

import type { CustomerInfo, Flag, ServiceItem, ShownEvaluation, Stored, TutorInfo } from '.'

/** The two who see a paid service: nobody else does. */
export type Side = 'buyer' | 'tutor'

/** Something that has happened on the way of a service. */
export interface ServiceStep {
  gmt: string
  /** A key of `stepNames`. */
  what: 'paid' | 'opened' | 'booked' | 'agreed' | 'delivered' | 'returned' | 'done' | 'closed'
  /** Whoever did it; neither where it happened by itself. */
  by?: Side
  /** The time that was booked, or the number of the version. */
  value?: string
  /** What they said with it. */
  note?: string
}

/** One message of a consultation. */
export interface ServiceMessage extends Stored {
  relateServiceId: number
  sendUserId: number
  receiveUserId: number
  /** A text, or the path of a picture. */
  sendContent: string
  /** 1 for a picture. */
  type: Flag
  ifRead: Flag
}

/** What a tutor remarks on a line of a text, what its writer answers, and the last word. */
export interface Remark { line?: string, text: string, objection?: string, answer?: string }

/**
 * What a tutor hands over: a revised resume, a letter, or what to take along from a talk. The latest is what counts.
 */
export interface ServiceResult extends Stored {
  serviceItemId: number
  /** 0 where it is a text. */
  resumeId: number
  text: string
  remarks: Remark[]
  /** What the buyer has made of it: a resume, or a letter, of their own. */
  keptId?: number
}

/** A paid service as its buyer and its tutor see it. */
export interface ShownServiceItem extends ServiceItem {
  /** Who is looking. */
  side: Side
  customer: CustomerInfo
  tutorInfo: TutorInfo
  relateUserInfo: { id: number, userName: string, headImg: string }
  /** How many results there are. */
  results: number
  consultNumUsed: number
  serviceMessageEntityList: ServiceMessage[]
  tutorEvaluation: ShownEvaluation | null
}

/** As lists and calendars show it. */
export interface ListedServiceItem extends ServiceItem, Pick<ShownServiceItem, 'side' | 'customer' | 'relateUserInfo'> {
  tutorNameEn: string
}

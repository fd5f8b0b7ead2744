import type { Flag } from './people'
import type { Stored } from './stored'

/** What projects and camps have in common, and lists show. */
interface ProjectOrCamp extends Stored {
  projectName: string
  /** Joined by "，". */
  projectTags: string
  /** A path below `CDN_FILE_URL`. */
  projectCoverImg: string
  /** How often it was opened from a list. */
  clicks: number
  /** 1: a made-up sample, which is labelled as such. */
  ifSample: Flag
}

/** Texts that only the detail page shows. */
interface Details {
  introduction: string
  /** Who it is for, and what participants gain. */
  suits: string[]
  gains: string[]
  questions: { question: string, answer: string }[]
}

/** A project that users apply for. Camps are bought instead. */
export interface VeltoProjectInfo extends ProjectOrCamp {
  /** The code of its kind in `projectKinds`: 0, 3 or 4. */
  projectCategory: number
  /** 1: for school pupils, who fill in a different form. */
  projectCrowd: Flag
  /** Not 0: a programme with its own page, at `jumpUrlApp`. */
  projectType: number
  jumpUrlApp: string
  /** The organiser and the subject. */
  organiser: string
  direction: string
  location: string
  /** 1: remote. */
  addressType: Flag
  /** Difficulty from 1 to 5; 0 if unknown. */
  degree: number
  /** The length of a term in days, and the number of places. */
  projectDays: number
  places: number
  details: Details & {
    /** What the fee covers, or what participants are paid. */
    feeNote: string
    schedule: { time: string, text: string }[]
  }
}

/** One run of a project, with its start date. */
export interface VeltoProjectTerm extends Stored {
  projectId: number
  gmtStart: string
  /** In yuan, and in words for the contract (叁佰捌拾元整). */
  price: number
  priceZh: string
}

/** A project in a list, with the date and price of its next term; '' and 0 if there is none. */
export interface ListedProject extends Omit<VeltoProjectInfo, 'details' | 'direction'> {
  /** The subject, then the organiser. */
  jobHuntingCollegeCategoryList: { name: string }[]
  applyNum: number
  gmtStart: string
  price: number
}

export interface ProjectDetails extends VeltoProjectInfo {
  /** Title and text of a shared link, if they differ from the default. */
  promoteInfo?: { shareTitle: string, shareDescribe: string } | null
  applyNum: number
  ifCollect: boolean
  /** Terms that haven't begun, the next one first. */
  veltoProjectTermList: VeltoProjectTerm[]
}

/** A training camp, which users buy. */
export interface JobTrainingCamp extends ProjectOrCamp {
  subtitle: string
  jobOrientation: string
  /** Display names of its tutors, the lead tutor first. */
  tutorNames: string[]
  /** Places per term; 0 for no limit. */
  places: number
  /** 1: has fixed terms. 0: starts whenever a user joins. */
  timeType: Flag
  details: Details & { weeks: { name: string, time: string, homework: string, text: string }[] }
}

export interface CampTerm extends Stored { campId: number, gmtStart: string }

/** What users buy: a camp with certain contents at a certain price. */
export interface CampPackage extends Stored {
  campId: number
  /** 0 where the camp has no terms. */
  termId: number
  packageName: string
  /** In yuan. */
  price: number
  originalPrice: number
  contents: string[]
}

/** A camp in a list, with its next term and its lowest price; '' and 0 if there is none. */
export interface ListedCamp extends Omit<JobTrainingCamp, 'details'> {
  stuNum: number
  gmtStart: string
  price: number
}

export interface CampDetails extends JobTrainingCamp {
  stuNum: number
  /** How many users have collected the camp. Clients show the sum of both fields. */
  collectNumActual: number
  collectionNum: number
  ifCollect: boolean
  /** Terms that haven't begun. `placesLeft` is missing if there is no limit. */
  jobTrainingCampTermList: (CampTerm & { placesLeft?: number, jobTrainingCampPackageList: CampPackage[] })[]
  /** The packages of a camp without terms. */
  jobTrainingCampPackageList: CampPackage[]
}

/** An article in a list of advice. */
export interface ListedArticle {
  id: number
  title: string
  summary: string
  coverPic: string
  views: number
  likes: number
}

export interface ReadingCategory { id: number, name: string, categoryEntityList: { id: number, name: string }[] }

/** A programme that was sold. It belongs to the first user who opens its link. */
export interface SalesProductInfo extends Stored {
  /** The secret in the link, so that it can't be guessed. */
  projectId: string
  productName: string
  productType: number
  /** 0 until a user has joined. */
  userId: number
}

/** Names by `productType`. */
export const soldProgrammes: Record<number, string> = { 1: '求职能力提升计划', 2: '科研背景提升计划' }

import type { Flag } from './people'
import type { Stored } from './stored'

/** What stands in lists of projects and of camps. */
interface Offered extends Stored {
  projectName: string
  /** Joined by "，". */
  projectTags: string
  /** A path below `CDN_FILE_URL`. */
  projectCoverImg: string
  /** How often it was opened from a list. */
  clicks: number
  /** An invented one, and shown as such. */
  ifSample: Flag
}

/** What only its own page tells. */
interface Details {
  introduction: string
  /** For whom it is, and what they have afterwards. */
  suits: string[]
  gains: string[]
  questions: { question: string, answer: string }[]
}

/** A project that one applies to. */
export interface VeltoProjectInfo extends Offered {
  /** The code of its kind in `projectKinds`: 0, 3 or 4. */
  projectCategory: number
  /** 1 for pupils, who have a form of their own. */
  projectCrowd: Flag
  /** Anything but 0 is a programme with a page of its own, at `jumpUrlApp`. */
  projectType: number
  jumpUrlApp: string
  /** Who holds it, and what it is about. */
  organiser: string
  direction: string
  location: string
  /** 1 remote, from anywhere. */
  addressType: Flag
  /** How hard it is, from 1 to 5; 0 where nothing is said. */
  degree: number
  /** How many days a term lasts, and how many can take part in it. */
  projectDays: number
  places: number
  details: Details & {
    /** What the fee covers, or what is paid. */
    feeNote: string
    schedule: { time: string, text: string }[]
  }
}

/** A time at which a project is held. */
export interface VeltoProjectTerm extends Stored {
  projectId: number
  gmtStart: string
  /** In yuan, and in words as contracts have it. */
  price: number
  priceZh: string
}

/** As it stands in lists: with its next term, '' and 0 where there is none. */
export interface ListedProject extends Omit<VeltoProjectInfo, 'details' | 'direction'> {
  /** What it is about, then who holds it. */
  jobHuntingCollegeCategoryList: { name: string }[]
  applyNum: number
  gmtStart: string
  price: number
}

export interface WholeProject extends VeltoProjectInfo {
  /** What is sent along with a link to it, where that isn't its name. */
  promoteInfo?: { shareTitle: string, shareDescribe: string } | null
  applyNum: number
  ifCollect: boolean
  /** Those that haven't begun, the next one first. */
  veltoProjectTermList: VeltoProjectTerm[]
}

/** A camp that one buys. */
export interface JobTrainingCamp extends Offered {
  subtitle: string
  jobOrientation: string
  /** The shown names of its tutors, the leading one first. */
  tutorNames: string[]
  /** How many can take part in a term; 0 for no limit. */
  places: number
  /** 1 it is held at certain terms, 0 it begins whenever somebody joins. */
  timeType: Flag
  details: Details & { weeks: { name: string, time: string, homework: string, text: string }[] }
}

export interface CampTerm extends Stored { campId: number, gmtStart: string }

/** What is sold of a camp. */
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

/** As it stands in lists: with its next term and its lowest price, '' and 0 where there is none. */
export interface ListedCamp extends Omit<JobTrainingCamp, 'details'> {
  stuNum: number
  gmtStart: string
  price: number
}

export interface WholeCamp extends JobTrainingCamp {
  /** How many have bought it. */
  stuNum: number
  /** How many have collected it. Both are added up: there may be some that were counted elsewhere. */
  collectNumActual: number
  collectionNum: number
  ifCollect: boolean
  /** Those that haven't begun. `placesLeft` is missing where there is no limit. */
  jobTrainingCampTermList: (CampTerm & { placesLeft?: number, jobTrainingCampPackageList: CampPackage[] })[]
  /** Of a camp without terms. */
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

/** A programme that was sold. Whoever follows its link first has it. */
export interface SalesProductInfo extends Stored {
  /** What the link carries; nobody can guess it. */
  projectId: string
  productName: string
  productType: number
  /** 0 until somebody has joined. */
  userId: number
}

/** By their `productType`. */
export const soldProgrammes: Record<number, string> = { 1: '求职能力提升计划', 2: '科研背景提升计划' }

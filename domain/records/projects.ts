import type { Flag } from './people'
import type { Stored } from './stored'

/** The fields that projects and camps share, and that lists show. */
interface ProjectOrCamp extends Stored {
  projectName: string
  /** The tags of the project or camp, joined by "，". */
  projectTags: string
  /** A path below `CDN_FILE_URL`. */
  projectCoverImg: string
  /** How often users opened the project or camp from a list. */
  clicks: number
  /** 1: a made-up sample, which is labelled as such. */
  ifSample: Flag
}

/** Texts that only the detail page shows. */
interface Details {
  introduction: string
  /** Who the project or camp is for. */
  suits: string[]
  /** What participants gain from the project or camp. */
  gains: string[]
  questions: { question: string, answer: string }[]
}

/** A project that users apply for. Camps are bought instead. */
export interface VeltoProjectInfo extends ProjectOrCamp {
  /** The code of the project's kind in `projectKinds`: 0, 3 or 4. */
  projectCategory: number
  /** 1: the project is for school pupils, who fill in a different form. */
  projectCrowd: Flag
  /** 0 for a usual project. Any other number: a programme with its own page, at `jumpUrlApp`. */
  projectType: number
  jumpUrlApp: string
  organiser: string
  /** The subject of the project. */
  direction: string
  location: string
  /** 1: participants work remotely. */
  addressType: Flag
  /** Difficulty from 1 to 5; 0 if unknown. */
  degree: number
  /** The length of a term in days. */
  projectDays: number
  /** The number of places in a term. */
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
  /** The price in yuan. */
  price: number
  /** The price in words, for the contract (叁佰捌拾元整). */
  priceZh: string
}

/** A project in a list, with date and price of its next term. Without a next term, they are '' and 0. */
export interface ListedProject extends Omit<VeltoProjectInfo, 'details' | 'direction'> {
  /** The subject of the project, then its organiser. */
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
  /** The terms that haven't begun, the next one first. */
  veltoProjectTermList: VeltoProjectTerm[]
}

/** A training camp, which users buy. */
export interface JobTrainingCamp extends ProjectOrCamp {
  subtitle: string
  jobOrientation: string
  /** Display names of the camp's tutors, the lead tutor first. */
  tutorNames: string[]
  /** Places per term; 0 for no limit. */
  places: number
  /** 1: the camp has fixed terms. 0: the camp starts whenever a user joins. */
  timeType: Flag
  details: Details & { weeks: { name: string, time: string, homework: string, text: string }[] }
}

export interface CampTerm extends Stored { campId: number, gmtStart: string }

/** What users buy: a camp with certain contents at a certain price. */
export interface CampPackage extends Stored {
  campId: number
  /** The term that the package is for; 0 if the camp has no terms. */
  termId: number
  packageName: string
  /** In yuan. */
  price: number
  originalPrice: number
  contents: string[]
}

/** A camp in a list, with its lowest price (or 0), and the first day of its next term (or ''). */
export interface ListedCamp extends Omit<JobTrainingCamp, 'details'> {
  stuNum: number
  gmtStart: string
  price: number
}

export interface CampDetails extends JobTrainingCamp {
  stuNum: number
  /** How many users have collected the camp. */
  collectNumActual: number
  /** Always 0. Clients show the sum of `collectNumActual` and this number. */
  collectionNum: number
  ifCollect: boolean
  /** The terms that haven't begun. `placesLeft` is missing if the number of places has no limit. */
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

/** A programme that was sold. The programme belongs to the first user who opens its link. */
export interface SalesProductInfo extends Stored {
  /** A secret part of the programme's link, which prevents guessing the link. */
  projectId: string
  productName: string
  productType: number
  /** The user who joined the programme; 0 until then. */
  userId: number
}

/** The names of sold programmes by `productType`. */
export const soldProgrammes: Record<number, string> = { 1: '求职能力提升计划', 2: '科研背景提升计划' }

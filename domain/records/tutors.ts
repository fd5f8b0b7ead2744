import type { Flag, Stored } from '.'

/** A tutor as everybody may see them. Prices, orders and evaluations are counted where they are kept. */
export interface TutorInfo extends Stored {
  /** Their account; a sample may have none. */
  userId?: number
  /** 0 has applied, 1 teaches, 4 doesn't any more. */
  status: 0 | 1 | 4
  /** The name that is shown. */
  tutorNameEn: string
  photo: string
  /** Who they are, in a line. */
  job: string
  /** What they are good at, in a few words each. */
  fileName: string[]
  slogan: string
  introduction: string
  company: string
  position: string
  /** How many years they have worked. */
  workYear: number
  industry: string
  education: string
  cities: string[]
  languages: string[]
  /** The newest first. */
  experiences: { years: number, company: string, position: string, done: string }[]
  /** From 4, where everybody begins, to 1: their share of a fee. */
  grade: 1 | 2 | 3 | 4
  /** 金选. */
  ifCertification: Flag
  /** They sell at the price of a first order. */
  ifFirstOrderDiscount: Flag
}

/** With what only the house knows of them. */
export interface StoredTutor extends TutorInfo {
  tutorName: string
  phoneNumber: string
}

import type { Stored } from './stored'

/** 1 the test of character with its sixteen types, 2 the test of interests with its six. */
export type TestKind = 1 | 2

/** A test as its user sees it. */
export interface PersonalityTest {
  /** Made by the device when the test began. */
  id: string
  linkId: TestKind
  /** The question to go on with, counted from 1, and the seconds spent so far. */
  answerIndex: number | null
  answerTime: number | null
  /** The version of the report, which sets its price. */
  largeModelId: number
  /** 0 not finished, 1 submitted, 2 with its report unlocked. */
  status: 0 | 1 | 2
  gmtModify: string
  /** Told once the report is open. */
  testResult: string
  /** What its report is about, too, unless it was left out. */
  jobName: string
  /** The number under which its report is sold. */
  goodsId: number
  sharePosterImg?: string
}

/** What the user says about their aim before the report is written. */
export interface TestAim {
  industryId: number
  industryName: string
  jobId: number
  jobTwoId: number
  jobName: string
  workYear: string
  cvId: number
}

export interface StoredTest extends Stored, TestAim, Pick<PersonalityTest, 'linkId' | 'answerIndex' | 'answerTime' | 'largeModelId' | 'status'> {
  userId: number
  key: string
  /** The homework that it was begun for, or 0. */
  linkShareId: number
  /** The option chosen for each question, counted from 1; 0 for none yet. */
  answers: number[]
  /** "ENFJ", or the six interests from the strongest to the weakest, "SEAICR". */
  result: string
  /** Rich text: the three analyses. */
  analyses?: Analyses
}

export interface Analyses {
  feasibility: string
  careerPlan: string
  development: string
  /** Reports of earlier days have none. */
  chapters?: ReportChapter[]
  jobs: Suggested[]
  majors: Suggested[]
}

/** A part of a report, as rich text. */
export interface ReportChapter { name: string, html: string }

/** Something worth a look, and why. */
export interface Suggested { name: string, reason: string }

export interface TestQuestion {
  id: number
  question: string
  /** `chooseId` is set on the option that the user has chosen. */
  mbtiOptionList: { id: number, text: string, chooseId: number }[]
}

/** How far the report is, what it was written for, and its texts. */
export interface TestReport extends Partial<Omit<Analyses, 'jobs' | 'majors'>>, TestAim {
  /** 1 being written, 2 done. */
  status: 1 | 2
  /** The scores of the interests R, I, A, S, E and C, 0 to 100. */
  enum?: number
  inum?: number
  snum?: number
  nnum?: number
  tnum?: number
  fnum?: number
  /** The strongest interests, from the first to the fourth. */
  characterA?: string
  characterB?: string
  characterC?: string
  characterD?: string
}

/** A partner school, as far as tests that it sets as homework need it. */
export interface PartnerSchool extends Stored {
  schoolName: string
  schoolAbbr: string
  motto?: string
  /** A path below `FILE_URL`. */
  logo?: string
  /** How many of its students have a resume membership from it, each year. */
  memberNum?: number
}

export interface SchoolStudent extends Stored {
  schoolId: number
  studentId: string
  userName: string
  className: string
  startYear?: string
  profession?: string
  /** What the school has given them, to be read until they have chosen another; '' from then on. */
  firstPwd: string
  /** The hash of what they have chosen. */
  pwd?: string
  /** The account that is this student's, or 0. */
  userId: number
  /** That account has only known the name beside the number, which others may know, too. */
  byName?: boolean
  /** The account by which whoever knows the password is about to show that the other one is theirs. */
  claimedBy?: number
}

/** A test that a school sets, or 3 a career plan. Without classes it is for all its students. */
export interface SchoolHomework extends Stored { schoolId: number, linkId: TestKind | 3, classNames: string[] }

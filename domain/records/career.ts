import type { Stored } from './stored'

/** 1 a major, 2 an industry, 3 a job: what the encyclopedia tells of and a career plan tests. */
export type SubjectKind = 1 | 2 | 3

/** One pass through the steps of career planning, as its user sees it. */
export interface CareerPlan {
  /** Made by the device when the plan began. */
  id: string
  /** 0 under way, 1 all steps done, 2 the report is unlocked, 3 and written. */
  status: 0 | 1 | 2 | 3
  /** The school's homework that it was begun for, or 0. */
  linkShareId: number
  /** The resume and its score when it was chosen. */
  cvId: number | null
  cvSc: number | null
  /** The test of interests, under the id that a device has made, and its result in words. */
  personalityId: string | null
  personalityResult: string
  /** 1 once a subject of the kind has been tested. */
  ifMajorExplore: 0 | 1
  ifIndustryExplore: 0 | 1
  ifJobExplore: 0 | 1
  /** What the plan aims at: each a finished test of this plan, its subject, and how it went. */
  linkMajorLinkId: number | null
  linkMajorId: number | null
  linkMajorName: string
  linkMajorSc: number | null
  linkIndustryLinkId: number | null
  linkIndustryId: number | null
  linkIndustryName: string
  linkIndustrySc: number | null
  linkJobLinkId: number | null
  linkJobId: number | null
  linkJobName: string
  linkJobSc: number | null
  /** 0 not asked yet, 1 answered, -1 left out. */
  ifSkipSupp: 0 | 1 | -1
  /** Why this goal, and what was done for it that no resume shows. */
  suppReason: string
  suppEffort: string
  /** What the cover of the report says. */
  userName: string
  schoolName: string
  /** A degree of `degrees` in `domain/career/subjects`, or ''. */
  eduBackground: number | ''
  gradeName: string
  gmtModify: string
}

export interface StoredPlan extends Stored, Omit<CareerPlan, 'id'> {
  userId: number
  key: string
}

export interface SubjectQuestion {
  question: string
  options: string[]
  /** The number of the right option, counted from 1. */
  right: number
  explanation: string
}

/** A subject that a plan tests. Majors can be noted before they are tested, also some that no table knows. */
export interface SubjectTest extends Stored {
  careerId: string
  linkType: SubjectKind
  /** The subject's id in the encyclopedia, or 0. */
  linkId: number
  linkName: string
  /** 1 a major of the user's own. */
  testFrom: 0 | 1
  /** 1 once it is finished. */
  testStatus: 0 | 1
  answerIndex: number
  answerTime: number
  answerNum: number
  /** Ten for each right answer, once it is finished. */
  answerScore: number | null
  schoolName: string
  educationBackground: number | ''
  /** 1 a student, 2 at work, 0 not said. */
  identity: 0 | 1 | 2
  /** "2028-07" or ''. */
  graduationDate: string
}

export interface StoredSubjectTest extends SubjectTest {
  userId: number
  /** As they were asked: the encyclopedia may grow meanwhile. */
  questions: SubjectQuestion[]
  /** The option chosen for each question, counted from 1; 0 for none yet. */
  answers: number[]
}

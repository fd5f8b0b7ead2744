import type { Flag } from './people'
import type { UserHomepageVo } from './profiles'
import type { Stored } from './stored'

/** What is said to one question: recorded, or typed where there is no microphone. */
export interface MockAnswer {
  /** Seconds of thinking, of answering, and of silence in between. */
  responseTime: number
  answerTime: number
  pauseTime: number
  /** Path of the recording below `FILE_URL`; "" where it was typed. */
  voiceUrl: string
  text: string
}

export interface MockQuestion {
  id: number
  question: string
  /** How to answer it, as rich text. */
  suggest: string
  answer?: MockAnswer
}

export interface InterviewMockInfo extends Stored {
  userId: number
  /** Made by the device when the interview was set up. */
  key: string
  /** 0 of the question bank, 1 of a company's exam set, 2 for a target of one's own. */
  interviewType: 0 | 1 | 2
  jobId: number
  jobName: string
  companyId: number
  companyName: string
  workYear: string
  interviewerSex: Flag
  interviewLang: boolean
  questions: MockQuestion[]
  /** Who asked for this interview as help, or 0. */
  inviterId: number
  ifCompletedInterview: Flag
  gmtCompleted: string
  /** 0 until the report is written. */
  score: number
  report: MockReport | null
}

/** How an interview went: figures with the formula that they follow from. */
export interface MockReport {
  parts: { name: string, score: number }[]
  questions: { score: number, notes: string[] }[]
}

/** An interview as its owner sees it. `id` is the one that the device has made. */
export interface ShownMock extends Omit<InterviewMockInfo, 'id' | 'questions' | 'inviterId' | 'report'> {
  id: string
  interviewMockGenerateList: (MockQuestion & {
    /** Path below `FILE_URL`. */
    questionVoiceUrl: string
  })[]
  ifCompletedComment: Flag
  report: MockReport | null
  /** The share of all interviews with a lower score, in percent. */
  aheadOf: number
}

export interface MockRanking {
  /** Names month, kind and user. */
  id: string
  rankingNo: number
  /** Points, or seconds in the third kind. */
  mark: number
  posterUrl: string
  userId: number
  userHomepageVo?: UserHomepageVo
}

import type { CompanyEntity } from './jobs'
import type { Flag } from './people'
import type { UserHomepageVo } from './profiles'
import type { Stored, WithIpTerritory } from './stored'

/** An interview question. */
export interface InterviewInfo extends Stored {
  /** 0: a built-in question. */
  userId: number
  question: string
  questionDesc: string
  /** 0 if there is no company, or if its name was typed and isn't in the table. */
  companyId: number
  companyName: string
  jobId: number
  jobName: string
  /** The job's main category; 0 if the question suits every job. */
  jobOneId: number
  /** The exam set that contains the question, and its position there, from 1. */
  collectId: number
  sort: number
  topics: string[]
  views: number
  /** 1: submitted, 0: rejected, -1: a draft, or a private question that was predicted from a resume. */
  status: 1 | 0 | -1
  /** 0 until the staff have reviewed it. */
  auditStatus: Flag
  rejectionReason: string
}

export interface InterviewReply extends Stored, WithIpTerritory {
  questionId: number
  /** 0: a built-in answer. */
  userId: number
  /** 1: a user's answer, 2: a tip on how to answer. */
  replyType: 1 | 2
  replyInfo: string
  wordsNum: number
  /** One of `bankAnswerStates` in `domain/questions/bank`. */
  status: 0 | 1 | -1 | 2
  rejectionReason?: string
  /** 1: the user has received AI points for it. */
  ifGiveIntegral: Flag
  gmtReply: string
  views: number
}

/** An answer as sent to readers. */
export interface ShownInterviewReply extends InterviewReply {
  userHomepageVo?: UserHomepageVo
  /** Part of shared links: it unlocks this answer for their readers. */
  replyCode: string
  ipTerritory: string
  helpNum: number
  ifHelp: boolean
  commentNum: number
}

/** A question as sent to readers. */
export interface Interview extends InterviewInfo {
  companyNickName: string
  companyLogo: string
  replyNum: number
  /** The number of users' answers, and of tips. */
  replyFriendNum: number
  replySkillsNum: number
  followNum: number
  ifFollow: boolean
  /** The question whose tips apply to this one. */
  responseSkillQuestionId?: number
  /** Only in exam sets: 笔试 or 面试, and the reader's own answer. */
  kind?: string
  interviewReply?: { id: number | '', replyInfo: string }
}

/** An exam set: the questions that a company asks for one job. */
export interface InterviewInfoCollect extends Stored {
  companyId: number
  companyName: string
  jobId: number
  jobName: string
  /** The title: "星河互动产品经理真题". */
  question: string
  year: string
  questionNum: number
  views: number
}

/** A company that has exam sets. */
export interface InterviewCompany extends Pick<CompanyEntity, 'companyName' | 'companyNickName' | 'companyLogo'> {
  companyId: number
  questionNum: number
  views: number
  jobNum: number
}

/** A set of questions predicted from a resume, for one job or school. */
export interface InterviewGenerateInfo extends Stored {
  userId: number
  /** 1: for a job, 2: for a school. */
  interviewType: 1 | 2
  /** Name of the company or school. */
  companyName: string
  jobId: number | ''
  jobName: string
  /** Years of work, or the level of the school. */
  workYear: string
  jobDescription: string
  resumeId: number
  resumeName: string
  /** Whether the questions are in English. */
  interviewLang: boolean
}

/** A question that was predicted from a resume. */
export interface GeneratedInterview extends Stored {
  userId: number
  /** The id of the set. */
  linkId: number
  question: string
  /** How to answer it, as rich text. */
  suggest: string
  companyName: string
  jobName: string
  /** The id of this question in the question bank, or 0. The user's first answer adds it to the bank. */
  questionId: number
}

/** A predicted question as sent to its owner. */
export interface ShownGenerated extends GeneratedInterview {
  ifGenerateSuggest: Flag
  replyInfo: string
  /** Whether the user has answered the question. */
  ifLinkInterview: boolean
  /** 1: the question is about the user's resume, so that no other user gets it. */
  ifOwn: Flag
  /** AI points for an approved answer; 0 if the user has already received them for this question. */
  reward: number
}

export interface GeneratedSet extends InterviewGenerateInfo {
  ifCompleted: Flag
  interviewGenerateList: ShownGenerated[]
}

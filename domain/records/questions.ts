import type { CompanyEntity } from './jobs'
import type { Flag } from './people'
import type { UserHomepageVo } from './profiles'
import type { Placed, Stored } from './stored'

/** A question that is asked in interviews. */
export interface InterviewInfo extends Stored {
  /** 0 where it is the house's own. */
  userId: number
  question: string
  questionDesc: string
  /** 0 where it was typed, or where none asks it. */
  companyId: number
  companyName: string
  jobId: number
  jobName: string
  /** The first level of the job; 0 suits every job. */
  jobOneId: number
  /** The exam set that it stands in, and its place there from 1. */
  collectId: number
  sort: number
  topics: string[]
  views: number
  /** -1 not handed in: a draft, or one that its owner keeps to themselves. 0 refused. */
  status: 1 | 0 | -1
  /** 0 while the staff look at it. */
  auditStatus: Flag
  rejectionReason: string
}

/** An answer to such a question. */
export interface InterviewReply extends Stored, Placed {
  questionId: number
  /** 0 where it is the house's own. */
  userId: number
  /** 1 of somebody who was asked, 2 how one can answer. */
  replyType: 1 | 2
  replyInfo: string
  wordsNum: number
  /** 0 in review, 1 open to others, -1 refused, 2 for its writer alone. */
  status: 0 | 1 | -1 | 2
  /** Why the staff refused it. */
  rejectionReason?: string
  /** It has earned its AI points. */
  ifGiveIntegral: Flag
  gmtReply: string
  views: number
}

/** An answer as it is read. */
export interface ShownInterviewReply extends InterviewReply {
  userHomepageVo?: UserHomepageVo
  /** Opens it to whoever follows a link to it. */
  replyCode: string
  ipTerritory: string
  helpNum: number
  ifHelp: boolean
  commentNum: number
}

/** A question as it is read. */
export interface Interview extends InterviewInfo {
  companyNickName: string
  companyLogo: string
  replyNum: number
  /** Answers of those who were asked, and ways to answer. */
  replyFriendNum: number
  replySkillsNum: number
  followNum: number
  ifFollow: boolean
  /** The question whose answers show how to answer it. */
  responseSkillQuestionId?: number
  /** In an exam set: 笔试 or 面试, and what its reader has answered. */
  kind?: string
  interviewReply?: { id: number | '', replyInfo: string }
}

/** What a company asks for one job. */
export interface InterviewInfoCollect extends Stored {
  companyId: number
  companyName: string
  jobId: number
  jobName: string
  /** "星河互动产品经理真题". */
  question: string
  year: string
  questionNum: number
  views: number
}

/** A company with exam sets, in a list. */
export interface InterviewCompany extends Pick<CompanyEntity, 'companyName' | 'companyNickName' | 'companyLogo'> {
  companyId: number
  questionNum: number
  views: number
  jobNum: number
}

/** Questions that were made out of a resume for one target. */
export interface InterviewGenerateInfo extends Stored {
  userId: number
  /** 1 for a job, 2 for a school. */
  interviewType: 1 | 2
  /** The company or the school. */
  companyName: string
  jobId: number | ''
  jobName: string
  /** How long somebody has worked, or the level of the school. */
  workYear: string
  jobDescription: string
  resumeId: number
  resumeName: string
  /** In English. */
  interviewLang: boolean
}

/** One of them. */
export interface GeneratedInterview extends Stored {
  userId: number
  /** The set that it belongs to. */
  linkId: number
  question: string
  /** How to answer it, as rich text. */
  suggest: string
  companyName: string
  jobName: string
  /** The question of the bank that it is, or became with its first answer; otherwise 0. */
  questionId: number
}

/** The same as it is read. */
export interface ShownGenerated extends GeneratedInterview {
  ifGenerateSuggest: Flag
  /** The user's own answer. */
  replyInfo: string
  /** That answer stands in the bank. */
  ifLinkInterview: boolean
  /** Made of the user's own resume: nobody else is asked it. */
  ifOwn: Flag
  /** The AI points that an answer earns once the staff agree to it: none where an earlier one has earned them. */
  reward: number
}

export interface GeneratedSet extends InterviewGenerateInfo {
  ifCompleted: Flag
  interviewGenerateList: ShownGenerated[]
}

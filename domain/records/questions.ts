import type { CompanyEntity } from './jobs'
import type { Flag } from './people'
import type { UserHomepageVo } from './profiles'
import type { Stored, WithIpTerritory } from './stored'

/** An interview question. */
export interface InterviewInfo extends Stored {
  /** The user who asked the question; 0 for a built-in question. */
  userId: number
  question: string
  questionDesc: string
  /** 0 if the question has no company, or one that the table of companies lacks. */
  companyId: number
  companyName: string
  jobId: number
  jobName: string
  /** The job's main category; 0 if the question suits every job. */
  jobOneId: number
  /** The exam set that contains the question. */
  collectId: number
  /** The question's position in its exam set, from 1. */
  sort: number
  topics: string[]
  views: number
  /** 1: submitted, 0: rejected, -1: a draft, or a private question that was predicted from a resume. */
  status: 1 | 0 | -1
  /** 1 once the staff have reviewed the question. */
  auditStatus: Flag
  rejectionReason: string
}

export interface InterviewReply extends Stored, WithIpTerritory {
  questionId: number
  /** The author of the answer; 0 for a built-in answer. */
  userId: number
  /** 1: a user's answer, 2: a tip on how to answer. */
  replyType: 1 | 2
  replyInfo: string
  wordsNum: number
  /** One of `bankAnswerStates` in `domain/questions/bank`. */
  status: 0 | 1 | -1 | 2
  rejectionReason?: string
  /** 1: the author has received AI points for the answer. */
  ifGiveIntegral: Flag
  gmtReply: string
  views: number
}

/** An answer as sent to readers. */
export interface ShownInterviewReply extends InterviewReply {
  userHomepageVo?: UserHomepageVo
  /** A code in shared links to the answer. Readers with the code needn't unlock the answer. */
  replyCode: string
  ipTerritory: string
  /** How many readers like the answer. */
  helpNum: number
  /** Whether the reader likes the answer. */
  ifHelp: boolean
  commentNum: number
}

/** A question as sent to readers. */
export interface Interview extends InterviewInfo {
  companyNickName: string
  companyLogo: string
  replyNum: number
  /** The number of answers by users. */
  replyFriendNum: number
  /** The number of tips for answering the question. */
  replySkillsNum: number
  followNum: number
  ifFollow: boolean
  /** The id of the question whose tips apply to this question. */
  responseSkillQuestionId?: number
  /** Only in exam sets: whether the question is from a written test (笔试) or an interview (面试). */
  kind?: string
  /** Only in exam sets: the reader's own answer. */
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
  /** What the questions prepare for. 1: a job, 2: admission to a school. */
  interviewType: 1 | 2
  /** Name of the company or school. */
  companyName: string
  jobId: number | ''
  jobName: string
  /** The applicant's years of work, or the level of the school. */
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
  /** The id of the set (`InterviewGenerateInfo`) that contains the question. */
  linkId: number
  question: string
  /** Advice on how to answer the question, as rich text. */
  suggest: string
  companyName: string
  jobName: string
  /** The id of this question in the question bank, or 0. The user's first answer adds the question to the bank. */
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
  /** The AI points that an approved answer earns; 0 if the user has already received them for this question. */
  reward: number
}

export interface GeneratedSet extends InterviewGenerateInfo {
  ifCompleted: Flag
  interviewGenerateList: ShownGenerated[]
}

import type { InterviewInfo } from '../records'
import { characterCount } from '../excerpts'

/** Values of `status` in interview questions. */
export const bankQuestionStates = {
  submitted: 1,
  rejected: 0,
  /** Only visible to its author: a draft, or a question that was predicted from a resume. */
  private: -1,
} as const

/** The state of questions that everybody can read, because the staff have approved them. */
export const publishedStates = { status: bankQuestionStates.submitted, auditStatus: 1 } as const
export const isPublic = ({ status, auditStatus }: Pick<InterviewInfo, keyof typeof publishedStates>) =>
  status === publishedStates.status && auditStatus === publishedStates.auditStatus

/** Values of `replyType`: answers by users, and tips on how to answer. */
export const answerTypes = { answer: 1, tip: 2 } as const

/** Values of `status` in answers to interview questions. */
export const bankAnswerStates = {
  inReview: 0,
  published: 1,
  rejected: -1,
  /** Only visible to its author. */
  private: 2,
} as const

/**
 * The price for reading all answers to a question, in points: on the question's page, and on the page of a shared link.
 */
export const unlockPrices = { question: 3, shared: 5 } as const

/** AI points for an answer that the staff have approved. */
export const answerReward = 5

export const maxQuestionLength = 50
export const maxAnswerLength = 5000
export const maxTopics = 5

/** Returns the reason why an answer can't be submitted. */
export function answerError(replyInfo: string) {
  if (!replyInfo.trim())
    return '请填写回答内容!'
  if (replyInfo.length <= 15)
    return '回答内容太少了，再写一点吧!'
  return characterCount(replyInfo) > maxAnswerLength ? `回答最多${maxAnswerLength}字，现在有${characterCount(replyInfo)}字` : undefined
}

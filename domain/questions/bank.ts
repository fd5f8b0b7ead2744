import { lettersIn } from '../excerpts'

/** What it costs to read all answers to a question, in points: on its page, and on the page behind a shared link. */
export const unlockPrices = { question: 3, shared: 5 } as const

/** AI points for an answer that the staff have let through. */
export const answerReward = 5

export const longestQuestion = 50
export const longestAnswer = 5000
export const mostTopics = 5

/** What keeps an answer from being handed in. */
export function replyFault(replyInfo: string) {
  if (!replyInfo.trim())
    return '请填写回答内容!'
  if (replyInfo.length <= 15)
    return '回答内容太少了，再写一点吧!'
  return lettersIn(replyInfo) > longestAnswer ? `回答最多${longestAnswer}字，现在有${lettersIn(replyInfo)}字` : undefined
}

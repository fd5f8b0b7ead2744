import type { Step } from '.'

/**
 * Articles that the staff returned were stored as drafts (status 0) with a reason. Now they have the status 2. Rejected
 * questions and their answers remained in the lists. Removes them there.
 */
export const change: Step = ({ articles, questions }) => {
  articles.records
    .find({ status: 0 })
    .filter(({ reason }) => reason)
    .forEach(article => articles.records.updateQuietly(article, { status: 2 }))
  questions.records.find({ status: 0 }).forEach(question => questions.refuse(question, question.rejectionReason))
}

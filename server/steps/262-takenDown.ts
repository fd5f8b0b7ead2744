import type { Step } from '.'

/** What the staff had given back shows its reason again, and what they took down leaves the lists with its answers. */
export const change: Step = ({ articles, questions }) => {
  articles.records
    .find({ status: 0 })
    .filter(({ reason }) => reason)
    .forEach(article => articles.records.updateQuietly(article, { status: 2 }))
  questions.records.find({ status: 0 }).forEach(question => questions.refuse(question, question.rejectionReason))
}

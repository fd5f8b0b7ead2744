import type { Step } from '.'

/** The feeds hold articles and answers: unanswered questions leave them. */
export const change: Step = ({ posts }) => {
  posts.records.find({ kind: 'question', inFeed: 1 })
    .forEach(question => posts.records.updateQuietly(question, { inFeed: 0, isBest: 0 }))
}

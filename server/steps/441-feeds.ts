import type { Step } from '.'

/** Feeds also contained questions, and now only articles and answers. */
export const change: Step = ({ posts }) => {
  posts.records.find({ kind: 'question', inFeed: 1 })
    .forEach(question => posts.records.updateQuietly(question, { inFeed: 0, isBest: 0 }))
}

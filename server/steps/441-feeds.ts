import type { Step } from '.'

/** Removes questions from the community's feeds, which now only contain articles and answers. */
export const change: Step = ({ posts }) => {
  posts.records.find({ kind: 'question', inFeed: 1 })
    .forEach(question => posts.records.updateQuietly(question, { inFeed: 0, isBest: 0 }))
}

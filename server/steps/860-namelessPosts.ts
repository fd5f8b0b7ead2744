import type { Step } from '.'

/**
 * The posts of anonymous questions contained the author, who was then recommended to other users. Removes the author
 * there, and from the posts of their own answers to these questions.
 */
export const change: Step = ({ posts, questions }) => {
  for (const { id, userId } of questions.records.find({ ifAnonymous: true })) {
    const own = [{ kind: 'question', linkId: id }, { questionId: id, userId }] as const
    own.flatMap(where => posts.records.find(where)).forEach(post => posts.records.updateQuietly(post, { userId: 0 }))
  }
}

import type { Step } from '.'

/** Whoever had asked without a name and answered themselves was recommended to those who write about the same. */
export const change: Step = ({ posts, questions }) => {
  for (const { id, userId } of questions.records.find({ ifAnonymous: true })) {
    const own = [{ kind: 'question', linkId: id }, { questionId: id, userId }] as const
    own.flatMap(where => posts.records.find(where)).forEach(post => posts.records.updateQuietly(post, { userId: 0 }))
  }
}

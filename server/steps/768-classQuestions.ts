import type { Step } from '.'

/** Questions belong to the class, not to the package of a camp: that may have been given back for a larger one. */
export const change: Step = ({ store }) => {
  const questions = store.records('questionInfo')
  for (const question of questions.find({ projectType: [0, 1, 2] })) {
    const participation = store.records('participation').get(question.linkApplyId)
    questions.updateQuietly(question, { linkApplyId: participation?.classId ?? 0 })
  }
}

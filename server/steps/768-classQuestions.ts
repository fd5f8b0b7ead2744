import type { Step } from '.'

/**
 * The `linkApplyId` of a question in a project or camp was the id of the participation, which is replaced if the user
 * buys a larger package of the camp. Now it is the id of the class.
 */
export const change: Step = ({ store }) => {
  const questions = store.records('questionInfo')
  for (const question of questions.find({ projectType: [0, 1, 2] })) {
    const participation = store.records('participation').get(question.linkApplyId)
    questions.updateQuietly(question, { linkApplyId: participation?.classId ?? 0 })
  }
}

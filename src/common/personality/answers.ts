import type { TestKind } from '@domain/records'
import { testKinds } from '@domain/personality/tests'
import { http } from '@/common/service'
import { useAnswers } from '@/common/testAnswers'

/**
 * The user's answers to an MBTI or Holland test. `handleError` gets the server's errors, for example if the test was
 * already submitted on another device.
 */
export function usePersonalityAnswers(kind: TestKind, testId: string, handleError: (fault: unknown) => Promise<never>) {
  return useAnswers({
    name: 'personality',
    async load() {
      const path = kind === testKinds.mbti ? 'app/personality/getPersonalityMbtiQuestionInfo' : 'app/personality/getPersonalitySDSQuestionInfo'
      const { personalityTest, mbtiQuestionList } = await http.get(path, { testId }).catch(handleError)
      const questions = mbtiQuestionList.map(({ id, question, mbtiOptionList: options }) => ({
        id,
        question,
        options,
        chosen: options.find(({ chooseId }) => chooseId)?.id ?? 0,
      }))
      return { ...personalityTest, id: testId, questions }
    },
    answer: ({ testId: linkId, questionId, optionId: userAnswerId }) =>
      http.post('app/personality/chooseThisAnswer', { linkId, questionId, userAnswerId }).catch(handleError),
    saveProgress: ({ testId: id, ...place }) => http.post('app/personality/updateAnswerIndex', { id, ...place }),
  })
}

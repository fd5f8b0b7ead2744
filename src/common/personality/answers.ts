import type { TestKind } from '@domain/records'
import { http } from '@/common/service'
import { useAnswers } from '@/common/testAnswers'

/**
 * The answers to a test of character or interests, by the id that this device has made for it. `handedIn` leads on from
 * one that takes no more of them.
 */
export function usePersonalityAnswers(kind: TestKind, testId: string, handedIn: (fault: unknown) => Promise<never>) {
  return useAnswers({
    name: 'personality',
    async load() {
      const path = kind === 1 ? 'app/personality/getPersonalityMbtiQuestionInfo' : 'app/personality/getPersonalitySDSQuestionInfo'
      const { personalityTest, mbtiQuestionList } = await http.get(path, { testId }).catch(handedIn)
      const questions = mbtiQuestionList.map(({ id, question, mbtiOptionList: options }) => ({
        id,
        question,
        options,
        chosen: options.find(({ chooseId }) => chooseId)?.id ?? 0,
      }))
      return { ...personalityTest, id: testId, questions }
    },
    answer: ({ testId: linkId, questionId, optionId: userAnswerId }) =>
      http.post('app/personality/chooseThisAnswer', { linkId, questionId, userAnswerId }).catch(handedIn),
    keepPlace: ({ testId: id, ...place }) => http.post('app/personality/updateAnswerIndex', { id, ...place }),
  })
}

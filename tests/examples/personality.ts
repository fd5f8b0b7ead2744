/*
 * Creates personality tests in three stages, for both kinds of test: answered but not submitted,
 * submitted but locked, and unlocked. The pages find them by key, which contains the user's id.
 */
import type { SubjectExamples } from '.'
import { tests } from '@domain/personality/tests'

export default (({ personalityTests }, user) => {
  // Answers every question with 1 and moves the index to the number of questions. With 3 questions
  // that would be `[1, 1, 1]` and index 3. The test isn't submitted.
  function answered(key: string, linkId: 1 | 2) {
    const test = personalityTests.start(user, key, linkId)
    return personalityTests.records.update(test.id, {
      answers: Array.from({ length: tests[linkId].questions }).fill(1) as number[],
      answerIndex: tests[linkId].questions,
    })
  }
  // Answers the whole test before submitting it. The returned record is from before the
  // submission.
  function reported(key: string, linkId: 1 | 2) {
    const test = answered(key, linkId)
    const goal = { industryId: 0, industryName: '', jobId: 0, jobName: '产品经理', workYear: '在校生' }
    personalityTests.submit(test, user, { ...goal, cvId: user.onlineCvId, largeModelId: linkId })
    return test
  }
  answered(`mbti-begun-${user.id}`, 1)
  answered(`holland-begun-${user.id}`, 2)
  reported(`locked-${user.id}`, 1)
  // Kind 1 gives the key `unlocked-1-` plus the user's id, and kind 2 the same with a 2.
  const [character, interests] = ([1, 2] as const).map(kind => reported(`unlocked-${kind}-${user.id}`, kind))
  personalityTests.unlock(character)
  personalityTests.unlock(interests)

  return {
    pages: {
      'pages/personality/': { testId: `locked-${user.id}` },
      'pages/personality/mbti': { testId: `mbti-begun-${user.id}` },
      'pages/personality/holland': { testId: `holland-begun-${user.id}` },
      'pages/personality/mbtiReport': { testId: character.key },
      'pages/personality/share': { testId: character.key },
      'pages/personality/hollandReport': { testId: interests.key },
    },
  }
}) satisfies SubjectExamples

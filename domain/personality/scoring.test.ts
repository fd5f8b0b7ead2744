import { expect, it } from 'vitest'
import hollandQuestions from './content/hollandQuestions.json'
import mbtiQuestions from './content/mbtiQuestions.json'
import mbtiTypes from './content/mbtiTypes.json'
import { interestScores, mbtiType, ranked } from './scoring'

it('each of the sixteen types is reached by its own answers, and a level pair is decided by the last one', () => {
  for (const { personalityType } of mbtiTypes) {
    const letters = mbtiQuestions.map(
      ({ options }) => options.find(({ letter }) => personalityType.includes(letter))!.letter,
    )
    expect(mbtiType(letters)).toBe(personalityType)
  }
  expect(mbtiType(['I', 'N', 'F', 'J', 'P'])).toBe('INFP')
  expect(mbtiType(['I', 'N', 'F', 'P', 'J'])).toBe('INFJ')
})

it('interests are scored by what could be reached, and ranked with ties in their order', () => {
  const all = (score: (type: string) => number) =>
    hollandQuestions.questions.map(({ type }) => ({ type, score: score(type) }))
  expect(interestScores(all(() => 4))).toEqual({ R: 100, I: 100, A: 100, S: 100, E: 100, C: 100 })
  const scores = interestScores(all(type => ({ S: 4, C: 3, R: 0 })[type] ?? 2))
  expect(scores).toEqual({ R: 0, I: 50, A: 50, S: 100, E: 50, C: 75 })
  expect(ranked(scores).join('')).toBe('SCIAER')
})

/*
 * Runs the scoring functions on the real question files, so a change to the questions or types can
 * break these tests too.
 */
import { expect, it } from 'vitest'
import hollandQuestions from './content/hollandQuestions.json'
import mbtiQuestions from './content/mbtiQuestions.json'
import mbtiTypes from './content/mbtiTypes.json'
import { interestScores, mbtiType, strongestFirst } from './scoring'

it('each of the sixteen types results from its own answers, and the last answer decides a tie', () => {
  for (const { personalityType } of mbtiTypes) {
    const letters = mbtiQuestions.map(
      ({ options }) => options.find(({ letter }) => personalityType.includes(letter))!.letter,
    )
    expect(mbtiType(letters)).toBe(personalityType)
  }
  // J and P have one answer each, so the later one wins: P here, J in the next line.
  expect(mbtiType(['I', 'N', 'F', 'J', 'P'])).toBe('INFP')
  expect(mbtiType(['I', 'N', 'F', 'P', 'J'])).toBe('INFJ')
})

it('scores of interests are percentages, and ties keep the order of the interests', () => {
  const all = (score: (type: string) => number) =>
    hollandQuestions.questions.map(({ type }) => ({ type, score: score(type) }))
  expect(interestScores(all(() => 4))).toEqual({ R: 100, I: 100, A: 100, S: 100, E: 100, C: 100 })
  // `??` keeps the 0 of R, while I, A and E fall back to 2 of 4 points, which is 50%. Their tie
  // leaves them in the order I, A, E.
  const scores = interestScores(all(type => ({ S: 4, C: 3, R: 0 })[type] ?? 2))
  expect(scores).toEqual({ R: 0, I: 50, A: 50, S: 100, E: 50, C: 75 })
  expect(strongestFirst(scores).join('')).toBe('SCIAER')
})

import { expect, it } from 'vitest'
import { isTestable, subjectsOf } from './library'
import { questionsFor } from './questions'

it('every subject has ten questions of four options, one of them right, and the same each time', () => {
  const subjects = ([1, 2, 3] as const).flatMap(subjectsOf).filter(isTestable)
  const wrong = subjects.filter((subject) => {
    const questions = questionsFor(subject)
    const isWhole = questions.length === 10 && new Set(questions.map(({ question }) => question)).size === 10
    return (
      !isWhole
      || questions.some(
        ({ options, right, explanation }) => new Set(options).size !== 4 || !options[right - 1] || !explanation,
      )
    )
  })
  expect(wrong.map(({ name }) => name)).toEqual([])
  expect(questionsFor(subjects[30])).toEqual(questionsFor({ ...subjects[30] }))
})

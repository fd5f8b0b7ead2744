/*
 * Checks questionsFor against the real tables and encyclopedia, first for the form of every
 * testable subject's questions, then for wrong options in chosen cases. Changes to that content
 * can therefore fail these tests without any change to the code.
 */
import { subjectKinds } from '@domain/career/subjects'
import { jobs } from '@domain/tables/jobs'
import { expect, it } from 'vitest'
import { jobDataOf } from '../professions/jobData'
import { isTestable, subjectNamed, subjectsOf } from './library'
import { questionsFor } from './questions'

it('every subject has ten questions with four options, and they are always the same', () => {
  const subjects = ([1, 2, 3] as const).flatMap(subjectsOf).filter(isTestable)
  // Failing subjects are collected so that the assertion prints their names. `right` counts from
  // 1, so a 0 would look up options[-1] and be caught.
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
  // The copy shows that the result depends on the subject's values, not on the identity of the
  // object.
  expect(questionsFor(subjects[30])).toEqual(questionsFor({ ...subjects[30] }))
})

it('wrong answers are about similar subjects, and none of them is right, too', () => {
  const asked = (name: string, about: string) =>
    questionsFor(subjectNamed(subjectKinds.job, name)!).find(({ question }) => question.includes(about))!.options
  expect(asked('养老护理员', '专业')).not.toContain('护理学')
  // All four options, including the right one, must be duties of jobs in 医疗健康, so none gives
  // itself away by its field.
  expect(jobs.filter(({ nameOne }) => nameOne === '医疗健康').flatMap(job => jobDataOf(job).duties))
    .toEqual(expect.arrayContaining(asked('健康管理师', '本职工作')))
  // Many industries have cashiers, even if their entry doesn't mention them.
  expect(questionsFor(subjectNamed(subjectKinds.industry, '餐饮')!).flatMap(({ options }) => options)).not.toContain('收银员')
})

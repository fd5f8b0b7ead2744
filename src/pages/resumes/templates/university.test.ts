/*
 * Plays a user who gives a resume a school's theme, first by creating one from the mall list, then
 * by changing an existing one from its preview. Each tap needs the page that the step before it
 * opened, and the outcome is read from the saved record or the page stack.
 */
import { findSample } from '@domain/resumes/samples'
import { schools } from '@domain/tables/schools'
import { expect, it } from 'vitest'
import { stack } from '@/platform/stack'
import { openApp, student } from '../../../../tests/kit'

/**
 * The id is looked up by name, so a name that isn't in the table throws here.
 */
const idOf = (school: string) => schools.find(({ name }) => name === school)!.id

it('a school is found by its region, and an English resume is created with its theme', async () => {
  const app = await openApp('/pages/packageA/mall/universityList?origin=mallList', { as: student })
  await app.tap('西北')
  await app.tap('兰州大学')
  await app.at('pages/packageA/mall/universityTmpl')
  await app.sees('自强不息 独树一帜')
  await app.tap('英文')
  await app.sees('EDUCATION')
  await app.tap('使用此模板')
  await app.at('pages/cv/home')
  expect(app.services.resumes.records.first()).toMatchObject({ lang: 1, styleId: 101, schoolId: idOf('兰州大学') })
})

it('choosing a school for a resume returns to the preview, without opening it twice', async () => {
  const app = await openApp('/pages/cv/previewCvNew?resumeId=1', {
    as: student,
    given: ({ resumes }, user) => void resumes.create(user!, { ...findSample(785)! }),
  })
  await app.tap('跳过')
  await app.tap('风格')
  await app.tap('高校模板')
  await app.tap('清除高校')
  await app.tap('选择高校')
  await app.at('pages/packageA/mall/universityList')
  await app.type('搜索高校名称', '兰州大')
  await app.tap('兰州大学')
  await app.at('pages/cv/previewCvNew')
  await app.sees('兰州大学')
  // Comparing the whole stack also catches a second preview on top of the first.
  expect(stack.map(({ route }) => route.path)).toEqual(['pages/cv/previewCvNew'])
})

import type { UniversityTemplate } from '../../records'
import { expect, it } from 'vitest'
import { schools } from '../../tables/schools'
import { newResume } from '../newResume'
import { overwrittenBy, settingsWithTheme, universityTemplates } from './university'

const [pku, , tsinghua] = schools
const [schoolTemplate] = universityTemplates(tsinghua)
const [templateWithoutSchool] = universityTemplates()
const themedResume = { ...newResume, ...settingsWithTheme(schoolTemplate, newResume) }

it.each<[string, UniversityTemplate, Partial<typeof newResume>, 'own' | 'school' | undefined]>([
  ['nothing from a general template', schoolTemplate, { schoolId: 9 }, undefined],
  ['nothing within one school', schoolTemplate, themedResume, undefined],
  ['the theme of another school', universityTemplates(pku)[0], themedResume, 'school'],
  ['the user\'s own pictures', schoolTemplate, { tmplCateg: 1, universityTmplBg1: 'a.jpg' }, 'school'],
  ['the user\'s changes', schoolTemplate, { ...themedResume, changeUniversityNotice: 1 }, 'own'],
  ['nothing if the new theme has no school', templateWithoutSchool, themedResume, undefined],
])('a university template overwrites %s', (_, template, resume, lost) => {
  expect(overwrittenBy(template, { ...newResume, ...resume })).toBe(lost)
})

it('a school theme sets motto, pictures and badge; a custom theme keeps what the user has added by hand', () => {
  expect(themedResume).toMatchObject({ schoolId: tsinghua.id, universityMotto: '自强不息 厚德载物', schoolBadge: schoolTemplate.schoolBadge, cvBgId: 0 })
  const own = settingsWithTheme({ ...templateWithoutSchool, universityTmplBg1: 'own.jpg', universityMotto: '求真' }, themedResume)
  expect(own).toMatchObject({ schoolId: 0, universityMotto: '求真', schoolBadge: '', universityTmplBg1: 'own.jpg' })
  const byHand = { universityMotto: '我的话', schoolBadge: 'crest.png' }
  const changed = { ...themedResume, ...byHand, changeUniversityNotice: 1 as const }
  expect(settingsWithTheme(templateWithoutSchool, changed)).toMatchObject(byHand)
})

import type { UniversityTemplate } from '../../records'
import { expect, it } from 'vitest'
import { schools } from '../../tables/schools'
import { newResume } from '../newResume'
import { dressIn, lostBy, universityTemplates } from './university'

const [pku, , tsinghua] = schools
const [card] = universityTemplates(tsinghua)
const [plain] = universityTemplates()
const dressed = { ...newResume, ...dressIn(card, newResume) }

it.each<[string, UniversityTemplate, Partial<typeof newResume>, 'own' | 'school' | undefined]>([
  ['nothing from a general template', card, { schoolId: 9 }, undefined],
  ['nothing within one school', card, dressed, undefined],
  ['the dress of another school', universityTemplates(pku)[0], dressed, 'school'],
  ['pictures of one\'s own', card, { tmplCateg: 1, universityTmplBg1: 'a.jpg' }, 'school'],
  ['what was changed by hand', card, { ...dressed, changeUniversityNotice: 1 }, 'own'],
  ['nothing when the dress is one\'s own anyway', plain, dressed, undefined],
])('a university template takes away %s', (_, template, resume, lost) => {
  expect(lostBy(template, { ...newResume, ...resume })).toBe(lost)
})

it('a school brings its motto, pictures and badge; a dress of one\'s own leaves what was added by hand alone', () => {
  expect(dressed).toMatchObject({ schoolId: tsinghua.id, universityMotto: '自强不息 厚德载物', schoolBadge: card.schoolBadge, cvBgId: 0 })
  const own = dressIn({ ...plain, universityTmplBg1: 'own.jpg', universityMotto: '求真' }, dressed)
  expect(own).toMatchObject({ schoolId: 0, universityMotto: '求真', schoolBadge: '', universityTmplBg1: 'own.jpg' })
  const byHand = { universityMotto: '我的话', schoolBadge: 'crest.png' }
  expect(dressIn(plain, { ...dressed, ...byHand, changeUniversityNotice: 1 })).toMatchObject(byHand)
})

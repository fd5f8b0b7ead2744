/*
 * Checks which data a new resume takes from the user's account and former resumes, and in which
 * order its sections come. Each test stores a user and some resumes, then compares what
 * `newSource` returns. The order of creation matters, because `newSource` prefers the resume
 * changed last among those that `isAbout` accepts. Tests with a template also check how its sample
 * is adapted to the user.
 */
import type { CvBasic, SectionEntry, User } from '@domain/records'
import { findResumeTemplate } from '@domain/resumes/mall'
import { expect, it } from 'vitest'
import { createServices } from '..'
import { newSource } from './owner'
import { emptySource } from './resumes'
import { translatedResume } from './translation'

it('a new resume is about its owner, even if a friend\'s was imported last', () => {
  const { resumes, users } = createServices()
  const user = users.create({ tel: '13800000000', userName: '宋佳怡', userEnglishName: 'Joy Song' })
  // The photo and the school differ from resume to resume, so the result shows which one they were
  // taken from.
  const add = (name: string, schoolName: string) =>
    resumes.create(user, { ...emptySource(0), basic: { name, headImg: `${name}.png` }, info: { education: [{ schoolName }] } })
  const own = add('宋佳怡', '武汉大学')
  add('李四', '厦门大学')
  const { basic, info } = newSource(0, user, { users, resumes })
  expect([basic.name, basic.headImg, info.education![0].schoolName]).toEqual(['宋佳怡', '宋佳怡.png', '武汉大学'])
  expect(translatedResume(resumes.whole(own), resumes.basic(own.id), 1, user).basic.name).toBe('Joy Song')
})

// Each row has the account's fields, the resume's basic information, and the expected name and
// schools. The number of the USA is a close case: without its plus sign, 14155550134 would match
// the pattern of a Chinese mobile number. That resume counts as the user's own, but its name is in
// pinyin, so the Chinese resume leaves the name empty instead of copying it.
it.each<[string, Partial<User>, Partial<CvBasic>, string, string[]]>([
  ['a foreign number', {}, { name: 'Hồng Ánh', phone: '+84 91 234 5678', email: 'a@b.vn' }, 'Hồng Ánh', ['武汉大学']],
  ['a number of the USA', {}, { name: 'Sitong Liu', phone: '+1 415 555 0134' }, '', ['武汉大学']],
  ['a passport\'s spelling', { userName: 'DO HONG ANH' }, { name: 'Đỗ Hồng Ánh', phone: '13900000000' }, 'DO HONG ANH', ['武汉大学']],
  ['another mobile number', {}, { name: 'Joy Song', phone: '139-0000-0000' }, '', []],
  ['another name', { userName: '宋佳怡' }, { name: 'Sitong Liu', phone: '+84 91 234 5678' }, '宋佳怡', []],
])('recognizes whether an English resume with %s is the user\'s own', (_, account, basic, name, attended) => {
  const { resumes, users } = createServices()
  const user = users.create({ tel: '13800000000', ...account })
  resumes.create(user, { ...emptySource(1), basic, info: { education: [{ schoolName: 'Wuhan University' }] } })
  const source = newSource(0, user, { users, resumes }, { online: true })
  expect(source.basic.name).toBe(name)
  // If no resume is the user's own, an online resume still gets one blank education entry, which
  // `flatMap` drops here.
  expect(source.info.education!.flatMap(({ schoolName }) => schoolName ?? [])).toEqual(attended)
})

it('a new resume has the name and schools of the last one in its language', () => {
  const { resumes, users } = createServices()
  const user = users.create({ tel: '13800000000' })
  for (const [lang, name, schoolName] of [[1, 'Lukasz', 'AGH'], [0, '卢卡', '武汉大学']] as const)
    resumes.create(user, { ...emptySource(lang), basic: { name }, info: { education: [{ schoolName }] } })
  // The Chinese resume was created last, yet the English source must pick Lukasz: a matching
  // language counts before the latest change.
  const sources = ([0, 1] as const).map(lang => newSource(lang, user, { users, resumes }))
  expect(sources.map(({ basic, info }) => [basic.name, info.education![0].schoolName])).toEqual([['卢卡', '武汉大学'], ['Lukasz', 'AGH']])
})

it('a new resume takes over the data of the online resume', () => {
  const { onlineResumes, resumes, users } = createServices()
  const user = users.create({ tel: '13800000000', userName: '刘红' })
  const school = { schoolName: '武汉大学', specialtyName: '法学', startTime: '2023-09' }
  const { id } = resumes.create(user, { ...emptySource(0), basic: { headImg: 'a.png' }, info: { education: [school] } })
  onlineResumes.putOnline(resumes.records.get(id)!, user)
  // The account is read again because `ownerData` finds the online resume through `onlineCvId`,
  // which the object from before `putOnline` may lack.
  const source = newSource(0, users.get(user.id)!, { users, resumes }, { template: findResumeTemplate(784) })
  expect(source).toMatchObject({ basic: { name: '刘红', headImg: 'a.png' }, info: { education: [school] } })
  // This sample has no work experience, but an empty section for it.
  expect(source.sort.slice(0, 2).map(({ resumeModule }) => resumeModule)).toEqual(['education', 'practice'])
})

it.each<[string, Partial<SectionEntry>, number, string]>([
  ['nurse of eleven years', { jobName: '护士', startTime: '2015-07', ifNow: 1 }, 785, 'practice'],
  ['nurse who applies for further studies', { jobName: '护士', startTime: '2015-07', ifNow: 1 }, 786, 'education'],
  ['student', { jobName: '护理实习生', startTime: '2015-07', endTime: '2015-09' }, 785, 'education'],
])('a template begins with education or work, whichever counts for a %s', (_, job, tmplId, first) => {
  const { resumes, users } = createServices()
  const user = users.create({ tel: '13800000000' })
  const education = [{ schoolName: '第三中学', startTime: '1995-09', endTime: '1998-06' }, { schoolName: '卫校', endTime: '2015-06' }]
  resumes.create(user, { ...emptySource(0), info: { education, practice: [{ companyName: '市医院', ...job }] } })
  const newResume = () => newSource(0, user, { users, resumes }, { template: findResumeTemplate(tmplId) })
  // A second new resume has the same order, even if the first one doesn't list the user's own work yet.
  resumes.create(user, newResume())
  // The work entries of the first new resume come from the sample and are marked as borrowed.
  // `ownEntries` leaves them out, so `ownerData` takes the work history from the older resume.
  expect(newResume().sort[0].resumeModule).toBe(first)
})

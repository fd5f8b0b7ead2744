/*
 * Checks how an entry copied from a sample loses its marks as the user edits it, and what remains
 * once borrowed content is stripped. `begun` is a freshly marked entry, and `resumeWith` wraps
 * entries in a resume with one visible section. The later tests cover the text matching: shared
 * sentences and placeholders.
 */
import type { Resume } from '../records'
import { expect, it } from 'vitest'
import { borrowedNames, clearedMarks, entriesWithPlaceholders, hasPlaceholder, isBorrowed, markBorrowed, withoutBorrowed, withoutSentences } from './borrowed'
import { sectionKeys } from './sections'

const sample = { companyName: '橙篮生鲜', jobName: '运营实习生', jobDescription: '<ul><li>运营5个社群</li><li>活跃提升30%</li></ul>' }
const begun = { id: 1, ...markBorrowed('practice', sample) }
const resumeWith = (practice: object[]) => ({
  sort: [{ id: 1, resumeModule: 'practice', customModuleName: '实习', isShow: true }],
  info: [Object.fromEntries(sectionKeys.map(key => [key, key === 'practice' ? practice : []]))],
}) as unknown as Resume

it('an entry from a sample counts as the user\'s own once its fields are saved and none of its sentences is left', () => {
  // Each step edits the result of the one before. The third still shares 活跃提升30% with the sample,
  // so `borrowedText` stays and only that line is cut.
  const steps: [changes: object, foreign: string | undefined, own: object | undefined][] = [
    [{}, '橙篮生鲜', undefined],
    [{ companyName: '我的公司' }, '我的公司的描述', { companyName: '我的公司', jobDescription: '' }],
    [{ jobDescription: '<ul><li>我写的</li><li>活跃提升30%</li></ul>' }, '我的公司的描述', { companyName: '我的公司', jobDescription: '<ul><li>我写的</li></ul>' }],
    [{ jobDescription: '<p>我写的</p>' }, undefined, { companyName: '我的公司', jobDescription: '<p>我写的</p>' }],
  ]
  let item: object = begun
  for (const [changes, foreign, own] of steps) {
    // The marks are spread last and computed from the entry before the change, whose
    // `borrowedText` the new text is compared with.
    item = { ...item, ...changes, ...clearedMarks('practice', item, changes) }
    expect(isBorrowed(item)).toBe(!!foreign)
    expect(borrowedNames(resumeWith([item]))).toEqual(foreign ? [foreign] : [])
    expect(withoutBorrowed(resumeWith([item])).info[0].practice).toEqual(own ? [expect.objectContaining(own)] : [])
  }
})

it('if only the text was rewritten, the sample\'s company is left out', () => {
  const changes = { jobDescription: '<p>我写的</p>' }
  // `borrowed` stays 1 because only the text was saved, so the other fields are blanked; the entry
  // survives because its text isn't empty.
  const item = { ...begun, ...changes, ...clearedMarks('practice', begun, changes) }
  expect(withoutBorrowed(resumeWith([item])).info[0].practice).toMatchObject([{ companyName: '', jobName: '', jobDescription: '<p>我写的</p>' }])
})

it('sentences of another text are removed from paragraphs, plain text and lines with <br>', () => {
  const left = ['<p>退潮时打样方</p><p>写报告</p>', '退潮时打样方', '退潮时打样方<br>写报告'].map(text => withoutSentences(text, '<p>退潮时打样方</p>'))
  expect(left).toEqual(['<p>写报告</p>', '', '写报告'])
})

it('placeholders of the writing assistant are told apart from other words in brackets', () => {
  const texts = ['管【哪一块】', '共【多少人】', 'served [how many] guests', '【项目背景】参与【双十一】大促', 'see [How we built it]', 'GPA：3.8【排名30%以后可不填写此项】']
  expect(texts.map(hasPlaceholder)).toEqual([true, true, true, false, false, true])
  // As a string, index 0 is truthy and can serve as a name; a number 0 would fall back to the
  // section's name.
  const entries = texts.map((text, index) => ({ companyName: String(index), jobDescription: `<p>${text}</p>` }))
  expect(entriesWithPlaceholders(resumeWith(entries)).map(({ name }) => name)).toEqual(['0的【哪一块】', '1的【多少人】', '2的[how many]', '5的【排名30%以后可不填写此项】'])
})

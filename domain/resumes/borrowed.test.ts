import type { Resume } from '../records'
import { expect, it } from 'vitest'
import { borrow, borrowedNames, gapPlaces, hasGap, isBorrowed, ownResume, touched, withoutSentences } from './borrowed'
import { sectionKeys } from './sections'

const sample = { companyName: '橙篮生鲜', jobName: '运营实习生', jobDescription: '<ul><li>运营5个社群</li><li>活跃提升30%</li></ul>' }
const begun = { id: 1, ...borrow('practice', sample) }
const resumeWith = (practice: object[]) => ({
  sort: [{ id: 1, resumeModule: 'practice', customModuleName: '实习', isShow: true }],
  info: [Object.fromEntries(sectionKeys.map(key => [key, key === 'practice' ? practice : []]))],
}) as unknown as Resume

it('an entry of a sample becomes its owner\'s once its facts are saved and none of its sentences is left', () => {
  const steps: [changes: object, foreign: string | undefined, own: object | undefined][] = [
    [{}, '橙篮生鲜', undefined],
    [{ companyName: '我的公司' }, '我的公司的描述', { companyName: '我的公司', jobDescription: '' }],
    [{ jobDescription: '<ul><li>我写的</li><li>活跃提升30%</li></ul>' }, '我的公司的描述', { companyName: '我的公司', jobDescription: '<ul><li>我写的</li></ul>' }],
    [{ jobDescription: '<p>我写的</p>' }, undefined, { companyName: '我的公司', jobDescription: '<p>我写的</p>' }],
  ]
  let item: object = begun
  for (const [changes, foreign, own] of steps) {
    item = { ...item, ...changes, ...touched('practice', item, changes) }
    expect(isBorrowed(item)).toBe(!!foreign)
    expect(borrowedNames(resumeWith([item]))).toEqual(foreign ? [foreign] : [])
    expect(ownResume(resumeWith([item])).info[0].practice).toEqual(own ? [expect.objectContaining(own)] : [])
  }
})

it('a text that was rewritten below the sample\'s company leaves the company out', () => {
  const changes = { jobDescription: '<p>我写的</p>' }
  const item = { ...begun, ...changes, ...touched('practice', begun, changes) }
  expect(ownResume(resumeWith([item])).info[0].practice).toMatchObject([{ companyName: '', jobName: '', jobDescription: '<p>我写的</p>' }])
})

it('a text without the sentences of another one is the rest, however it was written down', () => {
  const left = ['<p>退潮时打样方</p><p>写报告</p>', '退潮时打样方', '退潮时打样方<br>写报告'].map(text => withoutSentences(text, '<p>退潮时打样方</p>'))
  expect(left).toEqual(['<p>写报告</p>', '', '写报告'])
})

it('a question left by the writing assistant is told from a word in brackets', () => {
  const texts = ['管【哪一块】', '共【多少人】', 'served [how many] guests', '【项目背景】参与【双十一】大促', 'see [How we built it]', 'GPA：3.8【排名30%以后可不填写此项】']
  expect(texts.map(hasGap)).toEqual([true, true, true, false, false, true])
  const entries = texts.map((text, index) => ({ companyName: String(index), jobDescription: `<p>${text}</p>` }))
  expect(gapPlaces(resumeWith(entries)).map(({ name }) => name)).toEqual(['0的【哪一块】', '1的【多少人】', '2的[how many]', '5的【排名30%以后可不填写此项】'])
})

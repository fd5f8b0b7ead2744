/*
 * Checks which problems are found in a resume and how they are worded for the user. The cases
 * change one aspect of a finished sample that has no problems itself, so each expected list holds
 * just what the change causes. Later tests cover the options of `findProblems` and the grouping in
 * `describeProblems`.
 */
import type { CvBasic, ResumeRecord, Sample } from '../records'
import type { Problem } from './resumeProblems'
import { expect, it } from 'vitest'
import { markAllBorrowed } from './borrowed'
import { describeProblems, findProblems } from './resumeProblems'
import { asResume, findSample, samples } from './samples'

/**
 * Basis of nearly all cases. If this sample gets a problem of its own, such as a placeholder, many
 * cases fail together.
 */
const whole = findSample(780)!
/**
 * `lang` is 0 for Chinese, so this takes the first sample in English.
 */
const english = samples.find(({ lang }) => lang)!
const { companyName = '' } = whole.info.practice![0]
/**
 * Reduces the work section to one job with the given description, and keeps the other sections.
 */
const practice = (jobDescription: string) =>
  ({ ...whole.info, practice: [{ ...whole.info.practice![0], jobDescription }] })

// The columns after the title are changes to the sample, to the resume record and to the personal
// details, then the expected problems. Their order matters: it follows the keys of `found` in
// `findProblems`, so `unnamed` comes before `unreachable`.
it.each<[string, Partial<Sample>, Partial<ResumeRecord>, Partial<CvBasic>, Problem[]]>([
  ['a finished resume', whole, {}, {}, []],
  ['an empty resume', { ...whole, info: {} }, {}, {}, [{ fault: 'empty', name: '' }]],
  ['a resume with only a school', { ...whole, info: { education: whole.info.education } }, {}, {}, [{ fault: 'inexperienced', name: '' }]],
  ['a resume without name and contacts', whole, {}, { name: '姓名', phone: '', email: '' }, [{ fault: 'unnamed', name: '' }, { fault: 'unreachable', name: '' }]],
  ['a phone number with a missing digit', whole, {}, { phone: '139 0013 812' }, [{ fault: 'misdialled', name: '139 0013 812' }]],
  ['a foreign phone number', whole, {}, { phone: '+1 617 555 0123' }, []],
  ['two phone numbers', whole, {}, { phone: '13800000000 13900000000' }, []],
  ['an incomplete email address', whole, {}, { email: 'lin@' }, [{ fault: 'misspelt', name: 'lin@' }]],
  ['a student who has graduated since', whole, {}, { grade: '大四在读' }, [{ fault: 'over', name: '大四在读' }]],
  ['a current job of a user who has quit', whole, {}, { joinTime: '已离职-立即到岗' }, [{ fault: 'over', name: companyName }]],
  ['hidden contact details', whole, { ifHideInfo: 1 }, {}, [{ fault: 'hidden', name: '' }]],
  [
    'a placeholder of the writing assistant',
    { ...whole, info: practice('<p>管<b>【哪一块】</b>，共【多少人】</p>') },
    {},
    {},
    [{ fault: 'gap', name: `${companyName}的【哪一块】【多少人】` }],
  ],
  [
    'a sample\'s text',
    { ...whole, info: { ...whole.info, practice: markAllBorrowed(whole.info).practice!.slice(0, 1) } },
    {},
    {},
    [{ fault: 'sample', name: companyName }],
  ],
  [
    'a section that was never named',
    { ...whole, sort: whole.sort.map(row => ({ ...row, customModuleName: row.resumeModule === 'practice' ? '自定义模块' : row.customModuleName })) },
    {},
    {},
    [{ fault: 'untitled', name: '自定义模块' }],
  ],
  ['Chinese in English', english, {}, { expectJob: '会计' }, [{ fault: 'chinese', name: '基本信息' }]],
])('%s', (_, sample, style, basic, places) => {
  // `whole` fills in what a case leaves out, so a case can state only the sample fields that it
  // changes.
  const seen = asResume({ ...whole, ...sample }, { styleId: 3, ...style })
  const found = findProblems({ ...seen, basic: { ...seen.basic, ...basic } })
  // Drops the ids of rows and entries, which the expected problems don't list.
  expect(found.map(({ fault, name }) => ({ fault, name }))).toEqual(places)
})

it('a school until 至今 is reported after the graduation year, but not for an earlier year', () => {
  const { resume, basic } = asResume({ ...whole, info: { ...whole.info, education: [{ ...whole.info.education![0], endTime: '', ifNow: 1 }] } }, { styleId: 3 })
  const faults = (graduationYear: string) =>
    findProblems({ resume, basic }, { graduationYear }).map(({ fault }) => fault)
  // 2023 is over, so a school that still lasts contradicts it. 2019-06 is the earlier year from
  // the title, 2099 is still to come, and an empty year gives nothing to compare with.
  expect(['2023', '2019-06', '2099', ''].map(faults)).toEqual([['over'], [], [], []])
})

it('a resume that is sent by email needs a valid email address', () => {
  const faults = (email: string) => {
    const { resume, basic } = asResume(whole, { styleId: 3 })
    return findProblems({ resume, basic: { ...basic, email } }, { isAnswerable: false }).map(({ fault }) => fault)
  }
  // Without an email address the phone number still makes the user reachable, hence `unanswerable`
  // and not `unreachable`. A wrong address is only reported as `misspelt`, not twice.
  expect(['', 'lin@'].map(faults)).toEqual([['unanswerable'], ['misspelt']])
})

it('problems of the same kind are reported in one message', () => {
  // Messages follow the first appearance of each kind, so 乙 joins 甲 although another problem lies
  // between them.
  expect(describeProblems([{ fault: 'sample', name: '甲' }, { fault: 'hidden', name: '' }, { fault: 'sample', name: '乙' }], '导师'))
    .toEqual(['“甲”、“乙”还是示例，导师会当成你的经历', '联系方式已隐藏，导师联系不到你'])
  // Of four names, three are listed and the total is added.
  expect(describeProblems([...'甲乙丙丁'].map(name => ({ fault: 'gap', name })), '导师')).toEqual(['“甲”、“乙”、“丙”等4处还没有补充'])
  // Quotation marks inside a name become single ones, as the message puts its own around the name.
  expect(describeProblems([{ fault: 'gap', name: '小红书账号“牛肉面地图”' }], '导师')).toEqual(['“小红书账号‘牛肉面地图’”还没有补充'])
})

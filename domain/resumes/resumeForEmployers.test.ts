/*
 * Checks what employers see once the account's strengths and job preferences are merged into a
 * resume. Most tests send a small resume through `resumeForEmployers` and then through
 * `resumeTree` or `headerOf`, so they cover the printed result as well as the merged data. The
 * birthday test skips the merge and looks at the header alone.
 */
import type { CvBasic, Resume, User, UserJobInfo } from '../records'
import { expect, it } from 'vitest'
import { headerOf } from './paper/header'
import { resumeTree } from './paper/tree'
import { resumeForEmployers } from './resumeForEmployers'

const education = { id: 1, resumeModule: 'education', customModuleName: '教育经历', isShow: true }
const summary = { id: 2, resumeModule: 'personal', customModuleName: '自我评价', isShow: true }
/**
 * Builds a Chinese resume that shows only education. `changes` replace whole top-level fields, so
 * a new `sort` must list education again. Without a `description`, the `personal` list stays
 * empty.
 */
const resumeWith = (changes: object, description = '') => ({
  styleId: 1,
  lang: 0,
  sort: [education],
  info: [{ education: [], personal: description ? [{ id: 5, isShow: true, description }] : [] }],
  ...changes,
}) as unknown as Resume

// A summary whose row is hidden counts as none: its old text is dropped, and the strengths open
// the resume under their own title. A shown summary keeps its title and place and only gets the
// strengths in front of its text.
it.each<[string, Resume, advantage: string, titles: string[], text: string]>([
  ['come first', resumeWith({}), '细心\n守时', ['个人优势', '教育经历'], '<p>细心</p><p>守时</p>'],
  ['come before the resume\'s own summary', resumeWith({ sort: [education, summary] }, '<p>好学</p>'), '细心', ['教育经历', '自我评价'], '<p>细心</p><p>好学</p>'],
  ['replace a hidden summary', resumeWith({ sort: [education, { ...summary, isShow: false }] }, '<p>旧的</p>'), '细心', ['个人优势', '教育经历'], '<p>细心</p>'],
  ['are left out of an English resume', resumeWith({ lang: 1 }), '细心', ['教育经历'], ''],
])('the strengths from the account: %s', (_, resume, personalAdvantage, titles, text) => {
  const copy = resumeForEmployers({ resume, basic: {} as CvBasic }, { personalAdvantage } as User).resume
  expect(copy.sort.map(row => row.customModuleName)).toEqual(titles)
  expect(copy.info[0].personal.map(({ description }) => description).join('')).toBe(text)
  // Searches the whole printed tree, so the strengths may stand anywhere in it. For the English
  // resume `text` is empty, and the Chinese strengths must be absent.
  expect(JSON.stringify(resumeTree(copy, {} as CvBasic, { mode: 'print' })).includes('细心')).toBe(!!text)
})

// A birthday replaces the age within `grade`, in Chinese and in English, while the employment
// status stays. Without a birthday the age is kept.
it.each([
  ['', '在职，32岁', '在职，32岁'],
  ['1900-01-01', '在职，32岁', '1900.01.01 在职'],
  ['1900-01-01', '32岁', '1900.01.01'],
  ['1900-01-01', 'Employed, Aged 32', '1900.01.01 Employed'],
])('with the birthday %j, the personal details show %s as %s', (birthday, grade, text) => {
  const [resume, basic] = [resumeWith({}), { birthday, birthdayShow: 1, grade } as CvBasic]
  const { details } = headerOf(resume, basic, resumeTree(resume, basic)!)
  expect(details.map(({ text }) => text).join(' ')).toBe(text)
})

/**
 * Old preferences stored in the resume. None of these values may survive the merge.
 * `expectIndustry` must be filled, because the account's industry is only added to a resume that
 * already names one.
 */
const former: Partial<CvBasic> = {
  applyStatus: 2,
  expectIndustry: '金融',
  expectSalary: '15K',
  joinTime: '2024-03-01',
  onceAWeek: '2',
  internship: '6',
}

// The length is the difference in months: 2099-07 to 2100-03 gives 12 + 3 - 7 = 8. The same month
// twice counts as 1, and an end before the start gives no length. A past period loses both its
// start and its length. The years around 2099 keep the other cases in the future.
it.each<[Partial<UserJobInfo>, string]>([
  [{ jobType: 1, minSalary: '6K', maxSalary: '8K', jobState: 3 }, '全职 期望城市：成都、重庆 目标行业：财务 期望薪资：6K-8K 求职状态：已离职-立即到岗'],
  [{ jobType: 3 }, '期望城市：成都、重庆 目标行业：财务'],
  [{ jobType: 2, minSalary: '6K', onceAWeek: 4, internshipStart: '2099-07', internshipEnd: '2099-10' }, '实习 期望城市：成都、重庆 目标行业：财务 到岗时间：2099.07 每周到岗：4天 实习时长：3个月'],
  [{ jobType: 2, onceAWeek: 4, internshipStart: '2099-07', internshipEnd: '2100-03' }, '实习 期望城市：成都、重庆 目标行业：财务 到岗时间：2099.07 每周到岗：4天 实习时长：8个月'],
  [{ jobType: 2, onceAWeek: 4, internshipStart: '2099-07', internshipEnd: '2099-07' }, '实习 期望城市：成都、重庆 目标行业：财务 到岗时间：2099.07 每周到岗：4天 实习时长：1个月'],
  [{ jobType: 2, onceAWeek: 4, internshipStart: '2099-07', internshipEnd: '2099-05' }, '实习 期望城市：成都、重庆 目标行业：财务 到岗时间：2099.07 每周到岗：4天'],
  [{ jobType: 2, onceAWeek: 4, internshipStart: '2020-03', internshipEnd: '2020-09' }, '实习 期望城市：成都、重庆 目标行业：财务 每周到岗：4天'],
])('the personal details contain the job preferences: %j', (preferences, text) => {
  const { resume, basic } = resumeForEmployers(
    { resume: resumeWith({}), basic: former as CvBasic },
    {} as User,
    { preferenceIndustry: '财务', preferenceJob: '会计,出纳', preferenceCity: '成都,重庆', ...preferences } as UserJobInfo,
  )
  const header = headerOf(resume, basic, resumeTree(resume, basic)!)
  expect(header.job).toBe('会计、出纳')
  // Some details, such as 全职, have no label; the filter keeps them from starting with a colon.
  expect(header.details.map(({ label, text }) => [label, text].filter(Boolean).join('：')).join(' ')).toBe(text)
})

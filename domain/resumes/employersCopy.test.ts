/*
 * Checks the copy of an online resume that employers read, in two parts. The first passes only the
 * account's `personalAdvantage` and looks at the order of sections, the summary and the printed
 * tree. The second passes only the wishes for work and follows them through `employersCopy` into
 * the header of the page.
 */
import type { CvBasic, Resume, User, UserJobInfo } from '../records'
import { expect, it } from 'vitest'
import { employersCopy } from './employersCopy'
import { headerOf } from './paper/header'
import { resumeTree } from './paper/tree'

const education = { id: 1, resumeModule: 'education', customModuleName: '教育经历', isShow: true }
const summary = { id: 2, resumeModule: 'personal', customModuleName: '自我评价', isShow: true }
const made = (changes: object, description = '') => ({
  styleId: 1,
  lang: 0,
  sort: [education],
  info: [{ education: [], personal: description ? [{ id: 5, isShow: true, description }] : [] }],
  ...changes,
}) as unknown as Resume

// A visible summary keeps its row, and the account's lines go before its text. Without one, a new
// row called 个人优势 comes first and takes the place of a hidden row. Chinese text is not added when
// `lang` is 1.
it.each<[string, Resume, advantage: string, titles: string[], text: string]>([
  ['stands first', made({}), '细心\n守时', ['个人优势', '教育经历'], '<p>细心</p><p>守时</p>'],
  ['comes before the resume\'s own summary', made({ sort: [education, summary] }, '<p>好学</p>'), '细心', ['教育经历', '自我评价'], '<p>细心</p><p>好学</p>'],
  ['isn\'t said twice', made({ sort: [education, summary] }, '<p>细心，好学</p>'), '细心', ['教育经历', '自我评价'], '<p>细心，好学</p>'],
  ['replaces a hidden summary', made({ sort: [education, { ...summary, isShow: false }] }, '<p>旧的</p>'), '细心', ['个人优势', '教育经历'], '<p>细心</p>'],
  ['keeps out of an English resume', made({ lang: 1 }), '细心', ['教育经历'], ''],
])('what speaks for somebody %s', (_, resume, personalAdvantage, titles, text) => {
  const copy = employersCopy({ resume, basic: {} as CvBasic }, { personalAdvantage } as User).resume
  expect(copy.sort.map(row => row.customModuleName)).toEqual(titles)
  expect(copy.info[0].personal.map(({ description }) => description).join('')).toBe(text)
  // The text must also reach the printed page, not just the data.
  expect(JSON.stringify(resumeTree(copy, {} as CvBasic, { mode: 'print' })).includes('细心')).toBe(!!text)
})

// Only full-time work shows a salary, so the 6K of the second case is dropped. Months are counted
// across the year's end: 2026-07 to 2027-03 gives 12 + 3 - 7 = 8. Within a single month the count
// is 1, not 0.
it.each<[Partial<UserJobInfo>, string]>([
  [{ jobType: 1, minSalary: '6K', maxSalary: '8K', jobState: 3 }, '全职 期望城市：成都、重庆 期望薪资：6K-8K 到岗时间：已离职-立即到岗'],
  [{ jobType: 2, minSalary: '6K', onceAWeek: 4, internshipStart: '2026-07', internshipEnd: '2026-10' }, '实习 期望城市：成都、重庆 到岗时间：2026.07 每周到岗：4天 实习时长：3个月'],
  [{ jobType: 2, onceAWeek: 4, internshipStart: '2026-07', internshipEnd: '2027-03' }, '实习 期望城市：成都、重庆 到岗时间：2026.07 每周到岗：4天 实习时长：8个月'],
  [{ jobType: 2, onceAWeek: 4, internshipStart: '2026-07', internshipEnd: '2026-07' }, '实习 期望城市：成都、重庆 到岗时间：2026.07 每周到岗：4天 实习时长：1个月'],
])('the head of the page names the wanted work: %j', (wishes, text) => {
  const { resume, basic } = employersCopy({ resume: made({}), basic: {} as CvBasic }, {} as User, { preferenceJob: '会计,出纳', preferenceCity: '成都,重庆', ...wishes } as UserJobInfo)
  const header = headerOf(resume, basic, resumeTree(resume, basic)!)
  expect(header.job).toBe('会计、出纳')
  // Details without a label, such as 全职, are joined without a colon.
  expect(header.details.map(({ label, text }) => [label, text].filter(Boolean).join('：')).join(' ')).toBe(text)
})

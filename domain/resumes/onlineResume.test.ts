/*
 * Checks the sentence that tells users which parts of their online resume are incomplete. Every
 * row starts from a complete profile and replaces some of its parts, so the expected message names
 * just what that change broke.
 */
import type { OnlineProfile } from './onlineResume'
import { expect, it } from 'vitest'
import { addMonths, formatDate } from '../dates'
import { describeMissingFields } from './onlineResume'

const basic = { name: '小红', headImg: 'a.png', birthday: '2003-05', gender: 2, phone: '13800000000', email: 'a@b.cn' }
/**
 * With `jobType` 3, neither the salary nor the internship rules apply, so these two preferences
 * are enough. Rows with types 1 and 2 bring those rules in.
 */
const jobInfo = { jobType: 3, preferenceJob: '运营', preferenceCity: '杭州' }
const school = { schoolName: '北京大学', specialtyName: '法学', educationBackground: 0, startTime: '2021-09', ifNow: 1, honor: '<p>奖学金</p>' }
/**
 * Counted back from today, so the row doesn't depend on when the test runs. 40 months is past the
 * limit of 36 after which a school needs no description.
 */
const leftLongAgo = formatDate(addMonths(new Date(), -40)).slice(0, 7)
const whole = { basic, user: { personalAdvantage: '<p>细心</p>' }, jobInfo, education: [school] }
const summary = { description: '<p>好学</p>', isShow: true }

// Labels follow the order of the rules and appear once, however many entries fail. With two
// schools, one lacking its major and description and the other its name, the message lists
// 学校名、专业、描述.
it.each<[string | undefined, object]>([
  [undefined, {}],
  [undefined, { education: [] }],
  // Junior high schools have no majors.
  [undefined, { education: [{ ...school, specialtyName: '' }] }],
  // After three years, a school needs no description.
  [undefined, { education: [{ ...school, ifNow: 0, startTime: '2009-09', endTime: leftLongAgo, honor: '' }] }],
  [undefined, { education: [{ ...school, ifNow: 0, startTime: '2009-09', endTime: leftLongAgo, borrowedText: school.honor }] }],
  ['基本信息中姓名、邮箱未完善!', { basic: { ...basic, name: '姓名', email: '' } }],
  // An invalid address counts as missing.
  ['基本信息中邮箱未完善!', { basic: { ...basic, email: 'xiaohong@163' } }],
  ['基本信息中姓名、头像、出生年月、性别、手机号、邮箱，个人优势未完善!', { basic: undefined, user: {} }],
  ['个人优势未完善!', { user: { personalAdvantage: '<p><br></p>' } }],
  // The summary of the resume is enough, unless it comes from a sample.
  [undefined, { user: {}, personal: [summary] }],
  ['个人优势未完善!', { user: {}, personal: [{ ...summary, borrowedText: summary.description }] }],
  ['求职意向中期望职位、目标城市未完善!', { jobInfo: null }],
  ['求职意向中薪资要求未完善!', { jobInfo: { ...jobInfo, jobType: 1, minSalary: '10K' } }],
  ['求职意向中开始时间未完善!', { jobInfo: { ...jobInfo, jobType: 2, onceAWeek: 4 } }],
  ['教育经历中学校名、专业、描述未完善!', { education: [{ ...school, educationBackground: 4, specialtyName: '', honor: '' }, { ...school, schoolName: '' }] }],
  ['教育经历中描述未完善!', { education: [school, { ...school, honor: '' }] }],
  ['教育经历中描述未完善!', { education: [{ ...school, borrowedText: school.honor }] }],
  ['教育经历中学校名未完善!', { education: [{ ...school, borrowed: 1 }] }],
])('%s', (message, changes) => {
  // The spread replaces whole parts and doesn't merge them, which is why rows repeat `...basic` or
  // `...school`. An explicit `undefined` also replaces the default. Education and the summary are
  // taken out because they belong in the resume, not beside it.
  const { education, personal, ...profile } = { ...whole, personal: [], ...changes }
  const resume = { sort: [{ resumeModule: 'personal', isShow: true }], info: [{ education, personal }] }
  expect(describeMissingFields({ ...profile, resume } as unknown as OnlineProfile)).toBe(message)
})

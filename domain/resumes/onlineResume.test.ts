import type { OnlineProfile } from './onlineResume'
import { expect, it } from 'vitest'
import { missingParts } from './onlineResume'

const basic = { name: '小红', headImg: 'a.png', birthday: '2003-05', gender: 2, phone: '13800000000', email: 'a@b.cn' }
const jobInfo = { jobType: 3, preferenceIndustry: '互联网', preferenceJob: '运营', preferenceCity: '杭州' }
const school = { schoolName: '北京大学', specialtyName: '法学', educationBackground: 0, startTime: '2021-09', ifNow: 1, honor: '<p>奖学金</p>' }
const whole = { basic, user: { personalAdvantage: '<p>细心</p>' }, jobInfo, education: [school] }

it.each<[string | undefined, object]>([
  [undefined, {}],
  [undefined, { education: [] }],
  ['基本信息中姓名未完善!', { basic: { ...basic, name: '姓名', email: '' } }],
  ['基本信息中姓名未完善!', { basic: undefined }],
  ['个人优势未完善!', { user: { personalAdvantage: '<p><br></p>' } }],
  ['求职意向未完善!', { jobInfo: null }],
  ['求职意向未完善!', { jobInfo: { ...jobInfo, jobType: 1, minSalary: '10K' } }],
  ['求职意向未完善!', { jobInfo: { ...jobInfo, jobType: 2, onceAWeek: 4 } }],
  ['教育经历中专业未完善!', { education: [{ ...school, specialtyName: '', honor: '' }, { ...school, schoolName: '' }] }],
  ['教育经历中描述未完善!', { education: [school, { ...school, honor: '' }] }],
  ['教育经历中描述未完善!', { education: [{ ...school, borrowedText: school.honor }] }],
  ['教育经历中学校名未完善!', { education: [{ ...school, borrowed: 1 }] }],
])('%s', (first, changes) => {
  expect(Object.values(missingParts({ ...whole, ...changes } as unknown as OnlineProfile)).find(Boolean)).toBe(first)
})

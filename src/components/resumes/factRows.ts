import type { CvBasic } from '@domain/records'
import { formatDate } from '@domain/dates'
import { applyStatusNames, genderNames, internshipNames, marriageNames, onceAWeekNames, politicalStatusNames } from '@domain/resumes/resumeCodes'

/** A row of the form for a fact that a resume may carry or not. Without a way to choose it is typed. */
export interface FactRow {
  label: string
  field: keyof CvBasic
  hint?: string
  /** To choose from, by code. */
  names?: typeof genderNames
  /** The picker that writes it into the resume by itself. */
  picker?: { page: string, from?: string }
  date?: { from?: string, until?: string, start?: string }
  /** The keys that a phone shows for it. */
  keys?: 'decimal' | 'url'
  /** The fact that it belongs to, where that has several rows. */
  part?: string
}

const { 1: _, ...daysOnOffer } = onceAWeekNames
const goal = (page: string, from = 'goalsUpdate') => ({ page: `/pages/onlinecv/expect/${page}`, from })
const year = new Date().getFullYear()

export const factRows: FactRow[] = [
  { label: '现居城市', field: 'nowCityName', picker: goal('expectCity') },
  { label: '期望城市', field: 'targetCityName', picker: goal('expectCity', 'goalsUpdateTC') },
  { label: '目标行业', field: 'expectIndustry', picker: goal('expectIndustry') },
  { label: '期望职位', field: 'expectJob', picker: goal('expectJob') },
  { label: '工作类型', field: 'applyStatus', names: applyStatusNames },
  { label: '每周到岗', field: 'onceAWeek', names: daysOnOffer, part: '工作类型' },
  { label: '实习时长', field: 'internship', names: internshipNames, part: '工作类型' },
  { label: '到岗时间', field: 'joinTime', date: { from: `${year - 1}-01-01`, until: `${year + 3}-12-31`, get start() { return formatDate(new Date()) } } },
  { label: '期望薪资', field: 'expectSalary', hint: '如 8-10K' },
  { label: '年级/状态', field: 'grade', hint: '如 大三、研二在读' },
  { label: '工作年限', field: 'seniority', hint: '年', keys: 'decimal' },
  { label: '微信号', field: 'wechat', keys: 'url' },
  { label: 'QQ号', field: 'qq', keys: 'decimal' },
  { label: '个人网站', field: 'website', hint: '作品集、博客或主页', keys: 'url' },
  { label: '性别', field: 'gender', names: genderNames },
  { label: '年龄或生日', field: 'birthday', date: { start: `${year - 22}-01-01` } },
  { label: '身高', field: 'height', hint: 'cm', keys: 'decimal' },
  { label: '体重', field: 'weight', hint: 'kg', keys: 'decimal' },
  { label: '民族/国籍', field: 'ethnic' },
  { label: '籍贯', field: 'hometown', hint: '如 浙江杭州' },
  { label: '婚姻', field: 'marriage', names: marriageNames },
  { label: '政治面貌', field: 'politicalStatus', names: politicalStatusNames },
]

export const factOf = ({ part, label }: FactRow) => part ?? label

/** Those of an online resume. What its owner looks for stands in their account. */
export const onlineFacts = [
  'nowCityName',
  'grade',
  'seniority',
  'qq',
  'website',
  'height',
  'weight',
  'ethnic',
  'hometown',
  'marriage',
  'politicalStatus',
] as const satisfies (keyof CvBasic)[]

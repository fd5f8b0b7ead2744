import type { CvBasic } from '@domain/records'
import { formatDate } from '@domain/dates'
import { applyStatusNames, genderNames, internshipNames, marriageNames, onceAWeekNames, politicalStatusNames } from '@domain/resumes/resumeCodes'

/** A form field for an optional personal detail. Without `names`, `picker` and `date` it is a text field. */
export interface FactRow {
  label: string
  field: keyof CvBasic
  hint?: string
  /** Options to choose from, by code. */
  names?: typeof genderNames
  /** The page for choosing a value, which also saves it. */
  picker?: { page: string, from?: string }
  date?: { from?: string, until?: string, start?: string }
  /** The on-screen keyboard. */
  keys?: 'decimal' | 'url'
  /** Label of the main field, if it belongs to another one. */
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

/** The fields for online resumes. Job preferences are missing here, as they are stored in the account. */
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

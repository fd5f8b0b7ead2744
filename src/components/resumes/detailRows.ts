import type { DetailField } from '@domain/resumes/personalDetails'
import { formatDate } from '@domain/dates'
import { emptyPerson } from '@domain/resumes/personalDetails'
import { applyStatusNames, genderNames, internshipNames, marriageNames, onceAWeekNames, politicalStatusNames } from '@domain/resumes/resumeCodes'

/** A form field for an optional personal detail. Without `names`, `picker` and `date` it is a text field. */
export interface DetailRow {
  label: string
  field: DetailField
  hint?: string
  /** Options to choose from, by code. */
  names?: typeof genderNames
  /** The page for choosing a value, which also saves it. */
  picker?: { page: string, from?: string }
  date?: { from?: string, until?: string, start?: string }
  /** The on-screen keyboard. */
  keys?: 'decimal' | 'url'
  /** Label of the field that this one belongs to: the length of an internship belongs to 工作类型. */
  partOf?: string
}

const { 1: _, ...daysOnOffer } = onceAWeekNames
const goal = (page: string, from = 'goalsUpdate') => ({ page: `/pages/onlinecv/expect/${page}`, from })
const year = new Date().getFullYear()

const rows: Record<DetailField, Omit<DetailRow, 'field'>> = {
  nowCityName: { label: '现居城市', picker: goal('expectCity') },
  targetCityName: { label: '期望城市', picker: goal('expectCity', 'goalsUpdateTC') },
  expectIndustry: { label: '目标行业', picker: goal('expectIndustry') },
  expectJob: { label: '期望职位', picker: goal('expectJob') },
  applyStatus: { label: '工作类型', names: applyStatusNames },
  onceAWeek: { label: '每周到岗', names: daysOnOffer, partOf: '工作类型' },
  internship: { label: '实习时长', names: internshipNames, partOf: '工作类型' },
  joinTime: { label: '到岗时间', date: { from: `${year - 1}-01-01`, until: `${year + 3}-12-31`, get start() { return formatDate(new Date()) } } },
  expectSalary: { label: '期望薪资', hint: '如 8-10K' },
  grade: { label: '年级/状态', hint: '如 大三、研二在读' },
  seniority: { label: '工作年限', hint: '年', keys: 'decimal' },
  wechat: { label: '微信号', keys: 'url' },
  qq: { label: 'QQ号', keys: 'decimal' },
  website: { label: '个人网站', hint: '作品集、博客或主页', keys: 'url' },
  gender: { label: '性别', names: genderNames },
  birthday: { label: '年龄或生日', date: { start: `${year - 22}-01-01` } },
  height: { label: '身高', hint: 'cm', keys: 'decimal' },
  weight: { label: '体重', hint: 'kg', keys: 'decimal' },
  ethnic: { label: '民族/国籍' },
  hometown: { label: '籍贯', hint: '如 浙江杭州' },
  marriage: { label: '婚姻', names: marriageNames },
  politicalStatus: { label: '政治面貌', names: politicalStatusNames },
}
export const detailRows = Object.entries(rows)
  .map(([field, row]): DetailRow => ({ field: field as DetailField, ...row }))

export const detailOf = ({ partOf, label }: DetailRow) => partOf ?? label

/**
 * The optional fields for online resumes. Job preferences are missing here, as they are stored in the account, and so
 * are the three fields that the form always shows.
 */
export const onlineDetails = detailRows.map(({ field }) => field)
  .filter(field => field in emptyPerson && !['gender', 'birthday', 'wechat'].includes(field))

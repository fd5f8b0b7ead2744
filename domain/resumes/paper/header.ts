import type { CvBasic, Lang, Resume } from '../../records'
import type { DetailField } from '../personalDetails'
import type { View } from './headings'
import { applyStatusNames, genderNames, internshipName, marriageNames, onceAWeekNames, politicalStatusNames } from '../resumeCodes'
import { formatAge, formatPhone, numberToDial, writeDate } from './filters'

export interface PersonalDetail {
  key: string
  /** The CSS class of its icon. */
  icon: string
  /** '' if the resume shows this detail without a label. */
  label: string
  text: string
  /** The URL that a tap on the text opens. */
  link?: string
}

export interface Header {
  /** On screen, a placeholder if the name is missing. */
  name: string
  /** The job that the applicant wants. */
  job: string
  /** Path below `FILE_URL`. */
  photo: string
  contacts: PersonalDetail[]
  details: PersonalDetail[]
}

type Write = (basic: CvBasic, lang: Lang, view: View) => string | number | undefined
/** Details with 'clear' can be understood without a label, and only get one if `showName` is 1. */
type Row = [labelZh: string, labelEn: string, icon: string, write: Write, isClear?: 'clear']

/** Adds the unit to a number, unless the user has written it already. */
export const withUnit = (text: string, unit: string) => /^[\d.]+$/.test(text ?? '') ? text + unit : text

const contacts = {
  phone: ['电话', 'Phone', 'i-tabler-phone', basic => formatPhone(basic.phone), 'clear'],
  email: ['邮箱', 'Email', 'i-tabler-mail', basic => basic.email, 'clear'],
  wechat: ['微信', 'WeChat', 'i-tabler-brand-wechat', basic => basic.wechat],
  qq: ['QQ', 'QQ', 'i-tabler-brand-qq', basic => basic.qq],
  website: ['网站', 'Website', 'i-tabler-world', basic => basic.website?.replace(/^https?:\/\/|\/$/g, ''), 'clear'],
} satisfies Record<string, Row>

/** The URL for a phone number, an email address or a website, if it is valid. */
function linkOf(key: string, text: string, { website }: CvBasic) {
  switch (key) {
    case 'phone': return /\d{5}/.test(numberToDial(text)) ? `tel:${numberToDial(text)}` : undefined
    case 'email': return /^[^\s@]+@[^\s@]+$/.test(text) ? `mailto:${text}` : undefined
    case 'website': return /^[^\s/][^\s./]*\.[^\s/]+(?:\/\S*)?$/.test(text) ? `${/^http:/i.test(website) ? 'http' : 'https'}://${text}` : undefined
  }
}

/**
 * Matches an age at the end of the field `grade`, such as "在职，32岁". Imports add the age there if the resume contains no
 * birthday.
 */
const writtenAge = /(?:^|，|, )(?:\d+(?:岁| years old)|Aged \d+)$/

const age: Write = ({ birthday, birthdayShow }, lang) =>
  birthdayShow ? '' : formatAge(birthday) && `${formatAge(birthday)}${['岁', ' years old'][lang]}`

const isDate = (text = '') => /^\d/.test(text)
const startDate: Write = ({ joinTime }, lang, { style }) => isDate(joinTime) ? writeDate(joinTime, lang, style.dateType) : ''

export const details: Record<Exclude<DetailField, 'expectJob' | keyof typeof contacts> | 'age' | 'jobState', Row> = {
  nowCityName: ['现居城市', 'City', 'i-tabler-map-pin', basic => basic.nowCityName, 'clear'],
  gender: ['性别', 'Gender', 'i-tabler-user', (basic, lang) => genderNames[basic.gender]?.[lang], 'clear'],
  age: ['年龄', 'Age', 'i-tabler-cake', age, 'clear'],
  birthday: ['生日', 'Date of Birth', 'i-tabler-cake', basic => basic.birthdayShow ? basic.birthday?.slice(0, 10).replaceAll('-', '.') : ''],
  grade: ['状态', 'Status', 'i-tabler-school', ({ birthday, grade }) => birthday ? grade?.replace(writtenAge, '') : grade, 'clear'],
  seniority: ['工作年限', 'Experience', 'i-tabler-briefcase', ({ seniority }, lang) => withUnit(seniority, ['年', seniority === '1' ? ' year' : ' years'][lang])],
  applyStatus: ['工作类型', 'Job Type', 'i-tabler-clock', (basic, lang) => applyStatusNames[basic.applyStatus]?.[lang], 'clear'],
  targetCityName: ['期望城市', 'Target City', 'i-tabler-target', basic => basic.targetCityName],
  expectIndustry: ['目标行业', 'Industry', 'i-tabler-building', basic => basic.expectIndustry],
  expectSalary: ['期望薪资', 'Expected Salary', 'i-tabler-coin', basic => basic.expectSalary],
  joinTime: ['到岗时间', 'Available From', 'i-tabler-calendar', startDate],
  // Instead of a date, `joinTime` can contain a status such as "已离职-立即到岗".
  jobState: ['求职状态', 'Status', 'i-tabler-calendar', ({ joinTime }) => isDate(joinTime) ? '' : joinTime],
  onceAWeek: ['每周到岗', 'Availability', 'i-tabler-calendar-week', (basic, lang) => onceAWeekNames[basic.onceAWeek]?.[lang]],
  internship: ['实习时长', 'Duration', 'i-tabler-hourglass', (basic, lang) => internshipName(basic.internship, lang)],
  height: ['身高', 'Height', 'i-tabler-ruler-2', basic => withUnit(basic.height, 'cm')],
  weight: ['体重', 'Weight', 'i-tabler-scale', basic => withUnit(basic.weight, 'kg')],
  ethnic: ['民族/国籍', 'Ethnicity/Nationality', 'i-tabler-flag', basic => basic.ethnic],
  hometown: ['籍贯', 'Hometown', 'i-tabler-home', basic => basic.hometown],
  marriage: ['婚姻', 'Marital Status', 'i-tabler-heart', (basic, lang) => basic.marriage === '3' ? '' : marriageNames[basic.marriage]?.[lang], 'clear'],
  politicalStatus: ['政治面貌', 'Political Status', 'i-tabler-star', (basic, lang) => politicalStatusNames[basic.politicalStatus]?.[lang], 'clear'],
}

export function headerOf(resume: Resume, basic: CvBasic, view: View): Header {
  const { lang, mode, style } = view
  const shownDetails = (rows: Record<string, Row>) => Object.entries(rows).flatMap(([key, row]): PersonalDetail[] => {
    const [zh, en, icon, write, isClear] = row
    const text = String(write(basic, lang, view) ?? '').trim()
    return text ? [{ key, icon, text, label: isClear && style.showName !== 1 ? '' : [zh, en][lang], link: linkOf(key, text, basic) }] : []
  })
  return {
    name: basic.name || (mode === 'screen' ? ['姓名', 'Name'][lang] : ''),
    job: basic.expectJob ?? '',
    photo: basic.headImg ?? '',
    contacts: resume.ifHideInfo ? [] : shownDetails(contacts),
    details: shownDetails(details),
  }
}

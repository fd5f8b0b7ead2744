import type { CvBasic, Lang, Resume } from '../../records'
import type { View } from './titles'
import { applyStatusNames, genderNames, internshipName, marriageNames, onceAWeekNames, politicalStatusNames } from '../resumeCodes'
import { formatAge, formatPhone, numberToDial, writeDate } from './filters'

export interface Fact {
  key: string
  /** Name of the fact, or '' if the resume doesn't show it. */
  label: string
  text: string
  /** The URL that a tap on the text opens. */
  link?: string
}

export interface Header {
  /** On screen, a placeholder if the name is missing. */
  name: string
  /** The wanted job. */
  job: string
  /** Path below `FILE_URL`. */
  photo: string
  contacts: Fact[]
  details: Fact[]
}

type Write = (basic: CvBasic, lang: Lang, view: View) => string | number | undefined
/** A fact with 'clear' needs no label: it only has one if `showName` is 1. */
type Row = [key: string, zh: string, en: string, write: Write, isClear?: 'clear']

/** Adds the unit to a number, unless the user has written it already. */
export const withUnit = (text: string, unit: string) => /^[\d.]+$/.test(text ?? '') ? text + unit : text

const contacts: Row[] = [
  ['phone', '电话', 'Phone', basic => formatPhone(basic.phone), 'clear'],
  ['email', '邮箱', 'Email', basic => basic.email, 'clear'],
  ['wechat', '微信', 'WeChat', basic => basic.wechat],
  ['qq', 'QQ', 'QQ', basic => basic.qq],
  ['website', '网站', 'Website', basic => basic.website?.replace(/^https?:\/\/|\/$/g, ''), 'clear'],
]

/** The URL for a phone number, an email address or a website, if it is valid. */
function linkOf(key: string, text: string, { website }: CvBasic) {
  switch (key) {
    case 'phone': return /\d{5}/.test(numberToDial(text)) ? `tel:${numberToDial(text)}` : undefined
    case 'email': return /^[^\s@]+@[^\s@]+$/.test(text) ? `mailto:${text}` : undefined
    case 'website': return /^[^\s/][^\s./]*\.[^\s/]+(?:\/\S*)?$/.test(text) ? `${/^http:/i.test(website) ? 'http' : 'https'}://${text}` : undefined
  }
}

/** The age as imported resumes have it in `grade` if they contain no birthday, also in translations. */
const writtenAge = /(?:^|，|, )(?:\d+(?:岁| years old)|Aged \d+)$/

const isDate = (text = '') => /^\d/.test(text)

const details: Row[] = [
  ['city', '现居城市', 'City', basic => basic.nowCityName, 'clear'],
  ['gender', '性别', 'Gender', (basic, lang) => genderNames[basic.gender]?.[lang], 'clear'],
  [
    'age',
    '年龄',
    'Age',
    (basic, lang) =>
      basic.birthdayShow
        ? ''
        : formatAge(basic.birthday) && `${formatAge(basic.birthday)}${['岁', ' years old'][lang]}`,
    'clear',
  ],
  ['birthday', '生日', 'Date of Birth', basic => basic.birthdayShow ? basic.birthday?.slice(0, 10).replaceAll('-', '.') : ''],
  ['grade', '状态', 'Status', ({ birthday, grade }) => birthday ? grade?.replace(writtenAge, '') : grade, 'clear'],
  ['seniority', '工作年限', 'Experience', (basic, lang) => withUnit(basic.seniority, lang === 0 ? '年' : basic.seniority === '1' ? ' year' : ' years')],
  ['applyStatus', '工作类型', 'Job Type', (basic, lang) => applyStatusNames[basic.applyStatus]?.[lang], 'clear'],
  ['targetCity', '期望城市', 'Target City', basic => basic.targetCityName],
  ['industry', '目标行业', 'Industry', basic => basic.expectIndustry],
  ['salary', '期望薪资', 'Expected Salary', basic => basic.expectSalary],
  ['joinTime', '到岗时间', 'Available From', ({ joinTime }, lang, { style }) => isDate(joinTime) ? writeDate(joinTime, lang, style.dateType) : ''],
  // Instead of a date, `joinTime` can contain a status such as "已离职-立即到岗".
  ['joinTime', '求职状态', 'Status', ({ joinTime }) => isDate(joinTime) ? '' : joinTime],
  ['onceAWeek', '每周到岗', 'Availability', (basic, lang) => onceAWeekNames[basic.onceAWeek]?.[lang]],
  ['internship', '实习时长', 'Duration', (basic, lang) => internshipName(basic.internship, lang)],
  ['height', '身高', 'Height', basic => withUnit(basic.height, 'cm')],
  ['weight', '体重', 'Weight', basic => withUnit(basic.weight, 'kg')],
  ['ethnic', '民族/国籍', 'Ethnicity/Nationality', basic => basic.ethnic],
  ['hometown', '籍贯', 'Hometown', basic => basic.hometown],
  ['marriage', '婚姻', 'Marital Status', (basic, lang) => basic.marriage === '3' ? '' : marriageNames[basic.marriage]?.[lang], 'clear'],
  ['politicalStatus', '政治面貌', 'Political Status', (basic, lang) => politicalStatusNames[basic.politicalStatus]?.[lang], 'clear'],
]

export function headerOf(resume: Resume, basic: CvBasic, view: View): Header {
  const { lang, mode, style } = view
  const facts = (rows: Row[]) => rows.flatMap(([key, zh, en, write, isClear]): Fact[] => {
    const text = String(write(basic, lang, view) ?? '').trim()
    return text ? [{ key, text, label: isClear && style.showName !== 1 ? '' : [zh, en][lang], link: linkOf(key, text, basic) }] : []
  })
  return {
    name: basic.name || (mode === 'screen' ? ['姓名', 'Name'][lang] : ''),
    job: basic.expectJob ?? '',
    photo: basic.headImg ?? '',
    contacts: resume.ifHideInfo ? [] : facts(contacts),
    details: facts(details),
  }
}

import type { CvBasic, SectionItem } from '@domain/records'
import type { Line } from './line'
import { applyStatusNames, internshipNames, marriageNames, onceAWeekNames, politicalStatusNames } from '@domain/resumes/resumeCodes'
import { cityTable } from '@domain/tables/cities'
import { jobs } from '@domain/tables/jobs'
import { monthOf } from './dates'
import { degreeIn, looks, tabbed } from './entries'

type Told = keyof CvBasic | 'schoolName' | 'specialtyName' | 'educationBackground' | 'endTime'

const labels: [field: Told | '', words: string][] = [
  ['name', '姓名|name'],
  ['gender', '性别|gender'],
  ['birthday', '出生年月日?|出生日期|生日|date of birth'],
  ['phone', '联系电话|手机号码?|联系方式|电话|手机|phone|mobile|tel'],
  ['email', '电子邮[箱件]|邮箱|e-?mail'],
  ['wechat', '微信号?|wechat'],
  ['qq', 'QQ号?'],
  ['ethnic', '民族'],
  ['hometown', '籍贯|户籍|户口所在地'],
  ['politicalStatus', '政治面貌'],
  ['marriage', '婚姻状况|婚否'],
  ['height', '身高'],
  ['weight', '体重'],
  ['targetCityName', '期望城市|意向城市|目标城市|期望地点|工作地点'],
  ['expectJob', '求职意向|求职岗位|求职目标|意向岗位|意向职位|应聘岗位|应聘职位|期望职位|期望岗位|目标岗位|objective'],
  ['nowCityName', '现居住?地?|现居城市|所在城市|所在地|居住地|居住城市|现所在地|家庭住址|现住址|住址'],
  ['seniority', '工作年限|工作经验'],
  ['expectSalary', '期望薪资|期望薪酬|期望月薪'],
  ['website', '个人网站|个人主页|作品集|博客|github|website|linkedin'],
  ['schoolName', '毕业院校|毕业学校'],
  ['specialtyName', '所学专业|专业'],
  ['educationBackground', '最高学历|学历'],
  ['endTime', '毕业时间|毕业日期'],
  ['', '年龄|学位|地址|英语水平|到岗时间'],
]
/** Each fact about a person that stands alone under its name. */
export const personalFacts = labels.filter(([field]) => !['schoolName', 'specialtyName', 'educationBackground', 'endTime', ''].includes(field))
  .map(([, words]) => new RegExp(`^(?:${words})\\s*[:：]\\s*\\S{1,20}$`, 'i'))

const label = new RegExp(`(?:^|[\\s|｜,，;；/·])(${labels.map(([, words]) => words).join('|')})\\s*[:：]?\\s*`, 'gi')

/** "姓名：李华 性别：女" and the cells "姓名", "李华" alike as pairs of label and value. */
function labelled(text: string): Partial<Record<Told, string>> {
  const found = [...text.matchAll(label)]
  return Object.fromEntries(found.flatMap((one, index) => {
    const field = labels.find(([, words]) => new RegExp(`^(?:${words})$`, 'i').test(one[1]))?.[0]
    const value = text.slice(one.index + one[0].length, found[index + 1]?.index).split(/[\t\n|｜;；]|\s{2,}/)[0].trim()
    return field && value ? [[field, value]] : []
  }).reverse())
}

/** The school that a form names among the personal details. */
export function schoolIn(lines: Line[]): Partial<SectionItem> | undefined {
  const { schoolName, specialtyName = '', educationBackground = '', endTime = '' } = labelled(lines.map(tabbed).join('\n'))
  const degree = degreeIn(educationBackground)
  return schoolName ? { schoolName, specialtyName: specialtyName.replace(/专业$/, ''), endTime: monthOf(endTime), ...degree && { educationBackground: degree } } : undefined
}

const codeOf = (names: Record<string, readonly string[]>, text = '') => Object.entries(names).find(([, [name]]) => text && (name === text || name.endsWith(text)))?.[0] ?? ''
function cityIn(text = '') {
  const city = cityTable.find(({ cityName, pinyin }) => text.includes(cityName) || text === pinyin)
  return city && text === city.pinyin ? text : city?.cityName ?? ''
}

/** What is said without a name, or with one that stands in English texts too. */
const stated = (parts: string[]): Partial<CvBasic> => Object.fromEntries(parts.flatMap((part): [string, unknown][] => {
  const [, label, value] = /^([^:：]{2,20})[:：]\s*(\S.*)$/.exec(part) ?? []
  const facts: Record<string, [field: keyof CvBasic, value: unknown]> = {
    '工作年限': ['seniority', value?.replace(/年.*/, '')],
    'Experience': ['seniority', value?.replace(/ year.*/, '')],
    'City': ['nowCityName', value],
    '状态': ['grade', value],
    'Status': ['grade', value],
    '工作类型': ['applyStatus', Number(codeOf(applyStatusNames, value))],
    'Job Type': ['applyStatus', Number(Object.keys(applyStatusNames).find(code => applyStatusNames[code][1] === value))],
    'Target City': ['targetCityName', value],
    '期望城市': ['targetCityName', value],
    '目标行业': ['expectIndustry', value],
    'Industry': ['expectIndustry', value],
    'Expected Salary': ['expectSalary', value],
    '到岗时间': ['joinTime', monthOf(value ?? '') && `${monthOf(value)}-01`],
    'Available From': ['joinTime', monthOf(value ?? '') && `${monthOf(value)}-01`],
    '每周到岗': ['onceAWeek', codeOf(onceAWeekNames, value)],
    '实习时长': ['internship', codeOf(internshipNames, value)],
    '民族/国籍': ['ethnic', value],
  }
  if (label)
    return facts[label]?.[1] ? [facts[label]] : []
  const kind = Object.entries(applyStatusNames).find(([, names]) => names.includes(part))
  if (/^(?:[a-z\d-]+\.)+[a-z]{2,}(?:\/\S*)?$/i.test(part))
    return [['website', part]]
  return kind ? [['applyStatus', Number(kind[0])]] : /^(?:20\d\d届|应届|在校|大[一二三四五]|[硕博研][一二三]|Class of \d{4})/.test(part) && part.length < 20 ? [['grade', part]] : []
}))

/** Our own resumes name the city first of all that isn't a contact. */
function placeAfterContacts(parts: string[]) {
  const place = parts[parts.findLastIndex(part => /@|\d{4}|\w\.\w/.test(part) && !/^\D{2,}\d{4}$/.test(part)) + 1] ?? ''
  return /^[\u4E00-\u9FFFA-Z][^\d:：]*$/i.test(place) && !/^(?:男|女|male|female)$/i.test(place) && !Object.keys(stated([place])).length && !codeOf(politicalStatusNames, place) && !codeOf(marriageNames, place) ? place : ''
}

const jobNames = new Set(jobs.map(({ nameThree }) => nameThree))
const notNames = /简历|求职|应聘|意向|信息|中国|大学|学院|男|女|党员|团员|群众|已婚|未婚|全职|兼职/

function nameIn(parts: string[], fileName: string) {
  const chinese = (text: string, isCity = cityIn(text)) => /^[\u4E00-\u9FFF]{2,4}$/.test(text.replace(/\s/g, '')) && !notNames.test(text) && !isCity && !jobNames.has(text) ? text.replace(/\s/g, '') : ''
  const western = (text: string) => /^[A-Z][A-Za-z'.-]+(?: [A-Z][A-Za-z'.-]*){1,3}$/.test(text) && !/resume|curriculum|university/i.test(text) ? text : ''
  return parts.slice(0, 8).map(part => chinese(part) || western(part)).find(Boolean)
    // "李华 产品经理"
    ?? (chinese(/^(\S{2,4}) [\u4E00-\u9FFF]/.exec(parts[0] ?? '')?.[1] ?? '') || undefined)
    // Some people are called like a town.
    ?? (chinese(parts[0] ?? '', '') || undefined)
    ?? fileName.split(/[^\u4E00-\u9FFF]+|简历|的/).map(part => chinese(part)).find(Boolean) ?? ''
}

/** What stands below a name is often what its owner is, or wants to be. */
function jobBelow(name: string, parts: string[]) {
  const next = name && (parts[0]?.startsWith(`${name} `) ? parts[0].slice(name.length + 1) : parts[parts.indexOf(name) + 1])
  return next && next.length < 40 && !/[\d@:：]/.test(next) && looks.role(next) ? next : ''
}

/** Who a resume is about, from what stands above its sections. */
export function personIn(lines: Line[], fileName: string): Partial<CvBasic> {
  const text = lines.map(tabbed).join('\n')
  // Small pictures before a fact say what it is, too.
  const parts = text.split(/[\t\n|｜•·]|\s{2,}| [-–—] /).map(part => part.replace(/^[^\p{L}\p{N}+(（]+/u, '').trim()).filter(Boolean).slice(0, 500)
  const { schoolName, specialtyName, educationBackground, endTime, ...told } = labelled(text)
  const phone = /(?<!\d)(?:\+?86[\s-]?)?(1[3-9]\d)[\s-]?(\d{4})[\s-]?(\d{4})(?!\d)/.exec(text)
  const abroad = /(?<![\d.])\+?\d[\d\s()-]{8,16}\d(?!\d)/.exec(text)?.[0] ?? ''
  const gender = told.gender ?? parts.find(part => /^(?:男|女)$/.test(part)) ?? ''
  const website = /(?:https?:\/\/|www\.|github\.com|linkedin\.com)[\w./?=&%~-]+/i.exec(text)?.[0]
  const marked = (part: Line['part']) => lines.find(line => line.part === part)?.cells
  const [ownName, ownJob = marked('job')?.[0]] = marked('name') ?? []
  const name = ownName || told.name?.replace(/\s(?=[\u4E00-\u9FFF])/g, '') || nameIn(parts, fileName)
  return {
    ...Object.fromEntries(Object.entries(told).map(([field, value]) => [field, value.slice(0, 50)])),
    name,
    phone: phone ? phone.slice(1, 4).join('') : abroad,
    email: /(?<![\w.+-])[\w.+-]+@[\w-]+(?:\.[\w-]+)+/.exec(text)?.[0] ?? '',
    gender: /^男|^male/i.test(gender) ? 1 : /^女|^female/i.test(gender) ? 2 : '',
    birthday: monthOf(told.birthday ?? ''),
    politicalStatus: codeOf(
      politicalStatusNames,
      told.politicalStatus ?? parts.find(part => codeOf(politicalStatusNames, part)),
    ),
    marriage: codeOf(marriageNames, told.marriage),
    nowCityName:
      cityIn(
        told.nowCityName
        ?? parts.find(part => part !== name && cityIn(part) === part.replace(/^.{2,3}省|市(?:.{1,4}[区县])?$/g, '')),
      ) || (ownName ? placeAfterContacts(parts) : ''),
    targetCityName: cityIn(told.targetCityName),
    expectJob:
      (ownName ? ownJob : undefined)
      ?? told.expectJob
      ?? parts.find(part => jobNames.has(part))
      ?? jobBelow(name, parts),
    ...stated(parts),
    ...(website && { website }),
  }
}

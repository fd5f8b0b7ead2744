import type { SectionEntry } from '@domain/records'
import type { SectionKey } from '@domain/resumes/sections'
import type { LabelMeaning } from '../words/labels'
import type { Fact } from './facts'
import { isFreelance } from '@domain/resumes/careerBreaks'
import { degrees } from '@domain/resumes/resumeCodes'
import { sections } from '@domain/resumes/sections'
import { degreeIn, withoutDegree } from '../words/degrees'
import { isChinese, looksLike, looksLikeAny } from '../words/looksLike'
import { cityOfPlace } from '../words/places'
import { isGrade, isSentence } from './facts'

/** The fields that most sections have: employer, department and job, or school, college and subject. */
type Field = 'name' | 'department' | 'role'
const fields: Field[] = ['name', 'department', 'role']

/** Tells for each field whether a text clearly belongs there. */
type FieldTests = Record<Field, (text: string) => boolean>

const educationTests: FieldTests = {
  name: looksLike.school,
  department: looksLike.college,
  role: text => looksLike.major(text) && !looksLike.school(text),
}
const otherTests: FieldTests = {
  name: text => looksLikeAny(text, 'company', 'school', 'club') || isFreelance(text),
  department: looksLike.department,
  role: text => looksLike.role(text) && !looksLike.company(text),
}
/** A project can have any name. */
const projectTests: FieldTests = { name: () => false, department: () => false, role: looksLike.role }

/** An amount or a year: 成交35套, 拉赞助5000元, 2019年. */
const isAmount = (text: string) => /\d[万亿]?[元个名次套台单人]$|^\d{4}年?$/.test(text)

/**
 * Assigns texts without labels to the `missing` fields, and returns those that are left. First come the fields that a
 * text clearly belongs to, by `fits`. The others get their texts in the usual order: name, department, role.
 */
function assignTexts(allTexts: string[], missing: Field[], fits: FieldTests) {
  const found: Partial<Record<Field, string>> = {}
  const texts = allTexts.filter(text => !isSentence(text.replace(/^[a-z]+/, '')))
  let left = texts
  const assign = (field: Field, chosen: (string | undefined)[]) => {
    const text = chosen.filter(Boolean).join(' ')
    if (!text || !missing.includes(field))
      return
    found[field] = text
    left = left.filter(text => !chosen.includes(text))
  }
  const [first = ''] = texts
  assign('role', [left.slice(1).find(fits.role) ?? (fits !== projectTests && fits.role(first) ? first : undefined)])
  // The name of the employer or school may also come later: "会计 麦田公司".
  const isOther = fits.role(first) || fits.department(first) || cityOfPlace(first) !== undefined
  const mayBeLater = fits === educationTests || (fits === otherTests && isOther)
  const later = mayBeLater ? left.find(fits.name) ?? left.find(text => !fits.role(text)) : undefined
  assign('name', [later ?? left.find(text => text === first)])
  assign('department', [left.find(fits.department)])
  const others = texts.length < allTexts.length ? [] : left.filter(text => !isAmount(text) && !/^[（(]/.test(text))
  const isShort = others.every(text => text.length < (isChinese(text) ? 6 : 30))
  if (!found.role && (others.length < 2 || isShort))
    assign('role', others)
  else if (!found.department && others.length === 1 && fits === otherTests && !fits.role(others[0]) && !/[\d、]/.test(others[0]))
    assign('department', others)
  return { found, left: allTexts.filter(text => left.includes(text) || !texts.includes(text)) }
}

/**
 * A school with a subject: "Shanghai Maritime University, Tourism Management", but not "Columbia University, Teachers
 * College".
 */
const schoolWithSubject = /Diploma|Certificate|^[^,]*University\b[^,]*, (?!.*(?:College|School|Campus))/

/** Splits a school from its subject: 江南大学，会计学. */
const splitAtSubject = (text: string) => looksLike.schoolInTable(text)
  ? [text]
  : text.split(degreeIn(text) || schoolWithSubject.test(text) ? /[，、；;]|,\s/ : '，')

/** Splits texts that have two facts: "西安交通大学材料学院", "护理学（本科）". */
function splitEducation(text: string): string[] {
  const [, before, note] = /^(.+?)[（(]([^（()）]+)[）)]$/.exec(text) ?? []
  if (note && (degreeIn(note) !== undefined || /985|211|双一流|QS/.test(note)))
    return [...splitEducation(before), note]
  const [, school, more] = /^(.{2,}?(?:大学|(?<!科)学院))(.{2,})$/.exec(text) ?? []
  const isOne = !more || looksLike.schoolInTable(text) || /^学院|^[（(]|分校|校区|(?:中学|小学|学校|职业(?:技术)?学院)$/.test(more)
  return isOne ? [text] : [school, ...splitEducation(more)]
}

/** Endings of employers' names after which a job can follow without a space. */
const employerEndings = '公司|集团|政府|银行|酒楼|餐厅|超市|商场|学校|小学|中学|大学|幼儿园|(?:服务|培训|体检)中心|工作室|物业|加油站|社区|委会|[店厂馆局所院社]'
/** A Chinese employer and a job, even without a space between them: 绵阳中学语文教师. */
const chineseEmployerAndJob = new RegExp(`^在?([^（）]{2,}(?:${employerEndings}))(?![长部组铺会区]|工作者)(.{2,12})$`)
/** An employer and a job, one of them with Latin letters: 腾讯 UI设计师, 麦田App 运营实习生. */
const mixedEmployerAndJob = /^(?![高中初]级|资深|[兼全]职|实习|助理|负责)([\u4E00-\u9FFF]{2,}) +([a-z\d].{1,15})$|^([\u4E00-\u9FFF]{2,}[a-z]+) +([\u4E00-\u9FFF、]{2,10})$/i
/** A known employer before a job: "KPMG 审计实习生". Most other words are part of the job: "Unity 开发工程师". */
const latinEmployer = /^(KPMG|EY|PwC|Deloitte|Accenture|IBM|Intel|HP|LG|TCL|OPPO|vivo|BYD|BMW|ABB|DHL|P&G|H&M|ZARA|IKEA|KFC) ([\u4E00-\u9FFF]{2,12})$/i
/** An employer and a job in English: "Trip.com Group Test Engineer". */
const englishEmployerAndJob = /^(.+ (?:Ltd|Inc|LLC|PLC|Corp|Co|Corporation|Company|Group)\.?) ([A-Z][\w &/-]+)$/
/** Splits a text into employer and job: "绵阳中学语文教师", "腾讯 UI设计师", "Trip.com Group Test Engineer". */
function splitEmployer(text: string): string[] {
  const [, ...parts] = chineseEmployerAndJob.exec(text)
    ?? /^在(.{2,12})(实习)$/.exec(text)
    ?? mixedEmployerAndJob.exec(text)
    ?? latinEmployer.exec(text)
    ?? englishEmployerAndJob.exec(text)
    ?? []
  const [employer, role] = parts.filter(Boolean)
  return role && looksLike.role(role) && !looksLike.role(employer) ? [employer, role] : [text]
}

/** School and subject, without degrees and filler words. */
const schoolAndSubject = (texts: string[]) => texts
  // "Bachelor of Economics" may be the only text with the subject.
  .map((text, _, { length }) => length < 3 ? text.replace(/^(?:Bachelor|Master) of (?!Science|Arts|Philosophy|.* in )(?=[A-Z])/, '') : text)
  .map((text) => {
    const isBeside = /^.{2,3}[学硕博]士(?:[（(].*)?$/.test(text) && texts.some(other => other !== text && looksLike.major(other))
    return looksLike.school(text) || isBeside ? text : withoutDegree(text)
  })
  .filter(text => text && !/^(?:专业|学历|学位|毕业|学生|学习|in|of)$/.test(text))

/** Splits "Team Lead, Customer Support" into role and department, if another text names the employer. */
function withDepartments(facts: Fact[]): Fact[] {
  const names = facts.filter(({ text, field }) => field === 'name' || (!field && !looksLike.city(text)))
  return facts.flatMap((fact): Fact[] => {
    const [, role = '', department = ''] = /^([\x20-\x7E]+?), ([\x20-\x7E]+)$/.exec(fact.text) ?? []
    const isBoth = !fact.field && names.length > 1 && looksLike.role(role) && !looksLikeAny(department, 'role', 'company')
    return isBoth ? [{ text: role }, { text: department, field: 'department' }] : [fact]
  })
}

/** Splits "Siemens, Germany" into employer and country, if nothing else names the employer. "Leeds, UK" is a city. */
function withCountry([first, ...others]: Fact[], isEducation: boolean): Fact[] {
  const [, name = '', country = ''] = /^([^,]+), ([^,]+)$/.exec(first?.text) ?? []
  const isEmployer = !first?.field && looksLike.country(country) && !looksLike.town(name)
    && others.every(({ text, field }) => field || (isEducation ? !looksLike.school(text) : looksLike.role(text)))
  return isEmployer ? [{ text: name }, { text: country, field: 'city' }, ...others] : [first, ...others]
}

/** Whether a text only says how good a school is: "江南大学（985）", "（QS34）". But QS专员 is a job. */
const isRemark = (text: string) => isGrade(text)
  || /^(?:(?:QS ?(?:前|top)? ?\d+|985|211|双一流)(?:[高院]校|工程|大学)?[/、 ]?)+$/i.test(text)

/** Assigns the texts in an entry's heading to the fields of its section. Those in `left` go to the description. */
export function assignFields(section: SectionKey, allFacts: Fact[]): { item: Partial<SectionEntry>, left: string[] } {
  const isEducation = section === 'education'
  const separated = allFacts.length ? withCountry(allFacts, isEducation) : allFacts
  const facts = sections[section].department && !isEducation ? withDepartments(separated) : separated
  const textOf = (fact: LabelMeaning) => facts.find(({ field }) => field === fact)?.text
  // Beside an employer and a job, the third text is a place: "东莞虎门 制衣厂 车工".
  const isFull = facts.length > 2 && !isEducation && facts.some(({ text }) => looksLike.company(text))
  const isPlace = (text: string) =>
    looksLike.city(text) || (isFull && !looksLike.company(text) && cityOfPlace(text) !== undefined)
  const city = textOf('city') ?? facts.find(({ text, field }) => !field && isPlace(text))?.text ?? ''
  const texts = facts.filter(({ text, field }) => !field && text !== city).map(({ text }) => text)
  const free = isEducation
    ? texts.flatMap(splitAtSubject).flatMap(splitEducation)
    // The comma in "Bluepeak, Inc." separates nothing.
    : texts.flatMap(text => isChinese(text) ? [text] : text.split(/,\s+(?!(?:Inc|Ltd|LLC|Co|LLP)\b)/))
  const degree = isEducation ? degreeIn([textOf('degree') ?? '', ...free, textOf('role') ?? ''].join('\n')) : undefined

  const own = fields.filter(field => sections[section][field])
  const isRunTogether = section === 'practice' && free.length === 1
  const names = isEducation ? schoolAndSubject(free) : isRunTogether ? splitEmployer(free[0]) : free
  const { found, left } = assignTexts(
    names.filter(text => !isRemark(text)).slice(0, 7),
    own.filter(field => !textOf(field)),
    isEducation ? educationTests : own.includes('department') ? otherTests : projectTests,
  )
  const value = (field: Field) => {
    const text = textOf(field) ?? found[field] ?? ''
    return field === 'role' ? text.replace(/^担?任(?![课职教])|^学生$|专业(?:学习)?$/g, '') : text
  }
  const usedFacts: LabelMeaning[] = ['text', 'more', 'city', ...own, ...degree === undefined ? [] : ['degree' as const]]
  // Labelled facts that repeat another one, or that this section has no field for.
  const unused = facts.filter(({ text, field }) => field && (!usedFacts.includes(field) || (textOf(field) !== text && field !== 'text' && field !== 'more')))
  return {
    item: {
      city,
      ...degree !== undefined && { educationBackground: degree },
      ...Object.fromEntries(own.map(field => [sections[section][field], value(field)])),
      // Resumes don't show 初中 as a degree, so 初中 is written in place of the school's name if that is missing.
      ...degree === degrees.juniorHighSchool && !value('name') && { schoolName: '初中' },
    },
    left: [...left, ...names.filter(isRemark), ...unused.map(({ text }) => text)],
  }
}

import type { PersonField } from '../words/labels'
import type { ReadValue } from './values'
import { applyStatusNames } from '@domain/resumes/resumeCodes'
import { industries } from '@domain/tables/industries'
import { email, phoneIn } from '../words/contacts'
import { dateOf, dayOf, fullYear, isoMonthOf, periodIn } from '../words/dates'
import { degreeIn } from '../words/degrees'
import { personFieldFor } from '../words/labels'
import { looksLike } from '../words/looksLike'
import { cityBeforeDistrict, cityIn, cityOfPlace } from '../words/places'
import { numberIn, valueReaders } from './values'

/** A fact about a person. A fact without a field is only a text. */
export interface PersonFact { field?: PersonField, value: string | number, text: string }

/** A web address, with or without https://. */
const website
  = /(?:https?:\/\/|www\.|(?:github|gitee|linkedin|behance|zcool)\.(?:com|io))[\w./?=&%~#:-]*|^(?:[a-z\d-]+\.)+(?:com|cn|net|org|io|me|dev|cc|top|site|app|edu|example)(?:\/\S*)?$/i

/** Reads what the pattern matches, if the text has nothing else but a label. */
const alone = (pattern: RegExp): ReadValue => (text) => {
  const [found] = pattern.exec(text) ?? []
  const rest = text.replace(found ?? '', '').trim()
  return !/[\p{L}\p{N}]/u.test(rest) || personFieldFor(rest) || /^[^:：]+[:：]$/.test(rest) ? found : undefined
}

/** Reads the whole text if the pattern matches it. */
const matching = (pattern: RegExp, read: ReadValue = text => text): ReadValue => text =>
  pattern.test(text) ? read(text) : undefined

/** 1999, 1999年5月, 1999-05-12 */
const date = '(?:19|20)\\d{2} ?(?:[年./-] ?\\d{1,2}(?: ?月(?:\\d{1,2}日)?|[./-]\\d{1,2})?|年)?'
/** 1999年5月生, 28岁（1999.5）, "born in 1999" */
const dateOfBirth = new RegExp(`^(?:\\d{2} ?(?:周岁|岁))?[（( ]*(?:出生于?|生于|born(?: in)?)? ?${date}(?:出生|生人|生)?[）)]?$`, 'i')

/** The birthday in a text. A date without 生 or "born" only counts if it is more than 15 years ago. */
function birthdayIn(text: string) {
  const isLongAgo = Number(isoMonthOf(text).slice(0, 4)) <= new Date().getFullYear() - 15
  const [, year] = /^([5-9]\d|0\d)年(?:生|出生)?$/.exec(text) ?? []
  if (year)
    return fullYear(year)
  return dateOfBirth.test(text) && (isLongAgo || /生|born/i.test(text)) ? dayOf(new RegExp(date).exec(text)![0]) : undefined
}

/** Whether a text can be a single name. A text with punctuation or a year has more than that. */
const isOneName = (text: string) => text.length < 30 && !/^孩子|[\u4E00-\u9FFF] [\u4E00-\u9FFF]|[，:：]|\d{4}/.test(text)

/** An industry: 进出口贸易, 餐饮行业, 服务业. */
const isIndustry = (text: string) => industries.some(({ name }) => name === text)
  || /^[\u4E00-\u9FFF/]{2,8}行业$|^[\u4E00-\u9FFF/]{0,6}(?:制造|服务)业$/.test(text)

/** A salary: 8000-10000元/月, 150-200元/天, 15-20K·14薪, 面议. */
const salary = /^[¥￥]?\d+(?:\.\d+)?[k千万元]?\s*[-~–至]\s*\d+(?:\.\d+)?[k千万元]*(?:[/每]?月|[/每][年天])?(?:[·*]\d+薪)?$|^(?:薪资)?面议$/i

/**
 * The forms of facts that people write without a label, such as 男, 28岁 and 8000-10000元/月. The first form that fits a
 * text wins, so the most certain forms come first.
 */
const recognizers: [field: PersonField, read: ReadValue][] = [
  ['email', alone(email)],
  // Tried before the phone, as 1995-03-12 could also be a foreign phone number.
  ['birthday', birthdayIn],
  // "138 1234 5678（微信同号）". "王芳 13812345678" has two facts.
  ['phone', matching(/^[^\d+(]{0,3}[\d\s()+-]{8,20}(?:[（(].{1,6}[）)])?$/, text => looksLike.person(text.split(' ')[0]) ? undefined : phoneIn(text))],
  // 电话号码13812345678
  ['phone', text => /^(?!紧急|备用)[\u4E00-\u9FFF]{2,8}1\d{10}$/.test(text) ? phoneIn(text) : undefined],
  ['website', alone(website)],
  ['gender', matching(/^(?:男|女|男性|女性|male|female)$/i, valueReaders.gender)],
  ['age', matching(/^(?:年龄|今年)?\d{2} ?(?:周岁|岁|years old)$|^(?:1[6-9]|[2-5]\d)$/i)],
  ['politicalStatus', matching(/^(?:中共|共产)?(?:党员|预备党员)$|^(?:共青)?团员$|^群众$|^.{2,3}党派人?士?$|^(?:[A-Z].* )?(?:(?:Party|League) Member|Party Affiliation|Masses|Democratic Party|Nonparty Personage)$/, valueReaders.politicalStatus)],
  ['marriage', matching(/^(?:已婚|未婚)(?:已育|未育)?$|^(?:un)?married$/i, valueReaders.marriage)],
  // 离异 and 育有一子 don't belong in a resume.
  ['none', matching(/^(?:已?离[异婚]|丧偶|育?有[一两](?:[子女]|个(?:孩子|儿子|女儿)))$/)],
  ['ethnic', matching(/^(?!民族)[\u4E00-\u9FFF]{1,4}族$/)],
  ['height', matching(/^1\d{2} ?cm$/i, numberIn)],
  ['weight', matching(/^\d{2,3} ?kg$/i, numberIn)],
  // 5年工作经验, 3年, "5+ years of experience"
  ['seniority', matching(/^\d{1,2} ?年(?:以上)?(?:的?(?:工作|从业|行业))?经[验历]$|^(?:工作)?[1-4]?\d年$|^\d{1,2}\+? years?(?: of)?(?: experience)?$/i, numberIn)],
  ['expectSalary', text => periodIn(text) ? undefined : salary.exec(text)?.[0]],
  // 2025届, 应届毕业生, 在职, 大三, "Class of 2025"
  ['grade', matching(/^(?=[^\s:：]{2,19}$|Class)(?:20\d\d届|应届|在校(?!期间)|在职|离职|待业|大[一二三四五]|高[一二三]|[硕博研][一二三]|Class of \d{4})/)],
  // 全职, 实习
  ['applyStatus', text => Number(Object.entries(applyStatusNames).find(([, names]) => names.includes(text))?.[0]) || undefined],
  // "大专 护理" has two facts.
  ['educationBackground', text => text.length < 8 && degreeIn(text) !== undefined && !looksLike.major(text.split(/[\s,，]/)[1] ?? '') ? text : undefined],
  // 2025年6月毕业
  ['endTime', matching(/^(?:预计|于)?(?:19|20)\d{2}年?(?:\d{1,2}月)?毕业$/, dateOf)],
  // 上海杨浦, "Boston, MA"
  ['nowCityName', cityOfPlace],
  // 湖南长沙人
  ['hometown', text => /^.{2,6}人$/.test(text) && cityIn(text) ? text.slice(0, -1) : undefined],
  ['schoolName', text => isOneName(text) && looksLike.school(text) && !looksLike.role(text) ? text.replace(/^(?:毕业于|就读于|上过)/, '') : undefined],
  ['specialtyName', text => looksLike.major(text) ? text : undefined],
  ['expectIndustry', text => isIndustry(text) ? text : undefined],
  // "数据分析师（可实习6个月）"
  ['expectJob', (text) => {
    const [, told = '', note = ''] = /^([\u4E00-\u9FFF]+)([（(][^（()）]+[）)])$/.exec(text) ?? []
    return looksLike.role(told) && note.length < 20 ? text : undefined
  }],
  // 我想应聘会计. "做过会计" tells of earlier work.
  ['expectJob', (text) => {
    const job = text.replace(/ at [A-Z].*$|^(?:我想?)?(?:应聘|求职)|(?:应聘|求职)$/g, '')
    const isOther = /[\d@:：，！]|[\u4E00-\u9FFF],|[\u4E00-\u9FFF] [\u4E00-\u9FFF]|^[现曾做想]|^干(?![部洗])|^以前|打工|^从事|^退[伍役]/.test(text)
    return text.length < 40 && !isOther && looksLike.role(job) ? job : undefined
  }],
  // "Hangzhou Binjiang"
  ['nowCityName', cityBeforeDistrict],
]

/** Recognizes a fact without a label. */
export function recognize(text: string): PersonFact | undefined {
  for (const [field, read] of recognizers) {
    const value = read(text)
    if (value !== undefined && value !== '')
      return { field, value, text }
  }
}

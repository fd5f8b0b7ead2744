/*
 * Turns short texts into facts about a person, by two routes. Once a label has given the field,
 * readers converts the value; without a label, recognize tries recognizers from top to bottom and
 * takes the first usable value. Both routes share the patterns and codeOf, and some recognizers
 * call an entry of readers to get the same codes. The shared patterns have no g flag, so that test
 * and exec start at the beginning of a text on each call.
 */
import type { PersonField } from '../words/labels'
import { applyStatusNames, internshipNames, marriageNames, onceAWeekNames, politicalStatusNames } from '@domain/resumes/resumeCodes'
import { industries } from '@domain/tables/industries'
import { dateOf, dayOf, fullYear, monthOf, periodIn } from '../words/dates'
import { degreeIn } from '../words/degrees'
import { personFieldFor } from '../words/labels'
import { looksLike } from '../words/looksLike'
import { cityBeforeDistrict, cityIn, cityOfPlace } from '../words/places'

/** A fact about a person. Without a field, it is only a text. */
export interface PersonFact { field?: PersonField, value: string | number, text: string }

/**
 * Returns the key of the first entry with a fitting name, or '' if none fits. Keys are strings,
 * even where they look like numbers.
 */
function codeOf(names: Record<string, readonly string[]>, text: string) {
  // A text may be the ending of a longer name, but not its beginning, and a text longer than the
  // name never fits.
  const isMeant = (name: string) => name === text || (name.length > text.length && name.endsWith(text))
  // Each name ends with '', so without the check of text an empty value would get the first code.
  return Object.entries(names).find(([, all]) => text && all.some(isMeant))?.[0] ?? ''
}

/** A Chinese mobile number. After the code of another country, the same digits are a number there. */
export const mobile = /(?<![\d+])(?<!\+\d{1,3}[\s-])(?:(?:\+?[(（]\+?86[)）]|\+?86)[\s-]?)?(1[3-9]\d)[\s-]?(\d{4})[\s-]?(\d{4})(?!\d)/
/**
 * Spans 9 to 18 characters from the first digit to the last, separators included: "617 555 0182"
 * has 12.
 */
const abroad = /(?<![\d.])\(?\+?\d[\d\s()-]{7,16}\d(?!\d)/
const email = /(?<![\w.+-])[\w.+-]+@[\w-]+(?:\.[\w-]+)+/
const website
  = /(?:https?:\/\/|www\.|(?:github|gitee|linkedin|behance|zcool)\.(?:com|io))[\w./?=&%~#:-]*|^(?:[a-z\d-]+\.)+(?:com|cn|net|org|io|me|dev|cc|top|site|app|edu|example)(?:\/\S*)?$/i

/** The mobile number and the email address in a text, and the letters and digits of the rest. */
export const contactsIn = (text: string) => ({
  phone: mobile.exec(text)?.slice(1, 4).join(''),
  email: email.exec(text)?.[0],
  rest: text.replace(mobile, '').replace(email, '').replace(/[^\p{L}\p{N}]/gu, ''),
})
export const isMobile = (text: unknown) => mobile.test(String(text))
/**
 * The groups of 3, 4 and 4 digits are joined, so "+86 139-1600-0104" becomes "13916000104". A
 * number from abroad stays as written.
 */
const phoneIn = (text: string) => mobile.exec(text)?.slice(1, 4).join('') ?? abroad.exec(text)?.[0] ?? ''
/**
 * Takes the first number only, as a string: "3-5年" gives "3".
 */
const numberIn = (text: string) => /\d+(?:\.\d+)?/.exec(text)?.[0] ?? ''

/**
 * Both undefined and '' mean that the text doesn't fit.
 */
type Read = (text: string) => string | number | undefined

/** Convert the value after a label, or return nothing if it doesn't fit. */
export const readers: Partial<Record<PersonField, Read>> = {
  // "张三丰（曾用名：张君宝）" has been cut before the second label.
  name: text => text.replace(/(?<![a-z])\s(?=\p{Script=Han})|[（(]$/giu, ''),
  gender: text => /^男|^male/i.test(text) ? 1 : /^女|^female/i.test(text) ? 2 : '',
  birthday: dayOf,
  phone: phoneIn,
  email: text => email.exec(text)?.[0],
  // 共产党员 is no ending of 中共党员, and a bare 党员 could be the ending of several names, so both are
  // written out before codeOf compares them.
  politicalStatus: text => codeOf(politicalStatusNames, text
    .replace(/^(?:共产|中共)?党员$/, '中共党员')
    .replace(/^Communist Youth League Member$/i, '共青团员')
    .replace(/^No Party Affiliation$/i, '群众')
    .replace(/^Democratic Party$/i, '民主党派')),
  // "已婚已育" is longer than 已婚, which codeOf wouldn't accept, so the first two characters are tried
  // before the whole text.
  marriage: text => codeOf(marriageNames, text.slice(0, 2)) || codeOf(marriageNames, text),
  // A number at the start is refused unless it counts a list: "1、出纳 2、会计" becomes "出纳、会计", but
  // "8000元" becomes ''.
  expectJob: text => /^\d(?![.、]\D)/.test(text) ? '' : text.replace(/^\d[.、]/, '').replace(/ \d[.、]/g, '、'),
  // Several cities, such as "杭州、上海", stay whole, as cityIn would reduce them to one result.
  targetCityName: text => (!/[、/,，\s]/.test(text) && cityIn(text)) || text,
  nowCityName: text => cityOfPlace(text) ?? (cityIn(text) || text),
  seniority: numberIn,
  height: numberIn,
  weight: numberIn,
  // An unknown text gives Number(''), which is 0, and || turns that into ''. A code of 0 would be
  // lost in the same way.
  applyStatus: text => Number(codeOf(applyStatusNames, text)) || '',
  onceAWeek: text => codeOf(onceAWeekNames, text),
  internship: text => codeOf(internshipNames, text),
  joinTime: text => monthOf(text) && `${monthOf(text)}-01`,
  endTime: monthOf,
}

/** Reads what the pattern matches, if the text has nothing else but a label. */
const alone = (pattern: RegExp): Read => (text) => {
  const [found] = pattern.exec(text) ?? []
  const rest = text.replace(found ?? '', '').trim()
  return !/[\p{L}\p{N}]/u.test(rest) || personFieldFor(rest) || /^[^:：]+[:：]$/.test(rest) ? found : undefined
}

/** Reads a text if the pattern matches it. */
const matching = (pattern: RegExp, read: Read = text => text): Read => text =>
  pattern.test(text) ? read(text) : undefined

/**
 * A string, as it is built into dateOfBirth and also used alone to cut the date out. It takes
 * "1995", "1986.8" and "1995年3月12日".
 */
const date = '(?:19|20)\\d{2} ?(?:[年./-] ?\\d{1,2}(?: ?月(?:\\d{1,2}日)?|[./-]\\d{1,2})?|年)?'
const dateOfBirth = new RegExp(`^(?:\\d{2} ?(?:周岁|岁))?[（( ]*(?:出生于?|生于|born(?: in)?)? ?${date}(?:出生|生人|生)?[）)]?$`, 'i')

/** The birthday in a text. A date without 生 or "born" only counts if it is more than 15 years ago. */
function birthdayIn(text: string) {
  // Compares calendar years: in 2025, 2010 still counts and 2011 doesn't.
  const isLongAgo = Number(monthOf(text).slice(0, 4)) <= new Date().getFullYear() - 15
  // Two digits count as a year from 50 to 99 and from 00 to 09. "10年" is left for seniority.
  const [, year] = /^([5-9]\d|0\d)年(?:生|出生)?$/.exec(text) ?? []
  if (year)
    return fullYear(year)
  // The pattern dateOfBirth contains date, so exec can't return null here. Cutting the date out
  // keeps an age before it, as in "28岁（1995年3月出生）", away from dayOf.
  return dateOfBirth.test(text) && (isLongAgo || /生|born/i.test(text)) ? dayOf(new RegExp(date).exec(text)![0]) : undefined
}

const isOneName = (text: string) => text.length < 30 && !/^孩子|[\u4E00-\u9FFF] [\u4E00-\u9FFF]|[，:：]|\d{4}/.test(text)

const isIndustry = (text: string) => industries.some(({ name }) => name === text)
  || /^[\u4E00-\u9FFF/]{2,8}行业$|^[\u4E00-\u9FFF/]{0,6}(?:制造|服务)业$/.test(text)

/** A salary: 8000-10000元/月, 15-20K·14薪, 面议. */
const salary = /^[¥￥]?\d+(?:\.\d+)?[k千万元]?\s*[-~–至]\s*\d+(?:\.\d+)?[k千万元]*(?:[/每]?月|[/每]年)?(?:[·*]\d+薪)?$|^(?:薪资)?面议$/i

/** Recognize facts without a label. The most certain come first. */
const recognizers: [field: PersonField, read: Read][] = [
  ['email', alone(email)],
  // Before the phone, as 1995-03-12 could also be a number abroad.
  ['birthday', birthdayIn],
  ['phone', matching(/^[^\d+(]{0,3}[\d\s()+-]{8,20}(?:[（(].{1,6}[）)])?$/, text => looksLike.person(text.split(' ')[0]) ? undefined : phoneIn(text))],
  ['phone', text => /^(?!紧急|备用)[\u4E00-\u9FFF]{2,8}1\d{10}$/.test(text) ? phoneIn(text) : undefined],
  ['website', alone(website)],
  ['gender', matching(/^(?:男|女|男性|女性|male|female)$/i, readers.gender)],
  ['age', matching(/^(?:年龄|今年)?\d{2} ?(?:周岁|岁|years old)$|^(?:1[6-9]|[2-5]\d)$/i)],
  ['politicalStatus', matching(/^(?:中共|共产)?(?:党员|预备党员)$|^(?:共青)?团员$|^群众$|^.{2,3}党派人?士?$|^(?:[A-Z].* )?(?:(?:Party|League) Member|Party Affiliation|Masses|Democratic Party|Nonparty Personage)$/, readers.politicalStatus)],
  ['marriage', matching(/^(?:已婚|未婚)(?:已育|未育)?$|^(?:un)?married$/i, readers.marriage)],
  ['none', matching(/^(?:已?离[异婚]|丧偶|育?有[一两](?:[子女]|个(?:孩子|儿子|女儿)))$/)],
  ['ethnic', matching(/^(?!民族)[\u4E00-\u9FFF]{1,4}族$/)],
  ['height', matching(/^1\d{2} ?cm$/i, numberIn)],
  ['weight', matching(/^\d{2,3} ?kg$/i, numberIn)],
  ['seniority', matching(/^\d{1,2} ?年(?:以上)?(?:的?(?:工作|从业|行业))?经[验历]$|^(?:工作)?[1-4]?\d年$|^\d{1,2}\+? years?(?: of)?(?: experience)?$/i, numberIn)],
  ['expectSalary', text => periodIn(text) ? undefined : salary.exec(text)?.[0]],
  ['grade', matching(/^(?=[^\s:：]{2,19}$|Class)(?:20\d\d届|应届|在校(?!期间)|在职|离职|待业|大[一二三四五]|高[一二三]|[硕博研][一二三]|Class of \d{4})/)],
  ['applyStatus', text => Number(Object.entries(applyStatusNames).find(([, names]) => names.includes(text))?.[0]) || undefined],
  // "大专 护理" has two facts.
  ['educationBackground', text => text.length < 8 && degreeIn(text) !== undefined && !looksLike.major(text.split(/[\s,，]/)[1] ?? '') ? text : undefined],
  ['endTime', matching(/^(?:预计|于)?(?:19|20)\d{2}年?(?:\d{1,2}月)?毕业$/, dateOf)],
  ['nowCityName', cityOfPlace],
  ['hometown', text => /^.{2,6}人$/.test(text) && cityIn(text) ? text.slice(0, -1) : undefined],
  ['schoolName', text => isOneName(text) && looksLike.school(text) && !looksLike.role(text) ? text.replace(/^(?:毕业于|就读于|上过)/, '') : undefined],
  ['specialtyName', text => looksLike.major(text) ? text : undefined],
  ['expectIndustry', text => isIndustry(text) ? text : undefined],
  // "数据分析师（可实习6个月）"
  ['expectJob', (text) => {
    // The note keeps its brackets, so the limit below allows 17 characters between them.
    const [, told = '', note = ''] = /^([\u4E00-\u9FFF]+)([（(][^（()）]+[）)])$/.exec(text) ?? []
    return looksLike.role(told) && note.length < 20 ? text : undefined
  }],
  ['expectJob', (text) => {
    // Leaves the bare job for looksLike.role: "应聘会计" becomes "会计".
    const job = text.replace(/ at [A-Z].*$|^(?:我想?)?(?:应聘|求职)|(?:应聘|求职)$/g, '')
    // Tests the whole text, as words like 想 or 曾 at its start show a sentence. 干部 and 干洗 are let
    // through, since a job may begin with them.
    const isOther = /[\d@:：，！]|[\u4E00-\u9FFF],|[\u4E00-\u9FFF] [\u4E00-\u9FFF]|^[现曾做想]|^干(?![部洗])|^以前|打工|^从事|^退[伍役]/.test(text)
    return text.length < 40 && !isOther && looksLike.role(job) ? job : undefined
  }],
  ['nowCityName', cityBeforeDistrict],
]

/** Recognizes a fact without a label. */
export function recognize(text: string): PersonFact | undefined {
  for (const [field, read] of recognizers) {
    const value = read(text)
    // An empty string passes the text on to the next recognizer, just as undefined does. "10年"
    // gets past birthday and age this way and ends as seniority "10".
    if (value !== undefined && value !== '')
      return { field, value, text }
  }
}

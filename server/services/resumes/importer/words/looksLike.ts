import { cityInEnglish, cityTable } from '@domain/tables/cities'
import { jobs } from '@domain/tables/jobs'
import { majors } from '@domain/tables/majors'
import { parseTable } from '@domain/tables/rows'
import { schools } from '@domain/tables/schools'
import table from './looksLike.tsv?raw'

const splitList = (text: string) => text.split(' ').filter(Boolean)

/**
 * How names of each kind are recognized. To add a name, write it into looksLike.tsv: a Chinese
 * ending, such as 酒楼 for a company, to `endings`, and what may be anywhere in a name to `words`. English words count
 * in both columns if they are whole words.
 *
 * Three rows are different: `surname` has whole surnames, `region` whole names of countries and regions, and `activity`
 * the beginnings of texts that describe work, such as 负责.
 */
const rowByKind = Object.fromEntries(parseTable<{ kind: string, endings: string, words: string }>(table)
  .map(({ kind, endings, words = '' }) => [kind, { endings: splitList(endings), words: splitList(words) }]))

const escaped = (words: string[]) => words.map(word => word.replace(/[.+]/g, '\\$&')).join('|')
/** Matches no text. */
const matchesNothing = '(?!)'
export const isChinese = (text: string) => /[\u4E00-\u9FFF]/.test(text)

/** Returns a test for a kind of name: by its ending, or by a word in it. A note in brackets may follow. */
function testFor(kind: string) {
  const { endings, words } = rowByKind[kind]
  const chinese = (all: string[]) => escaped(all.filter(isChinese))
  const latin = new RegExp(`(?:^|[\\s,(/-])(?:${escaped([...endings, ...words].filter(word => !isChinese(word))) || matchesNothing})(?=$|[\\s,)/-])`, 'i')
  const end = new RegExp(`(?:${chinese(endings) || matchesNothing})(?:[（(][^（()）]*[）)])?$`)
  const inside = new RegExp(chinese(words) || matchesNothing)
  return (text: string) => end.test(text) || inside.test(text) || latin.test(text)
}

const cities = new Set(cityTable.flatMap(city => [city.cityName, `${city.cityName}市`, city.pinyin, cityInEnglish(city)]))
/** The names of provinces, such as 安徽. */
export const provinces = new Set(schools.map(({ province }) => province))
const majorNames = new Set(majors.flatMap(({ name, nameEn }) => [name, nameEn.toLowerCase()]))
const jobNames = new Set(jobs.flatMap(({ nameThree, nameThreeEn }) => [nameThree, nameThreeEn.toLowerCase()]))
const schoolNames = new Set(schools.flatMap(({ name, nameEn }) => [name, nameEn]).filter(Boolean))
const isCountry = (text: string) => /^U[KS]$/.test(text) || rowByKind.region.words.includes(text.replaceAll(' ', ''))
/** Words in the English names of schools, which include most towns abroad. */
const towns = new Set(schools.flatMap(({ nameEn = '' }) => nameEn.split(/[\s,]+/)))
const surnames = new Set(rowByKind.surname.endings)
const activities = new RegExp(`^(?:${escaped(rowByKind.activity.endings)})`)

/** A job in both languages: "Data Analyst Intern 数据分析实习生". */
const bilingual = /^[A-Z][a-z &/-]+ [\u4E00-\u9FFF]+$|^[\u4E00-\u9FFF]+ [A-Z][a-z &/-]+$/i

/** The tests for the kinds that are only recognized by the table. */
const matches = Object.fromEntries(['company', 'club', 'department', 'role', 'school', 'college'].map(kind => [kind, testFor(kind)]))

/** "Boston, MA", "Leeds, West Yorkshire, UK" */
const cityWithState = /^([A-Z][\w.'-]*(?: [A-Z][\w.'-]*){0,3}), ?([A-Z][A-Za-z]+(?: [A-Z][a-z]+)*)(,? (?:USA?|UK|\d{5}))?$/
/** Degrees and titles that look like a state: "Economics, BA", "Grace Huang, RN". */
const endsWithDegree = /, RN$|(?:ics|ology|ing|ance|ment|ory|try|aw|ce|ion|ies|arts|studies|design|media|english|chinese|music|math), (?:BA|MA|MS|BS)$/i

/** A city abroad: "Boston, MA", "Leeds, UK", "Chongqing, China", but not "Chongqing Daily, International Desk". */
function isWesternCity(text: string) {
  const [, city = '', region = '', country] = cityWithState.exec(text) ?? []
  const isSure = !!country || /^[A-Z]{2}$/.test(region)
  const isKnown = cities.has(city) || isCountry(region)
  return /[a-z]/.test(city) && !matches.role(city) && !endsWithDegree.test(text)
    && (isSure || (isKnown && !matches.company(city) && !matches.school(city)))
}

/** Tells what kind of name a text probably is: `looksLike.company('麦田有限公司')`. Several can be true. */
export const looksLike = {
  /** A school that is in the app's table of schools. */
  schoolInTable: (text: string) => schoolNames.has(text),
  city: (text: string) => cities.has(text) || provinces.has(text) || isWesternCity(text),
  country: isCountry,
  /** A town in China, or one abroad that has a university. */
  town: (text: string) => cities.has(text) || (!matches.school(text) && text.split(' ').every(word => towns.has(word))),
  /** A school itself, and not a college within a university. */
  school: (text: string) =>
    schoolNames.has(text)
    || (text.length > 2
      && matches.school(text)
      && !(matches.college(text) && !/大学|学校/.test(text) && text.length < 6)),
  /** A college or department within a university: 商学院, "School of Law". */
  college: (text: string) => !schoolNames.has(text) && (matches.college(text) || /^(?:School|Department|Faculty|College) of\b/i.test(text)),
  company: matches.company,
  club: matches.club,
  /** A department, but not a team that the applicant led: 管理20人团队. */
  department: (text: string) => matches.department(text) && !matches.role(text) && !/^(?:带|负责|组建|管理.*[队门])|\d[个名人条层]/.test(text),
  /** A job title, or a role in a group such as 学生会主席. */
  role: (text: string) => jobNames.has(text.toLowerCase())
    || (text.length < (isChinese(text) && !bilingual.test(text) ? 20 : 70) && matches.role(text)),
  /** A subject that people study: 会计学, 护理专业. */
  major: (text: string) => majorNames.has(text.replace(/专业$|[（(][^（()）]*[）)]$/, '').toLowerCase()) || /^[^\s，]+专业$/.test(text),
  /** A text that begins with an activity or an achievement, and so is no name: 负责报税, 荣获一等奖. */
  activity: (text: string) => activities.test(text) && text.length > 3 && !/[学硕博]士$/.test(text) && !majorNames.has(text.split(/专业|[（(\s]/)[0])
    && ![matches.role, matches.department, matches.company, matches.club].some(isLike => isLike(text)),
  /** A surname in pinyin, such as Zhao or LYU. Most have one syllable. */
  surname: (text: string) => /^(?:ouyang|lv|[^aeiou\W]*[aeiou]+(?:ng?)?)$/i.test(text),
  /** A Chinese name, such as 王小明 or 欧阳 娜娜. */
  person(text: string) {
    const name = text.replace(/\s/g, '')
    const { length } = [...name]
    return /^\p{Script=Han}{2,4}$/u.test(name) && ((length < 4 && surnames.has(name[0])) || (length > 2 && surnames.has(name.slice(0, 2))))
  },
}

/** Whether a text looks like one of these kinds of names. */
export const looksLikeAny = (text: string, ...kinds: (keyof typeof looksLike)[]) =>
  kinds.some(kind => looksLike[kind](text))

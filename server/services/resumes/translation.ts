import type { CvBasic, Lang, Resume, SectionItem, User } from '@domain/records'
import type { Source } from './resumes'
import { sectionKeys } from '@domain/resumes/sections'
import { cityInEnglish, cityTable } from '@domain/tables/cities'
import { industries } from '@domain/tables/industries'
import { jobs } from '@domain/tables/jobs'
import { majors } from '@domain/tables/majors'
import { rows } from '@domain/tables/rows'
import { schools } from '@domain/tables/schools'
import { pinyin } from 'pinyin-pro'
import { once } from '../../once'
import callings from './callings.tsv?raw'
import colleges from './colleges.tsv?raw'
import commonWords from './common.tsv?raw'
import departments from './departments.tsv?raw'
import ranksAndTrades from './ranksAndTrades.tsv?raw'
import skills from './skills.tsv?raw'
import { titleIn } from './titles'

type Pair = readonly [chinese: string, english: string]

/** Cities that the table lacks: many come back from abroad. */
const otherCities: Pair[] = [
  ['石河子', 'Shihezi'],
  ['香港', 'Hong Kong'],
  ['澳门', 'Macao'],
  ['台北', 'Taipei'],
  ['马德里', 'Madrid'],
  ['巴塞罗那', 'Barcelona'],
  ['伦敦', 'London'],
  ['曼彻斯特', 'Manchester'],
  ['爱丁堡', 'Edinburgh'],
  ['巴黎', 'Paris'],
  ['柏林', 'Berlin'],
  ['慕尼黑', 'Munich'],
  ['米兰', 'Milan'],
  ['罗马', 'Rome'],
  ['莫斯科', 'Moscow'],
  ['纽约', 'New York'],
  ['洛杉矶', 'Los Angeles'],
  ['波士顿', 'Boston'],
  ['多伦多', 'Toronto'],
  ['温哥华', 'Vancouver'],
  ['悉尼', 'Sydney'],
  ['墨尔本', 'Melbourne'],
  ['堪培拉', 'Canberra'],
  ['布里斯班', 'Brisbane'],
  ['珀斯', 'Perth'],
  ['霍巴特', 'Hobart'],
  ['东京', 'Tokyo'],
  ['大阪', 'Osaka'],
  ['首尔', 'Seoul'],
  ['新加坡', 'Singapore'],
  ['曼谷', 'Bangkok'],
  ['迪拜', 'Dubai'],
]

/** What people call their major where its name is longer, and what is taught abroad or at vocational schools. */
const otherMajors: Pair[] = [
  ['计算机科学', 'Computer Science'],
  ['商业分析', 'Business Analytics'],
  ['管理学', 'Management'],
  ['媒体与传播', 'Media and Communication'],
  ['计算机', 'Computer Science'],
  ['计算机应用', 'Computer Applications'],
  ['法律', 'Law'],
  ['中文', 'Chinese Language and Literature'],
  ['金融', 'Finance'],
  ['国贸', 'International Economics and Trade'],
  ['历史', 'History'],
  ['数学', 'Mathematics'],
  ['服装设计', 'Fashion Design'],
  ['机电一体化', 'Mechatronics'],
  ['机电技术应用', 'Applied Mechatronics'],
  ['电气自动化', 'Electrical Automation'],
  ['汽修', 'Automobile Maintenance'],
  ['汽车运用与维修', 'Automobile Operation and Maintenance'],
  ['幼师', 'Preschool Education'],
  ['烹饪', 'Culinary Arts'],
  ['中餐烹饪', 'Chinese Culinary Arts'],
  ['美容美发', 'Cosmetology and Hairdressing'],
  ['平面设计', 'Graphic Design'],
]

const pairsOf = (table: string) =>
  rows<{ chinese: string, english: string }>(table).map(({ chinese, english }) => [chinese, english] as const)
/** What stands again and again in resumes and in no table of schools or jobs. */
const common = pairsOf(commonWords)
/** What stands before a job: its rank, trade, place, department or language. The longest counts. */
const beforeJobs = once(() =>
  [...pairsOf(ranksAndTrades), ...pairsOf(departments), ...common.filter(([name]) => name.endsWith('语'))]
    .toSorted(([a], [b]) => b.length - a.length))

/** What is meant most often goes before what the job table calls so: a Cashier there is an 出纳. */
const usualNames: Pair[] = [
  ['收银员', 'Cashier'],
  ['主管', 'Supervisor'],
  ['采购员', 'Buyer'],
  ['研究助理', 'Research Assistant'],
  ['总监', 'Director'],
  ['副总监', 'Deputy Director'],
]

const syllablesOf = (name: string, surname: 'head' | 'off' = 'off') =>
  pinyin(name, { toneType: 'none', surname, type: 'array' }).map(text => text.replace('ü', 'yu'))
const capital = (syllables: string[]) => syllables.join('').replace(/^./, letter => letter.toUpperCase())

/** Those whose names aren't read out, and all others with many people. */
const peoples: Pair[] = [
  ['藏族', 'Tibetan'],
  ['蒙古族', 'Mongolian'],
  ['维吾尔族', 'Uyghur'],
  ['哈萨克族', 'Kazakh'],
  ['朝鲜族', 'Korean'],
  ['满族', 'Manchu'],
  ['布依族', 'Bouyei'],
  ...'汉、壮、回、苗、彝、土家、侗、瑶、白、哈尼、黎、傣、畲、傈僳、东乡、仡佬、拉祜、佤、水、纳西、羌、土'
    .split('、')
    .map(name => [`${name}族`, capital(syllablesOf(name))] as const),
]

const jobNames = () => [...usualNames, ...jobs.map(({ nameThree, nameThreeEn }) => [nameThree, nameThreeEn] as const)]
const majorNames = () => [...majors.map(({ name, nameEn }) => [name, nameEn] as const), ...otherMajors]

const tables = {
  employer: () => [['自由职业', 'Freelance'], ['个体经营', 'Self-Employed']] as const,
  school: () => schools.map(({ name, nameEn }) => [name, nameEn] as const),
  major: majorNames,
  college: () => [...pairsOf(colleges), ...majorNames()],
  people: () => peoples,
  /** 口译 is a job, too. */
  skill: () => [...pairsOf(skills), ...common],
  city: () => [
    ...cityTable.flatMap(city => [cityInEnglish(city), city.pinyin].map(english => [city.cityName, english] as const)),
    ...otherCities,
  ],
  industry: () => industries.map(({ name, nameEn }) => [name, nameEn] as const),
  /** What people call their work, where nothing else can be meant: 销售 is a department, too. */
  calling: () => [...jobNames(), ...pairsOf(callings), ...common],
  /** A 班长 leads a class here, and a Director a department. */
  role: () => [...common, ...jobNames(), ...pairsOf(callings)],
  department: () => [
    ...pairsOf(departments),
    ...pairsOf(departments).map(([chinese, english]) => [chinese, english.replace(/ Department$/, '')] as const),
    ...common,
  ],
  common: () => common,
}
type Table = keyof typeof tables

const dictionaries = new Map<string, Map<string, string>>()
/** Many leave out the article of The University of Manchester. 老师 and 证书 are 教师 and 证, too. */
const keyOf = (name: string) => name.trim().toLowerCase().replace(/^the /, '').replace(/老师/, '教师').replace(/证书$|(?<=资格)$/, '证')

/** The word for it in the other language, or the text as it is. */
function word(table: Table, text: unknown, to: Lang): string {
  // Certificates stand among skills, too.
  if (table === 'skill' && /证书?$/.test(String(text)))
    return word('role', text, to)
  const key = `${table}${to}`
  if (!dictionaries.has(key)) {
    // The first of several is the usual one.
    const pairs = tables[table]()
      .map(pair => [keyOf(pair[1 - to]), pair[to]] as const)
      .filter(([from, into]) => from && into)
    dictionaries.set(key, new Map([...pairs].reverse()))
  }
  const known = String(text ?? '')
  const entry = (name: string) => dictionaries.get(key)!.get(keyOf(name))
  const find = (name: string): string | undefined => entry(name)
    ?? (key === 'city1' ? placeIn(name.trim(), entry) : undefined)
    ?? (key === 'major1' ? teaching(name.trim(), entry) : undefined)
    ?? (table === 'college' ? college(name.trim(), to, entry) : undefined)
    ?? (table === 'calling' || table === 'role' ? composed(name.trim(), to, find) : undefined)
  const several = known.split(/[、,，/兼]\s*/).map(find)
  return find(known)
    ?? (to ? internship : chineseInternship)(known, find)
    ?? (key === 'role1' ? certificate(known, find) : undefined)
    ?? (to && /^\d+岁$/.test(known) ? `Aged ${Number.parseInt(known)}` : undefined)
    ?? (to && /^\d+分$/.test(known) ? known.slice(0, -1) : undefined)
    ?? (several.length > 1 && several.every(Boolean) ? several.join(to ? ', ' : '、') : known)
}

const provinces: Record<string, string> = {
  内蒙古: 'Inner Mongolia',
  陕西: 'Shaanxi',
  西藏: 'Tibet',
  ...Object.fromEntries('河北、山西、辽宁、吉林、黑龙江、江苏、浙江、安徽、福建、江西、山东、河南、湖北、湖南、广东、广西、海南、四川、贵州、云南、甘肃、青海、宁夏、新疆'
    .split('、')
    .map(name => [name, capital(syllablesOf(name))])),
}
const place = new RegExp(`^(${Object.keys(provinces).join('|')})?(?:省|(?:壮族|回族|维吾尔)?自治区)?(.*?)(市|地区|县|区|镇)?$`)

/** 浙江杭州 as Hangzhou, Zhejiang. Places that no table knows are read out, where they are surely places. */
function placeIn(name: string, find: (name: string) => string | undefined) {
  const [, province = '', own = '', kind] = (/^[\u4E00-\u9FFF]+$/.test(name) && place.exec(name)) || []
  const isPlace = own.length > 1 && own.length < 5 && !!(province || kind)
  // Of 厦门思明区, 徐州沛县 or 黔东南州凯里市 the first is enough.
  const names = [own, `${own}${kind ?? ''}`, own.split(/市|(?<=..)州/)[0], own.length > 2 ? own.slice(0, 2) : '']
  const city = own && (names.map(find).find(Boolean) ?? (isPlace ? capital(syllablesOf(own)) : ''))
  return own && !city ? undefined : [city, provinces[province]].filter(Boolean).join(', ') || undefined
}

/** 英语（师范） as English (Teacher Education). */
function teaching(major: string, find: (name: string) => string | undefined) {
  const subject = find(/^(.+?)[（(]?师范类?[）)]?$/.exec(major)?.[1] ?? '')
  return subject && `${subject} (Teacher Education)`
}

/** 外国语学院 as School of Foreign Languages and 护理系 as Department of Nursing, and back. */
function college(name: string, to: Lang, find: (name: string) => string | undefined) {
  const [, chinese, series, kind, english] = /^(?:(.+?)(?:学院|(系))|(.+) of (.+))$/.exec(name) ?? []
  const fieldIn = (field: string) => find(field) ?? find(`${field}学`)
  if (to && chinese) {
    const several = chinese.split(/[与和]/).map(fieldIn)
    const field = fieldIn(chinese) ?? (several.every(Boolean) ? several.join(' and ') : undefined)
    return field && `${series ? 'Department' : 'School'} of ${field}`
  }
  const field = english && find(english)
  return field && `${field.replace(/(?<![数化])学$/, '')}${kind === 'Department' ? '系' : '学院'}`
}

/** 副店长 as Deputy Store Manager and 药店店员 as Pharmacy Shop Assistant, and back. */
function composed(title: string, to: Lang, find: (name: string) => string | undefined) {
  // No title is longer, and each part can be read in several ways.
  for (const pair of title.length < 60 ? beforeJobs() : []) {
    const job = title.startsWith(pair[1 - to]) && find(title.slice(pair[1 - to].length))
    // A 产品经理助理 assists a 产品经理.
    if (job && to && !job.startsWith('Assistant to '))
      return ` ${job}`.includes(` ${pair[1]} `) ? job : `${pair[1]} ${job}`.replace(/(\b\w+) \1\b/, '$1')
    // A Japanese Chef cooks, and teaches no Japanese.
    if (job && !to && (!/语文?$/.test(pair[0]) || /[教老]师|家教/.test(job)))
      return job.startsWith(pair[0]) ? job : `${pair[0]}${job}`
  }
}

/** 护士执业资格证 as Registered Nurse Qualification Certificate, 英语六级（563分） as CET-6: 563. */
function certificate(name: string, find: (name: string) => string | undefined) {
  const [, exam, score] = /^(.*[^\s:：（(\d])[\s:：（(]*(\d{3})分?[）)]?$/.exec(name.trim()) ?? []
  const known = exam && find(exam)
  if (known)
    return `${known}: ${score}`
  const [, holder, kind] = /^(.+?)((?:执业|职业|从业|资格)*)证书?$/.exec(name.trim()) ?? []
  const english = holder && find(holder)
  return english && `${english} ${kind && 'Qualification '}Certificate`
}

/** 用户运营实习生 as User Operations Intern and 外贸业务助理 as Foreign Trade Sales Assistant, by the job it leads to. */
function internship(title: string, find: (name: string) => string | undefined) {
  const [, first, last, rank] = /^(?:实习(.+)|(.+?)(助理|[（(]?实习生?[）)]?))$/.exec(title.trim()) ?? []
  const job = first ?? last
  if (!job)
    return
  const field = ['工程师', '专员', '师', '经理', '员'].map(rank => find(job + rank)).find(Boolean)?.replace(/ Manager$/, '')
  const english = find(job) ?? field
  return english && `${english.replace(/ (?:Specialist|Representative)$/, '')} ${rank === '助理' ? 'Assistant' : 'Intern'}`
}

/** The same back again. */
function chineseInternship(title: string, find: (name: string) => string | undefined) {
  const job = /^(.+) intern$/i.exec(title.trim())?.[1]
  const chinese = job && ['', ' Specialist', ' Engineer', ' Manager'].map(rank => find(job + rank)).find(Boolean)
  return chinese && `${chinese.replace(/(?:专员|工程师|经理)$/, '')}实习生`
}

const fields: Record<string, Table> = {
  companyName: 'employer',
  schoolName: 'school',
  collegeName: 'college',
  specialtyName: 'major',
  city: 'city',
  jobName: 'calling',
  bumenName: 'department',
  roleInProject: 'role',
  roleInResearch: 'role',
  roleInPioneer: 'role',
  roleInActivity: 'role',
  activityName: 'common',
  cert: 'role',
  customName: 'common',
  customOne: 'role',
  name: 'skill',
  describe: 'skill',
  nowCityName: 'city',
  targetCityName: 'city',
  hometown: 'city',
  grade: 'common',
  ethnic: 'people',
  expectJob: 'calling',
  expectIndustry: 'industry',
}

/** A record with what tables know of it in the other language. */
export function inLanguage<T extends object>(record: T, to: Lang, except = ''): T {
  return Object.fromEntries(Object.entries(record).map(([field, value]) =>
    [field, field !== except && fields[field] && typeof value === 'string' ? word(fields[field], value, to) : value])) as T
}

const doubleSurname = /^(?:欧阳|司马|上官|诸葛|东方|皇甫|尉迟|公孙|慕容|司徒|夏侯|令狐|宇文|长孙|端木)/

/** 刘思彤 as Sitong Liu. 阿依努尔·买买提 begins with her own name, as in the West: Ayinuer Maimaiti. */
export function westernName(name: string) {
  if (/^[\u4E00-\u9FFF]+(?:[·•・][\u4E00-\u9FFF]+)+$/.test(name))
    return name.split(/[·•・]/).map(part => capital(syllablesOf(part))).join(' ')
  if (!/^[\u4E00-\u9FFF]{2,5}$/.test(name))
    return name
  const syllables = syllablesOf(name, 'head')
  const surname = doubleSurname.test(name) ? 2 : 1
  return [syllables.slice(surname), syllables.slice(0, surname)].map(capital).join(' ')
}

const vowels = /[aeiouvü]+/
/** Whether a name is a Chinese one in Latin letters, so that nobody can tell its characters. */
export const isPinyin = (name: string) => name.toLowerCase().split(/[\s-]+/).every((word) => {
  const [first, ...between] = word.replace(/er(?![aeiouvü])/g, 'e').split(vowels)
  const last = between.pop()
  return last !== undefined && /^(?:n|ng)?$/.test(last)
    && /^(?:[zcs]h|[b-df-hj-np-tw-z])?$/.test(first)
    && between.every(letters => /^(?:n|ng)?(?:[zcs]h|[b-df-hj-np-tw-z])?$/.test(letters))
})

/** Passports and accounts often leave accents out: Nguyễn is NGUYEN there. */
const plain = (name: string) => name.toLowerCase().normalize('NFD').replace(/[\u0300-\u036F]/g, '').replace(/đ/g, 'd').replace(/ł/g, 'l')
const written = (name: string) => plain(name).split(/[\s·]+/).toSorted().join('')

/** Whether a name is one of the account's: its Chinese or English one, in either order. */
export const isNameOf = (name: string, { userName, userEnglishName }: Pick<User, 'userEnglishName' | 'userName'>) =>
  [userName, userEnglishName, westernName(userName)].some(own => !!own && written(own) === written(name))

/** The name of whom a resume is about. Friends have no English name of the account's holder. */
function nameIn(to: Lang, name: string, user: Pick<User, 'userEnglishName' | 'userName'>) {
  const own = isNameOf(name, user) && (to ? user.userEnglishName : user.userName)
  return own || (to ? westernName(name) : name)
}

/** 语言能力 as Languages: groups of skills are called like sections, but not in capitals. */
function groupIn(to: Lang, name = '') {
  const known = word('common', name, to)
  const title = known && titleIn(to, { resumeModule: 'skillOrCert', customModuleName: name })
  return known !== name || title === name ? known : title.toLowerCase().replace(/\b[a-z]/g, letter => letter.toUpperCase())
}

/**
 * The resume in the other language as far as tables know it: titles, schools, majors, cities, jobs, the name. What its
 * owner wrote in sentences stays, and the check of the resume points at it.
 */
export function translated({ info: [info], sort, ...resume }: Resume, basic: CvBasic, to: Lang, user: Pick<User, 'userEnglishName' | 'userName'>): Source {
  const item = (one: SectionItem): SectionItem => ({
    ...inLanguage(one, to),
    ...(one.skillorcertInfoEntityList && {
      customName: groupIn(to, one.customName),
      skillorcertInfoEntityList: one.skillorcertInfoEntityList.map(entry => inLanguage(entry, to)),
    }),
  })
  return {
    ...resume,
    lang: to,
    // The faces of a language are its own.
    fontFamily: to ? 10 : 1,
    basic: { ...inLanguage(basic, to, 'name'), name: nameIn(to, basic.name, user) },
    sort: sort.map(row => ({ ...row, customModuleName: titleIn(to, row) })),
    info: Object.fromEntries(sectionKeys.map(key => [key, info[key].map(item)])),
  }
}

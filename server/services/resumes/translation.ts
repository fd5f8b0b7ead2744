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
import callings from './callings.tsv?raw'
import { titleIn } from './titles'

type Pair = readonly [chinese: string, english: string]

/** What stands again and again in students' resumes and in no table of schools or jobs. */
const common: Pair[] = [
  ['组长', 'Team Leader'],
  ['小组组长', 'Team Leader'],
  ['队长', 'Team Captain'],
  ['负责人', 'Project Lead'],
  ['项目负责人', 'Project Lead'],
  ['技术负责人', 'Technical Lead'],
  ['产品负责人', 'Product Lead'],
  ['前端负责人', 'Front-End Lead'],
  ['后端负责人', 'Back-End Lead'],
  ['参与者', 'Participant'],
  ['成员', 'Member'],
  ['组员', 'Team Member'],
  ['核心成员', 'Core Member'],
  ['志愿者', 'Volunteer'],
  ['主席', 'President'],
  ['副主席', 'Vice President'],
  ['会长', 'President'],
  ['副会长', 'Vice President'],
  ['社长', 'Club President'],
  ['部长', 'Director'],
  ['副部长', 'Deputy Director'],
  ['干事', 'Officer'],
  ['班长', 'Class President'],
  ['团支书', 'League Branch Secretary'],
  ['学习委员', 'Academic Representative'],
  ['实习生', 'Intern'],
  ['实习教师', 'Student Teacher'],
  ['字幕翻译', 'Subtitle Translator'],
  ['口译', 'Interpreter'],
  ['志愿口译', 'Volunteer Interpreter'],
  ['讲解员', 'Docent'],
  ['野外调查员', 'Field Surveyor'],
  ['生态监测员', 'Ecological Monitoring Technician'],
  ['现场负责人', 'Field Lead'],
  ['硕士课题', 'Master\'s Research'],
  ['毕业论文', 'Graduation Thesis'],
  ['笔译', 'Translator'],
  ['自由译者', 'Freelance Translator'],
  ['货车司机', 'Truck Driver'],
  ['仓管员', 'Warehouse Keeper'],
  ['大一', 'Freshman'],
  ['大二', 'Sophomore'],
  ['大三', 'Junior'],
  ['大四', 'Senior'],
  ['应届生', 'Recent Graduate'],
  ['应届毕业生', 'Recent Graduate'],
  ['汉族', 'Han'],
  ['助教', 'Teaching Assistant'],
  ['研究助理', 'Research Assistant'],
  ['创始人', 'Founder'],
  ['联合创始人', 'Co-founder'],
  ['学生会', 'Student Union'],
  ['校学生会', 'University Student Union'],
  ['院学生会', 'School Student Union'],
  ['青年志愿者协会', 'Young Volunteers Association'],
  ['技能', 'Skills'],
  ['证书', 'Certificates'],
  ['爱好', 'Interests'],
  ['语言', 'Languages'],
  ['其他', 'Others'],
  ['英语', 'English'],
  ['普通话', 'Mandarin Chinese'],
  ['粤语', 'Cantonese'],
  ['西班牙语', 'Spanish'],
  ['法语', 'French'],
  ['德语', 'German'],
  ['日语', 'Japanese'],
  ['韩语', 'Korean'],
  ['俄语', 'Russian'],
  ['阿拉伯语', 'Arabic'],
  ['葡萄牙语', 'Portuguese'],
  ['意大利语', 'Italian'],
  ['泰语', 'Thai'],
  ['越南语', 'Vietnamese'],
  ['维吾尔语', 'Uyghur'],
  ['哈萨克语', 'Kazakh'],
  ['藏语', 'Tibetan'],
  ['蒙古语', 'Mongolian'],
  ['手语', 'Sign Language'],
  ['普通话二级甲等', 'Mandarin Proficiency Test, Level 2-A'],
  ['普通话二级乙等', 'Mandarin Proficiency Test, Level 2-B'],
  ['英语专业四级', 'Test for English Majors, Band 4 (TEM-4)'],
  ['英语专业八级', 'Test for English Majors, Band 8 (TEM-8)'],
  ['西班牙语专业四级', 'Test for Spanish Majors, Band 4 (EEE-4)'],
  ['西班牙语专业八级', 'Test for Spanish Majors, Band 8 (EEE-8)'],
  ['教师资格证', 'Teaching Qualification Certificate'],
  ['特殊教育教师资格证', 'Special Education Teaching Certificate'],
  ['叉车证', 'Forklift Operator Certificate'],
  ['大学英语四级', 'College English Test Band 4 (CET-4)'],
  ['大学英语六级', 'College English Test Band 6 (CET-6)'],
  ['英语四级', 'CET-4'],
  ['英语六级', 'CET-6'],
  ['全国计算机等级考试二级', 'National Computer Rank Examination, Level 2'],
  ['国家奖学金', 'National Scholarship'],
  ['国家励志奖学金', 'National Encouragement Scholarship'],
  ['驾驶证', 'Driving Licence'],
  ['熟练', 'Proficient'],
  ['精通', 'Expert'],
  ['跑步', 'Running'],
  ['游泳', 'Swimming'],
  ['篮球', 'Basketball'],
  ['足球', 'Football'],
  ['羽毛球', 'Badminton'],
  ['阅读', 'Reading'],
  ['摄影', 'Photography'],
  ['旅行', 'Travel'],
]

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

const majorsAbroad: Pair[] = [
  ['计算机科学', 'Computer Science'],
  ['商业分析', 'Business Analytics'],
  ['管理学', 'Management'],
  ['媒体与传播', 'Media and Communication'],
]

const jobNames = () => jobs.map(({ nameThree, nameThreeEn }) => [nameThree, nameThreeEn] as const)

const tables = {
  employer: () => [['自由职业', 'Freelance'], ['个体经营', 'Self-Employed']] as const,
  school: () => schools.map(({ name, nameEn }) => [name, nameEn] as const),
  major: () => [...majors.map(({ name, nameEn }) => [name, nameEn] as const), ...majorsAbroad],
  city: () => [
    ...cityTable.flatMap(city => [cityInEnglish(city), city.pinyin].map(english => [city.cityName, english] as const)),
    ...otherCities,
  ],
  industry: () => industries.map(({ name, nameEn }) => [name, nameEn] as const),
  /** What people call their work, where nothing else can be meant: 销售 is a department, too. */
  calling: () => [
    ...jobNames(),
    ...rows<{ chinese: string, english: string }>(callings).map(({ chinese, english }) => [chinese, english] as const),
    ...common,
  ],
  job: () => [...jobNames(), ...common],
}
type Table = keyof typeof tables

const dictionaries = new Map<string, Map<string, string>>()
/** Many leave out the article of The University of Manchester. */
const keyOf = (name: string) => name.trim().toLowerCase().replace(/^the /, '')

/** The word for it in the other language, or the text as it is. */
function word(table: Table, text: unknown, to: Lang) {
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
  const find = (name: string) => entry(name) ?? (key === 'city1' ? placeIn(name.trim(), entry) : undefined)
  const several = known.split(/[、,，]\s*/).map(find)
  return find(known)
    ?? (to ? internship : chineseInternship)(known, find)
    ?? (to && /^\d+岁$/.test(known) ? `Aged ${Number.parseInt(known)}` : undefined)
    ?? (several.length > 1 && several.every(Boolean) ? several.join(to ? ', ' : '、') : known)
}

const syllablesOf = (name: string, surname: 'head' | 'off' = 'off') =>
  pinyin(name, { toneType: 'none', surname, type: 'array' }).map(text => text.replace('ü', 'yu'))
const capital = (syllables: string[]) => syllables.join('').replace(/^./, letter => letter.toUpperCase())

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
  // Of 厦门思明区 the city is enough.
  const names = [own, `${own}${kind ?? ''}`, own.split('市')[0], own.length > 3 ? own.slice(0, 2) : '']
  const city = own && (names.map(find).find(Boolean) ?? (isPlace ? capital(syllablesOf(own)) : ''))
  return own && !city ? undefined : [city, provinces[province]].filter(Boolean).join(', ') || undefined
}

/** 用户运营实习生 as User Operations Intern, by the job that the internship leads to. */
function internship(title: string, find: (name: string) => string | undefined) {
  const job = /^(.+)实习生$/.exec(title.trim())?.[1]
  if (!job)
    return
  const field = ['工程师', '专员', '师', '经理'].map(rank => find(job + rank)).find(Boolean)?.replace(/ Manager$/, '')
  const english = find(job) ?? field
  return english && `${english.replace(/ Specialist$/, '')} Intern`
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
  specialtyName: 'major',
  city: 'city',
  jobName: 'calling',
  bumenName: 'job',
  roleInProject: 'job',
  roleInResearch: 'job',
  roleInPioneer: 'job',
  roleInActivity: 'job',
  activityName: 'job',
  cert: 'job',
  customName: 'job',
  name: 'job',
  describe: 'job',
  nowCityName: 'city',
  targetCityName: 'city',
  hometown: 'city',
  grade: 'job',
  ethnic: 'job',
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

/**
 * The resume in the other language as far as tables know it: titles, schools, majors, cities, jobs, the name. What its
 * owner wrote in sentences stays, and the check of the resume points at it.
 */
export function translated({ info: [info], sort, ...resume }: Resume, basic: CvBasic, to: Lang, user: Pick<User, 'userEnglishName' | 'userName'>): Source {
  const item = (one: SectionItem): SectionItem => ({
    ...inLanguage(one, to),
    ...(one.skillorcertInfoEntityList && {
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
